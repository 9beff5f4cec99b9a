#include "tools/measure/football_bench/Trials.h"

#include <cmath>

double Trials::Wins(bots::Habit habit, int rounds) {
    Score& score = scores[habit];
    while (score.rounds < rounds) Play(habit, score);
    return score.Percent();
}

bool Trials::WinsAtLeast(bots::Habit habit, double percent) {
    constexpr int Fewest = 16, Most = 240;
    constexpr double Clear = 3;   // standard errors
    Score& score = scores[habit];
    const auto isClear = [&] {
        const double error = std::sqrt(percent * (100 - percent) / score.rounds);
        return std::fabs(score.Percent() - percent) > Clear * error;
    };
    while (score.rounds < Fewest || (score.rounds < Most && !isClear())) Play(habit, score);
    return score.Percent() >= percent;
}

void Trials::Play(bots::Habit habit, Score& score) {
    const int first = 1000 * level.id + static_cast<int>(seeds);
    score.won += PlayRound(level, first + score.rounds++, habit);
}
