/*
 * Books a won match into the save, and can be called again while late stars still come in. Book,
 * EndLevel, BookLateStar and Finish lead to BookWhatIsNew, which counts and saves what was
 * collected and compares the stars with `bookedStars`. The first booking runs Settle, with its
 * counters, records, difficulty and move to the next match; a later one adds only the difference
 * in stars. Finish closes the booking, and StartOver opens it for a new attempt. Within Settle the
 * order matters, because several steps compare the match with a progress that MoveOn changes.
 */
#include "game/match/controller/WinSettlement.h"

#include <algorithm>

#include "game/avatar/collection/TourChestManager.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/SeasonAwardManager.h"
#include "game/gamedata/career/SceneCode.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/daily/DailyChallengeSave.h"
#include "game/level/activities/Activities.h"
#include "game/level/activities/CarnivalManager.h"
#include "game/level/events/ChampionRoad.h"
#include "game/level/events/EventFlags.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/match/buffs/BuffManager.h"
#include "game/match/controller/GameView.h"
#include "game/match/controller/MatchReports.h"
#include "game/match/controller/RunningEvents.h"
#include "game/match/controller/StoredDifficulty.h"
#include "game/match/hud/ItemBoard.h"
#include "game/match/scene/Match.h"
#include "game/match/stars/HeroStarManager.h"
#include "game/match/stars/RatingStarManager.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/save/BuffSave.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/save/SyncDataBase.h"
#include "game/net/web/Lookups.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/DailyFlags.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ads/AdsManager.h"
#include "runtime/assets/Settings.h"

namespace PZ {
namespace {

void AddTo(std::string_view counter, int amount = 1) {
    EasySave::SetInt(counter, EasySave::GetInt(counter, 0) + amount);
}

/// A list by scene, with this scene's entry at least as high as `count`.
std::vector<int> WithRecord(std::vector<int> records, int count) {
    // Scenes count from 1 and the list from 0; the lower bound of 1 keeps the index valid. For
    // scene 5, a list of three grows to five entries, with zeros between.
    const auto scene = static_cast<size_t>(std::max(CurrentMode().MatchSceneId, 1));
    if (records.size() < scene) records.resize(scene);
    records[scene - 1] = std::max(records[scene - 1], count);
    return records;
}

/// Towards the window that tells of another game: due at 0, and round again some wins later.
void CountDownToPromotion() {
    if (GameProgress::Progress() < ABTest::LevelRedirect() || rt::Settings::Has("promote_click")) return;
    // With settings of 3 and 2, the stored number goes 2, 1, 0, -1 over four wins, and the fifth
    // puts it back to 3 instead of -2.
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
    // The counter starts at 1, so it names the match being won: at 4, the progress becomes 5 and
    // the record is raised to 4 if it was lower.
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
    // With a first level of 10 and an interval of 5, a copy is due at 10, 15, 20 and so on. An
    // interval of 0 leaves only the first one and must not reach the remainder.
    return since == 0 || (since > 0 && interval != 0 && since % interval == 0);
}

void AdvanceCareer(GameDataEffective& context) {
    // Has to come first: LastPlayedScene and IsExternalCopyDue read the progress back.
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
    // A full copy, taken before the setup, since that works on the shared context which is
    // restored afterwards.
    const GameDataEffective won = GameDataEffective::Now();
    (void)GameDataEffective::SetupForLegendaryMatch(true);
    GameDataEffective::Now() = won;
}

}   // namespace

// ---- When ----

void WinSettlement::Book() {
    if (view.IsDecided()) BookWhatIsNew();
}

void WinSettlement::EndLevel() {
    // A level that does not decide the match has nothing to settle yet, but a daily challenge
    // notes its star, which RecordDay later needs for the whole day.
    if (view.IsDecided())
        BookWhatIsNew();
    else if (CurrentMode().DailyChallenge)
        HeroStarManager::Instance().RecordHeroStar(view.HeroStarRecord);
}

void WinSettlement::BookLateStar() {
    // Before the first booking there is nothing to add to; the star is then counted with the win
    // itself.
    if (bookedStars) BookWhatIsNew();
}

void WinSettlement::Finish() {
    // Must run before `isFinished` is set, which turns every later booking into nothing until
    // StartOver.
    BookWhatIsNew();
    isFinished = true;
    // He has heard of the disk before, and has played on: now there is a win to lose.
    if (wasWriteFailing && PlayerSetting::IsWriteFailing())
        PlayerSetting::OnTrouble().Raise(PlayerSetting::Trouble::CannotWrite);
}

void WinSettlement::StartOver() {
    DropCollected();
    RatingStarManager::Instance().ClearCollection();
    // Left filled, it would make the next win pass for an addition to this one, and Settle would
    // not run.
    bookedStars.reset();
    isFinished = false;
}

void WinSettlement::BookWhatIsNew() {
    if (isFinished) return;
    CountCollected();
    // Has to run before `bookedStars` is filled below, because SaveCollected takes an empty one as
    // the sign of the first booking.
    SaveCollected();
    const Stars stars = CountStars(&view);
    const std::optional<int> before = std::exchange(bookedStars, stars.match);
    // An empty `before` equals no number, so a first booking with 0 stars is still settled.
    if (before == stars.match) return;
    if (before) {
        // Only the difference is added: 2 stars booked and 3 now make one more coin in a daily
        // challenge.
        AddStars(stars, stars.match - *before);
    } else {
        // Noted before this win is saved, so that Finish can tell an old write failure from one
        // that begins with this win.
        wasWriteFailing = PlayerSetting::IsWriteFailing();
        Settle(stars);
    }
    PlayerSetting::Save();
}

// ---- What was collected, and the stars that it makes ----

void WinSettlement::CountCollected() {
    // In a film nothing is collected anew.
    if (Match::GetMatch()->IsCinematic()) return;
    if (CarnivalManager::Instance().Available()) CarnivalManager::Instance().ApplyCollection();
    RatingStarManager::Instance().ApplyCollection();
    HeroStarManager::Instance().ApplyCollection();
}

void WinSettlement::DropCollected() {
    for (Activity* activity : Activities::All()) activity->CollectionCount = 0;
    HeroStarManager::Instance().ClearCollection();
}

void WinSettlement::SaveCollected() const {
    if (CarnivalManager::Instance().Available()) CarnivalManager::Instance().SaveCollection();
    HeroStarManager::Instance().SaveCollection();   // the first time with the star for finishing
    if (!bookedStars) RatingStarManager::Instance().SaveCollection(view.RatingStarScores);
}

WinSettlement::Stars WinSettlement::CountStars(const GameView* view) {
    const GameDataEffective& match = GameDataEffective::Now();
    if (match.Minigame) return {};

    const RatingStarManager& rating = RatingStarManager::Instance();
    int count = rating.Available() ? rating.CollectionCount : HeroStarManager::Instance().CollectionCount;
    if (ABTest::SimpleStarRule() == ABTest::SimpleStar::Crown && match.Scene) {
        // Without a view the steps count as 0.
        const int steps = view ? view->UsedSteps : 0;
        const auto [forThree, forTwo] = match.Scene->StarStep;
        // Two collected make the crown whatever the steps. Otherwise the steps decide: with limits
        // of 5 and 8, 7 steps give 2 stars and 9 give 1.
        count = count == 2 ? crown : steps <= forThree ? 3 : steps <= forTwo ? 2 : 1;
    }
    // Levels of the day have no earlier record to compare with. For other matches the higher
    // number is kept, so a weaker replay does not lower the record.
    const int before = match.DailyLevels() ? 0 : Utils::GetLevelStarRecordCount(match.MatchSceneId);
    const Stars stars{.match = count, .record = std::max(count, before)};
    if (ABTest::ExtraLog() && !match.DailyLevels())
        EventLog::LogEvent("level_star",
                           {{"level", SceneCode()}, {"star", stars.match}, {"record", stars.record}});
    return stars;
}

void WinSettlement::AddStars(Stars stars, int more) const {
    if (RunningEvents::IsCareerMatch())
        Utils::SetLevelStarRecordCount(CurrentMode().MatchSceneId, stars.record);
    if (!CurrentMode().DailyChallenge) return;
    // The coins get only the addition, while the day's entry is written again as a whole.
    AddDailyCoins(more);
    RecordDay();
}

void WinSettlement::AddDailyCoins(int more) {
    // Raised first, because the sum below includes it: 12 collected, 2 waiting and 3 more make 17,
    // which reaches a bonus at 15.
    AddTo(saveKey::dailyChallengeUncollectCoins, more);
    const TourChestManager& chests = TourChestManager::Instance();
    const BonusLadder ladder = chests.DailyChallengeBonuses();
    const int all = EasySave::GetInt(saveKey::dailyChallengeCoins, 0) +
                    EasySave::GetInt(saveKey::dailyChallengeUncollectCoins, 0);
    // The test for an empty ladder also guards the call of front() below.
    const bool reachReward =
        !ladder.empty() && chests.GetCollectingDailyChallengeBonus(false, false).Progress <= all;
    EasySave::SetInt(DailyFlags::LeastUncollectCoinString, reachReward ? ladder.front().Progress : 0);
}

// ---- The steps ----

void WinSettlement::Settle(Stars stars) const {
    const auto& context = GameDataEffective::Now();
    BuffManager::Instance().SetWinCombo(BuffSave::WinCombo() + 1);
    RunningEvents::CountCombo(true);
    if (context.IsLegendaryMatch) {
        LegendaryMatchManager::Instance().ApplyCollection();
        LegendaryMatchManager::Instance().SaveCollection();
    }
    SeasonAwardManager::OnSceneFinished();
    MatchReports::Win(stars.match);
    AddTo(saveKey::videoLevelInterval);
    AddTo(saveKey::videoSkipTicketInterval);
    CountDownToPromotion();
    // Comes before MoveOn, since it recognises a first win by the progress still standing at this
    // match. AdjustDifficulty below makes the same comparison.
    if (RunningEvents::IsCareerMatch()) RecordCareerWin(stars.record);
    HeroStarManager::Instance().ClearGeneration();
    ItemManager::RenewBonusItem();
    AdjustDifficulty();
    if (view.itemBoard)
        for (const int item : view.itemBoard->guidedItem) LocalDataBase::SetItemUnlockGuided(item);

    // While the tournament is available, a career match goes neither through RaiseStreaks nor
    // through MoveOn; a match of the tournament itself is moved on by AdvanceTournament.
    if (RunningEvents::IsCareerMatch() && LegendaryMatchManager::Instance().Available()) {
        // No streak counts beside the tournament.
        if (context.IsLegendaryMatch) AdvanceTournament();
    } else {
        if (RunningEvents::IsCareerMatch() && RunningEvents::CountsForStreaks()) RaiseStreaks();
        SeasonAwardManager::OnSceneCompleted();
        MoveOn(stars.match);   // all steps above ask whether this is a first win
    }
    // Can stand after the move because AdvanceTournament has put the won match back into the
    // context.
    RecordGoals();
}

/// To the next match of whatever this one belongs to.
void WinSettlement::MoveOn(int stars) const {
    auto& context = GameDataEffective::Now();
    // The first condition that holds decides, so one match moves one thing on. A career match that
    // is not at the frontier changes no progress here.
    if (context.DailyChallenge)
        FinishDailyChallenge(stars);
    else if (context.InInstance)
        FinishChampionRoadScene(context);
    else if (context.InPvP)
        context.PvPJustFinished = true;
    else if (context.Minigame)
        FinishMinigame(context);
    else if (RunningEvents::IsFrontier())
        AdvanceCareer(context);
}

void WinSettlement::RecordCareerWin(int recordStar) const {
    auto& context = GameDataEffective::Now();
    Utils::SetLevelStarRecordCount(context.MatchSceneId, recordStar);
    constexpr int never = 999;   // no video has paid a rewind yet
    const int wins = EasySave::GetInt(saveKey::videoRewindLevelInterval, never);
    // The starting value stays as it is; counting on from it would turn "never" into an ordinary
    // number of wins.
    EasySave::SetInt(saveKey::videoRewindLevelInterval, wins == never ? never : wins + 1);
    // RecordLevelStandard measures the failures in `currentLevelFailedTime`, so it has to run
    // before that is cleared below.
    if (GameProgress::Progress() == context.MatchSceneId && !GameData::IsTrainingStar(context.MatchSceneId))
        StoredDifficulty::RecordLevelStandard();
    EasySave::SetInt(saveKey::diffDownRewind, 0);
    EasySave::SetInt(saveKey::currentLevelFailedTime, 0);
    context.MainSceneJustFinished = true;
    if (view.failed) AddTo("failed_finish_count");
}

void WinSettlement::RaiseStreaks() const {
    auto& context = GameDataEffective::Now();
    // The jigsaw and the building each take the player's goals as their own points, and both may
    // run at once. The season's streak grows in either case.
    if (RunningEvents::JigsawWantsCoins()) {
        context.SetWinningStreakCount(context.WinningStreakCount() + 1);
        AddTo(saveKey::jigsawActivityUncollectCoins, view.MyScore);
        EasySave::SetInt(saveKey::jigsawMultipled, 0);   // sic
    }
    if (RunningEvents::IsBuilding()) {
        if (EventFlags::OuterBuildMultiplierEnabled()) OuterBuildManager::Instance().AddWinningStreak();
        OuterBuildManager::AddUncollectPoints(view.MyScore);
    }
    context.SetSeasonWinningStreakCount(context.SeasonWinningStreakCount() + 1);
}

void WinSettlement::FinishDailyChallenge(int coins) const {
    auto& context = GameDataEffective::Now();
    EventLog::LogEvent("daily_challenge_finish_2", "player_tier", StoredDifficulty::Tier());
    // The date is stored only if the challenge played is the one that the setting names; finishing
    // another day's leaves it alone.
    if (context.DailyChallengeProgress == ABTest::DailyChallengeProgress())
        EasySave::SetInt(saveKey::lastDailyChallengeFinishDate, PlayerSetting::GetCurrentDate());
    EasySave::SetInt(saveKey::dailyChallengeUsedStart, context.DailyChallengeProgress);   // leaving keeps it
    AddDailyCoins(coins);
    context.DailyChallengeJustFinished = true;
    EventLog::LogEvent("daily_challenge_collectibles",
                       {{"quantity", coins},
                        {"type", 0},
                        {"day", context.DailyChallengeProgress},
                        {"team", EasySave::GetInt(saveKey::dailyChallengeSide, -1)}});
    RecordDay();
}

/// The coins of the levels before, and of the last one, where the ball may still take one.
void WinSettlement::RecordDay() const {
    // Works on a copy, so when a late star brings a second call, the last level is not added twice
    // to the view's record.
    std::vector<bool> coins = view.HeroStarRecord;
    HeroStarManager::Instance().RecordHeroStar(coins);
    std::vector<DailyChallengeSave> days = DailyResults::ReadDailyChallengeSave();
    // at() throws if the saved list has no entry for this day, so the list must already be long
    // enough.
    days.at(static_cast<size_t>(GameDataEffective::Now().DailyChallengeProgress)) = {true, coins};
    DailyResults::WriteDailyChallengeSave(days);
}

void WinSettlement::RecordGoals() const {
    const auto& context = GameDataEffective::Now();
    const int goals = MatchLevels::HeroScores(), assists = MatchLevels::HeroAssists();
    // Goals on this road go to counters of their own season and not to the totals. A daily
    // challenge adds to neither.
    if (context.InInstance) {
        AddTo(saveKey::instanceGoals + std::to_string(context.Scene->SeasonId), goals);
        AddTo(saveKey::instanceAssists + std::to_string(context.Scene->SeasonId), assists);
    } else if (!context.DailyChallenge) {
        SyncIntData::SetInt(Srv::goal_count, SyncIntData::GetInt(Srv::goal_count) + goals);
        SyncIntData::SetInt(Srv::assist_count, SyncIntData::GetInt(Srv::assist_count) + assists);
        AddTo("team_goals", view.MyScore);
        // Any other match has the number of one of the career.
        if (!RunningEvents::IsCareerMatch() || context.IsLegendaryMatch) return;
        // The records keep the best number for each scene, unlike the totals above, which add up:
        // 2 goals after an earlier 3 leave the record at 3.
        LocalDataBase::SetHeroGoalRecords(WithRecord(LocalDataBase::HeroGoalRecords(), goals));
        LocalDataBase::SetHeroAssistRecords(WithRecord(LocalDataBase::HeroAssistRecords(), assists));
    }
}

}   // namespace PZ
