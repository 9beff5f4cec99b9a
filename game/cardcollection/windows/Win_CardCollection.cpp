/*
 * Shows the album as a list of binders with a progress bar and a preview of the round's bonuses,
 * and uses the same window to celebrate a finished round. OnOpen picks the mode: without a
 * celebration parameter RefreshData reads the save and clicks lead on to other windows; with one,
 * PlayAllBindersComplete sets the stage and Celebrate runs the timed steps. specialParam is the
 * shared switch: while it is filled, binder, store and info clicks are refused and the preview is
 * that of the round just ended. FinishPresentation answers the caller, from the end of Celebrate
 * or from OnClose, whichever comes first.
 */
#include "game/cardcollection/windows/Win_CardCollection.h"

#include "game/cardcollection/CardCollectionFlow.h"
#include "game/cardcollection/WindowID.h"
#include "game/cardcollection/rules/CardCollectionAnalytics.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/cardcollection/views/CardLook.h"
#include "game/cardcollection/views/UI_CardCollectionBinderItem.h"
#include "game/cardcollection/windows/ChestFlight.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/effects/CardCollectionBadgeFx.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Text.h"
#include "runtime/tween/Tween.h"

namespace {

// A missing sprite leaves the image as it was, so an earlier picture can stay up; the log names
// the one not found.
void ShowPreview(rt::UiImage& image, const std::string& name) {
    const auto sprite = CardLook::Sprite(name);
    sprite ? image.SetSprite(sprite)
           : rt::Log::Error("{0} bonus preview sprite missing: {1}", CardCollectionConfig::LogTag, name);
}

// The badge is looked up in the bonus row at the round's last node: if a round had 5 nodes, round
// 2 would read row 10. A result of 0 means no row or no badge there, and the caller then leaves
// the centre image alone.
int BadgeOfRound(int round) {
    const int progress = round * CardCollectionManager::BonusNodesPerRound;
    const CardCollectionBonus* row = CardCollectionConfig::GetBonus(progress);
    if (row && row->Badge > 0) return row->Badge;
    rt::Log::Error("{0} bonus preview: row {1} has no badge", CardCollectionConfig::LogTag, progress);
    return 0;
}

}   // namespace

// Of the celebration's timings and scales just allCompleteFlyScale is listed, so the durations
// keep the values given in the header.
void Win_CardCollection::Describe(rt::Fields<Win_CardCollection>& saved) {
    using Self = Win_CardCollection;
    saved("closeBtn", &Self::closeBtn);
    saved("storeBtn", &Self::storeBtn);
    saved("infoBtn", &Self::infoBtn);
    saved("storeNotification", &Self::storeNotification);
    saved("content", &Self::content);
    saved("binderItemTemplate", &Self::binderItemTemplate);
    saved("progressBonusChest", &Self::progressBonusChest);
    saved("inputBlocker", &Self::inputBlocker);
    saved("progressSlider", &Self::progressSlider);
    saved("progressText", &Self::progressText);
    saved("starCountText", &Self::starCountText);
    saved("title", &Self::title);
    saved("imgBonusLeft", &Self::imgBonusLeft);
    saved("imgBonusCenter", &Self::imgBonusCenter);
    saved("imgBonusRight", &Self::imgBonusRight);
    saved("binderScroll", &Self::binderScroll);
    saved("allCompleteFullEffect", &Self::allCompleteFullEffect);
    saved("allCompleteGlowEffect", &Self::allCompleteGlowEffect);
    saved("allCompleteFlyScale", &Self::allCompleteFlyScale);
}

void Win_CardCollection::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    // Read before MayOpen, which lets a celebration through where it refuses a plain opening. It
    // is also what OnClose needs to answer the caller if the opening is refused.
    specialParam = TryParameterAs<CardCollectionAllCompleteParam>(parameter);
    Win_HighlightBanner::HideBanner();
    if (!MayOpen()) return CloseWithoutAnim();
    CloseOnClick(closeBtn);
    ui::OnClick(storeBtn, this, &Win_CardCollection::OnStoreClicked);
    ui::OnClick(infoBtn, this, &Win_CardCollection::OnInfoClicked);
    title->SetString(CardLook::ThemedId("_collection"));
    BuildBinderList();
    // The parameter is taken out of specialParam first, because PlayAllBindersComplete takes a
    // filled one to mean that a celebration is already running and would turn this one away.
    specialParam ? PlayAllBindersComplete(*std::exchange(specialParam, {})) : RefreshData();
}

// Each refusal logs its own reason. A closed activity stops a plain opening, but a round that has
// ended may still be celebrated.
bool Win_CardCollection::MayOpen() const {
    if (PZ::ABTest::CardCollectionEventId() < 1)
        rt::Log::Error("[CardCollection] Win_CardCollection opened with invalid event id");
    else if (!CardCollectionConfig::Loaded())
        rt::Log::Error("[CardCollection] Win_CardCollection opened before config loaded");
    else if (CardCollectionManager::EnsureSaveReady() && CardCollectionManager::IsCardCollectionClosed() &&
             !specialParam)
        rt::Log::Warning("[CardCollection] Win_CardCollection ignored: activity closed");
    else
        return true;
    return false;
}

/// It is back from behind another scene.
void Win_CardCollection::Enabled() {
    // The list stays empty until BuildBinderList has run, so a window that is not built yet, or
    // was refused by MayOpen, skips the refresh.
    if (items.empty()) return;
    Win_HighlightBanner::HideBanner();
    RefreshData();
    for (const auto& item : items) item->RefreshCover();
}

void Win_CardCollection::OnClose() {
    // Stops Celebrate first, so that none of its later steps runs on a closed window. The caller
    // still gets its answer from FinishPresentation below.
    StopAllCoroutines();
    WindowBase::OnClose();
    CardCollectionFlow::RestoreBannerIfNoCardWindow("card_collection_close");
    FinishPresentation();
}

void Win_CardCollection::BuildBinderList() {
    for (const int id : CardCollectionConfig::BinderIds()) {
        rt::Object& copy = binderItemTemplate->Copy(*content);
        copy.SetName("Binder" + rt::ToText(id));
        copy.SetActive(true);
        // The handler stays wired during a celebration too; OnBinderClicked asks TakesClicks each
        // time instead.
        items.emplace_back(copy.Get<UI_CardCollectionBinderItem>())->Bind(id, [this](int binderId) {
            OnBinderClicked(binderId);
        });
    }
    if (items.empty())
        rt::Log::Error("[CardCollection] no binder config for event {0}",
                       CardCollectionConfig::CurrentEventId());
    rt::Layout::RebuildNow(*content);
}

// --- What it shows

void Win_CardCollection::RefreshData() {
    // The total is counted anew on each refresh and kept in the member, since ShowProgress and
    // Celebrate read it later.
    int collected = totalCardCount = 0;
    for (const auto& item : items) {
        collected += CardCollectionSave::CollectedCount(item->BinderId());
        totalCardCount += CardCollectionConfig::GetBinderCardCount(item->BinderId());
        item->RefreshProgress();
        item->SetBonusChestVisible(!CardCollectionManager::IsCurrentRoundStartExhausted());
    }
    // With no cards configured both counts are 0, and the max turns 0 / 0 into 0 / 1, an empty
    // bar.
    ShowProgress(collected, float(collected) / std::max(totalCardCount, 1));
    const int stars = CardCollectionSave::StarBalance();
    starCountText->SetText(rt::ToText(stars));
    // Needs both the saved flag and enough stars: if MinStoreBagStars were 50, a balance of 40
    // would keep it dark even with the flag set.
    ui::Show(storeNotification,
             CardCollectionSave::StoreNotification() && stars >= CardCollectionConfig::MinStoreBagStars());
    RefreshBonusPreview();
}

void Win_CardCollection::ShowProgress(int collected, float share) {
    progressText->SetText(CardLook::Share(collected, totalCardCount));
    progressSlider->SetValue(share);
}

/// The first two rounds end with a badge.
void Win_CardCollection::RefreshBonusPreview() {
    // If the save says 2 during a celebration, this gives 1: bonus_1, the badge of round 1,
    // bonus_2. Round 2 shows bonus_basic, its badge and the hero; from round 3 on, the hero moves
    // to the centre and the right image goes.
    const int round =
        std::max(1, CardCollectionSave::Round() - (specialParam ? 1 : 0));   // the save is in the next one
    // Each refresh in the first two rounds may create a new badge view, so the old one must go
    // first or they would pile up on the centre image.
    if (bonusBadgeView) std::exchange(bonusBadgeView, {})->Destroy();
    imgBonusCenter->SetEnabled(true);
    ShowPreview(*imgBonusLeft, round == 1 ? "bonus_1" : "bonus_basic");
    ui::Show(imgBonusRight, round < 3);
    if (round >= 3) return ShowPreview(*imgBonusCenter, BonusHeroSprite);
    ShowPreview(*imgBonusRight, round == 1 ? "bonus_2" : BonusHeroSprite);
    if (const int badge = BadgeOfRound(round)) {
        ShowPreview(*imgBonusCenter, "badge" + rt::ToText(badge));
        bonusBadgeView = CardCollectionBadgeFx::InstantiateBadge(badge, *imgBonusCenter);
    }
}

// --- Where it leads

bool Win_CardCollection::TakesClicks() const {
    // specialParam stays filled after the celebration has reported its end, so the window does not
    // take clicks again before it closes.
    return !specialParam && !CardCollectionManager::IsCardCollectionClosed();
}

void Win_CardCollection::OnBinderClicked(int binderId) {
    if (!TakesClicks()) return;
    if (auto* binder = Common::ViewManager::Instance().OpenWindow(
            Common::WindowID::Win_CardCollectionBinderDetail, std::any(binderId)))
        binder->OnWindowClose.Add(this, &Win_CardCollection::RefreshData);
}

void Win_CardCollection::OnStoreClicked() {
    if (!TakesClicks()) return;
    auto* store = Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_CardCollectionStarStore);
    if (!store) return;
    CardCollectionAnalytics::LogStoreEntryClick();
    // Reached just when the store did open. The flag is cleared in the save as well, or the next
    // RefreshData could light the mark again.
    CardCollectionSave::SetStoreNotification(false);
    ui::Show(storeNotification, false);
    // A celebration may have begun while the store was open; a refresh then would overwrite the
    // progress bar it is animating.
    store->OnWindowClose.Add({this, [this] {
                                  if (!specialParam) RefreshData();
                              }});
}

void Win_CardCollection::OnInfoClicked() {
    if (TakesClicks()) Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_CardCollectionInfo);
}

// --- The end of a round

void Win_CardCollection::PlayAllBindersComplete(CardCollectionAllCompleteParam param) {
    if (specialParam) return rt::Log::Warning("[CardCollection] all complete presentation already playing");
    // Filled before RefreshData, because RefreshBonusPreview goes back one round when it finds it
    // set.
    specialParam = std::move(param);
    Win_HighlightBanner::HideBanner();
    RefreshData();
    // These steps follow RefreshData since they replace what it took from the save: the binders
    // show as complete, and the bar starts empty for Celebrate to fill.
    for (const auto& item : items) item->SetCompletedForDisplay();
    ui::Show(std::vector{closeBtn, storeBtn, infoBtn}, false);
    ui::Show(inputBlocker, true);
    ShowProgress(0, 0);
    StartCoroutine(Celebrate());
}

// The tweens are started and not awaited, so each is followed by a wait of the same length. With
// the header's durations the whole takes 3.98 seconds, or 3.43 when no scrolling is needed.
rt::Routine Win_CardCollection::Celebrate() {
    co_await rt::Seconds(allCompleteOpenDelay);
    // Scrolls to the top just when the list is taller than its window; the extra 1 keeps a
    // rounding difference from costing a pointless wait.
    if (binderScroll->content->Size().y > binderScroll->window->Size().y + 1) {
        rt::AnimateNumber(this, binderScroll->Position().y, 0, allCompleteScrollDuration, [this](float y) {
            binderScroll->SetPosition({0, y});
        }).SetEase(rt::Ease::InOutQuad);
        co_await rt::Seconds(allCompleteScrollDuration);
    }
    co_await rt::Seconds(allCompleteScrollHold);
    rt::AnimateNumber(this, 0, 1, allCompleteProgressDuration, [this](float share) {
        // The count follows the bar: with 40 cards, a share of 0.25 shows 10 of 40.
        ShowProgress(rt::RoundToInt(totalCardCount * share), share);
    }).SetEase(rt::Ease::Linear);
    co_await rt::Seconds(allCompleteProgressDuration);
    GameEffectPool::Instance().PlayOnce(allCompleteFullEffect, *progressBonusChest);
    SoundEffect::Instance().Play(SoundID::BonusAquire);
    SoundEffect::Instance().MiddleVibrate();
    co_await rt::Seconds(allCompleteFullHold);
    // The blocker has been shown since the start; its opacity is set here, as the chest sets off
    // towards the blocker's position.
    inputBlocker->Get<rt::UiImage>()->SetAlpha(0.78f);
    FlyBonusChest(*progressBonusChest, Owner(), inputBlocker->Place().Position(), allCompleteFlyScale,
                  allCompleteFlyDuration, allCompleteGlowEffect);
    co_await rt::Seconds(allCompleteFlyDuration + allCompleteEndDelay);
    FinishPresentation();
}

// The callback is moved out before it is called, so a second call finds it empty, even if the
// callback itself closes the window and OnClose comes back here. The window is not closed here.
void Win_CardCollection::FinishPresentation() {
    if (!specialParam) return;
    if (const auto finished = std::exchange(specialParam->OnFinished, {})) finished();
}
