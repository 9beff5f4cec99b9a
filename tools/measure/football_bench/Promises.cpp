/*
 * Works out how often levels should be won, in percent. SeasonWins gives a straight line over the
 * seasons; LevelWins shifts it by each level's mark, or averages it over an event's neighbours.
 * FloorsOf and ThoughtlessHabits add limits for particular bots.
 */
#include "tools/measure/football_bench/Promises.h"

#include <algorithm>

using bots::Habit;

namespace {

// The mean over the event's neighbours, each at its season's value. The level must belong to a
// side event that has at least one neighbour in the career.
double EventWins(const CareerLevel& level) {
    const auto event =
        std::ranges::find_if(SideEvents(), [&](const SideEvent& one) { return one.Has(level); });
    double wins = 0;
    int count = 0;
    for (const CareerLevel& other : CareerLevels())
        if (Neighbours(*event).Have(other)) wins += SeasonWins(other.season), ++count;
    return wins / count;
}

}   // namespace

bool IsOfMatch(const CareerLevel& level) {
    return level.match && !level.isTraining && !level.isShootOut;
}

bool Neighbours::Have(const CareerLevel& level) const {
    return IsOfMatch(level) && level.match >= first && level.match <= last;
}

// A single neighbour outside the seasons is enough to leave an event out.
std::vector<const SideEvent*> EventsWithin(int firstSeason, int lastSeason) {
    std::vector<const SideEvent*> events;
    for (const SideEvent& event : SideEvents())
        if (std::ranges::none_of(CareerLevels(), [&](const CareerLevel& level) {
                return Neighbours(event).Have(level) &&
                       (level.season < firstSeason || level.season > lastSeason);
            }))
            events.push_back(&event);
    return events;
}

double SeasonWins(int season) {
    constexpr double First = 80, Tenth = 50;
    // Season 1 gives 80, season 4 gives 70 and season 10 gives 50.
    return First + (Tenth - First) * (season - 1) / 9;
}

double LevelWins(const CareerLevel& level) {
    if (!level.match) return EventWins(level);
    constexpr double Fewer[] = {0, 10, 20};   // by the map's mark
    double fewer = 0;
    int count = 0;
    for (const CareerLevel& other : CareerLevels())
        if (other.season == level.season && IsOfMatch(other)) fewer += Fewer[other.hard], ++count;
    // Adding the season's mean reduction keeps its average in place. If six of ten matches in
    // season 4 have mark 0 and four have mark 1, the mean is 4: they get 74 and 64, which average
    // 70.
    return SeasonWins(level.season) + fewer / count - Fewer[level.hard];
}

std::vector<Floor> FloorsOf(const CareerLevel& level) {
    constexpr int FirstLessons = 3;
    if (level.isTraining) return {{Habit::Sloppy, level.match <= FirstLessons ? 80. : 65.}};
    // The hardest mark lowers both floors by 5, to 20 and 10.
    const double less = level.hard == 2 ? 5 : 0;
    return {{Habit::Plain, 25 - less}, {Habit::Sloppy, 15 - less}};
}

std::span<const Thoughtless> ThoughtlessHabits() {
    static constexpr Thoughtless habits[] = {{Habit::Cheap, 10}, {Habit::Blind, 15}, {Habit::Lobbing, 5}};
    return habits;
}
