#pragma once

#include <cstdint>

namespace Srv {
class PvpMatchResult;
}

/// Tells analytics how duels end and how the player climbs. Each duel is told once.
class PvpEventLog {
public:
    // In the settings: the best rank ever, and the duels won and lost since it was reached
    static constexpr const char* KeyBestTier = "pvp_best_tier";
    static constexpr const char* KeyBestWin = "pvp_best_tier_win";
    static constexpr const char* KeyBestLose = "pvp_best_tier_lose";

    /// After the session has taken the result.
    static void LogGameEnd(const Srv::PvpMatchResult& result);
    /// The player walks out; before the session is emptied.
    static void LogGameEndQuit();

    /// Tier and division as one rank, from 1; 0 for none.
    static int64_t TierNumber(int tierId, int subTier);
    /// Analytics take no negative numbers: -3 is 9997.
    static int64_t EncodeDiff(int64_t difference) {
        return difference >= 0 ? difference : 10'000 + difference;
    }
};
