#pragma once

#include <map>
#include <utility>

#include "tools/measure/football_bench/Career.h"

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
    struct Score {
        int rounds = 0, won = 0;
        double Percent() const { return rounds ? 100. * won / rounds : 0; }
    };
    void Play(bots::Habit habit, Score& score);

    CareerLevel level;
    Seeds seeds;
    std::map<bots::Habit, Score> scores;
};
