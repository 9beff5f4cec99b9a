#pragma once

#include <string>

#include "runtime/core/Delegate.h"
#include "runtime/scene/Ref.h"
#include "runtime/scene/Routine.h"

namespace Common {
class WindowBase;
}
namespace EngineMessages {
class PzGameOver;
}

namespace PZ {

class Match;
class RemoteMatch;

/// From the end of a level to what comes next. After the last one: score board, result window, and behind
/// that the closing cutscene, the walk off the pitch and the goal replays. The win is in the save by then
/// (`WinSettlement`). The controller owns it.
class MatchEnding : public rt::Referable {
public:
    MatchEnding(Match& match, RemoteMatch& driver) : match(match), driver(driver) {}

    void OnGameOver(const EngineMessages::PzGameOver& message);
    /// The next level, or the end of the match when the clock has run to its whistle.
    void OnCelebrateTimelineOver();
    /// Takes away what the goal has brought: windows, cameras, the standing crowd.
    void ClearStage(bool keepsPicture = false);

    /// The goals once more, in place of the closing cutscene's last picture; or from elsewhere, when they
    /// play already.
    void ShowReplay();
    /// At once, whatever cutscene plays or has left its last picture.
    void GoToReplay();

    static bool NeedShowMatchendInterstitial();
    static bool IsBonusChestLevel();
    /// The title celebration that is playing; else empty.
    static std::string& endLeagueTimelineScene();

    // A duel ends when its server says so
    void ResetDuel();
    /// `done` runs once: after the closing cutscene, or after 20 s.
    void TriggerRealPvPEndTimeline(rt::Delegate<> done);

private:
    void OnLevelWon();
    rt::Routine GoOnWhenWhistled();
    void GoOn();
    void OnLevelLost(bool isOffside);
    void EndMatch();
    void ShowInterstitial();
    Common::WindowBase* ShowDebriefing();

    void StartEndMatchTimeline();
    void StartTrainingTimeline();
    void ChooseEndMatchTimeline();
    void StartDuelTimeline();
    void OnEndMatchTimelineLoaded();
    void OnEndMathOver();   // sic
    void StartLeaveTimeline();
    void OnLeaveTimelineOver();
    rt::Routine OfferReplay();
    void StartEndLeagueTimeline();
    void OnEndLeagueTimelineLoaded(const std::string& scene);
    void OnEndLeagueTimelineOver();
    void TakeStage();

    void StartDuelEndWhenKnown();
    rt::Routine RealPvPEndTimelineTimeout();
    void FireRealPvPEndTimelineDone();

    Match& match;
    RemoteMatch& driver;
    std::string endMatchTimeline;   // empty until the first end
    bool needLeave = true;          // the players walk off after it
    bool staysOnPicture = false;    // its last one, until the player asks for the replay

    bool realPvPEndTimelineStarted = false, realPvPEndTimelineFinished = false;
    bool realPvPEndTimelineTimeoutStarted = false;
    rt::Delegate<> realPvPEndTimelineDone;
};

}   // namespace PZ
