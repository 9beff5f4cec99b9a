#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

/// Goalkeepers. A keeper decides once for each touch of the ball what he makes of a shot; what follows is
/// movement.
namespace football {

/// Every frame, for both keepers.
void ThinkKeeper(State& state, const Setup& setup, int keeper);

/// The ball is at his hands.
void FinishSave(State& state, const Setup& setup, int keeper);

/// Where he waits for a shot from where the ball is.
Vec2 KeeperPlace(const State& state, const Setup& setup, int keeper);

}   // namespace football
