#pragma once

#include <optional>

#include "game/gamedata/match/Timeline.h"
#include "runtime/scene/Ref.h"
#include "runtime/scene/Routine.h"

namespace EngineMessages {
class FloatValues;
class MatchScoreChanged;
}   // namespace EngineMessages

namespace PZ {

class Match;
class PlayerInfo;
class RemoteMatch;

/// Credits a goal and celebrates it: tells the engine where the men run, follows them with a camera, and
/// plays the cutscene when the level is over. The controller owns it.
///
/// The goal arrives up to 0.6 s before it is seen, so that the engine gets the answer in time. The camera
/// cuts to the scorer when one has seen the ball in the net.
class GoalCelebration : public rt::Referable {
public:
    GoalCelebration(Match& match, RemoteMatch& driver) : match(match), driver(driver) {}

    void OnMatchScoreChanged(const EngineMessages::MatchScoreChanged& message);
    /// Our keeper has held a penalty.
    void CelebrateSave();

    bool NeedCeleTimeline() const;
    /// The ending goes on when it is over, or at once.
    void StartCelebrateTimeline(bool endMatch);
    bool celebrating = false;   // its cutscene loads or plays

private:
    void DelayGoalValidated();
    void Celebrate(const PlayerInfo& scorer);
    /// Leaves the message empty when nothing fits.
    void ChooseCelebration(const PlayerInfo& scorer, EngineMessages::FloatValues& order);
    rt::Routine DelayCelebrationCamera();
    void ShowInHud();
    rt::Routine TurnToKeeper();
    void GrantBonusStar();
    void OnCelebrateTimelineLoaded();

    Match& match;
    RemoteMatch& driver;
    std::optional<GameData::Celebration> celebration;   // of the last goal
    bool celebrationZFlip = false;                      // on the other side of the pitch
};

}   // namespace PZ
