#pragma once

#include "football/world/Vector.h"

/// The goals as men meet them: open in front, closed by posts, side nets and a back net.
namespace football {

struct Player;

/// The way to a place, round the nets: in the direction of its first piece, as long as all of it.
Vec2 WayRoundNets(Vec2 from, Vec2 to);

/// Holds him up before posts and nets. `body` is the way from his root to either end, if he lies.
void KeepOffGoal(Player& player, Vec2 body);

}   // namespace football
