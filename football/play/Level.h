#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

namespace football {

/// Sets the state up for a new level: who has the ball, who takes the set piece.
void BeginLevel(State& state, const Setup& setup);

/// The first part of a step: everybody makes up his mind.
void Think(State& state, const Setup& setup);

}   // namespace football
