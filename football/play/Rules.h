#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

/// The last part of a step: what the events of this frame mean for the level, and what the game is told.
namespace football {

void Judge(State& state, const Setup& setup);

/// Tells the game of everything but touches: woodwork, nets, bounces, clips.
void TellEvent(State& state, const Setup& setup, const Event& event);

/// The level is lost, soon. The first cause counts.
void Lose(State& state, const Setup& setup, Cause cause);
void Win(State& state, int endFrame);

}   // namespace football
