#pragma once

#include <span>

#include "football/link/Setup.h"
#include "football/world/State.h"

/// What players do once a goal has been scored or the level is over.
namespace football {

/// He has nothing left to play for.
bool IsOverFor(const State& state, const Setup& setup, int man);

/// One man, every frame.
void ThinkAfterwards(State& state, const Setup& setup, int man);

/// The game has chosen how the goal is celebrated: [0, type, x, y, 0, index, ...], the scorer first.
void ChooseCelebration(State& state, std::span<const float> numbers);

}   // namespace football
