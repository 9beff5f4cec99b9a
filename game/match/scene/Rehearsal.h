#pragma once

namespace PZ {

class Match;

/// Draws once what a match shows only later, while it loads: the hero from near, the aids of a decision,
/// trails. A driver with an empty cache takes up to 0.2 s to build a shader at its first use, and the player
/// would see play halt.
void Rehearse(Match& match);

}   // namespace PZ
