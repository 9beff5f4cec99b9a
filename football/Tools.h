#pragma once

#include <array>
#include <cstdint>

#include "football/Vector.h"

/// Things on the pitch that the ball can hit: gates, rings, targets, cones, free balls.
namespace football {

struct State;
struct Setup;

constexpr int MaxTools = 64;

struct Tool {
    Vec3 position;
    Quat rotation;
    Vec3 velocity, spin;
    bool gone = false;      // broken, or vanished
    bool touched = false;   // since the last answer counts began
    bool fallen = false;
    bool inside = false;   // the ball is in one of its goals
    bool asleep = true;
    int contact = -1000;   // frame of the last touch by the ball
};

struct Tools {
    int count = 0;
    int started = -1;   // frame of the first kick: some begin to move then
    std::array<Tool, MaxTools> all;
};

void PlaceTools(State& state, const Setup& setup);

/// Moves the tools, and lets the ball, which came from `before`, bounce off them.
void MoveTools(State& state, const Setup& setup, Vec3 before);

}   // namespace football
