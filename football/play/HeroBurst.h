#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

namespace football {

/// The hero's moment: a rebound near him, or an opponent on the ball. He reacts at once, runs faster and wins
/// more tackles, until he touches the ball. Every frame.
void LookForHeroBurst(State& state, const Setup& setup);

}   // namespace football
