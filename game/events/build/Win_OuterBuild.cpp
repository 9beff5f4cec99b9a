/*
 * Runs the main window of the building event, where points buy levels and the finished set pays a
 * chest. OnBuyCard asks OuterBuildManager for the upgrade, and ShowPurchase then plays it out over
 * several frames. When the last running purchase has ended, OpenCompletionRewardChest checks
 * whether the chest is due. The same check runs at opening, so a chest that wasn't claimed is
 * offered again. The window has its own music and keeps the banner hidden while it is open.
 */
#include "game/events/build/Win_OuterBuild.h"

#include "game/events/WindowID.h"
#include "game/events/build/UI_OuterBuildBuilding.h"
#include "game/events/build/UI_OuterBuildCard.h"
#include "game/events/build/UI_OuterBuildMultipleBar.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/level/events/EventFlags.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"

void Win_OuterBuild::Describe(rt::Fields<Win_OuterBuild>& saved) {
    using Self = Win_OuterBuild;
    saved.Inherit<EventScreen>();
    saved("helpBtn", &Self::helpBtn);
    saved("showChestInfoBtn", &Self::showChestInfoBtn);
    saved("chestInfoBtn", &Self::chestInfoBtn);
    saved("pointsInfoBtn", &Self::pointsInfoBtn);
    saved("txtPoints", &Self::txtPoints);
    saved("cards", &Self::cards);
    saved("multipleBar", &Self::multipleBar);
    saved("chestAwardImage", &Self::chestAwardImage);
    saved("buildAllComplete", &Self::buildAllComplete);
    saved("sceneRoot", &Self::sceneRoot);
}

void Win_OuterBuild::OnOpen(const std::any& parameter) {
    EventScreen::OnOpen(parameter);
    Win_HighlightBanner::HideBanner();
    SoundEffect& sounds = SoundEffect::Instance();
    // Remembers the music only if it isn't already this window's own; otherwise OnClose would
    // bring back the building music.
    if (sounds.CurrentBgSound != SoundID::mus_build) prevBgSound = sounds.CurrentBgSound;
    sounds.Play(SoundID::mus_build, {.loop = true, .isBg = true});

    helpBtn->Clicked.Add(
        this, [] { Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_OuterBuildInfo); });
    // The button toggles its note: a second tap passes null, which hides both notes.
    showChestInfoBtn->Clicked.Add(
        this, [this] { ShowNote(ui::IsShown(chestInfoBtn) ? nullptr : chestInfoBtn.Get()); });
    for (const auto& note : {chestInfoBtn, pointsInfoBtn})
        note->Clicked.Add(this, [this] { ShowNote(nullptr); });
    CountDown(PZ::EventFlags::OuterBuildRemain);
    ShowItem(chestAwardImage, OuterBuildManager::Instance().RewardAvatarId());
    for (auto* building : sceneRoot->AllBelow<UI_OuterBuildBuilding>(true)) building->Refresh();
    RefreshCards(true);
    RefreshInfo();
    RefreshMultipleBar();
    // Comes last, because it may leave for the chest screen and hide this window.
    OpenCompletionRewardChest();
}

void Win_OuterBuild::OnClose() {
    Win_HighlightBanner::ShowBanner("outer_build_close");
    SoundEffect& sounds = SoundEffect::Instance();
    // Leaves the music alone if something else has replaced it meanwhile.
    if (sounds.CurrentBgSound == SoundID::mus_build) sounds.Play(prevBgSound, {.loop = true, .isBg = true});
    EventScreen::OnClose();
}

bool Win_OuterBuild::IsDone() const {
    return OuterBuildManager::Instance().IsAllBuildingsMaxed();
}

void Win_OuterBuild::RefreshInfo() {
    txtPoints->SetText(std::to_string(OuterBuildManager::GetCurrentPoints()));
    // A busy card is skipped, since SetBuildingId will redraw its price once the purchase has been
    // shown.
    for (const auto& card : cards)
        if (!card->isBusy) card->RefreshPrice();
}

void Win_OuterBuild::RefreshCards(bool playAppear) {
    OuterBuildManager& build = OuterBuildManager::Instance();
    const bool isDone = build.IsAllBuildingsMaxed();
    ui::Show(buildAllComplete, isDone);
    ui::Show(showChestInfoBtn, !build.HasClaimedReward());
    ShowNote(nullptr);
    ui::Show(cards, false);
    // Stops at the shorter of the two lists, so spare cards stay hidden. When all is built, no
    // card shows.
    for (size_t slot = 0; !isDone && slot < std::min(cards.size(), build.Buildings().size()); ++slot) {
        UI_OuterBuildCard& card = *cards[slot];
        card.SetBuildingId(build.Buildings()[slot].BuildingId);
        // Set again at each refresh. The id is ignored because the card itself is needed for its
        // animation.
        card.OnBuy = [this, &card](int) { OnBuyCard(card); };
        if (playAppear) card.PlayState(UI_OuterBuildCard::AnimAppear);
    }
}

/// It marks the factor that the next win would bring.
void Win_OuterBuild::RefreshMultipleBar() {
    OuterBuildManager& build = OuterBuildManager::Instance();
    ui::Show(multipleBar, !build.IsAllBuildingsMaxed() && !build.Multipliers().empty());
    // After 2 wins in a row it marks the tier for 3.
    multipleBar->SetMultipliers(build.Multipliers(), build.WinningStreak() + 1);
}

void Win_OuterBuild::OnBuyCard(UI_OuterBuildCard& card) {
    SoundEffect& sounds = SoundEffect::Instance();
    // A refusal changes nothing here but the signs of it: the sound, the shake of the card and the
    // note on how to get points.
    if (!OuterBuildManager::Instance().UpgradeBuilding(card.BuildingId())) {
        sounds.Play(SoundID::ui_click_error);
        card.PlayState(UI_OuterBuildCard::AnimFail);
        return ShowNote(pointsInfoBtn.Get());
    }
    ShowNote(nullptr);
    sounds.Play(SoundID::ui_build_card_click_done);
    sounds.Play(SoundID::ui_build_done);
    StartCoroutine(ShowPurchase(card));
    // The purchase spent points, so the other cards may no longer be affordable.
    RefreshInfo();
}

void Win_OuterBuild::ShowNote(const rt::Button* wanted) {
    // At most one note is open, since showing one hides the other.
    for (const auto& note : {chestInfoBtn, pointsInfoBtn}) ui::Show(note, note.Get() == wanted);
}

// The card comes by value, so that the routine holds its own reference across the waits.
rt::Routine Win_OuterBuild::ShowPurchase(rt::Ref<UI_OuterBuildCard> card) {
    // Purchases on different cards can overlap. With two running, the first to end brings the
    // count from 2 to 1 and the second to 0, and that one opens the chest.
    ++playingUpgradeAnimCount;
    card->isBusy = true;
    const int buildingId = card->BuildingId();
    float rising = 0;
    for (auto* building : sceneRoot->AllBelow<UI_OuterBuildBuilding>())
        if (building->BuildingId() == buildingId) rising = building->PlayBuildEffect();

    co_await rt::Seconds(card->PlayState(UI_OuterBuildCard::AnimSuccess));
    // A card with another level to offer leaves and comes back with it. A finished one stays in
    // place and just gets its complete mark.
    if (OuterBuildManager::Instance().GetNextLevelConfig(buildingId)) {
        co_await rt::Seconds(card->PlayState(UI_OuterBuildCard::AnimDisappear));
        card->PlayState(UI_OuterBuildCard::AnimAppear);
    }
    card->SetBuildingId(buildingId);
    // Freed before the wait for the building, so the player can go on buying while it still rises.
    card->isBusy = false;
    co_await rt::Seconds(rising);
    if (--playingUpgradeAnimCount == 0) OpenCompletionRewardChest();
}

/// By the buildings, not by the mark of the scene: that one lapses when the next scene is served.
void Win_OuterBuild::OpenCompletionRewardChest() {
    OuterBuildManager& build = OuterBuildManager::Instance();
    // The window may have been closed during the waits, and the reward must be paid just once.
    if (!IsOpen() || !build.IsAllBuildingsMaxed() || build.HasClaimedReward()) return;
    OpenChest({.sceneId = build.CurrentSceneId(),
               .type = ChestType::OuterBuild,
               .noteClaimed = OuterBuildManager::MarkRewardClaimed,
               .afterwards =
                   [this] {
                       if (!OuterBuildManager::Instance().HasClaimedReward())
                           return Close();   // his time was up, and the map has cleared it
                       RefreshMultipleBar();
                       RefreshCards(false);
                       // Hidden again by hand, as the chest screen is told not to restore the
                       // banner. OnClose shows it.
                       Win_HighlightBanner::HideBanner();
                   },
               .restoresBanner = false});
}
