/*
 * Fills the main menu, keeps its changing parts fresh once a second, and leads from its buttons to
 * windows and other scenes. Start draws the career and readies the tabs, then sets off two
 * coroutines: Announce for the windows that come unasked, and EnterGame, which sleeps until the
 * match poster is open. bLoading is what ties it together: LeaveBy and OnStart set it, buttons and
 * polls hold back while it is set, and Update clears it if the menu turns out not to be left after
 * all. _clickEnter marks the part of a match start in which EnterGame is still waiting.
 */
#include "game/online/menu/UI_Start.h"

#include "game/avatar/portrait/ProfilePic.h"
#include "game/career/entries/MapRules.h"
#include "game/career/map/Titles.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/BackKey.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/SceneHelper.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/level/timeline/MainMenuCameraSwitch.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/buffs/BuffSlots.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/GuildSave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/online/WindowID.h"
#include "game/online/guilds/GuildManger.h"
#include "game/online/menu/MenuBags.h"
#include "game/online/menu/UI_MenuBag.h"
#include "game/platform/consent/UmpManager.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/chests/LevelChestManager.h"
#include "game/rewards/chests/Win_ChestTip.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ads/AdsManager.h"
#include "game/ui/Splash.h"
#include "game/ui/controls/LoadClickhint.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/sound/SoundEffect.h"
#include "game/ui/texts/StringID.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Log.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiImage.h"

using Common::ViewManager;
namespace WindowID = Common::WindowID;

// LINK saves each field under its own identifier, so renaming a member here also renames the key
// it is stored by.
void UI_Start::Describe(rt::Fields<UI_Start>& saved) {
#define LINK(field) saved(#field, &UI_Start::field)
    LINK(canvasGroup), LINK(settingButton), LINK(startButton), LINK(lockerRoomButton), LINK(playerInfoBtn);
    LINK(bgBtn), LINK(startLevel), LINK(seasonText), LINK(seasonTitle), LINK(heroName), LINK(starCount);
    LINK(profilePic), LINK(notificationLocker), LINK(noConnection);
    LINK(buffButton), LINK(buffTimeText), LINK(buffIcon), LINK(buffCombo);
    LINK(levelChestUI), LINK(levelChestText);
    LINK(bottomToggles), LINK(bottomTexts), LINK(tabs), LINK(togglesLayout), LINK(toggleMark);
#undef LINK
    saved.Method("GotoGloryJourney", &UI_Start::GotoGloryJourney);
}

// --- Life

void UI_Start::Created() {
    if (PZ::ABTest::ExtraLog()) EventLog::LogEvent("ui_start_start");
    WireButtons();
    rt::Log::Info("Hero name:{0}", PZ::GameData::HeroName());
}

/// Only now are its panels made, and the scenes before it gone.
void UI_Start::Start() {
    ShowCareer();
    SoundEffect::Instance().PlayBGM();
    ServerLink::EnsureConnection();
    // Called once by hand so that buff, chest and connection are right from the start; the
    // schedule only takes over afterwards.
    AutoRefresh();
    Schedule(&UI_Start::AutoRefresh, 1, 1);
    Schedule(&UI_Start::TellOfLostGuild, 1, 1);
    // Must come before OpenAskedTab: SwitchTab merely turns a toggle on, and it is the listener
    // added here that slides the panel in.
    PrepareTabs();
    OpenAskedTab();
    StartCoroutine(Announce());
    // The two limits overlap by one level: at progress 3 the ads are set up and the start button
    // still gets its hint, at 2 there is only the hint, at 4 only the ads.
    if (GameProgress::Progress() > 2) AdsManager::Instance().Init();
    PZ::MapRules::FetchCareerPacks();
    Titles::CheckAchievement();

    // Does nothing yet: it waits for _showMatchInfo, which ShowMatchInfo sets.
    StartCoroutine(EnterGame());
    if (GameProgress::Progress() < 4)
        Owner().GetOrAdd<LoadClickhint>().SetupTarget(*startButton, {}, true, true);
    if (PZ::ABTest::ExtraLog()) EventLog::LogEvent("ui_start");
    Splash::SendStartUpEvent();
}

void UI_Start::Update() {
    // A switch that works takes this menu away, so being here with nothing loading means it did
    // not. _clickEnter is left out because EnterGame may still wait for the match AI after the
    // ground has loaded, which would look just the same.
    if (bLoading && !_clickEnter && !SceneHelper::IsLoading()) {   // that switch has failed
        bLoading = false;
        canvasGroup->blocksRays = true;
    }
    ViewManager& windows = ViewManager::Instance();
    // The back key is asked for last, so a press made while a window is open or a switch is under
    // way is not taken here.
    if (bLoading || windows.WindowCount() > 0 || !Common::TakeBackBelow()) return;
    SoundEffect::Instance().Play(SoundID::tap);
    // Back leads home first; only a second press, on the home tab, offers to leave the game.
    if (currentTab != HomeTab) return SwitchTab(HomeTab);
    windows.OpenWindow(WindowID::Win_ExitGameSimple);
}

void UI_Start::Disabled() {
    ViewManager& windows = ViewManager::Instance();
    // OnStart forbids new windows and EnterGame allows them again. If the menu goes while
    // EnterGame still waits, that line is not reached, and the ban would outlast the menu.
    if (_clickEnter) windows.AllowOpenWindow = true;
    windows.CloseWindow(WindowID::Win_MatchInfo);
    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    // Only a timeline that carries the menu's camera switch is stopped; one that belongs to
    // something else plays on.
    if (const rt::Director* poster = loader.CurrentDirector(); poster && poster->Get<MainMenuCameraSwitch>())
        loader.StopTimeLine(true);   // a loop never ends by itself
}

// --- What it shows

void UI_Start::ShowCareer() {
    const int progress = GameProgress::Progress();
    // The raw progress is compared, as it can lie beyond the last scene; the button then says only
    // "start" instead of a level number.
    if (GameProgress::RawProgress() > PZ::ABTest::MaxSceneId())
        startLevel->SetString("start");
    else
        startLevel->SetString("level_n", {progress});
    if (const PZ::GameData::Season* season = PZ::GameData::GetSeasonByProgress(progress, {})) {
        seasonText->SetString("season_n", {season->Id});
        ui::SetWritten(seasonTitle, PZ::GameData::GetString(season->SeasonTitleStr));
    }
    ui::Show(notificationLocker, rt::Settings::Has("new_avatar_collected"));
    ui::Show(playerInfoBtn, !PZ::GameData::IsRecruit(progress, {}));
    // A recruit has no player button, so stars, name and picture are not worked out for him.
    if (!ui::IsShown(playerInfoBtn)) return;
    starCount->SetText(std::to_string(PZ::Utils::GetAllLevelStarRecordCount()));
    ui::SetWritten(heroName, PZ::GameData::HeroName());
    profilePic->Refresh();
}

/// A match that he has left for want of energy says where he wants to go.
void UI_Start::OpenAskedTab() {
    // The order decides when both flags are set: the shop wins, and the energy flag stays stored
    // for a later visit. A flag is deleted before its tab opens, so it counts once.
    for (const auto& [flag, tab] : {std::pair{"flag_buymedal", ShopTab}, {"flag_getfreeenergy", EnergyTab}}) {
        if (!rt::Settings::Has(flag)) continue;
        rt::Settings::Delete(flag);
        return SwitchTab(tab);
    }
}

// Opens one window for each item that is unlocked but not yet marked as prompted, so several may
// open in one visit. The mark set right after opening keeps an item from being announced again.
static void AnnounceNewItems() {
    const ItemManager& items = ItemManager::Instance();
    if (!items.HasTutorial()) return;
    for (int index = 0; index < ItemManager::Count; ++index) {
        const ItemManager::ItemID item{index};
        if (!items.IsItemUnlockLevel(item) || LocalDataBase::IsItemUnlockPrompted(index)) continue;
        ViewManager::Instance().OpenWindow(WindowID::Win_UnlockItemPrompt, item);
        LocalDataBase::SetItemUnlockPrompted(index);
    }
}

/// A lost career first: while it is offered, all else is about one that may be given up.
rt::Routine UI_Start::Announce() {
    if (SaveOnServer::HasOlderCopyToOffer()) {
        const rt::Ref<Common::WindowBase> offer =
            ViewManager::Instance().OpenWindow(WindowID::Win_AutoSaveFile);
        co_await Common::WindowBase::UntilClosed(offer);
    }
    AnnounceNewItems();
    const auto& next = PZ::GameDataEffective::Now().Scene;
    // Only the exact level counts: with a MinLevel of 20 the window is due when scene 20 is next,
    // not at 21. It is started as a coroutine of its own because it waits for windows to close,
    // and the consent step below would otherwise wait too.
    if (next && next->Id == GuildManger::MinLevel && !GuildSave::GuildUnlockHavePopup())
        StartCoroutine(AnnounceGuilds());
    UmpManager::Instance().Show();
}

/// They open with a season, whose own window comes first.
rt::Routine UI_Start::AnnounceGuilds() {
    // Looks again each frame until no window is left, which includes the item prompts opened just
    // before.
    Common::ViewManager& windows = Common::ViewManager::Instance();
    while (windows.WindowCount() > 0) co_await rt::NextFrame();
    windows.OpenWindow(Common::WindowID::Win_TeamUnlokced,
                       rt::Delegate<>(this, [this] { SwitchTab(TeamTab); }));
}

// Asked every second, so a removal that cannot be told now, because of a window or a switch, is
// told at a later turn.
void UI_Start::TellOfLostGuild() {
    if (!bLoading && ViewManager::Instance().WindowCount() == 0) GuildManger::TellOfRemoval();
}

void UI_Start::AutoRefresh() {
    RefreshBuff();
    const bool isConnected = ServerLink::Connected();
    ui::Show(noConnection, !isConnected);
    // Without a connection the rank toggle cannot be pressed, but currentTab is not changed for a
    // player who is already there.
    bottomToggles[RankTab]->SetInteractable(isConnected);
    RefreshLevelChest();
}

void UI_Start::ActiveBuff(bool active) {
    ui::Show(buffButton, active);
}

void UI_Start::RefreshBuff() {
    BuffManager& buffs = BuffManager::Instance();
    // Not while leaving, or the prompt would open over a menu that is going. SetPrompted follows
    // at once, since this runs again in a second.
    if (!bLoading && buffs.CheckPrompt()) {
        ViewManager::Instance().OpenWindow(WindowID::Win_BuffPrompt);
        buffs.SetPrompted();
    }
    ActiveBuff(buffs.Available());
    // BuffConfig is read only past this check, when there is a buff to describe.
    if (!buffs.Available()) return;
    buffTimeText->SetText(PZ::Utils::FormatRemainingTime(buffs.BuffConfig->End(), false, false));
    ShowWinCombo(buffIcon, buffCombo);
}

void UI_Start::ActiveLevelChest(bool active) {
    ui::Show(levelChestUI, active);
}

void UI_Start::RefreshLevelChest() {
    const auto chest = LevelChestManager::Instance().GetCurrentConfig();
    ActiveLevelChest(chest && !PZ::CurrentMode().IsLegendaryMatch);
    // The button was shown just above only if there is a chest, so this check also guards the uses
    // of chest below.
    if (!ui::IsShown(levelChestUI)) return;
    levelChestText->SetString("reach_level_n", {chest->sceneId});
    // For a chest at scene 20, progress 19 shows it closed and 20 shows it open. OnLevelChest
    // reads this state back through CanOpen instead of working it out anew.
    levelChestUI->SwitchState(GameProgress::Progress() >= chest->sceneId);
}

// --- Buttons

void UI_Start::WireButtons() {
    ui::OnClick(settingButton, this, [this] {
        if (bLoading) return;
        ViewManager::Instance().OpenWindow(WindowID::Win_InGameSetting,
                                           {.parameter = false, .closeOther = true});
    });
    ui::OnClick(startButton, this, &UI_Start::ShowMatchInfo);
    ui::OnClick(lockerRoomButton, this, &UI_Start::OnLockerRoom);
    ui::OnClick(playerInfoBtn, this, &UI_Start::OnPlayerInfoButton);
    ui::OnClick(bgBtn, this, &UI_Start::GotoGloryJourney);
    ui::OnClick(buffButton, this, [] { ViewManager::Instance().OpenWindow(WindowID::Win_BuffDescription); });
    levelChestUI->Get<rt::Button>()->Clicked.Add(this, &UI_Start::OnLevelChest);
}

// Refused while the match poster is open, because EnterGame may then be loading the ground behind
// it. The change has to begin loading at once: Update takes bLoading with nothing loading for a
// failed switch and gives the touches back.
void UI_Start::LeaveBy(const std::function<void()>& change) {
    if (bLoading || ViewManager::Instance().IsWindowOpen(WindowID::Win_MatchInfo)) return;
    bLoading = true;
    canvasGroup->blocksRays = false;
    change();
}

void UI_Start::OnLevelChest() {
    if (!levelChestUI->CanOpen()) {
        ViewManager::Instance().OpenWindow(WindowID::Win_ChestTip,
                                           std::any(Win_ChestTip::ContentType::LevelChest));
        return;
    }
    LeaveBy(MenuBags::OpenMatchBag);
}

void UI_Start::OnLockerRoom() {
    LeaveBy([] { SceneHelper::SwitchToLockerRoom(); });
}

void UI_Start::GotoGloryJourney() {
    LeaveBy(SceneHelper::SwitchToGloryJourney);
}

void UI_Start::OnPlayerInfoButton() {
    if (bLoading) return;
    if (Common::WindowBase* profile = ViewManager::Instance().OpenWindow(WindowID::Win_PlayerInfo))
        profile->OnWindowClose.Add(this, &UI_Start::ShowCareer);   // he may have changed his name
}
