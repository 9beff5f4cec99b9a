#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

/// When the player is asked, and what the engine suggests to him.
namespace football {

/// Halts the level with a question if there is something worth asking.
void AskIfReady(State& state, const Setup& setup);

/// The man who was asked sets about it.
void TakeAnswer(State& state, const Setup& setup, const Reply& reply);

}   // namespace football
