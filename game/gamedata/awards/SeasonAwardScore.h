#pragma once

#include <vector>

#include "game/gamedata/career/Scene.h"

namespace PZ {

/// The score that wins a season's golden globe, computed from the player's records.
class SeasonAwardScore {
public:
    struct ScoreResult {
        int GoalScore = 0, AssistScore = 0, StarScore = 0, FirstClearScore = 0, TeamHonorScore = 0;
        int Total = 0;
        int GoalCount = 0, AssistCount = 0, StarCount = 0;
        int FirstClearCount = 0;   // matches won in one go
        int StreakMax = 0;
    };

    static ScoreResult Compute(int seasonId);

    // A match gets the points of its own tier, not those of the lower ones besides.
    static int StarScoreOf(int stars);
    static int StreakTierScore(int streak);
    /// Each competition that was won counts once.
    static int ComputeTeamHonorScore(int seasonId, const std::vector<const GameData::Scene*>& scenes);
};

}   // namespace PZ
