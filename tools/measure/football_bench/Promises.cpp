#include "tools/measure/football_bench/Promises.h"

using bots::Habit;

bool IsOfMatch(const CareerLevel& level) {
    return level.match && !level.isTraining && !level.isShootOut;
}

double SeasonWins(int season) {
    constexpr double First = 80, Tenth = 50;
    return First + (Tenth - First) * (season - 1) / 9;
}

double LevelWins(const CareerLevel& level) {
    constexpr double Fewer[] = {0, 10, 20};   // by the map's mark
    double fewer = 0;
    int count = 0;
    for (const CareerLevel& other : CareerLevels())
        if (other.season == level.season && IsOfMatch(other)) fewer += Fewer[other.hard], ++count;
    return SeasonWins(level.season) + fewer / count - Fewer[level.hard];
}

std::vector<Floor> FloorsOf(const CareerLevel& level) {
    constexpr int FirstLessons = 3;
    if (level.isTraining) return {{Habit::Sloppy, level.match <= FirstLessons ? 80. : 65.}};
    const double less = level.hard == 2 ? 5 : 0;
    return {{Habit::Plain, 25 - less}, {Habit::Sloppy, 15 - less}};
}

std::span<const Thoughtless> ThoughtlessHabits() {
    static constexpr Thoughtless habits[] = {{Habit::Cheap, 10}, {Habit::Blind, 15}, {Habit::Lobbing, 5}};
    return habits;
}
