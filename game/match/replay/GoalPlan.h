#pragma once

#include <array>
#include <optional>
#include <span>
#include <vector>

#include "game/match/replay/Footage.h"
#include "game/match/replay/ShotPlan.h"

/// How a clip's replay will look. To work it out takes longer than a frame should: `ReplayManager` has it
/// done beside the main thread, as soon as the clip is whole.
struct GoalPlan {
    struct Task {
        int goalFrame = 0;   // as the engine counts; 0 without a goal
        int scorer = -1;     // who is celebrated; -1: who has struck
        bool isOwnGoal = false;
        bool isSave = false;   // the player has kept his own goal
        float aspect = 1;      // width by height of the pictures
        ReplaySurroundings around;
    };
    static GoalPlan Make(std::span<const EngineFrame> frames, const Task& task);

    Task task;
    std::optional<GoalStory> story;
    /// From either side of the ball's way. None for a clip without a strike.
    std::array<std::vector<ReplayShot>, 2> views;
};
