#pragma once

#include <span>
#include <vector>

#include "tools/measure/football_bench/Career.h"

// What the career promises its players. `ladder` holds the levels to it, `tune` sets the opponents by it.

/// Those whose opponents can be set: no lesson, and no shoot-out.
bool IsOfMatch(const CareerLevel& level);

/// The matches that a player plays when an event is new to him: it is to be no harder.
struct Neighbours {
    explicit Neighbours(const SideEvent& event) : first(event.opensAfter), last(first + 11) {}
    bool Have(const CareerLevel& level) const;

    int first, last;
};
/// Those whose neighbours all lie in these seasons.
std::vector<const SideEvent*> EventsWithin(int firstSeason, int lastSeason);

/// Percent of a season's levels that the plain player wins.
double SeasonWins(int season);
/// And of this level: fewer where the map warns him. In an event as many as in its neighbours.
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
