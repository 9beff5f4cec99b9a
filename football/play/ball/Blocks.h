#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

/// Defenders against a shot in open play. From a few metres nobody can react to the ball: what counts is how
/// well a man reads the shooter.
namespace football {

/// A defender near the shot's way steps into it once he has read the backswing, or is fooled and steps out of
/// it. False: he goes on as before.
bool StepIntoShot(State& state, const Setup& setup, int man);

/// A mate near the shot's way gets out of it, from the backswing on. False: he goes on as before.
bool ClearShot(State& state, const Setup& setup, int man);

/// As the shot leaves the foot. Who is caught on the wrong foot does not get his legs to it; a mate lets it
/// by.
void WrongFootBlockers(State& state, const Setup& setup);

}   // namespace football
