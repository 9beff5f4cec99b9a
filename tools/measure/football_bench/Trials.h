#pragma once

#include <map>
#include <utility>

#include "tools/measure/football_bench/Career.h"
#include "tools/measure/football_bench/Tally.h"

/// Who judges a level draws other luck than who has set it, or he would praise his own.
enum class Seeds { Judge = 0, Tuner = 500 };

/// How often each bot wins one level. A question plays on only until its answer is clear.
class Trials {
public:
    Trials(CareerLevel level, Seeds seeds) : level(std::move(level)), seeds(seeds) {}

    /// Percent. Plays on if there are fewer rounds yet.
    double Wins(bots::Habit habit, int rounds = 0);
    bool WinsAtLeast(bots::Habit habit, double percent);

private:
    void Play(bots::Habit habit, Tally::Share& share);

    CareerLevel level;
    Seeds seeds;
    std::map<bots::Habit, Tally::Share> won;
};
