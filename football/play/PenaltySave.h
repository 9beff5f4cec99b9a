#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

/// The player keeps goal at a penalty. He is asked once, before the taker starts. The game shows play up to
/// 0.4 s late, so a dive in running time could never reach the ball: after the kick the level waits for it.
namespace football {

bool IsPenaltySave(const Setup& setup);

/// One man, every frame.
void ThinkPenaltySave(State& state, const Setup& setup, int man);

/// Asks, waits for the dive, and sees how it ends.
void JudgePenaltySave(State& state, const Setup& setup);

/// The preparation is over.
void StartPenaltyTaker(State& state);

/// The swipe: across to the camera's right, and up. Only the first counts.
void DiveFor(State& state, Vec2 swipe);

}   // namespace football
