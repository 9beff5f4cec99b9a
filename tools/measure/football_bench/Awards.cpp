/*
 * Plays every career level until it is won and prints, for each season, how many goals and assists
 * the hero collects, beside the target from the award table. PrintAwards runs the rounds through
 * ForEachRound, a Goal watches each try, and the results gather in one Counts per season under a
 * mutex. Once all rounds of a habit are done, PrintRow turns them into means, spread and the share
 * of careers that reach the target.
 */
#include <atomic>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <map>
#include <mutex>
#include <string>

#include "tools/measure/football_bench/Career.h"
#include "tools/measure/football_bench/Measures.h"

using namespace football;

namespace {

// Bounds the retries, so a level that a habit cannot win does not hold up the run.
constexpr int MostTries = 60;

/// Who has scored, and who has passed to him.
struct Goal : Onlooker {
    explicit Goal(const CareerLevel& level) : hero(level.setup.hero) {}

    void Stepped(const Match& match) override {
        const Play& play = match.Now().play;
        if (play.scorer < 0) return;
        // A goal counts once: as his own if he scores, otherwise as an assist if the last pass was
        // his.
        isHis = play.scorer == hero;
        isFromHim = !isHis && play.assist == hero;
    }
    bool SeesAftermath() const override { return false; }

    int hero;
    bool isHis = false, isFromHim = false;
};

/// Of one season; goals and assists in each career.
struct Counts {
    std::map<int, int> goals, assists;
    int levels = 0, won = 0;   // `won`: with the first try
};

/// The golden boot's, before it follows the player.
int TargetOf(int season) {
    std::ifstream table(SOURCE_DIR "/assets/tables/SeasonAwardTarget.csv");
    // The first two columns end at a comma, the third takes the rest of the line. A season without
    // a row gives 0.
    for (std::string id, boot, rest;
         getline(table, id, ',') && getline(table, boot, ',') && getline(table, rest);)
        if (std::atoi(id.c_str()) == season) return std::atoi(boot.c_str());
    return 0;
}

void PrintRow(int season, const Counts& counts, int careers) {
    const int wanted = TargetOf(season);
    double sum = 0, squares = 0, assists = 0;
    int reached = 0;
    for (const auto& [career, goals] : counts.goals)
        sum += goals, squares += goals * goals, reached += goals >= wanted;
    for (const auto& [career, number] : counts.assists) assists += number;
    // Divided by all careers. Goals of 8 and 12 in two careers give mean 10 and spread sqrt(208 /
    // 2 - 100) = 2; the max guards the root against a tiny negative from rounding.
    const double mean = sum / careers;
    std::printf("%6d %7d %7.1f %4.1f %8.1f %10.0f %7d %8.0f\n", season, counts.levels / careers, mean,
                std::sqrt(std::max(squares / careers - mean * mean, 0.)), assists / careers,
                100. * counts.won / counts.levels, wanted, 100. * reached / careers);
}

}   // namespace

/// A level is played until it is won, so each is a goal: the hero's, one that he gives, or others'.
void PrintAwards(int careers) {
    for (const bots::Habit habit : {bots::Habit::Plain, bots::Habit::Honest, bots::Habit::Sloppy}) {
        std::map<int, Counts> seasons;
        std::mutex mutex;
        ForEachRound(CareerLevels(), careers, [&](const CareerLevel& level, int seed) {
            Goal goal(level);
            int tries = 1;
            // Each try gets a new seed, 1000 apart, and a fresh Goal, so nothing from a lost try
            // is counted.
            while (!PlayRound(level, seed + 1000 * tries, habit, &goal) && tries < MostTries)
                ++tries, goal = Goal(level);
            const std::lock_guard lock(mutex);
            Counts& counts = seasons[level.season];
            // Undoes the seed of ForEachRound: 701, 702 and 703 belong to careers 0, 1 and 2. This
            // holds for up to 100 careers.
            const int career = (seed - 1) % 100;
            ++counts.levels;
            counts.won += tries == 1;
            // Adding false still creates the entry, so a career without goals is in the map too.
            counts.goals[career] += goal.isHis;
            counts.assists[career] += goal.isFromHim;
        });
        std::printf("\n%s\nseason  levels   goals   +-  assists  first try  target  reached\n",
                    NameOf(habit).data());
        for (const auto& [season, counts] : seasons) PrintRow(season, counts, careers);
        std::fflush(stdout);
    }
}
