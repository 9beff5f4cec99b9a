/*
 * Runs the golden boot and golden globe from the target of a season to the trophies.
 * InitSeasonAward saves a season's targets once, derived from how the season before went.
 * BeginAttempt then describes the match being played in one shared record, which OnSceneFinished
 * and OnSceneCompleted build on. After the last scene, SettleSeasonAndCheckPrize compares the
 * score with the saved targets, claims what was won and queues cups and trophy drops, which the
 * Take functions hand out and remove.
 */
#include "game/gamedata/awards/SeasonAwardManager.h"

#include <algorithm>
#include <utility>

#include "game/foundation/log/EventLog.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/awards/MissedSettlement.h"
#include "game/gamedata/awards/SeasonAwardConfig.h"
#include "game/gamedata/awards/SeasonAwardSave.h"
#include "game/gamedata/awards/SeasonAwardScore.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/net/save/PlayerSeasonDataSave.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"

namespace PZ {
namespace {

using GameData::MatchType;

/// The last match that was started.
struct AwardAttempt {
    int playedSceneId = 0;
    int playedSceneSeasonId = 0;        // 0 outside the career
    bool playedSceneFrontier = false;   // it had not been won before
    // Set by OnSceneFinished. Equal to playedSceneId when the match that was started also came to
    // its end.
    int completedSceneId = 0;
    int seasonId = 0;   // 0 when its season has no awards
    // The clear still counts for the streak. InvalidateAttempt ends this without touching the rest
    // of the record.
    bool valid = false;
    // The scene was at the career's progress and had no streak entry when the match began, so a
    // win may extend the run.
    bool firstPlay = false;
};
rt::Static<AwardAttempt> attempt;

struct PendingTrophyDrop {
    int seasonId = 0;
    MatchType matchType{};
    bool operator==(const PendingTrophyDrop&) const = default;
};
// Names of cups waiting for TakePendingPrizeCups. BeginAttempt empties this list but leaves the
// trophy drops, which may be taken later.
rt::Static<std::vector<std::string>> pendingPrizeCups;
rt::Static<std::vector<PendingTrophyDrop>> pendingTrophyDrops;

struct TargetLimits {
    int base, min, max;
    /// A table may hold a `min` above its `max`.
    int Keep(int value) const { return value < min ? min : std::min(value, max); }
};

TargetLimits LimitsOf(const SeasonAwardConfig::TargetRow& row, bool isGoldenBoot) {
    if (isGoldenBoot) return {row.GoldenBootBaseTarget, row.GoldenBootMinTarget, row.GoldenBootMaxTarget};
    return {row.GoldenGlobeBaseTarget, row.GoldenGlobeMinTarget, row.GoldenGlobeMaxTarget};
}

/// This season's base, plus what last season's target lay above its own, plus the band of how it went.
int ComputeCurrentTarget(int seasonId, const SeasonAwardConfig::TargetRow& row, bool isGoldenBoot) {
    const TargetLimits limits = LimitsOf(row, isGoldenBoot);
    const auto stored = SeasonAwardSave::TryGetTarget(seasonId - 1);
    const auto* prevRow = SeasonAwardConfig::GetTargetRow(seasonId - 1);
    // Without a saved target or a table row for last season there is nothing to carry over, so the
    // plain base applies.
    if (!stored || !prevRow) return limits.base;

    const int prevBase = LimitsOf(*prevRow, isGoldenBoot).base;
    // The carried globe value is the one before the club's adjustment. Otherwise last season's
    // club would still lower the target of this season.
    const int prevTarget = isGoldenBoot ? stored->boot : stored->globeStandard;
    const int achieved = isGoldenBoot ? Utils::GetSeasonHeroGoalRecordCount(seasonId - 1)
                                      : SeasonAwardScore::Compute(seasonId - 1).Total;
    // Success is measured against the target the player really had, which for the globe includes
    // the club's adjustment.
    const bool wasReached = achieved >= (isGoldenBoot ? stored->boot : stored->globe);
    if (prevTarget < prevBase && wasReached) return limits.base;   // he needs no more help
    // With a base of 24, last season's base of 20 and target of 22, and 25 achieved, the gap is 3.
    // If its band gives 2, the target is 24 + 22 - 20 + 2 = 28, then held within the limits.
    return limits.Keep(limits.base + prevTarget - prevBase +
                       SeasonAwardConfig::GetDynamicAdjust(isGoldenBoot, achieved - prevTarget));
}

/// A run never reaches back into the season before.
int GetPrevSceneStreak(int sceneId) {
    // Relies on scene ids that follow one another inside a season. If the season starts with scene
    // 41, scene 41 gets 0 and scene 42 reads the streak of 41.
    const auto scenes = GameData::GetScenesBySeason(attempt->seasonId);
    return scenes.empty() || scenes.front()->Id == sceneId ? 0 : SeasonAwardSave::GetStreak(sceneId - 1);
}

/// The last scene of the season, when it is the one just won.
const GameData::Scene* JustWonLastScene(int seasonId) {
    const auto scenes = GameData::GetScenesBySeason(seasonId);
    const int played = attempt->playedSceneId;
    // Both ids must match: a last scene that was started but not finished does not count.
    return !scenes.empty() && scenes.back()->Id == played && played == attempt->completedSceneId
               ? scenes.back()
               : nullptr;
}

// True only on the first claim. This is what lets a season be settled again, after a replay for
// instance, without giving the same award twice.
bool ClaimTrophy(int seasonId, MatchType type) {
    if (PlayerSeasonDataSave::HasSeasonTrophy(seasonId, static_cast<int>(type))) return false;
    PlayerSeasonDataSave::ClaimSeasonTrophy(seasonId, static_cast<int>(type));
    return true;
}

bool WinsTrophy(const GameData::Scene& scene) {
    switch (scene.MatchType) {
        case MatchType::prize:
        case MatchType::club_champion_cup_knockout_final:
        case MatchType::continental_cup_knockout_final:
        case MatchType::world_cup_final:
        case MatchType::olympic_games_knockout_final:
            return true;
        // The table row decides here, not the match: a league scene brings the trophy only with
        // rank 1, a league cup final with any rank other than 0.
        case MatchType::league:
            return scene.SeasonRank == 1;
        case MatchType::league_cup_final:
            return scene.SeasonRank != 0;
        default:
            return false;
    }
}

/// The map claims the trophies of all other matches, but it comes too late for this one.
void ClaimLastSceneTrophy(int seasonId) {
    const GameData::Scene* last = JustWonLastScene(seasonId);
    // Progress beyond the scene shows that it was won. ClaimTrophy stands last because it writes
    // to the save and must not run unless the other conditions hold.
    if (last && last->Id < GameProgress::RawProgress() && WinsTrophy(*last) &&
        ClaimTrophy(seasonId, last->MatchType))
        pendingTrophyDrops->push_back({seasonId, last->MatchType});
}

void LogSeasonResult(int seasonId, const SeasonAwardManager::SeasonAwardResult& result) {
    // The offsets show how far the targets moved from the table's base. For the globe the value
    // before the club's adjustment is used, so the offset holds the carried difference and not the
    // club.
    const auto* row = SeasonAwardConfig::GetTargetRow(seasonId);
    EventLog::LogEvent(
        "season_award_result",
        {{"season_id", seasonId},
         {"golden_boot_target", result.goldenBootTarget},
         {"goal_count", result.goalCount},
         {"golden_boot_result", int{result.goldenBoot}},
         {"golden_globe_score", result.globeScore},
         {"golden_globe_target", result.goldenGlobeTarget},
         {"golden_globe_result", int{result.goldenGlobe}},
         {"golden_boot_offset", result.goldenBootTarget - (row ? row->GoldenBootBaseTarget : 0)},
         {"golden_globe_offset", result.goldenGlobeStandard - (row ? row->GoldenGlobeBaseTarget : 0)}});
}

void QueueAward(int seasonId, MatchType type, const char* cup, const char* event) {
    pendingPrizeCups->push_back(cup);
    pendingTrophyDrops->push_back({seasonId, type});
    EventLog::LogEvent(event, {{"season_id", seasonId}, {"is_replay", int{!attempt->playedSceneFrontier}}});
}

/// False when there is none.
bool QueueNewAwards(int seasonId, const SeasonAwardManager::SeasonAwardResult& result) {
    if (!result.goldenBootNew && !result.goldenGlobeNew) return false;

    pendingPrizeCups->clear();
    // Removes award drops left from an earlier settlement but keeps the other trophies, such as
    // one that ClaimLastSceneTrophy has just queued.
    std::erase_if(*pendingTrophyDrops, [](const PendingTrophyDrop& drop) {
        return drop.matchType == MatchType::prize_goldenboot ||
               drop.matchType == MatchType::prize_goldenglobe;
    });
    if (result.goldenGlobeNew)
        QueueAward(seasonId, MatchType::prize_goldenglobe, SeasonAwardManager::CupGoldenGlobe,
                   "golden_globe_award_get");
    if (result.goldenBootNew)
        QueueAward(seasonId, MatchType::prize_goldenboot, SeasonAwardManager::CupGoldenBoot,
                   "golden_boot_award_get");
    return true;
}

}   // namespace

// --- A season

float SeasonAwardManager::SeasonAwardProgress::Ratio(int value, int target) {
    // A target below 1 gives 0, which also avoids dividing by zero. 15 of 20 gives 0.75, and 25 of
    // 20 stops at 1.
    return target < 1 ? 0 : std::clamp(static_cast<float>(value) / static_cast<float>(target), 0.f, 1.f);
}

// Asks the design table whether a season may have awards, while IsActivated asks the save whether
// targets were set. Both are false when the mode is 0.
bool SeasonAwardManager::CanInit(int seasonId) {
    return ABTest::SeasonAwardMode() != 0 && SeasonAwardConfig::IsEnabled(seasonId);
}

bool SeasonAwardManager::IsActivated(int seasonId) {
    return ABTest::SeasonAwardMode() != 0 && SeasonAwardSave::HasTarget(seasonId);
}

void SeasonAwardManager::InitSeasonAward(int seasonId) {
    if (!CanInit(seasonId)) return;
    // Targets are fixed once: a later change of the tables or of the club does not move the goal
    // of a season that is under way.
    if (SeasonAwardSave::HasTarget(seasonId)) return SeasonAwardSave::MarkEverActivated();
    const auto* row = SeasonAwardConfig::GetTargetRow(seasonId);
    if (!row) return;

    const int boot = ComputeCurrentTarget(seasonId, *row, true);
    const int standard = ComputeCurrentTarget(seasonId, *row, false);
    const GameData::Club* club = GameData::GetCurrentSeasonClub();
    // The adjustment is subtracted and the limits are applied again: a standard of 100 with an
    // adjustment of 10 gives 90, or the minimum if that is higher. Without a club nothing is
    // subtracted.
    const int globe =
        LimitsOf(*row, false).Keep(standard - (club ? SeasonAwardConfig::GetClubAdjust(club->Id) : 0));
    // The standard is saved beside the globe's target because next season's computation starts
    // from it.
    SeasonAwardSave::SetTarget(seasonId, {boot, globe, standard});
    SeasonAwardSave::MarkEverActivated();
    EventLog::LogEvent(
        "season_award_init",
        {{"season_id", seasonId}, {"golden_boot_target", boot}, {"golden_globe_target", globe}});
}

SeasonAwardManager::SeasonAwardProgress SeasonAwardManager::GetProgress(int seasonId) {
    const auto target = IsActivated(seasonId) ? SeasonAwardSave::TryGetTarget(seasonId) : std::nullopt;
    if (!target) return {};
    const auto score = SeasonAwardScore::Compute(seasonId);
    return {true, score.GoalCount, target->boot, score.Total, target->globe};
}

// --- A match

void SeasonAwardManager::BeginAttempt(int sceneId) {
    // Past the last scene of the career no match counts as new or as a first play.
    const bool isCareerRunning = GameProgress::RawProgress() <= ABTest::MaxSceneId();
    *attempt = {.playedSceneId = sceneId,
                .playedSceneFrontier = isCareerRunning && sceneId >= GameProgress::Progress()};
    pendingPrizeCups->clear();
    // Leaving early keeps the season ids at 0 and the attempt invalid, so a match outside the main
    // line has no effect on streaks.
    if (!IsPlayedSceneMainLine()) return;

    const GameData::Scene* scene = GameData::GetSceneById(sceneId, {});
    // Must be set before the next check, which reads the season from the attempt.
    attempt->playedSceneSeasonId = scene ? scene->SeasonId : 0;
    if (!IsPlayedSeasonActivated()) return;

    // Read before the start is marked in the save, so that the mark for this very attempt cannot
    // influence the answer.
    attempt->firstPlay =
        isCareerRunning && sceneId == GameProgress::Progress() && !SeasonAwardSave::HasStreak(sceneId);
    if (attempt->firstPlay) SeasonAwardSave::MarkAttemptStarted(sceneId);
    attempt->seasonId = attempt->playedSceneSeasonId;
    attempt->valid = true;
}

// The ids stay, so the end of the season is still recognised and settled; only the first clear is
// lost.
void SeasonAwardManager::InvalidateAttempt() {
    attempt->valid = false;
}
bool SeasonAwardManager::CanPreserveFirstClear() {
    return attempt->valid && IsActivated(attempt->seasonId);
}
bool SeasonAwardManager::ShouldPromptFirstClearLoss() {
    return CanPreserveFirstClear() && attempt->firstPlay;
}
// 1 while the first clear can be kept, 0 once it is lost, -1 when the season has no awards.
int SeasonAwardManager::GetFirstClearFlag() {
    return IsActivated(attempt->seasonId) ? int{attempt->valid} : -1;
}
int SeasonAwardManager::GetPlayedSceneId() {
    return attempt->playedSceneId;
}
// Asks the current mode and not the attempt, so the mode must be in place before BeginAttempt is
// called.
bool SeasonAwardManager::IsPlayedSceneMainLine() {
    return GameDataEffective::Now().IsMainLineMatch;
}
bool SeasonAwardManager::IsPlayedSceneReplay() {
    return !attempt->playedSceneFrontier;
}
bool SeasonAwardManager::IsPlayedSeasonActivated() {
    return IsActivated(attempt->playedSceneSeasonId);
}

void SeasonAwardManager::OnSceneFinished() {
    attempt->completedSceneId = CurrentMode().MatchSceneId;
}

bool SeasonAwardManager::OnSceneCompleted() {
    if (!CanPreserveFirstClear()) return false;
    const int sceneId = CurrentMode().MatchSceneId;
    // A streak once earned is kept, so winning the scene again neither raises nor resets it.
    if (SeasonAwardSave::GetStreak(sceneId) >= 1) return true;
    // The run continues only while progress has not passed this scene, so this has to be called
    // before the win moves it on. After a streak of 4 the scene gets 5; a win that was not a first
    // play gets 1.
    const bool continuesRun = attempt->firstPlay && GameProgress::Progress() <= sceneId;
    SeasonAwardSave::SetStreak(sceneId, continuesRun ? GetPrevSceneStreak(sceneId) + 1 : 1);
    return true;
}

// --- The end of a season

int SeasonAwardManager::GetJustFinishedSeasonId() {
    if (!IsPlayedSeasonActivated() || attempt->playedSceneId < 1 ||
        attempt->playedSceneId != attempt->completedSceneId)
        return 0;
    const int seasonId = attempt->playedSceneSeasonId;
    // A replay of whichever scene can lift the score over a target, so it settles the season
    // again. A new match does so only at the season's last scene.
    return IsPlayedSceneReplay() || JustWonLastScene(seasonId) ? seasonId : 0;
}

SeasonAwardManager::SeasonAwardResult SeasonAwardManager::SettleSeason(int seasonId) {
    const auto target = IsActivated(seasonId) ? SeasonAwardSave::TryGetTarget(seasonId) : std::nullopt;
    if (!target) return {};
    ClaimLastSceneTrophy(seasonId);   // before the score, in which it counts
    const auto score = SeasonAwardScore::Compute(seasonId);

    SeasonAwardResult result{.isNewRule = true,
                             .goldenBoot = score.GoalCount >= target->boot,
                             .goldenGlobe = score.Total >= target->globe,
                             .goalCount = score.GoalCount,
                             .globeScore = score.Total,
                             .goldenBootTarget = target->boot,
                             .goldenGlobeTarget = target->globe,
                             .goldenGlobeStandard = target->globeStandard};
    // The trophy is claimed only if the target was reached, and the award is new only if it had
    // not been claimed before.
    result.goldenBootNew = result.goldenBoot && ClaimTrophy(seasonId, MatchType::prize_goldenboot);
    result.goldenGlobeNew = result.goldenGlobe && ClaimTrophy(seasonId, MatchType::prize_goldenglobe);
    return result;
}

bool SeasonAwardManager::SettleSeasonAndCheckPrize() {
    const int seasonId = GetJustFinishedSeasonId();
    if (seasonId <= 0) return false;
    const SeasonAwardResult result = SettleSeason(seasonId);
    // Replays are left out of this event but can still bring a new award below.
    if (!IsPlayedSceneReplay()) LogSeasonResult(seasonId, result);
    return QueueNewAwards(seasonId, result);
}

int SettleMissedSeason() {
    const auto& scenes = GameData::GetScenes();
    const auto won = std::ranges::find(scenes, GameProgress::RawProgress() - 1, &GameData::Scene::Id);
    // The latest win is the scene just below the progress. Unless it closes its season, there is
    // nothing to settle.
    if (won == scenes.end() || GameData::GetScenesBySeason(won->SeasonId).back()->Id != won->Id) return 0;
    *attempt = {.playedSceneId = won->Id, .playedSceneFrontier = true, .completedSceneId = won->Id};
    // The attempt was filled as if the last match had just ended, because JustWonLastScene and the
    // award event read it. It is reset afterwards so that no later query takes it for a real
    // match.
    const bool isNew = QueueNewAwards(won->SeasonId, SeasonAwardManager::SettleSeason(won->SeasonId));
    *attempt = {};
    // Only the cups are dropped; the trophy drops stay queued for the map.
    pendingPrizeCups->clear();
    return isNew ? won->SeasonId : 0;
}

void SeasonAwardManager::TakePendingPrizeCups(std::vector<std::string>& cups) {
    // The queue is emptied in the same step, so a second call gives an empty list. What the
    // caller's list held before is replaced.
    cups = std::exchange(*pendingPrizeCups, {});
}

bool SeasonAwardManager::TakePendingTrophyDrop(int seasonId, int matchType) {
    const auto found = std::ranges::find(*pendingTrophyDrops,
                                         PendingTrophyDrop{seasonId, static_cast<MatchType>(matchType)});
    if (found == pendingTrophyDrops->end()) return false;
    // Removes a single entry, so a drop is handed out once.
    pendingTrophyDrops->erase(found);
    return true;
}

}   // namespace PZ
