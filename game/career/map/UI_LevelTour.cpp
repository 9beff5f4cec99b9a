/*
 * Runs the life of the career map: listeners are hooked up once, and each time it is enabled the
 * player's panel, pitches, entries and buttons are set up again. Update then watches every frame
 * for failed steps and the back key, and renews counters and entries about twice a second. Before
 * a change of scene isLeaving is set, which makes IsHome false and so silences the callbacks of
 * windows that close on the way out. Touches are held back separately, through the ray flag of
 * variableCanvas.
 */
#include "game/career/map/UI_LevelTour.h"

#include "game/avatar/portrait/ProfilePic.h"
#include "game/career/WindowID.h"
#include "game/career/entries/MapFeatures.h"
#include "game/career/map/Titles.h"
#include "game/career/transfer/UI_Transfer.h"
#include "game/foundation/DeviceUtil.h"
#include "game/foundation/GameStatus.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/Guarded.h"
#include "game/foundation/loading/RemoteAssets.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/BackKey.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/level/CareerRewards.h"
#include "game/level/SceneHelper.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/platform/consent/UmpManager.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/RemoteFill.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/ads/StadiumAdsSwitch.h"
#include "game/ui/Splash.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "game/ui/dialogs/Win_MessageBox.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/assets/Bundle.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Profile.h"
#include "runtime/scene/Fields.h"

namespace PZ {

using Common::ViewManager;
namespace WindowID = Common::WindowID;

void UI_LevelTour::Describe(rt::Fields<UI_LevelTour>& saved) {
// The field's own name becomes the name it is saved under, so renaming a field here also changes
// what the saved scene must contain.
#define LINK(field) saved(#field, &UI_LevelTour::field)
    LINK(variableCanvas), LINK(scrollRect), LINK(content), LINK(lockedPitch), LINK(tourClouds), LINK(roadEnd);
    LINK(lockedText), LINK(lockedNumber), LINK(celebration), LINK(celebrations), LINK(snowing), LINK(UAV);
    LINK(cloudsNumber), LINK(UAVBody), LINK(props), LINK(focusHeight);
    LINK(star), LINK(heroName), LINK(profilePic), LINK(notificationCollection), LINK(notificationLocker);
    LINK(playerInfoBtn), LINK(lockerRoomBtn), LINK(settingBtn), LINK(clearSaveButton);
    LINK(refreshRemoteConfigBtn), LINK(currentLevelBtn), LINK(promoteBtn), LINK(subpackageRemindBtn);
    LINK(rewindTicket), LINK(rewindTicketCount), LINK(rewindTicketAdd), LINK(rewindTicketNewBtn);
    LINK(rewindTicketNewCount), LINK(freeRewindBtn), LINK(freeRewindCount), LINK(freeRewindOffline),
        LINK(tips);
    LINK(dailyChallengeBtns), LINK(instanceBtn), LINK(jigsawActivityBtn), LINK(minigameBtn);
    LINK(outerBuildBtn), LINK(pvpBtn), LINK(cardCollectionBtn), LINK(seasonAwardBtn),
        LINK(TransferTargetsBtn);
    LINK(TransferTargetsGuideMask), LINK(uiTransfer), LINK(coinFlight);
#undef LINK
}

// Lives apart from the component, so other screens can set a prize return or read a flag while no
// map exists.
UI_LevelTour::SharedState& UI_LevelTour::Shared() {
    static rt::Static<SharedState> state;
    return *state;
}

bool UI_LevelTour::IsDeveloper() {
    return LocalDataBase::Data().cheated();
}

// --- Life

void UI_LevelTour::Created() {
    ServerLink::EnsureConnection();
    // RefreshHonourMark is static and has no component to ask, so it finds the mark through the
    // shared state.
    Shared().notificationCollection = notificationCollection;
    // 0 means that no login date was ever written; a date that is already there stays.
    if (EasySave::GetInt(saveKey::lastLoginDate, 0) == 0)
        EasySave::SetInt(saveKey::lastLoginDate, PlayerSetting::GetCurrentDate());
    Utils::RefreshMeetLegendRecord();   // these take over the records of very old versions
    Utils::GetAllHeroGoalRecordCount();
    Utils::GetAllHeroAssistRecordCount();

    scrollRect->Moved.Add(this, &UI_LevelTour::OnRefresh);
    // The text is taken from GameData::HeroName(), as in RefreshPlayerPanel, and not from the
    // argument, so both places write the same name.
    GameData::OnHeroNameChanged().Add(
        {this, [this](const std::string&) { ui::SetWritten(heroName, GameData::HeroName()); }});
    ui::OnClick(playerInfoBtn, this, &UI_LevelTour::OnPlayerInfo);
    ui::OnClick(lockerRoomBtn, this, &UI_LevelTour::OnLockerRoom);
    ui::OnClick(clearSaveButton, this, &UI_LevelTour::OnClearSave);
    ui::OnClick(refreshRemoteConfigBtn, this, &UI_LevelTour::OnRefreshRemoteConfig);
    ui::OnClick(currentLevelBtn, this, &UI_LevelTour::OnCurrentLevel);
    ui::OnClick(settingBtn, this,
                [this] { Pop(WindowID::Win_InGameSettingSimple, {.parameter = false, .closeOther = true}); });
    ui::OnClick(rewindTicket, this, &UI_LevelTour::OnTickets);
    ui::OnClick(rewindTicketNewBtn, this, &UI_LevelTour::TellOfTickets);
    freeRewindBtn->Clicked().Add(this, &UI_LevelTour::OnFreeRewind);
    promoteBtn->Clicked().Add(this, &UI_LevelTour::OnPromote);
    // While the loading sign shows, the download is already running and a tap opens nothing.
    subpackageRemindBtn->Clicked().Add(this, [this] {
        if (!ui::IsShown(subpackageRemindBtn->loading)) Pop(WindowID::Win_Subpackege);
    });
    WireEntries();
    rt::Log::Info("refresh jigsaw start: {0}", MapFeatures::Now().jigsaw.isOpen() ? "True" : "False");
}

void UI_LevelTour::Start() {
    Splash::SendStartUpEvent();
}

// Every return passes through here, so marks left by the last visit are reset before anything
// reads them. The pitches are prepared before Arrive, which needs them to find its place on the
// strip.
void UI_LevelTour::Enabled() {
    enteredOn = Utils::Today();
    FollowTheMonth();
    isLeaving = false;
    transferOver = true;
    GameStatus::SetCurrentState(GameStatus::Status::LevelTour);
    Get<rt::Canvas>()->FitScreen();
    RefreshPlayerPanel();
    PreparePitches();
    Arrive();
    rt::Settings::Delete("flag_back_from_locker");   // the points have read it

    // Below a progress of 3 the map does not start the ads.
    if (GameProgress::Progress() >= 3) AdsManager::Instance().Init();
    StadiumAdsSwitch::Instance().UpdateCameraRef(ViewManager::Instance().UICamera.Get());
    SetUpRewinds();
    CheckSubpackageRemindBtn();
    RequestPacks();
    RefreshPromotion();
    Common::Guarded([this] { SetUpEntries(); });
    (void)GameDataEffective::SetupForSeason(
        GameProgress::Progress());   // behind the entries, which try others
    Titles::CheckAchievement();
}

void UI_LevelTour::Update() {
    // A switch that works is loading by the next frame. If none is, the player is still on the
    // map, and the check below can then release the touches in this same frame.
    if (!SceneHelper::IsLoading()) isLeaving = false;   // that switch has failed
    // Blocked touches are legitimate only while the flow runs or a scene change is on its way.
    // Without either, nothing else would give the input back.
    if (!TakesInput() && !flow && !isLeaving) {   // a step has failed; the game goes on without the rest
        transferOver = true;
        SetBlocked(false);
    }
    // TakeBackBelow stands last on purpose: it is asked only when no window is open and the map is
    // free to answer, so a press meant for something else is not taken here.
    if (ViewManager::Instance().WindowCount() == 0 && transferOver && IsHome() && Common::TakeBackBelow()) {
        ViewManager::Instance().OpenWindow(WindowID::Win_ExitGameSimple);
        SoundEffect::Instance().Play(SoundID::tap);
    }
    FlyDrone();
    // The timer goes back to 0 rather than down by 0.5, so a long frame leads to one refresh and
    // not to several in a row.
    if ((timer += rt::Clock::DeltaTime()) > 0.5f) {
        timer = 0;
        // Only buttons that are shown are checked again; a hidden one stays hidden until Enabled
        // sets it up.
        if (freeRewindBtn->IsShown()) RefreshFreeRewind();
        if (subpackageRemindBtn->IsShown()) CheckSubpackageRemindBtn();
        rewindTicketCount->SetText(std::to_string(RewindCoinData::Count()));
        rewindTicketNewCount->SetText(rewindTicketCount->Text());
        for (const auto& entry : entries) entry->Refresh();
        if (enteredOn != Utils::Today()) EnterAnew();
    }
    if ((effectTimer += rt::Clock::DeltaTime()) > 10) {
        effectTimer = 0;
        PlayTourPitchEffects();
    }
}

/// Events begin and end at midnight, also while the map is left open. He comes back to it as from a match.
void UI_LevelTour::EnterAnew() {
    // Giving up here loses nothing: enteredOn keeps the old date until Enabled runs, so Update
    // tries again about every half second until the flow has ended and the windows are closed.
    if (flow || !IsHome() || ViewManager::Instance().WindowCount() > 0) return;
    // Off and on again sends the map through Disabled and Enabled, the same way as a real return.
    SetEnabled(false);
    SetEnabled(true);
}

void UI_LevelTour::Disabled() {
    GameStatus::SetCurrentState(GameStatus::Status::Others);
    showingHint = false;
}

/// Touches pass it by. Its buttons keep their look.
void UI_LevelTour::SetBlocked(bool blocked) {
    variableCanvas->blocksRays = !blocked;
}

// Callbacks that come late ask this before they act, since the map may be hidden or about to be
// replaced by then.
bool UI_LevelTour::IsHome() const {
    return IsActiveAndEnabled() && !isLeaving;
}

void UI_LevelTour::StartMatch() {
    // Set before the posters close: their close callbacks from AfterClose ask IsHome, and would
    // otherwise carry on with the map's next step while the match loads.
    isLeaving = true;
    for (const char* poster : {Win_MatchInfo, WindowID::Win_BonusItemPrompt})
        ViewManager::Instance().CloseWindow(poster, false);
    SceneHelper::StartMatch();
}

// --- What it shows besides the pitches

void UI_LevelTour::RefreshHonourMark() {
    ui::Show(Shared().notificationCollection, Titles::HasNewHonour());
}

void UI_LevelTour::RefreshPlayerPanel() {
    // A recruit has no player info button yet, and the portrait is then not refreshed either.
    ui::Show(playerInfoBtn, !GameData::IsRecruit(GameProgress::Progress(), {}));
    ui::Show(clearSaveButton, IsDeveloper());
    ui::Show(refreshRemoteConfigBtn, IsDeveloper());
    RefreshHonourMark();
    ui::Show(notificationLocker, rt::Settings::Has("new_avatar_collected"));
    ui::SetWritten(heroName, GameData::HeroName());
    star->SetText(std::to_string(Utils::GetAllLevelStarRecordCount()));
    if (ui::IsShown(playerInfoBtn)) StartCoroutine(DelayRefreshProfilePic());
}

// Waits one frame after the panel is shown before the portrait is drawn.
rt::Routine UI_LevelTour::DelayRefreshProfilePic() {
    co_await rt::NextFrame();
    profilePic->Refresh();
}

void UI_LevelTour::RequestPacks() {
    MapRules::FetchCareerPacks();
    // The card packs are asked for only while the card feature is enabled.
    if (CareerRewards::Now().cards.isEnabled()) MapRules::Fetch({"card_collection_event", "card_collection"});
}

/// It shows until the grounds have been asked for: to a player who is offline.
void UI_LevelTour::CheckSubpackageRemindBtn() {
    RemoteAssetLoader* loader = RemoteAssetLoaderCommon::CurrentRemoteAssetLoader();
    // Without a loader, or with all four packs there, nothing is left to remind of.
    if (!loader || std::ranges::all_of(MapRules::Packs{"stadiums", "activity", "leveltour", "gloryroom"},
                                       Common::Util::IsAssetsReady))
        return subpackageRemindBtn->Show(false);

    RemoteAssetLoadTask* task = nullptr;
    // The task is looked for before Fetch below asks for the pack, so a download begun by this
    // call counts only from the next check. The progress must be above the limit: with a limit of
    // 10 the button can first show at 11.
    subpackageRemindBtn->Show(!loader->IsExistTask("stadiums", task) &&
                              GameProgress::Progress() > ABTest::SubpackageDownloadRemindProgress());
    MapRules::Fetch({"stadiums"});
    const bool isRunning =
        MapRules::IsDownloading({"stadiums", "activity", "activityscene", "leveltour", "gloryroom"});
    ui::Show(subpackageRemindBtn->loading, isRunning);
    ui::Show(subpackageRemindBtn->notification, !isRunning);
    // Once the download runs, the window that offers it has no more purpose.
    if (isRunning) ViewManager::Instance().CloseWindow(WindowID::Win_Subpackege);
}

// Three things must hold: enough progress, no "promote_click" in the settings, and a
// "promote_show" above 0. Until "promote_show" is stored, the remote value stands in for it.
void UI_LevelTour::RefreshPromotion() {
    promoteBtn->Show(GameProgress::Progress() >= ABTest::LevelRedirect() &&
                     !rt::Settings::Has("promote_click") &&
                     rt::Settings::GetInt("promote_show", ABTest::LevelRedirectConfig1()) > 0);
    // In this event 0 means hidden, 1 shown and, from OnPromote, 2 tapped.
    if (ABTest::RemoteSponsor()) EventLog::LogEvent("sponsor_button", "pos", promoteBtn->IsShown() ? 1 : 0);
}

// --- Windows and buttons

Common::WindowBase* UI_LevelTour::Pop(std::string_view id, Common::OpenOptions options) {
    scrollRect->StopMovement();
    SetWindowPoped();
    return ViewManager::Instance().OpenWindow(id, std::move(options));
}

void UI_LevelTour::AfterClose(Common::WindowBase* window, Done done) {
    if (!done) return;
    // With no window there is no close event to wait for, so the next step runs at once and a
    // chain of steps does not get stuck.
    if (!window) return done();
    window->OnWindowClose.Add(this, [this, done] {
        // Asked when the window closes, not when it opens: the player may have started a match
        // from within it.
        if (IsHome()) done();
    });
}

void UI_LevelTour::OnPlayerInfo() {
    Pop(LanguageSetting::Language() == LanguageSetting::AR ? WindowID::Win_PlayerInfoNewArabic
                                                           : WindowID::Win_PlayerInfoNew,
        {.parameter = false});
}

void UI_LevelTour::OnLockerRoom() {
    if (MapRules::TellsNoInternet(2)) return;
    // If the switch does not start loading, Update clears isLeaving and then gives the touches
    // back, so both are set together here.
    isLeaving = true;
    SetBlocked(true);
    SceneHelper::SwitchToLockerRoom([] { ViewManager::Instance().CloseAllWindow(); });
}

// Opened directly and not through Pop, so the question does not count as something this return has
// shown. Only a confirmed answer clears the settings, and the game quits right after.
void UI_LevelTour::OnClearSave() {
    auto* question = ViewManager::Instance().OpenWindow<Win_MessageBox>(
        WindowID::Win_MessageBox, {.parameter = Win_MessageBox::Parameter{}});
    if (!question) return;
    question->OnCloseEvent.Add(this, [](bool isConfirmed) {
        if (!isConfirmed) return;
        PlayerSetting::Clear();
        rt::AppLife::Quit();
    });
}

// The failure text is the default. Only a successful refresh replaces it and makes the alert quit
// the game, so the next start begins with the new values.
void UI_LevelTour::OnRefreshRemoteConfig() {
    Win_AlertBox::AlertBoxParameter alert;
    alert.Content = "Refresh Remote Config failed";
    if (ABTest::Refresh2RemoteConfig()) {
        alert.Content = "Refresh Remote Config succeeded";
        alert.Callback = rt::AppLife::Quit;
    }
    ViewManager::Instance().OpenWindow(WindowID::Win_AlertBox, std::any(alert));
}

void UI_LevelTour::OnCurrentLevel() {
    const Arrival current = ArrivalAt(GameProgress::Progress());
    // A fling that is still running would pull against the scroll started below.
    scrollRect->StopMovement();
    // PitchLevelContentY tells how far the map is scrolled, while the content itself moves the
    // opposite way; hence the minus. A point 5000 up the strip needs a content position of -5000.
    StartCoroutine(ScrollTo(-PitchLevelContentY(current.season, current.seasonIndex), 0.2f));
    EventLog::LogEvent("skip_to_current");
}

void UI_LevelTour::OnPromote() {
    if (ABTest::RemoteSponsor()) EventLog::LogEvent("sponsor_button", "pos", 2);
    // The button goes only if the settings hold a click once the window has closed; closing it
    // without one leaves the button for another try.
    AfterClose(Pop(WindowID::Win_Promote), [this] {
        if (rt::Settings::GetInt("promote_click") == 1) promoteBtn->Show(false);
    });
}

// goOn must run in either case, or the consent flow would wait forever: after the window closes,
// or at once if it did not open. The listener belongs to the window and not to the map, and IsHome
// is not asked, so leaving the map does not cut the flow short.
void UI_LevelTour::checkCMP() {
    UmpManager::Instance().Show([](Done goOn) {
        Common::WindowBase* window =
            ViewManager::Instance().OpenWindow(WindowID::Win_CMPAsk, {.onTop = true});
        window ? window->OnWindowClose.Add(window, goOn) : goOn();
    });
}

}   // namespace PZ
