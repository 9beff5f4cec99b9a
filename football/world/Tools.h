#pragma once

#include <array>
#include <cstdint>

#include "football/world/Vector.h"

/// Things on the pitch that the ball can hit: gates, rings, targets, cones, free balls. Some are fixed, some
/// move to and fro, some are knocked about.
namespace football {

struct State;
struct Setup;
struct ToolShape;

constexpr int MaxTools = 64;

struct Tool {
    Vec3 position;
    Quat rotation;
    Vec3 velocity, spin;
    int contact = -1000;   // frame of the last touch by the ball
    int quiet = 0;         // frames in which it has hardly moved
    bool gone = false;     // broken, or vanished
    bool awake = false;    // knocked, and not yet at rest again
    bool fallen = false;
    bool inside = false;   // the ball is in one of its goals
};

struct Tools {
    int count = 0;
    int kicked = -1;   // frame of the first kick: some begin to move then
    std::array<Tool, MaxTools> all;
};

/// Sides of the convex body round a mesh's vertices.
void FindHull(ToolShape& shape);

void PlaceTools(State& state, const Setup& setup);

/// Moves the tools, and lets the ball, which came from `before`, bounce off them.
void MoveTools(State& state, const Setup& setup, Vec3 before);

/// Nobody walks through a tool.
void KeepMenOffTools(State& state, const Setup& setup);

}   // namespace football
