#pragma once

#include "football/link/Setup.h"
#include "football/world/State.h"

/// Recorded play, shown again: everybody keeps to his track and moves as he did, the ball is touched as it
/// was. Nobody thinks.
namespace football {

/// In place of thinking: begins the motions whose time has come.
void DirectCutscene(State& state, const Setup& setup);

/// Puts a man where his track has him. False if he has none, or is in the air or on the ground: there his
/// motion leads him.
bool FollowTrack(Player& player, const std::vector<std::array<float, 6>>& track, int frame);

/// In place of judging: touches of the ball, sounds, the end.
void ReplayTouches(State& state, const Setup& setup);

}   // namespace football
