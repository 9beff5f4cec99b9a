#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

/// What a level tells single men to do. It beats their own minds; the first entry that applies counts.
namespace football {

/// A man without the ball. True: the script moves him.
bool RunByScript(State& state, const Setup& setup, int man);

/// The man on the ball. True: he shoots, passes or dribbles without being asked.
bool PlayByScript(State& state, const Setup& setup, int man);

/// Whether a script will decide for the man on the ball where it is now.
bool HasBallScript(const State& state, const Setup& setup, int man);

}   // namespace football
