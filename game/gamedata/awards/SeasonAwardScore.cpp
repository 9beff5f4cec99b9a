/*
 * Adds up a season's score from the stored stars, streaks, goals, assists and trophies. `Compute`
 * walks the season's matches once for stars and streaks, takes goals and assists for the season as
 * a whole, and leaves the trophies to `ComputeTeamHonorScore`. It only reads records, so it can be
 * called again at any time and follows their current state.
 */
#include "game/gamedata/awards/SeasonAwardScore.h"

#include <algorithm>
#include <set>

#include "game/gamedata/awards/SeasonAwardConfig.h"
#include "game/gamedata/awards/SeasonAwardSave.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/PlayerSeasonDataSave.h"

namespace PZ {
namespace {

struct StreakTier {
    int MinCount;
    SeasonAwardConfig::ScoreType Type;
};
// Must run from the highest count down, because `StreakTierScore` takes the first tier that fits.
// With the 1 in front, each streak would score as a single win.
constexpr StreakTier StreakTiers[] = {{7, SeasonAwardConfig::ScoreType::FirstClearStreak7},
                                      {5, SeasonAwardConfig::ScoreType::FirstClearStreak5},
                                      {3, SeasonAwardConfig::ScoreType::FirstClearStreak3},
                                      {1, SeasonAwardConfig::ScoreType::FirstClear}};

}   // namespace

SeasonAwardScore::ScoreResult SeasonAwardScore::Compute(int seasonId) {
    ScoreResult result;
    const auto scenes = GameData::GetScenesBySeason(seasonId);
    // A season without matches scores 0 throughout, even if goals are on record for it.
    if (scenes.empty()) return result;
    for (const GameData::Scene* scene : scenes) {
        const int stars = Utils::GetLevelStarRecordCount(scene->Id);
        result.StarCount += stars;
        result.StarScore += StarScoreOf(stars);

        const int streak = SeasonAwardSave::GetStreak(scene->Id);
        // Covers matches without an entry and those entered but not won in one go; their stars
        // have been added already.
        if (streak <= 0) continue;
        // Paid per match, not per run: three matches that each hold a streak of 3 earn the tier of
        // 3 three times, with `FirstClearCount` 3 and `StreakMax` 3.
        result.FirstClearScore += StreakTierScore(streak);
        ++result.FirstClearCount;
        result.StreakMax = std::max(result.StreakMax, streak);
    }
    result.GoalCount = Utils::GetSeasonHeroGoalRecordCount(seasonId);
    result.AssistCount = Utils::GetSeasonHeroAssistRecordCount(seasonId);
    result.GoalScore = result.GoalCount * SeasonAwardConfig::GetScore(SeasonAwardConfig::ScoreType::HeroGoal);
    result.AssistScore =
        result.AssistCount * SeasonAwardConfig::GetScore(SeasonAwardConfig::ScoreType::HeroAssist);
    result.TeamHonorScore = ComputeTeamHonorScore(seasonId, scenes);
    result.Total = result.GoalScore + result.AssistScore + result.StarScore + result.FirstClearScore +
                   result.TeamHonorScore;
    return result;
}

int SeasonAwardScore::StarScoreOf(int stars) {
    using enum SeasonAwardConfig::ScoreType;
    // Anything above 2 gets the points of three stars.
    return stars < 1 ? 0 : SeasonAwardConfig::GetScore(stars == 1 ? Star1 : stars == 2 ? Star2 : Star3);
}

// A streak of 4 passes over 7 and 5 and gets the tier of 3; 0 or less matches no tier.
int SeasonAwardScore::StreakTierScore(int streak) {
    for (const StreakTier& tier : StreakTiers)
        if (tier.MinCount <= streak) return SeasonAwardConfig::GetScore(tier.Type);
    return 0;
}

int SeasonAwardScore::ComputeTeamHonorScore(int seasonId, const std::vector<const GameData::Scene*>& scenes) {
    std::set<std::string> counted;
    int points = 0;
    for (const GameData::Scene* scene : scenes) {
        if (!PlayerSeasonDataSave::HasSeasonTrophy(seasonId, static_cast<int>(scene->MatchType))) continue;
        const GameData::Competition* competition = GameData::GetCompetitionByScene(*scene, {});
        // Several matches can lead to the same competition, and `insert` reports true only for the
        // first of them. The tests before it keep a missing or nameless competition out of the
        // set.
        if (competition && !competition->Id.empty() && counted.insert(competition->Id).second)
            points += SeasonAwardConfig::GetTeamHonor(competition->Id);
    }
    return points;
}

}   // namespace PZ
