#pragma once

#include <span>
#include <vector>

#include "tools/measure/football_bench/Career.h"

// What the career promises its players. `ladder` holds the levels to it, `tune` sets the opponents by it.

/// Those whose opponents can be set: no lesson, and no shoot-out.
bool IsOfMatch(const CareerLevel& level);

/// Percent of a season's levels that the plain player wins.
double SeasonWins(int season);
/// And of this level: fewer where the map warns him.
double LevelWins(const CareerLevel& level);

/// Nobody meets a wall: so many percent of the rounds that bot wins at least.
struct Floor {
    bots::Habit habit;
    double percent;
};
std::vector<Floor> FloorsOf(const CareerLevel& level);

/// Who doesn't think wins fewer of the career's levels than the plain player, by so many percent.
struct Thoughtless {
    bots::Habit habit;
    double fewer;
};
std::span<const Thoughtless> ThoughtlessHabits();
