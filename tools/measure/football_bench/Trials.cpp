/*
 * Keeps one running tally for each bot, so a later question plays only the rounds that are still
 * lacking.
 */
#include "tools/measure/football_bench/Trials.h"

double Trials::Wins(bots::Habit habit, int rounds) {
    Tally::Share& share = won[habit];
    while (share.cases < rounds) Play(habit, share);
    return share.Percent();
}

bool Trials::WinsAtLeast(bots::Habit habit, double percent) {
    constexpr int Fewest = 16, Most = 240;
    Tally::Share& share = won[habit];
    while (share.cases < Fewest || (share.cases < Most && !share.IsClearOf(percent))) Play(habit, share);
    return share.Percent() >= percent;
}

void Trials::Play(bots::Habit habit, Tally::Share& share) {
    // Level 3 starts at 3000 for the Judge, at 3500 for the Tuner; the tally's count then picks
    // the next seed.
    const int first = 1000 * level.id + static_cast<int>(seeds);
    share.hits += PlayRound(level, first + static_cast<int>(share.cases++), habit);
}
