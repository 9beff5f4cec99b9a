#pragma once

#include <memory>
#include <vector>

#include "game/match/replay/ReplayCameraGroup.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/state/MatchLevels.h"

namespace PZ {

class Match;

/// One stored goal on show, shot by shot, in slow motion. A clip in which nobody strikes is shown whole, by a
/// camera that turns after the ball.
class GoalReplay {
public:
    GoalReplay(Match& match, std::shared_ptr<const ReplayManager::Clip> clip);
    /// What is to be planned for a goal that has just been played, or stands in the scene again.
    static GoalPlan::Task TaskFor(const Match& match, const MatchLevels::Entry& played);
    /// It may begin again in the same scene. A training's tools must be set up anew.
    bool IsOf(const ReplayManager::Clip& other) const;

    /// `fillsScreen`: no window lies over the picture, so it also tells score and scorer.
    void Begin(bool fillsScreen);
    /// Shows what it has come to; false when it is over.
    bool Advance(float seconds);
    /// The same goal from elsewhere, from the shot on that is on show.
    void TakeOtherView();
    /// What was noted while it was played.
    MatchLevels::Entry Played() const;

private:
    void PlanAgain();
    const std::vector<ReplayShot>& Shots() const { return plan.views[view]; }
    void ClearStadium();
    void BeginShot(size_t which);
    void LeaveOut(const std::vector<int>& men);
    bool ShowWhole(float seconds);
    void ShowMoment(float moment);
    void ShowEnding();

    Match& match;
    const std::shared_ptr<const ReplayManager::Clip> clip;
    bool fillsScreen = false;
    ReplayCameraGroup::Band band;
    GoalPlan plan;
    size_t shot = 0;
    float passed = 0;           // s of that shot; of a whole clip, the moment it has come to
    int view = 0;               // of the plan's
    std::vector<int> leftOut;   // men
    bool hasCelebrated = false;
};

}   // namespace PZ
