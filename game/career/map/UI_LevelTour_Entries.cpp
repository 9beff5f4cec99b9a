// The entries of the features: what they show, and where a tap leads.

#include <algorithm>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/career/WindowID.h"
#include "game/career/awards/Win_SeasonAwardProgress.h"
#include "game/career/entries/MapFeatures.h"
#include "game/career/map/UI_LevelTour.h"
#include "game/duel/PvpFlags.h"
#include "game/duel/PvpNet.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/WindowID.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/match/MatchSetup.h"
#include "game/level/CareerRewards.h"
#include "game/level/SceneHelper.h"
#include "game/match/windows/Win_MatchInfo.h"
#include "game/net/link/CampScore.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/Calendar.h"
#include "game/remoteconfig/DailyFlags.h"
#include "game/remoteconfig/RemoteFill.h"
#include "game/ui/Inks.h"
#include "game/ui/ThemeManager.h"
#include "game/ui/controls/LoadClickhint.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/dialogs/Win_NoConnection.h"
#include "game/ui/sound/SoundEffect.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/scene/Registry.h"
#include "runtime/tween/Tween.h"

namespace PZ {

namespace WindowID = Common::WindowID;

namespace {

constexpr const char* jigsawCoins = saveKey::jigsawActivityCoins;
constexpr const char* jigsawUncollected = saveKey::jigsawActivityUncollectCoins;

/// Tells the player when they are not there.
bool HasPacks(MapRules::Packs packs, bool canFetch = MapRules::IsOnline()) {
    if (MapRules::AreLoaded(packs)) return true;
    Common::ViewManager::Instance().OpenWindow(canFetch ? WindowID::Win_SubpackegeTip
                                                        : WindowID::Win_Subpackege);
    return false;
}

std::chrono::sys_days ServerDay() {
    return std::chrono::floor<std::chrono::days>(Utils::NetworkNow());
}

std::string CampDate(std::chrono::sys_days day) {
    const int number = Utils::ToDateNumber(day);
    return rt::Format("{0:D4}-{1:D2}-{2:D2}", number / 10000, number / 100 % 100, number % 100);
}

bool IsCampMatchOn() {
    return MapFeatures::Now().daily.isOpen() && ABTest::DailyChallengePK() &&
           Utils::NetworkTime() != std::chrono::sys_seconds{};
}

/// Bars use the middle 64 % of their picture.
float BarFill(float share) {
    return rt::Clamp01(share) * 0.64f + 0.18f;
}

float CalcJigsawProgress(int coins) {
    const MapFeatures::Jigsaw& jigsaw = MapFeatures::Now().jigsaw;
    const int from = jigsaw.lastCollected(), span = jigsaw.collecting() - from;
    return BarFill(span > 0 ? static_cast<float>(coins - from) / static_cast<float>(span) : 1);
}

void ConnectUnlessUnderWay() {
    if (!PlayerSetting::Connected() && !PlayerSetting::Connecting()) PlayerSetting::Connect();
}

/// A duel that only reads as closed, because the flags have not come, must not cost the player his rank.
void TryClearPvPDataWhenDisabled() {
    if (!HasFetchedInThisRun() || !UI_LevelTour::IsServerReachable()) return;
    const std::chrono::sys_days end = Calendar::Duel().end;
    if (end == std::chrono::sys_days{} || ServerDay() <= end ||
        EasySave::GetInt("pvp_cleared_calendar", 0) == Utils::ToDateNumber(end))
        return;
    EasySave::SetInt("pvp_cleared_calendar", Utils::ToDateNumber(end));
    rt::Log::Info("[PvP] activity disabled, request clearing my pvp data");
    PvpNet::CheatResetData();
}

std::vector<int> TransferTargetsOf(int season) {
    const auto& all = GameData::Loaded().TransferTargetsConfig;
    return season >= 1 && season <= std::ssize(all) ? all[static_cast<size_t>(season - 1)]
                                                    : std::vector<int>();
}

}   // namespace

void UI_LevelTour::WireEntries() {
    for (const Entry& look : dailyChallengeBtns) look->Clicked().Add(this, &UI_LevelTour::OnDailyChallenge);
    // Whoever finds an event by himself needs no announcement
    for (const auto& [entry, key] : {std::pair{&instanceBtn, "champion_road_start"},
                                     {&jigsawActivityBtn, "new_jigsaw_activity_start"},
                                     {&minigameBtn, "new_minigame_start"},
                                     {&outerBuildBtn, "new_outerbuild_start"},
                                     {&pvpBtn, "pvp_start"}})
        (*entry)->Clicked().Add(this, [key = key] { EasySave::SetInt(key, 1); });
    cardCollectionBtn->Clicked().Add(&PopupChain::NoteCards);
    instanceBtn->Clicked().Add(this, [this] {
        if (HasPacks({"activity"})) return ShowInstance(false, {});
        if (!MapRules::IsOnline()) ui::Show(instanceBtn->notification, false);
    });
    jigsawActivityBtn->Clicked().Add(this, [this] {
        if (HasPacks({"activity"})) ShowJigsawActivity(1, {});
        ui::Show(jigsawActivityBtn->notification, false);
    });
    minigameBtn->Clicked().Add(this, [this] {
        if (!HasPacks({"activity", "activityscene"})) return;
        EventLog::LogEvent("minigame_click", "progress", GameProgress::Progress());
        ShowMinigameActivity({});
    });
    outerBuildBtn->Clicked().Add(this, [this] {
        if (HasPacks({"activity"})) ShowOuterBuildActivity({});
    });
    cardCollectionBtn->Clicked().Add(this, [this] {
        if (CareerRewards::Now().cards.areAssetsReady() ||
            HasPacks({"card_collection_event", "card_collection"}))
            ShowCardCollectionWindow();
    });
    seasonAwardBtn->Clicked().Add(
        this, [this] { Win_SeasonAwardProgress::Open(seasonId, Win_SeasonAwardProgress::SourceLevelTour); });
    pvpBtn->Clicked().Add(this, &UI_LevelTour::OnPvP);
    TransferTargetsBtn->Clicked().Add(this, &UI_LevelTour::OnTransferTargets);
}

void UI_LevelTour::SetUpEntries() {
    const MapFeatures& features = MapFeatures::Now();
    SetUpDailyChallenge();
    features.honours.supplementBonuses();
    RefreshSeasonAwardEntry();
    if (RefreshTransferTargets()) CheckTransferTargetsNotification();
    instanceBtn->Show(features.road.isOpen());
    jigsawActivityBtn->Show(features.jigsaw.isOpen());
    minigameBtn->Show(features.minigame.isOpen());
    outerBuildBtn->Show(features.outerBuild.isOpen());
    cardCollectionBtn->Show(CareerRewards::Now().cards.isEnabled());
    RefreshOuterBuildNotification();
    RefreshJigsawItem(false);
    RefreshPvPEntry(true);
    RefreshEntries();
    RequestPKRecord();
}

void UI_LevelTour::RefreshEntries() {
    const MapFeatures& features = MapFeatures::Now();
    const auto refresh = [](const Entry& entry, const MapFeatures::Event& event, MapRules::Packs packs) {
        if (!entry->IsShown()) return;
        entry->ShowRemain(event.remain());
        entry->ShowLoading(packs);
    };
    if (ui::IsShown(challengeBtn)) RefreshDailyChallenge();
    refresh(jigsawActivityBtn, features.jigsaw, {"activity"});
    refresh(minigameBtn, features.minigame, {"activity", "activityscene"});
    refresh(outerBuildBtn, features.outerBuild, {"activity"});
    if (cardCollectionBtn->IsShown()) RefreshCardCollectionActivity();
    if (instanceBtn->IsShown()) RefreshInstance();
}

// --- Daily challenge

void UI_LevelTour::SetUpDailyChallenge() {
    const int theme = static_cast<int>(ABTest::DailyChallengeUIPlan());
    challengeBtn = dailyChallengeBtns.at(static_cast<size_t>(theme >= 3 && theme <= 6 ? theme - 2 : 0));
    ui::Show(dailyChallengeBtns, false);
    if (!MapFeatures::Now().daily.isOpen() ||
        ABTest::DailyChallengeProgress() >= std::ssize(GameData::GetDailyScenes()))
        return;
    challengeBtn->Show(true);
    const int today = Utils::ToDateNumber(ServerDay());
    ui::Show(challengeBtn->notification, today > EasySave::GetInt("daily_challenge_notification", 0));
    ui::Show(challengeBtn->notPlayed, today > EasySave::GetInt(saveKey::lastDailyChallengeFinishDate, 0));
    if (!ABTest::DailyChallengePK()) return;

    try {   // the camps' bar has the colours of today's two sides, the home side's on the left
        const GameDataEffective match =
            MatchSetup::ForDailyChallenge(GameDataEffective::Now(), false, -1, false);
        auto [home, away] =
            TeamAvatarHelper::FixTeamMyOppClothColor(match.MyTeamAvatarId, match.OppoTeamAvatarId, false);
        if (!match.Scene->IsHome) std::swap(home, away);
        challengeBtn->progress->SetColor(TeamAvatarHelper::GetTeamCoatShortColor(home).first);
        challengeBtn->trough->SetColor(TeamAvatarHelper::GetTeamCoatShortColor(away).first);
    } catch (const MatchSetup::Missing& missing) {
        rt::Log::Error("the daily challenge has no colours: {0}", missing.what());
    }
}

void UI_LevelTour::RefreshDailyChallenge() {
    challengeBtn->ShowRemain(ABTest::DailyChallengeUIPlan() == ThemeManager::Theme::DailyChallenge
                                 ? rt::Format("D{0}", Utils::ToDateNumber(ServerDay()) % 100)
                                 : MapFeatures::Now().daily.remain());
    const Utils::CampScores& camps = Utils::Camps();
    const auto first = static_cast<float>(camps.CampAScore), second = static_cast<float>(camps.CampBScore);
    ui::Show(ui::ParentOf(challengeBtn->trough), ABTest::DailyChallengePK());
    if (first != second && first + second > 0)
        challengeBtn->progress->fillAmount = std::clamp(BarFill(first / (first + second)), 0.26f, 0.74f);
    challengeBtn->ShowLoading({"activity", "activityscene"});
}

void UI_LevelTour::OnDailyChallenge() {
    if (!HasPacks({"activity"})) {
        if (MapRules::IsOnline()) return;
        ui::Show(challengeBtn->notification, false);
        return EasySave::SetInt("daily_challenge_notification", Utils::ToDateNumber(ServerDay()));
    }
    if (MapRules::TellsNoInternet(1)) return;
    ui::Show(challengeBtn->notification, false);
    EventLog::LogEvent("daily_challenge_click1");
    EasySave::SetInt(saveKey::clickedDc, 1);
    if (ABTest::DailyChallengeWindowDelay() && DailyFlags::CanPopDCNewActivity())
        PopupNewActivity(true, {});
    else
        ShowDailyChallengeMatchInfo({});
}

/// It counts as announced also when nothing can be shown.
void UI_LevelTour::PopupNewActivity(bool start, Done afterClose) {
    EasySave::SetInt(saveKey::newActivityStart, start);
    EasySave::SetInt(saveKey::newActivityEnd, !start);
    const Calendar calendar = Calendar::DailyChallenge();
    if (calendar.start == std::chrono::sys_days{} || !MapRules::AreLoaded({"activity", "activityscene"}))
        return;
    GameData::ReloadLevels();
    if (!start && Utils::NetworkNow() - calendar.end > std::chrono::hours(72)) return;
    Common::WindowBase* window = Pop(WindowID::Win_NewActivity1, {.parameter = start, .onTop = true});
    const rt::Delegate<> showMatch(this, [this, afterClose] { ShowDailyChallengeMatchInfo(afterClose); });
    if (!window || !MapFeatures::Now().daily.setUpAnnouncement(*window, afterClose, showMatch))
        AfterClose(window, std::move(afterClose));
}

void UI_LevelTour::ShowDailyChallengeMatchInfo(Done afterDC) {
    GameData::ReloadLevels();
    if (challengeBtn) ui::Show(challengeBtn->notification, false);
    EasySave::SetInt("daily_challenge_notification", Utils::ToDateNumber(ServerDay()));
    if (!GameDataEffective::SetupForDailyChallenge(false, -1, false)) return AfterClose(nullptr, afterDC);
    SoundEffect::Instance().Play(SoundID::LevelStartPopup);
    Common::WindowBase* window =
        Pop(Win_MatchInfo, {.parameter = afterDC ? rt::Delegate<>(this, afterDC) : rt::Delegate<>()});
    if (auto* poster = dynamic_cast<::Win_MatchInfo*>(window))
        poster->OnStartMatch.Add(this, &UI_LevelTour::StartMatch);
    else
        AfterClose(nullptr, afterDC);
}

void UI_LevelTour::RequestCampScore() {
    if (!(IsActiveAndEnabled() || GameDataEffective::Now().DailyChallenge) || !IsCampMatchOn()) return;
    Utils::QueryFactionScore(CampDate(ServerDay()), [](int first, int second) {
        Utils::Camps().CampAScore = first;
        Utils::Camps().CampBScore = second;
    });
}

void UI_LevelTour::RequestPKRecord() {
    const std::vector<GameData::Scene>& scenes = GameData::GetDailyScenes();
    if (!IsCampMatchOn() || scenes.empty()) return;
    const int day = ABTest::DailyChallengeProgress();
    if (day > 0)
        Utils::QueryFactionScore(CampDate(ServerDay() - std::chrono::days(1)), [](int first, int second) {
            Utils::Camps().PreviousWinner = second >= first;
            Utils::Camps().PreviousScore = std::max(first, second);
        });
    if (ABTest::DailyChallengePKRecord() != 1 || !Utils::Camps().PreviousPKResult.empty()) return;
    const int season =
        scenes[static_cast<size_t>(std::clamp<int64_t>(day, 0, std::ssize(scenes) - 1))].SeasonId;
    const int first = std::ranges::find(scenes, season, &GameData::Scene::SeasonId)->Id;
    Utils::QueryFactionRangeScore(CampDate(Calendar::DailyChallenge().start + std::chrono::days(first - 1)));
}

// --- Champion road

void UI_LevelTour::ShowInstance(bool auto_, Done afterCR) {
    const MapFeatures::Road& road = MapFeatures::Now().road;
    ui::Show(instanceBtn->notification, false);
    Common::WindowBase* window = nullptr;
    if (auto_) {
        window = Pop(WindowID::Win_MatchInfoInstance,
                     {.parameter = EasySave::GetInt(saveKey::championRoadPlayedSeason, 1)});
        if (window) MapFeatures::Now().setAfterClose(*window, afterCR);
    } else {
        const bool isSecondLayout = road.rotation() == 1 || road.rotation() == 3;
        window = Pop(std::string(WindowID::Win_ChapterInfoInstance) + (isSecondLayout ? "1" : ""),
                     {.parameter = afterCR ? rt::Delegate<>(this, afterCR) : rt::Delegate<>()});
    }
    if (!window) AfterClose(nullptr, afterCR);
}

void UI_LevelTour::RefreshInstance() {
    const int refresh = EasySave::GetInt(saveKey::championRoadRefresh, 0);
    if (refresh == 0 || Utils::GetUTCTimeStamp(Utils::NetworkNow()) < refresh)
        cooling = true;
    else if (std::exchange(cooling, false))
        ui::Show(instanceBtn->notification, true);

    const MapFeatures::Road& road = MapFeatures::Now().road;
    const int chapter = road.chapter(), unlockLevel = road.unlockLevel(chapter);
    if (unlockLevel == 0 || GameProgress::Progress() < unlockLevel ||
        EasySave::HasInt(saveKey::championRoadProgress + std::to_string(chapter)))
        return;
    if (rt::Settings::GetInt("champion_road_notification") < chapter) {
        Shared().NewInstanceSeason = true;
        rt::Settings::SetInt("champion_road_notification", chapter);
    }
    ui::Show(instanceBtn->notification, true);
}

// --- Jigsaw

/// `openType`: 0 a prize is reached, 1 a tap, 2 the announcement.
void UI_LevelTour::ShowJigsawActivity(int openType, Done afterJigsaw) {
    Common::WindowBase* window = Pop(WindowID::Win_JigsawActivity);
    if (window)
        MapFeatures::Now().jigsaw.setUpWindow(*window, openType, rt::Delegate<>(this, [this] {
            if (UI_TourPoint* point = PointOf(ArrivalAt(GameProgress::Progress())))
                point->OnLevelButtonClick();
        }));
    AfterClose(window, std::move(afterJigsaw));
}

void UI_LevelTour::RefreshJigsawItem(bool upgrade) {
    if (!jigsawActivityBtn->IsShown()) return;
    jigsawActivityBtn->progress->fillAmount = CalcJigsawProgress(
        EasySave::GetInt(jigsawCoins, 0) + (upgrade ? EasySave::GetInt(jigsawUncollected, 0) : 0));
}

void UI_LevelTour::IncreaseJigsawProgress() {
    if (!jigsawActivityBtn->IsActiveAndEnabled() || jigsawAnimating) return;
    const bool isMultiplied = EasySave::GetInt(saveKey::jigsawMultipled, 0) == 1;   // sic
    const bool onlyAnim = Common::ViewManager::Instance().CurrentWindowId() == WindowID::Win_JigsawActivity;
    const int stored = EasySave::GetInt(jigsawUncollected, 0),
              won = isMultiplied ? stored : std::clamp(stored, 0, 4);
    int multiple = 1;
    if (!isMultiplied && !onlyAnim) {
        const GameDataEffective& context = GameDataEffective::Now();
        multiple =
            context.WinningStreakMulitples.at(static_cast<size_t>(context.WinningStreakMulitpleIndex()));
        EasySave::SetInt(jigsawUncollected, won * multiple);
        EasySave::SetInt(saveKey::jigsawMultipled, 1);
    }
    if (!onlyAnim)
        coinFlight->Fly(jigsawActivityBtn->Owner(),
                        {won, multiple, ABTest::JigsawSkipAnimation(), inks::Sun.color});
    jigsawAnimating = true;
    StartCoroutine(FillJigsaw(EasySave::GetInt(jigsawCoins, 0) + won * multiple, won * multiple, onlyAnim));
}

/// Coins that reach a prize stay uncollected: the window takes them.
rt::Routine UI_LevelTour::FillJigsaw(int coins, int gained, bool onlyAnim) {
    const bool isQuick = ABTest::JigsawSkipAnimation(),
               isPrize = coins >= MapFeatures::Now().jigsaw.collecting();
    const float fillTime = std::clamp(static_cast<float>(gained) * 0.2f, 0.f, 1.f);
    const rt::Ref<rt::UiImage> bar = jigsawActivityBtn->progress;
    if (!isQuick) co_await rt::Seconds(0.1f);
    rt::AnimateNumber(bar.Get(), bar->fillAmount, CalcJigsawProgress(coins), fillTime,
                      [bar](float fill) { bar->fillAmount = fill; });
    co_await rt::Seconds(fillTime);
    if (auto* burst = jigsawActivityBtn->Owner().GetBelow<UI_Confetti>(true); burst && isPrize) burst->Play();
    const float rest = isPrize && !isQuick ? 0.6f : 0.3f;
    co_await rt::Seconds(rest);

    if (isPrize && !onlyAnim) {
        ShowJigsawActivity(0, [this] { jigsawAnimating = false; });
        RefreshJigsawItem(true);
        co_return;
    }
    if (!onlyAnim) {
        EasySave::SetInt(jigsawCoins, coins);
        EasySave::SetInt(jigsawUncollected, 0);
    }
    jigsawAnimating = false;
}

// --- Minigame, building, cards

void UI_LevelTour::ShowMinigameActivity(Done afterClose) {
    GameDataEffective::Now().MinigameJustFinished = GameDataEffective::Now().MinigameQuit = false;
    if (Common::WindowBase* window = Pop(WindowID::Win_Minigame, {.onTop = true}))
        MapFeatures::Now().setAfterClose(*window, std::move(afterClose));
    else
        AfterClose(nullptr, afterClose);
}

void UI_LevelTour::ShowOuterBuildActivity(Done afterClose) {
    AfterClose(Pop(WindowID::Win_OuterBuild), [this, afterClose] {
        RefreshOuterBuildNotification();
        if (afterClose) afterClose();
    });
}

void UI_LevelTour::RefreshOuterBuildNotification() {
    const MapFeatures::OuterBuild& build = MapFeatures::Now().outerBuild;
    ui::Show(outerBuildBtn->notification, build.isOpen() && !build.isCompleted() && build.canAffordUpgrade());
}

void UI_LevelTour::CollectOuterBuildPoints(Done onFinished) {
    if (!outerBuildBtn->IsActiveAndEnabled() || outerBuildAnimating) return AfterClose(nullptr, onFinished);
    const MapFeatures::OuterBuild& build = MapFeatures::Now().outerBuild;
    const UI_CoinFlight::Gain gain{build.uncollectedPoints(), std::max(1, build.multiplier()), false,
                                   inks::Orange.color};
    build.gainPoints();
    RefreshOuterBuildNotification();
    coinFlight->Fly(outerBuildBtn->Owner(), gain);
    outerBuildAnimating = true;
    StartCoroutine(EndOuterBuildFlight(std::move(onFinished)));
}

rt::Routine UI_LevelTour::EndOuterBuildFlight(Done onFinished) {
    co_await rt::Seconds(2);
    outerBuildAnimating = false;
    if (onFinished) onFinished();
}

void UI_LevelTour::ShowCardCollectionWindow() {
    if (!CareerRewards::Now().cards.isEnabled()) return;
    MapFeatures::Now().cards.logEntryClick();
    OpenFromButton(WindowID::Win_CardCollection);
}

void UI_LevelTour::RefreshCardCollectionActivity() {
    const std::string remain = MapFeatures::Now().cards.remain();
    ui::Show(ui::ParentOf(cardCollectionBtn->title), !remain.empty());
    cardCollectionBtn->ShowRemain(remain);
    if (CareerRewards::Now().cards.areAssetsReady())
        ui::Show(cardCollectionBtn->loading, false);
    else
        cardCollectionBtn->ShowLoading({"card_collection_event", "card_collection"});
}

// --- Duels

void UI_LevelTour::RefreshPvPEntry(bool force) {
    if (!force && rt::Clock::RealTime() < nextPvpEntryCheck) return;
    nextPvpEntryCheck = rt::Clock::RealTime() + 1;
    const bool isOpen = PvpFlags::PvpEnable();
    if (!isOpen) TryClearPvPDataWhenDisabled();
    if (pvpBtn->IsShown() == isOpen) return;
    pvpBtn->Show(isOpen);
    rt::Log::Info("[PvP] entry visible={0} pvpEnable={1} connected={2} loginIn={3}", isOpen, isOpen,
                  PlayerSetting::Connected(), IsServerReachable());
}

void UI_LevelTour::OnPvP() {
    if (!HasPacks({"activity"}, IsServerReachable())) {
        if (!IsServerReachable()) ui::Show(pvpBtn->notification, false);
    } else if (PlayerSetting::IsConnectionAlive()) {
        ShowPvP();
    } else if (!enterPvPWaitRoutine) {
        if (MapRules::IsOnline()) PlayerSetting::EnsureConnection();
        enterPvPWaitRoutine = StartCoroutine(CoEnterPvPAfterReconnect());
    }
}

rt::Routine UI_LevelTour::CoEnterPvPAfterReconnect() {
    int attempts = 0;
    for (float waited = 0; waited < 3 && !IsServerReachable() && MapRules::IsOnline();
         waited += rt::Clock::UnscaledDeltaTime()) {
        if (!PlayerSetting::Connected() && !PlayerSetting::Connecting() && ++attempts > 2) break;
        ConnectUnlessUnderWay();
        co_await rt::NextFrame();
    }
    if (IsServerReachable() && MapRules::IsOnline()) {
        ShowPvP();
    } else {
        Win_NoConnection::Show("warning_can_not_connect");
        ConnectUnlessUnderWay();
    }
}

void UI_LevelTour::ShowPvP() {
    scrollRect->StopMovement();
    if (!IsServerReachable()) ConnectUnlessUnderWay();
    SetWindowPoped();
    isLeaving = true;
    SetBlocked(true);
    SceneHelper::SwitchToPvP();
}

// --- Award and transfer targets

void UI_LevelTour::RefreshSeasonAwardEntry() {
    seasonAwardBtn->Show(ABTest::SeasonAwardMode() == 3 && SeasonAwardManager::IsActivated(seasonId));
    if (seasonAwardBtn->IsShown())
        seasonAwardBtn->progress->fillAmount =
            BarFill(SeasonAwardManager::GetProgress(seasonId).GlobeRatio());
}

/// True when the entry is shown.
bool UI_LevelTour::RefreshTransferTargets() {
    TransferTargetsBtn->Show(ABTest::TransferTargetsSwitch() &&
                             GameProgress::Progress() > ABTest::TransferTargetsSwitchLevel() &&
                             TransferTargetsOf(seasonId).size() == 4);
    return TransferTargetsBtn->IsShown();
}

void UI_LevelTour::CheckTransferTargetsNotification() {
    const std::vector<int> targets = TransferTargetsOf(seasonId);
    const auto lastReached = [&](int stars) {
        int reached = 0;
        for (int index = 0; index < std::ssize(targets); ++index)
            if (targets[static_cast<size_t>(index)] <= stars) reached = index;
        return reached;
    };
    const int seen = rt::Settings::GetInt("transfer_targets_notification");
    const int stars = std::max(1, Utils::GetCurrentSeasonStarRecordCount());
    const int seenIndex = seen > 0 ? lastReached(seen) : 0, reached = lastReached(stars);
    const bool isNews = seen < stars && seenIndex < reached;
    ui::Show(TransferTargetsBtn->notification, isNews);
    showingHint = false;
    if (!isNews) return;
    if (seenIndex == 0 && !rt::Settings::Has("transfer_targets_hint"))
        ShowTransferTargetsFinger(GameProgress::Progress() == ABTest::TransferTargetsSwitchLevel() + 1);
    for (int level = EasySave::GetInt(saveKey::transferTargetsLogedLevel, 0) + 1; level <= reached + 1;
         ++level)
        EventLog::LogEvent("transfer_targets_unlock", "targets_level", level);
    EasySave::SetInt(saveKey::transferTargetsLogedLevel, reached + 1);
}

void UI_LevelTour::ShowTransferTargetsFinger(bool force) {
    showingHint = true;
    TransferTargetsBtn->Owner().GetOrAdd<LoadClickhint>().SetupTarget(*TransferTargetsBtn->Get<rt::Button>(),
                                                                      {}, true, false);
    ui::Show(TransferTargetsGuideMask, force);
    EasySave::SetInt("transfer_targets_force_hint", 1);
    rt::Settings::SetInt("transfer_targets_hint", 1);
}

void UI_LevelTour::OnTransferTargets() {
    showingHint = false;
    ui::Show(TransferTargetsBtn->notification, false);
    ui::Show(TransferTargetsGuideMask, false);
    OpenFromButton(LanguageSetting::Language() == LanguageSetting::AR ? WindowID::Win_TransferTargetsArabic
                                                                      : WindowID::Win_TransferTargets);
}

}   // namespace PZ
