#pragma once

/// Settings that a level, the game's difficulty and the player's buffs change by name. Numbers in metres,
/// m/s and degrees unless their name says otherwise. Names are those of the game's tables.
namespace football {

struct Keys {
    float pitchHalfW = 55, pitchHalfH = 36;
    float goalBase = 0, goalDepth = 2.3f, goalHeight = 2.51f, goalHalfWidth = 3.73f;
    float penaltyAreaHalfW = 20.15f, penaltyAreaH = 16.5f;
    float ballRadius = 0.11f, gravity = -9.81f, groundFriction = 1.6f;
    float match_difficulty = 0;
    bool goal_shootable = true;
};

}   // namespace football
