/*
 * Runs the three windows of a wildcard: it arrives and waits for a tap, the player picks a card
 * that is still lacking, and it turns into that card. The first and the last are coroutines that
 * play a clip, wait for its length and close themselves. The windows do not open each other; each
 * reports through the callbacks in its parameter when it closes. In the first and last, a close
 * without a callback goes to the card flow instead, to restore the banner hidden on opening.
 */
#include "game/cardcollection/windows/WildcardWindows.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "game/cardcollection/CardCollectionFlow.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/cardcollection/rules/CardFlags.h"
#include "game/cardcollection/views/CardFaceView.h"
#include "game/cardcollection/views/CardLook.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/controls/ClickExtension.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/motion/Animator.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/WindowShape.h"

namespace {

/// Gives the seconds that it takes.
float PlayWildcardClip(rt::Animator& director, const char* clip, SoundID sound) {
    SoundEffect::Instance().Play(sound);
    director.Play(clip);
    // Applies the first pose now, so that no frame shows the one before.
    director.Advance(0);
    return director.ClipLength(clip);
}

// The tween belongs to the tip's group, so killing the tweens of that group stops it.
rt::Tween FadeTip(rt::UiGroup& tip, float from, float to, float seconds) {
    return rt::AnimateNumber(&tip, from, to, seconds, [&tip](float alpha) { tip.alpha = alpha; })
        .SetEase(rt::Ease::Linear);
}

void ReportOrRestoreBanner(std::function<void()>& onFinished, const char* reason) {
    // Emptied before it is called, so a callback that leads back here cannot run twice. Where one
    // is given, the banner is left to it.
    const auto finished = std::exchange(onFinished, {});
    finished ? finished() : CardCollectionFlow::RestoreBannerIfNoCardWindow(reason);
}

}   // namespace

// --- It arrives

void Win_CardCollectionWildCardAppear::Describe(rt::Fields<Win_CardCollectionWildCardAppear>& saved) {
    saved("director", &Win_CardCollectionWildCardAppear::director);
    saved("anywhere", &Win_CardCollectionWildCardAppear::anywhere);
    saved("tipGroup", &Win_CardCollectionWildCardAppear::tipGroup);
}

void Win_CardCollectionWildCardAppear::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    Win_HighlightBanner::HideBanner();
    // A parameter of another type leaves the default one, and the window plays all the same.
    param = TryParameterAs<CardCollectionWildCardAppearParam>(parameter).value_or(param);
    // Taps do not count until the arrival clip is over; Play lets them in.
    anywhere->SetInteractable(false);
    anywhere->Clicked.Add({this, [this] { tapped = true; }});
    ClickOnBack(anywhere);
    StartCoroutine(Play());
}

rt::Routine Win_CardCollectionWildCardAppear::Play() {
    co_await rt::Seconds(PlayWildcardClip(*director, "wildcard_get", SoundID::ui_card_universal_get));
    ui::Show(tipGroup, true);
    anywhere->SetInteractable(true);
    co_await rt::Until([this] { return tapped; });
    // Off again, so that no second tap is taken while the card is being used.
    anywhere->SetInteractable(false);
    SoundEffect::Instance().Play(SoundID::tap);
    // Not waited for: the tip fades while the next clip plays.
    FadeTip(*tipGroup, 1, 0, tipFadeDuration);
    co_await rt::Seconds(PlayWildcardClip(*director, "wildcard_use", SoundID::ui_card_universal_use));
    CloseWithoutAnim();
}

void Win_CardCollectionWildCardAppear::OnClose() {
    WindowBase::OnClose();
    ReportOrRestoreBanner(param.OnFinished, "wildcard_appear_close");
}

// --- The choice

void Win_CardCollectionWildCardSelect::Describe(rt::Fields<Win_CardCollectionWildCardSelect>& saved) {
    saved("selectBtn", &Win_CardCollectionWildCardSelect::selectBtn);
    saved("bindersContent", &Win_CardCollectionWildCardSelect::bindersContent);
    saved("binderRowTemplate", &Win_CardCollectionWildCardSelect::binderRowTemplate);
    saved("tipGroup", &Win_CardCollectionWildCardSelect::tipGroup);
}

void Win_CardCollectionWildCardSelect::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    param = TryParameterAs<CardCollectionWildCardSelectParam>(parameter).value_or(param);
    if (!CardCollectionManager::EnsureSaveReady()) {
        rt::Log::Error("[CardCollection] Win_CardCollectionWildCardSelect opened with invalid event id");
        return CloseWithoutAnim();
    }
    ui::OnClick(selectBtn, this, &Win_CardCollectionWildCardSelect::OnSelectClicked);
    // A button that is not interactive gives no click, so a tap without a choice comes in this way
    // and can be answered with the tip.
    selectBtn->Get<ClickExtension>()->uninteractiveAction = [this] { OnSelectBlocked(); };
    // A complete binder has no card left to choose and gets no row.
    for (const int id : CardCollectionConfig::BinderIds())
        if (!CardCollectionManager::IsBinderComplete(id)) AddRow(id);
    if (entries.empty())
        rt::Log::Warning("[CardCollection] Win_CardCollectionWildCardSelect: no uncollected card to select");
    // Must follow the rows, since it measures the content they make up.
    SpreadRows();
    rt::WindowShape::Changed().Add(this, &Win_CardCollectionWildCardSelect::SpreadRows);
    ShowSelection();
}

void Win_CardCollectionWildCardSelect::AddRow(int binderId) {
    rt::Object& row = binderRowTemplate->Copy(*bindersContent);
    row.SetName(binderRowTemplate->Name());
    row.SetActive(true);
    const auto cards = CardCollectionConfig::GetBinderCards(binderId);
    row.Find("BinderNameBar/txtBinderName")->Get<rt::UiText>()->SetText(CardLook::BinderName(binderId));
    // Counts the whole binder, while the row holds just what is lacking: with 3 of 9 owned it
    // reads "3/9" above six cards.
    row.Find("BinderNameBar/txtCardCount")
        ->Get<rt::UiText>()
        ->SetText(CardLook::Share(CardCollectionSave::CollectedCount(binderId), int(cards.size())));
    rt::Object& content = *row.Find("ScrollViewCards/Viewport/Content");
    const rt::Object& sample = *content.Find("Card");
    for (const CardCollectionBinderCard& card : cards) {
        if (CardCollectionSave::IsCollected(binderId, card.CardId)) continue;
        rt::Object& copy = sample.Copy(content);
        copy.SetName("Card" + CardCollectionSave::Token(binderId, card.CardId));
        copy.SetActive(true);
        // Drawn in colour like an owned card, though it is not, and without the new mark.
        copy.GetBelow<CardFaceView>(true)->Refresh(binderId, card.CardId, card.CardStar, false);
        auto& choice = *copy.Get<rt::Toggle>();
        // The argument is ignored: whichever way a toggle changes, the choice is read again from
        // all of them.
        choice.Changed.Add({this, [this](bool) { ShowSelection(); }});
        entries.push_back({binderId, card.CardId, choice});
    }
    // The content gets its width from the cards just added, and the comparison below needs it now.
    rt::Layout::RebuildNow(content);
    auto& scroll = *row.GetBelow<rt::ScrollView>(true);
    // Scrolls just when the cards are wider than the window. The half pixel keeps a rounding error
    // from making a row that fits movable.
    scroll.movesAcross = scroll.content->Size().x > scroll.window->Size().x + 0.5f;
}

/// So that the list ends with a whole row or half of one: a sliver looks like a fault.
void Win_CardCollectionWildCardSelect::SpreadRows() {
    auto& list = *bindersContent->GetAbove<rt::ScrollView>();
    auto& grid = *bindersContent->Get<rt::GridLayout>();
    const float row = grid.cell.y, room = list.window->Size().y;
    // Rounds down to half rows, and the rest goes into the gaps. Room 1000 and rows of 300 give 3
    // rows with two gaps of 50. Room 1100 gives 3.5 rows: the 50 left are shared by three gaps,
    // and the list ends in the middle of the fourth row.
    const float rows = std::floor(2 * room / row) / 2;
    grid.spacing.y = (room - rows * row) / (std::ceil(rows) - 1);
    // The new spacing changes the height of the content, which the next line reads.
    rt::Layout::RebuildNow(*bindersContent);
    list.movesUp = list.content->Size().y > room + 0.5f;
}

// The choice is not stored anywhere else: the toggles hold it. The first one that is on counts,
// and null means none.
const Win_CardCollectionWildCardSelect::CardEntry* Win_CardCollectionWildCardSelect::Selected() const {
    const auto found = std::ranges::find_if(entries, [](const auto& entry) { return entry.card->IsOn(); });
    return found == entries.end() ? nullptr : &*found;
}

void Win_CardCollectionWildCardSelect::ShowSelection() {
    const CardEntry* selected = Selected();
    // With a choice the other cards are dimmed; without one all have their full colour.
    for (const CardEntry& entry : entries)
        for (rt::UiGraphic* graphic : entry.card->Owner().AllBelow<rt::UiGraphic>(true))
            graphic->SetTint(selected && selected != &entry ? DimCardColor : rt::Color{1, 1, 1, 1});
    // A tip that is still fading would go on writing the alpha, so it is stopped before it is
    // hidden.
    rt::Tweens::KillOf(*tipGroup);
    tipGroup->alpha = 0;
    selectBtn->SetInteractable(selected != nullptr);
}

void Win_CardCollectionWildCardSelect::OnSelectBlocked() {
    // With a card chosen the tip would be out of place, whatever else blocks the button.
    if (Selected()) return;
    SoundEffect::Instance().Play(SoundID::ui_click_error);
    // Repeated taps start the tip anew instead of letting two sequences work on one alpha.
    rt::Tweens::KillOf(*tipGroup);
    rt::Sequence()
        .Append(FadeTip(*tipGroup, 0, 1, TipFadeIn))
        .AppendPause(TipHold)
        .Append(FadeTip(*tipGroup, 1, 0, TipFadeOut))
        .SetUnscaled()
        .SetTarget(*tipGroup);
}

void Win_CardCollectionWildCardSelect::OnSelectClicked() {
    const CardEntry* entry = Selected();
    // Once a grant has succeeded, another click must not use a second wildcard.
    if (granted || !entry) return;
    granted = CardCollectionManager::UseWildcard(entry->binderId, entry->cardId);
    if (!granted)
        rt::Log::Error("[CardCollection] wildcard grant failed binder={0} card={1}", entry->binderId,
                       entry->cardId);
    // After a failed grant the window stays open for another try, unless the card collection is no
    // longer enabled.
    if (granted || !PZ::CardFlags::CardCollectionEnabled()) CloseWithoutAnim();
}

void Win_CardCollectionWildCardSelect::OnClose() {
    WindowBase::OnClose();
    // The parameter is emptied first, so a second close finds no callback to call.
    const CardCollectionWildCardSelectParam answers = std::exchange(param, {});
    // One answer at most: a granted card goes to OnCardGranted, and everything else, also a grant
    // without that callback, to OnFinished.
    if (granted && answers.OnCardGranted)
        answers.OnCardGranted(Selected()->binderId, Selected()->cardId);
    else if (answers.OnFinished)
        answers.OnFinished();
}

// --- It turns into the card

void Win_CardCollectionWildCardTransform::Describe(rt::Fields<Win_CardCollectionWildCardTransform>& saved) {
    saved("director", &Win_CardCollectionWildCardTransform::director);
    saved("cardFace", &Win_CardCollectionWildCardTransform::cardFace);
    saved("card", &Win_CardCollectionWildCardTransform::card);
    saved("cardCollectionNode", &Win_CardCollectionWildCardTransform::cardCollectionNode);
}

void Win_CardCollectionWildCardTransform::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    Win_HighlightBanner::HideBanner();
    const auto given = TryParameterAs<CardCollectionWildCardTransformParam>(parameter);
    if (!given) {
        rt::Log::Error("[CardCollection] wildcard use opened without parameter");
        // The banner is hidden by now; closing runs OnClose, which with the default parameter asks
        // for it back.
        return CloseWithoutAnim();
    }
    param = *given;
    const CardCollectionBinderCard* row =
        CardCollectionConfig::TryGetBinderCard(param.BinderId, param.CardId);
    // A card without a config row is shown with one star. It has just been gained, hence the new
    // mark.
    cardFace->Refresh(param.BinderId, param.CardId, row ? row->CardStar : 1, true);
    StartCoroutine(Play());
}

rt::Routine Win_CardCollectionWildCardTransform::Play() {
    co_await rt::Seconds(PlayWildcardClip(*director, "wildcard_change", SoundID::ui_card_universal_change));
    rt::Object& node = cardCollectionNode->Owner();
    node.SetActive(true);
    // Starts at nothing, so that the node grows into sight while the card is already on its way.
    node.Place().SetLocalScale({});
    rt::ScaleTo(node, 1, claimNodeDuration).SetEase(rt::Ease::OutBack);
    // The card shall end at a share of the node's height: a node of 200, a share of 0.8 and a card
    // of 400 give 0.4. The lower bound keeps the scale above zero.
    const float fit = std::max(0.01f, cardCollectionNode->Size().y * claimCardFit / card->Size().y);
    rt::MoveWorldTo(card->Owner(), node.Place().Position(), claimFlyDuration).SetEase(rt::Ease::InCubic);
    rt::ScaleTo(card->Owner(), fit, claimFlyDuration).SetEase(rt::Ease::InCubic);
    // Waits for the flight; the growing of the node runs beside it with its own duration.
    co_await rt::Seconds(claimFlyDuration);
    // Hidden on arrival, so that the card seems to go into the node before that shrinks away.
    ui::Show(card, false);
    SoundEffect::Instance().Play(SoundID::ui_card_open_5_new_card_collect);
    rt::ScaleTo(node, 0, claimNodeDuration).SetEase(rt::Ease::InCubic);
    co_await rt::Seconds(claimNodeDuration);
    CloseWithoutAnim();
}

void Win_CardCollectionWildCardTransform::OnClose() {
    WindowBase::OnClose();
    ReportOrRestoreBanner(param.OnFinished, "wildcard_use_close");
}
