#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

/// Until a set piece is taken: the wall holds, opponents keep away from the ball, others look for their
/// places.
namespace football {

/// Chooses the men of the wall, when the level begins.
void PlaceWall(State& state, const Setup& setup);

/// One man without the ball, before the kick. Every frame.
void WaitForSetPiece(State& state, const Setup& setup, int man);

/// A man of the wall, after the kick. False: he plays on as usual.
bool HoldWall(State& state, const Setup& setup, int man);

}   // namespace football
