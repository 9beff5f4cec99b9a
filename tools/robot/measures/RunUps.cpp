/*
 * Follows the view from the swipe to the strike and on into the flight. While the swipe is
 * awaited, Watch overwrites `aimed` in each picture, so that the last one counts; afterwards it
 * tracks how small the goal and a man at the ball become against it. NoteStrike writes the note
 * once the ball moves, and Tell makes figures of the notes. Whatever clears `aimed` ends the
 * run-up.
 */
#include "tools/robot/measures/RunUps.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <vector>

#include "game/level/Court.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/match/state/MatchLevels.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Text.h"
#include "tools/robot/measures/Figures.h"
#include "tools/robot/measures/Notes.h"

namespace robot {
namespace {

struct RunUp {
    static constexpr const char* kind = "run-up";
    static auto Fields(auto& one) {
        return std::tie(one.scene, one.level, one.pictures, one.hadGoal, one.leastMan, one.leastGoal);
    }

    int scene = 0, level = 0;
    int pictures = 0;
    bool hadGoal = false;   // whole and from before, when he aimed
    float leastMan = 0, leastGoal = 0;
};

bool IsBehindEye(rt::Vec3 place) {
    return Eye().WorldToViewport(place).z <= 0;
}

/// From its side, as at a corner, one post stands before the other: how far apart they seem tells nothing.
bool SeesGoalFromBefore() {
    const rt::Vec3 way = Court::GoalCenter - Eye().Place().Position();
    // Within 45 degrees of the x axis: a goal 20 m off along x and 12 m along z counts, one 5 m
    // and 20 m off doesn't.
    return Goal().IsWhole() && way.x > std::abs(way.z);
}

}   // namespace

std::string RunUps::Watch() {
    constexpr int spacing = 6, flight = 60;   // pictures
    constexpr float moved = 0.1f;             // m
    const PZ::Match* match = PZ::Match::GetMatch();
    if (!match || !ShowsPlay(*match)) {
        aimed.reset();
        return {};
    }
    const rt::Vec3 ball = match->GetBallPos();
    if (match->ballDestInput->IsHeroTime()) {
        if (IsBehindEye(ball)) return aimed.reset(), std::string();
        aimed = {ball, HeightOfMan(ball), SeesGoalFromBefore() ? Goal().width : 0};
        pictures = 0;
        isStruck = false;
        leastMan = leastGoal = 1;
        return {};
    }
    if (!aimed) return {};
    ++pictures;
    if (!isStruck && Length(ball - aimed->ball) > moved) NoteStrike();
    // NoteStrike may have dropped `aimed`, so it is asked for again before it is used below.
    if (!aimed || (isStruck && pictures > flight)) {
        aimed.reset();
        return {};
    }
    // In the picture of the strike isStruck is already set, so the ball that has moved off doesn't
    // enter the shares.
    if (!isStruck) {
        if (!IsBehindEye(ball)) leastMan = std::min(leastMan, HeightOfMan(ball) / aimed->manHeight);
        if (aimed->goalWidth > 0) leastGoal = std::min(leastGoal, Goal().width / aimed->goalWidth);
    }
    // Names come at pictures 1, 7, 13 and so on; the strike starts the count again.
    return pictures % spacing == 1
               ? rt::Format("runup_{0}_{1}", GameProgress::Progress(), PZ::MatchLevels::CurrentLevelId())
               : "";
}

void RunUps::NoteStrike() {
    constexpr int shortest = 15;   // pictures: else he had the ball at his feet
    // Counted from the swipe: a ball that moves in the 10th picture leaves no note.
    if (pictures < shortest) return aimed.reset();
    notes.Add(RunUp{GameProgress::Progress(), PZ::MatchLevels::CurrentLevelId(), pictures,
                    aimed->goalWidth > 0, leastMan, leastGoal});
    isStruck = true;
    pictures = 0;
}

void RunUps::Tell(const std::string& file, Figures& figures) {
    constexpr float still = 0.9f;
    const auto all = Notes::Read<RunUp>(file);
    std::vector<float> men, goals;
    for (const RunUp& one : all) {
        men.push_back(100 * one.leastMan);
        // Without a goal to compare with, leastGoal has stayed 1 and would pass for a still
        // picture.
        if (one.hadGoal) goals.push_back(100 * one.leastGoal);
    }
    figures.Spread("a run-up: where the ball lies, smallest, % of when he aimed", men, Figures::Worst::Least);
    figures.Spread("a run-up: the goal, smallest, % of when he aimed", goals, Figures::Worst::Least);
    figures.Share("a run-up: the goal shrinks by more than a tenth", all, &RunUp::hadGoal,
                  [](const RunUp& one) { return one.leastGoal < still; });
}

}   // namespace robot
