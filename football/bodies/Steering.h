#pragma once

#include "football/world/Vector.h"

/// How the root of a man moves: no faster and no sharper than legs can carry him.
namespace football {

struct State;
struct Setup;
struct Player;

/// Towards `Intent::point`, as fast as he may and can.
void RunOn(Player& player, float acceleration);

/// So that he is at `place` in `seconds`.
void MeetPlace(Player& player, Vec2 place, float seconds);

/// Comes to rest, or to a given pace, with that deceleration (m/s²).
void SlowDown(Player& player, float deceleration, float pace = 0);

/// Turns towards a facing angle in degrees, no faster than his feet follow.
void TurnTo(Player& player, float facing);

/// Where he would look by himself: along his way, or as the intent says.
float WantedFacing(const Player& player);

}   // namespace football
