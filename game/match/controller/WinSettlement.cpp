#include "game/match/controller/WinSettlement.h"

#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/daily/DailyChallengeSave.h"
#include "game/level/activities/Activities.h"
#include "game/level/events/ChampionRoad.h"
#include "game/level/events/EventFlags.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchReports.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/controller/StoredDifficulty.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/web/Lookups.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "runtime/assets/Settings.h"

namespace PZ {
namespace {

void AddTo(std::string_view counter, int amount = 1) {
    EasySave::SetInt(counter, EasySave::GetInt(counter, 0) + amount);
}

/// Towards the window that tells of another game: due at 0, and round again some wins later.
void CountDownToPromotion() {
    if (GameProgress::Progress() < ABTest::LevelRedirect() || rt::Settings::Has("promote_click")) return;
    const int left = rt::Settings::GetInt("promote_show", ABTest::LevelRedirectConfig1()) - 1;
    rt::Settings::SetInt("promote_show",
                         left <= -ABTest::LevelRedirectConfig2() ? ABTest::LevelRedirectConfig1() : left);
}

void AdjustDifficulty() {
    StoredDifficulty::CaculateDiffOnWin();
    if (CurrentMode().DailyChallenge && ABTest::DailyChallengeDynamicDifficulty())
        StoredDifficulty::CalculateDailyChallengeDiff(true, true);
}

void FinishChampionRoadScene(GameDataEffective& context) {
    const std::string chapter = std::to_string(context.Scene->SeasonId);
    const int won = EasySave::GetInt(saveKey::championRoadProgress + chapter, 1);
    EasySave::SetInt(saveKey::championRoadProgress + chapter, won + 1);
    if (EasySave::GetInt(saveKey::championRoadStarRecord + chapter, 0) < won)
        EasySave::SetInt(saveKey::championRoadStarRecord + chapter, won);
    if (!context.IsLastInstance()) return;
    ChampionRoad::SetInstanceFinishRotation(context.Scene->SeasonId,
                                            ChampionRoad::IsRotation(context.Scene->SeasonId));
    context.InstanceJustFinished = true;
}

void FinishMinigame(GameDataEffective& context) {
    AddTo(saveKey::minigameProgress);
    context.MinigameJustFinished = true;
    for (const int level : context.Scene->Levels)
        EasySave::DeleteInt(rt::Format("minigame_skip_open_{0}", level));
}

bool IsExternalCopyDue() {
    const int since = GameProgress::Progress() - ABTest::SaveUploadLevel();
    const int interval = ABTest::SaveUploadInterval();
    return since == 0 || (since > 0 && interval != 0 && since % interval == 0);
}

void AdvanceCareer(GameDataEffective& context) {
    GameProgress::SetProgress(context.MatchSceneId + 1);
    EventLog::SetPlayerInfo("level", context.MatchSceneId + 1);
    LocalIntSave::SetInt(Srv::show_mainmenu_ad, 1);
    MatchReports::Milestone(context.MatchSceneId);
    context.LastPlayedScene = GameProgress::Progress();
    AdsManager::RecordLimitAdsCountLog("adsevent_lv");
    AdsManager::RecordMixedLimitAdsCountLog("adsevent_lv_count");
    if (IsExternalCopyDue()) SaveOnServer::SaveToExternal();
    Lookups::RequestCityInfo(true);
}

/// The save goes on to the tournament's next match. This one stays set up: its closing scenes and replays
/// still ask for it, and the menu sets up the next.
void AdvanceTournament() {
    const GameDataEffective won = GameDataEffective::Now();
    (void)GameDataEffective::SetupForLegendaryMatch(true);
    GameDataEffective::Now() = won;
}

}   // namespace

void WinSettlement::Run() const {
    auto& context = GameDataEffective::Now();
    SeasonAwardManager::OnSceneFinished();
    MatchReports::Win(finalStar);
    AddTo(saveKey::videoLevelInterval);
    AddTo(saveKey::videoSkipTicketInterval);
    CountDownToPromotion();
    if (RunningEvents::IsCareerMatch()) RecordCareerWin();
    HeroStarManager::Instance().ClearGeneration();
    AdjustDifficulty();
    for (const int item : guidedItems) LocalDataBase::SetItemUnlockGuided(item);
    if (RunningEvents::IsCareerMatch() && LegendaryMatchManager::Instance().Available()) {
        if (context.IsLegendaryMatch) AdvanceTournament();
        return;   // no streak counts beside the tournament
    }
    if (RunningEvents::IsCareerMatch() && RunningEvents::CountsForStreaks()) RaiseStreaks();
    SeasonAwardManager::OnSceneCompleted();

    // Last: all steps above ask whether this is a first win
    if (context.DailyChallenge)
        FinishDailyChallenge();
    else if (context.InInstance)
        FinishChampionRoadScene(context);
    else if (context.InPvP)
        context.PvPJustFinished = true;
    else if (context.Minigame)
        FinishMinigame(context);
    else if (RunningEvents::IsFrontier())
        AdvanceCareer(context);
}

void WinSettlement::RecordCareerWin() const {
    auto& context = GameDataEffective::Now();
    Utils::SetLevelStarRecordCount(context.MatchSceneId, recordStar);
    constexpr int never = 999;   // no video has paid a rewind yet
    const int wins = EasySave::GetInt(saveKey::videoRewindLevelInterval, never);
    EasySave::SetInt(saveKey::videoRewindLevelInterval, wins == never ? never : wins + 1);
    if (GameProgress::Progress() == context.MatchSceneId && !GameData::IsTrainingStar(context.MatchSceneId))
        StoredDifficulty::RecordLevelStandard();
    EasySave::SetInt(saveKey::diffDownRewind, 0);
    EasySave::SetInt(saveKey::currentLevelFailedTime, 0);
    context.MainSceneJustFinished = true;
    if (failed) AddTo("failed_finish_count");
}

void WinSettlement::RaiseStreaks() const {
    auto& context = GameDataEffective::Now();
    if (RunningEvents::JigsawWantsCoins()) {
        context.SetWinningStreakCount(context.WinningStreakCount() + 1);
        AddTo(saveKey::jigsawActivityUncollectCoins, goals);
        EasySave::SetInt(saveKey::jigsawMultipled, 0);   // sic
    }
    if (RunningEvents::IsBuilding()) {
        if (EventFlags::OuterBuildMultiplierEnabled()) OuterBuildManager::Instance().AddWinningStreak();
        OuterBuildManager::AddUncollectPoints(goals);
    }
    context.SetSeasonWinningStreakCount(context.SeasonWinningStreakCount() + 1);
}

void WinSettlement::FinishDailyChallenge() const {
    auto& context = GameDataEffective::Now();
    EventLog::LogEvent("daily_challenge_finish_2", "player_tier", StoredDifficulty::Tier());
    if (context.DailyChallengeProgress == ABTest::DailyChallengeProgress())
        EasySave::SetInt(saveKey::lastDailyChallengeFinishDate, PlayerSetting::GetCurrentDate());
    EasySave::SetInt(saveKey::dailyChallengeUsedStart, context.DailyChallengeProgress);   // leaving keeps it
    AddTo(saveKey::dailyChallengeUncollectCoins, finalStar);
    context.DailyChallengeJustFinished = true;
    EventLog::LogEvent("daily_challenge_collectibles",
                       {{"quantity", finalStar},
                        {"type", 0},
                        {"day", context.DailyChallengeProgress},
                        {"team", EasySave::GetInt(saveKey::dailyChallengeSide, -1)}});
    RecordDay();
}

void WinSettlement::RecordDay() const {
    std::vector<DailyChallengeSave> days = DailyResults::ReadDailyChallengeSave();
    days.at(static_cast<size_t>(GameDataEffective::Now().DailyChallengeProgress)) = {true, heroStarRecord};
    DailyResults::WriteDailyChallengeSave(days);
}

void WinSettlement::AddStars(int more) const {
    if (RunningEvents::IsCareerMatch())
        Utils::SetLevelStarRecordCount(CurrentMode().MatchSceneId, recordStar);
    if (!CurrentMode().DailyChallenge) return;
    AddTo(saveKey::dailyChallengeUncollectCoins, more);
    RecordDay();
}

void GameView::OnGameWin(int finalStar, int recordStar) {
    WinSettlement{finalStar, recordStar, MyScore, failed, guidedItem, CoinsOfDay()}.Run();
}

void GameView::OnMoreStars(int more, int recordStar) {
    WinSettlement{.recordStar = recordStar, .heroStarRecord = CoinsOfDay()}.AddStars(more);
}

/// Of the levels before, and of the last one, where the ball may still take one.
std::vector<bool> GameView::CoinsOfDay() const {
    std::vector<bool> coins = HeroStarRecord;
    HeroStarManager::Instance().RecordHeroStar(coins);
    return coins;
}

}   // namespace PZ
