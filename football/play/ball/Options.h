#pragma once

#include "football/play/Sense.h"

/// What a man of team 0 can do with the ball, and which of it the player is shown.
namespace football {

/// Where a man looks who attacks, and how far his sector may turn from there.
struct Outlook {
    Vec2 middle;
    float slack = 0;
};

struct Options {
    Vec2 from;
    Outlook outlook;
    PassView pass;   // the best one that fits into one sector with what else must be in it
    int receiver = -1;
    bool nobodyAhead = false;   // or beside him, whom he sees and can pass to
    float shot = 0;             // chance of a goal from here; 0 with more than one man in the way
    bool goalOpen = false;
    bool showsGoal = false;   // both posts belong into the sector
};

Options FindOptions(const State& state, const Setup& setup, int man);

bool SuggestsShot(const State& state, const Setup& setup, int man, const Options& options);

/// What he would do in the player's place, as a point to aim at.
Vec3 Suggestion(const Setup& setup, const Options& options, bool shoot);

/// Middle of the aim sector, as a direction. It holds the suggestion and leans towards the goal: the hint
/// is one choice among others, and attacks look forwards.
Vec2 SectorMiddle(const State& state, const Setup& setup, const Options& options, bool shoot);

}   // namespace football
