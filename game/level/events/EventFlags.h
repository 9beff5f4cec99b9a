#pragma once

#include <chrono>
#include <string>

namespace PZ {

/// Whether champion road, minigame and building are open. **Asking may write to the save**: it starts a
/// player's term, and clears what an ended event has left. Never keep an answer, and never ask just to look.
struct EventFlags {
    static bool ChampionRoad();
    /// Layout of the chapter list: 0 without daily chapters, which are then forgotten; 2 with one at its top;
    /// 1 and 3 with three on a tab of their own.
    static int ChampionRoadRotation();
    static std::chrono::sys_days ChampionRoadRotationStart();
    static int ChampionRoadRotationId();   // today; the first day is 1

    static bool MiniGameEnabled();
    static int MiniGameCurrentId();
    static std::string MiniGameRemain();

    static bool OuterBuildEnabled();
    static int OuterBuildCurrentId();
    static std::string OuterBuildRemain();
    static bool OuterBuildMultiplierEnabled();
};

}   // namespace PZ
