/*
 * Runs the jigsaw window from its opening to the last piece. Opening draws the picture at the coin
 * count last recorded; then a coroutine counts waiting coins in up to the next step, flies the
 * piece in and pays its badge, cards or chest. Once the prize is dismissed, `CountOn` redraws and
 * starts the next round, until a round falls short of its step or the ladder is complete.
 * `animaing` locks the window during a round. The coins are read afresh from the save, while
 * `steps` keeps the list from the opening.
 */
#include "game/events/jigsaw/Win_JigsawActivity.h"

#include <algorithm>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/collection/JigsawEvent.h"
#include "game/avatar/collection/TourChestManager.h"
#include "game/events/CareerOverText.h"
#include "game/events/WindowID.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/net/save/EasySave.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/images/UI_Confetti.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Canvas.h"

namespace {

int LastJigsawRewardForLog() {
    return TourChestManager::Instance().GetLastBonusIdForLog(true, false);
}

/// The item that the bag of a piece will give pieces of; 0 when it will give tickets. Plain bags take their
/// items in turn.
int PreviewOfPiece(const BonusLadder& steps, size_t piece) {
    // An Id of -7 stands for item 7, previewed unless it is already unlocked. An Id of -1 marks a
    // plain bag, whose item is worked out below.
    if (const int item = -steps[piece].Id; item != 1)
        return AvatarManager::Instance().IsItemUnLocked(item, false) ? 0 : item;
    const int coins = Ladder::Jigsaw().Collected();
    // Counts the plain bags before this one that the collected coins do not yet cover. With plain
    // bags at 10, 20 and 30 and 12 coins collected, the third bag has one ahead of it.
    const auto skipCount =
        std::count_if(steps.begin(), steps.begin() + static_cast<std::ptrdiff_t>(piece),
                      [=](const auto& step) { return step.Id == -1 && coins < step.Progress; });
    TourChestManager& chests = TourChestManager::Instance();
    const TourChestManager::Offer offer = chests.IsChestAvailable(
        1, false, 0, chests.GetConfig(1, ChestType::ActivityBasic), static_cast<int>(skipCount));
    return offer.items.empty() ? 0 : offer.items.front().Id;
}

}   // namespace

void Win_JigsawActivity::Describe(rt::Fields<Win_JigsawActivity>& saved) {
    using Self = Win_JigsawActivity;
    saved("closeBtn", &Self::closeBtn);
    saved("continueBtn", &Self::continueBtn);
    saved("endBtn", &Self::endBtn);
    saved("infoBtn", &Self::infoBtn);
    saved("desc", &Self::desc);
    saved("jigsaws", &Self::jigsaws);
    saved("winningStreaks", &Self::winningStreaks);
    saved("badge", &Self::badge);
    saved("bg", &Self::bg);
    saved("fullPicture", &Self::fullPicture);
    saved("lightAnim", &Self::lightAnim);
    saved("detail", &Self::detail);
    saved("detailItem", &Self::detailItem);
    saved("detailTicket", &Self::detailTicket);
}

void Win_JigsawActivity::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    start = TryParameterAs<rt::Delegate<>>(parameter).value_or(rt::Delegate<>());
    for (const auto& button : {closeBtn, endBtn}) button->Clicked.Add({this, [this] { Leave(false); }});
    continueBtn->Clicked.Add({this, [this] { Leave(true); }});
    infoBtn->Clicked.Add({this, [this] {
                              HideAllDetails();
                              Common::ViewManager::Instance().OpenWindow(
                                  Common::WindowID::Win_JigsawActivityInfo);
                          }});
    // Comes before the bag clicks are bound, because each handler keeps its index into `jigsaws`.
    // The reversal works on whole rows of three, so the number of pieces must be a multiple of
    // three.
    if (LanguageSetting::IsRightToLeft())   // the picture stays, and fills as one reads
        for (auto row = jigsaws.begin(); row != jigsaws.end(); row += 3) std::reverse(row, row + 3);
    for (size_t piece = 0; piece < jigsaws.size(); ++piece)
        jigsaws[piece]->bonus->Clicked.Add({this, [this, piece] { ToggleDetail(piece); }});

    // First: a term that is over is cleared by this question.
    desc->SetString(!PZ::JigsawEvent::JigsawActivity() ? "jigsaw_detail_desc2"
                    : CareerOverText::IsCareerOver()   ? "jigsaw_detail_desc5"
                                                       : "jigsaw_detail_desc4");
    ShowStreak();
    const Ladder ladder = Ladder::Jigsaw();
    steps = ladder.Steps();
    const int shown = EasySave::GetInt(PZ::JigsawEvent::RecordCoinString, 0);
    RefreshJigsaws(true, ladder.IsComplete() ? ladder.Collected() : shown);
    // Counting also starts when no coins wait but the record lags behind the save: the bar then
    // runs from the recorded number to the collected one, and storing brings the record up to
    // date.
    if (!ladder.IsComplete() && (shown != ladder.Collected() || ladder.Uncollected() != 0))
        StartCoroutine(IncreaseProgress(true));
    StartCoroutine(DelayLogEvent());
}

void Win_JigsawActivity::OnClose() {
    WindowBase::OnClose();
    // Takes back the flag that `RefreshJigsaws` sets, so that it does not outlast the window.
    PZ::GameDataEffective::Now().JigsawActivity = false;
}

void Win_JigsawActivity::Leave(bool confirms) {
    // During a round the coroutine still has coins to store or a prize to pay, so the window
    // cannot be left. The test of `IsOpen` keeps clicks on a closed window from running the
    // delegates again.
    if (animaing || !IsOpen()) return;
    Close();
    if (confirms) confirmAction();
    start();
}

void Win_JigsawActivity::ShowStreak() {
    const PZ::GameDataEffective& context = PZ::GameDataEffective::Now();
    for (size_t place = 0; place < winningStreaks.size(); ++place) {
        rt::Toggle& toggle = *winningStreaks[place];
        toggle.Owner().Find("Text")->Get<rt::UiText>()->SetText(
            rt::Format("×{0}", context.WinningStreakMulitples.at(place)));
        toggle.SetOn(static_cast<int>(place) == context.WinningStreakMulitpleNextIndex());
    }
}

/// A picture with more pieces than its ladder has steps lacks only the first ones.
void Win_JigsawActivity::RefreshJigsaws(bool first, int coins) {
    using State = UI_JigsawPiece::State;
    PZ::GameDataEffective::Now().JigsawActivity = true;   // chests are now looked up as the event's
    const Ladder ladder = Ladder::Jigsaw();
    HideAllDetails();
    for (size_t place = 0; place < jigsaws.size(); ++place) {
        // A place past the end of the ladder gets an empty step, which any coin count reaches, so
        // it is drawn as placed from the start.
        const DailyChallengeBonus step = place < steps.size() ? steps[place] : DailyChallengeBonus{};
        const State state = coins >= step.Progress                          ? State::Placed
                            : step.Progress == ladder.Collecting().Progress ? State::Collecting
                                                                            : State::Waiting;
        // Steps hold running totals, so a piece's own price is the difference to the step before:
        // with steps at 10 and 25, the second piece costs 15.
        const int before = place > 0 && place < steps.size() ? steps[place - 1].Progress : 0;
        jigsaws[place]->Show(step, step.Progress - before, state, !first);
    }
    // The bar needs its stretch and its number now, since `CountTo` later starts from what is
    // shown here.
    CollectingPiece().progress->Show(ladder.NextStretch(), coins);

    // An empty ladder does not count as complete, and the test also keeps `back` away from an
    // empty list.
    const bool isComplete = !steps.empty() && coins >= steps.back().Progress;
    ui::Show(continueBtn, !isComplete && PZ::JigsawEvent::JigsawActivity());
    ui::Show(endBtn, !ui::IsShown(continueBtn));
    ui::Show(ui::ParentOf(winningStreaks.front()), ui::IsShown(continueBtn));
    if (!isComplete) return;
    desc->SetString("jigsaw_detail_desc3");
    StartCoroutine(DelayLightAnim());
}

/// A stripe of light wipes the seams away.
rt::Routine Win_JigsawActivity::DelayLightAnim() {
    ui::Show(lightAnim, true);
    // The stripe ends at the mirrored place: from x = -400 it travels to 400.
    const rt::Vec3 from = lightAnim->Place().LocalPosition();
    rt::MoveTo(*lightAnim, {std::abs(from.x), from.y, 0}, 0.5f).SetEase(rt::Ease::InOutQuad);
    // The stripe takes 0.5 seconds, so the pieces give way to the full picture while the light is
    // still passing.
    co_await rt::Seconds(0.2f);
    ui::Show(fullPicture, true);
    ui::Show(jigsaws, false);
    bg->GetBelow<UI_Confetti>(true)->Play();
}

rt::Routine Win_JigsawActivity::DelayLogEvent() {
    co_await rt::NextFrame();   // the opener sets `openType` after the opening
    EventLog::LogEvent("jigsaw_detail_open1", {{"reward_id", LastJigsawRewardForLog()}, {"type", openType}});
}

// --- Counting

rt::Routine Win_JigsawActivity::IncreaseProgress(bool first) {
    const Ladder ladder = Ladder::Jigsaw();
    const bool isQuick = PZ::ABTest::JigsawSkipAnimation();
    // The opening has already drawn the picture. Later rounds follow a paid step and must redraw,
    // so that the bar moves on to the next piece.
    if (!first) RefreshJigsaws(false, ladder.Collected());
    // This also unlocks the window after the last piece, since the rounds that open a chest or a
    // pack of cards end while it is locked.
    SetAnimating(!ladder.IsComplete());
    if (!animaing) co_return;

    const Ladder::Count count = ladder.NextCount();
    // Taken before anything is stored: afterwards the ladder points at the next step, and this
    // would be the wrong piece.
    UI_JigsawPiece& piece = CollectingPiece();
    if (first) co_await rt::Seconds(isQuick ? 0.5f : 1);
    // Takes 0.4 seconds for each waiting coin, held between 0.4 and 1: two coins take 0.8 seconds,
    // five take 1.
    co_await piece.progress->CountTo(count.target,
                                     std::clamp(0.4f * static_cast<float>(count.gained), 0.4f, 1.f));
    co_await rt::Seconds(isQuick ? 0.1f : 0.3f);
    // Short of the step, all waiting coins move over and the round ends. With 10 collected, 3
    // waiting and the step at 20, 13 are stored and none wait.
    if (!count.reaches) {
        ladder.Store(count);
        SetAnimating(false);
        co_return;
    }

    co_await piece.FlyIn(bg);
    const bool isBadge = count.step.IsBadge();
    // A badge or a pack of cards is stored here. A step without cards, or whose cards could not be
    // given, goes to the chest, whose claim pays it. The early returns keep the window locked
    // until `CountOn` takes over.
    if (isBadge) {
        ladder.GrantBadge(count);
    } else if (!ladder.GrantCards(count)) {
        ladder.OpenChest(Owner(), [this] { CountOn(); });
        co_return;
    } else if (Ladder::OpenCards(Owner(), [this] { CountOn(); })) {
        co_return;
    }
    // Unlocked before the popup, because the next round now waits for a click on its claim button.
    SetAnimating(false);
    badge->Show(isBadge ? Ladder::BadgeSprite(count.step.Id, false) : Ladder::CardSprite(count.step),
                isBadge ? "badge_won" : "cards_won", {this, &Win_JigsawActivity::CountOn});
}

UI_JigsawPiece& Win_JigsawActivity::CollectingPiece() const {
    // If no step has that progress, the index equals the number of steps, and `min` keeps it from
    // passing the last piece.
    const auto step =
        std::ranges::find(steps, Ladder::Jigsaw().Collecting().Progress, &DailyChallengeBonus::Progress);
    return *jigsaws.at(std::min(static_cast<size_t>(step - steps.begin()), jigsaws.size() - 1));
}

void Win_JigsawActivity::SetAnimating(bool value) {
    animaing = value;
    Get<rt::UiGroup>()->isInteractable = !value;
}

// --- What a bag holds

void Win_JigsawActivity::ToggleDetail(size_t piece) {
    if (animaing || piece >= steps.size()) return;
    // A second click on the same bag closes the panel, while a click on another bag fills it anew
    // and moves it there.
    if (detail->IsActive() && detailOf == piece) return HideAllDetails();
    detailOf = piece;
    const int item = PreviewOfPiece(steps, piece);
    const auto cards = Ladder::CardSprite(steps[piece]);
    // Cards come before an item; with neither, the ticket is shown.
    detailItem->SetSprite(cards       ? cards
                          : item != 0 ? AvatarManager::Instance().GetSpriteById(item)
                                      : nullptr);
    ui::Show(detailItem, detailItem->Sprite() != nullptr);
    ui::Show(detailTicket, !detailItem->Sprite());
    rt::UiBox::Of(*detail).SetAnchoredPosition(
        rt::UiBox::Of(*bg).WorldToLocal(jigsaws[piece]->Place().Position()));
    detail->SetActive(true);
    EventLog::LogEvent("jigsaw_reward_view1",
                       {{"reward_id", LastJigsawRewardForLog()}, {"view_id", steps[piece].Id}});
}

void Win_JigsawActivity::HideAllDetails() {
    detail->SetActive(false);
}
