#pragma once

#include <vector>

#include "game/engine/LoadLevelData.h"
#include "game/gamedata/career/Scene.h"
#include "runtime/math/Vec.h"

namespace PZ {

/// The levels of the match that is played, in their order, and what was noted of them. It outlives the match:
/// replays, result and celebrations read it until the next one is entered.
///
/// An id above 0 is a playable level; the others are cinematics, never played.
class MatchLevels {
public:
    struct Entry {
        LevelView Data;
        rt::Vec3 LastInputPos;                      // the ball at the player's last kick
        int ReplayGoalType = 0;                     // 0 none
        int ScoredPlayerId = 0, ScoredTeamId = 0;   // database id, side
        bool IsOwnGoal = false;
        int GoalTime = 0;   // engine frame

        int LevelId() const { return Data.Id(); }
    };
    static const std::vector<Entry>& Entries();
    static Entry& CurrentEntry();   // to note something; throws outside the list
    static std::vector<LevelView> LevelDataList();
    static void ClearEntries();
    /// Throws `rt::Error` for a level that is not there, and then leaves the list as it was.
    static void AppendEntry(int levelId);

    static int LevelIndex();
    static void GoToEntry(int index);
    static int FirstPlayableLevelIndex();   // -1 while the list has none
    static int LastPlayableLevelIndex();
    static int GetPlayableLevelIndex();
    static int GetRemainPlayableLevelCount();   // the current one included
    /// The goal of this level, the last one, gives the match its result: a lead by one or a draw.
    static bool IsEqualOrOvertakeFinally();

    static int CurrentLevelId();                        // 0 outside the list
    static LevelView CurrentLevelData();                // empty outside the list
    static const PZLevel::LevelData* PlayableLevel();   // the same; none for a cinematic too
    static bool SavePenaltyLevel();                     // the player keeps goal
    /// Minute and score, as the tables told when the level was taken up; none for one that they lack.
    static const GameData::Level* CurrentLevel();
    static void LookUpCurrentLevel();

    // What the current level asks of the camera
    static float CameraFovInMatch();
    static float CameraTanInMatch();
    static float CameraYInMatch();

    // Of the hero in this attempt
    static int HeroScores();
    static int HeroAssists();
    static void CountForHero(int goals, int assists);
    static void ForgetHeroCounts();

    static int Tick();   // the engine frame on show
    static void NoteTick(int frame);
};

}   // namespace PZ
