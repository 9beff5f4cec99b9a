#pragma once

namespace PZ {

/// Which kind of play the next match belongs to. The match context extends it.
///
/// Scenes are looked up in the tables of the mode, so look-ups ask for one; without it they take the one of
/// the match that is set up.
struct MatchMode {
    int MatchSceneId = 0;
    bool IsLegendaryMatch = false;
    bool DailyChallenge = false;
    bool DailyTraining = false;
    bool InInstance = false;   // champion road
    bool Minigame = false;
    bool JigsawActivity = false;
    bool InPvP = false;
    bool RealPvP = false;   // the duel runs against a person on the server
    int PvPMode = 0;        // 1 = timed duel

    /// Not a match of the career.
    bool DailyLevels() const { return DailyChallenge || InInstance || InPvP || Minigame; }
};

/// Of the match that is set up.
const MatchMode& CurrentMode();

}   // namespace PZ
