#pragma once

#include <array>
#include <cstdint>

#include "football/Ball.h"

/// The moving half of the match engine: bodies, ball, nets, tools. See `State.h` for the order of a step.
namespace football {

struct State;
struct Setup;

/// Stride, feet and clip of one player.
struct Body {
    int16_t clip = -1;   // line of "anims.txt"
    int clipFrame = 0;   // frame in which it began
};

struct Official {
    Vec3 position;
    Vec3 velocity;
    float facing = 0;
    Body body;
};

struct Nets {};

struct Tools {};

/// Puts bodies, officials, nets, tools and the ball where the level begins.
void PlaceWorld(State& state, const Setup& setup);

/// Steps 2 and 3 of a frame.
void MoveBodies(State& state, const Setup& setup);
void MoveBall(State& state, const Setup& setup);

}   // namespace football
