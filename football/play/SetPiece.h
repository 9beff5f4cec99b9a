#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

/// Until a set piece is taken: the wall holds, opponents keep away from the ball, others look for their
/// places.
namespace football {

/// Chooses the men of the wall, when the level begins.
void PlaceWall(State& state, const Setup& setup);

/// The man with the ball in his hands or before him, until he knows what to do with it. Every frame.
void WaitAtBall(State& state, const Setup& setup, int man);

/// The taker sets off.
void RunUpToBall(State& state, int man, Action kick, Vec2 aim);
void StepIntoThrow(State& state, int man, Vec2 aim);

/// A keeper who faces a penalty, every frame of the run-up: he sways on his line, then sets himself.
void FaceRunUp(State& state, const Setup& setup, int keeper, int kickFrame);

/// The ball leaves with that velocity: the wall is in the air when it passes.
void JumpInWall(State& state, Vec3 ball);

/// One man without the ball, before the kick. Every frame.
void WaitForSetPiece(State& state, const Setup& setup, int man);

/// A man of the wall, until the ball is past. False: he plays on as usual.
bool HoldWall(State& state, int man);

}   // namespace football
