#pragma once

#include <optional>
#include <vector>

/// Levels to go on with when the server's next one is late: by tier, from "levels_pvp_fallback.csv".
class PvpFallbackLevels {
public:
    static constexpr int LateGameSeconds = 10;   // from here on, one tier easier

    static void ResetForMatch();
    /// Repeats none while the tier has others. None when the table is empty.
    static std::optional<int> Pick(int matchTier);

    static std::vector<int> GetTierList(int tier);
    static std::vector<int> GetAllLevels();
    /// This game has the level, and it is no cutscene.
    static bool IsPlayable(int levelId);
};
