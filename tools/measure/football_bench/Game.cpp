#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <map>

#include "runtime/core/Error.h"
#include "tools/measure/football_bench/Measures.h"
#include "tools/measure/football_bench/Trials.h"

// Whether a player of the game meets the levels as they are tuned: the robot's first tries, beside the plain
// bot's rounds.

namespace {

/// Levels that belong together.
struct Firsts {
    double won = 0, expected = 0, variance = 0;
    int tries = 0;

    void Add(const Firsts& other) {
        won += other.won, expected += other.expected, variance += other.variance, tries += other.tries;
    }
    /// In standard errors, and half a try less: one miss in a level that is always won says little.
    double Off() const {
        const double off = won - expected;
        return std::copysign(std::max(std::fabs(off) - 0.5, 0.0) / std::sqrt(variance), off);
    }
    void Print(const char* what, int id) const {
        std::printf("%6s %5d %6d %5.0f %6.0f %+6.1f\n", what, id, tries, 100 * won / tries,
                    100 * expected / tries, Off());
    }
};

std::map<int, Firsts> ReadTries(const std::string& file) {
    std::ifstream text(file);
    if (!text) throw rt::Error("cannot read " + file);
    std::map<int, Firsts> levels;
    for (int id = 0, lost = 0, wonAtOnce = 0; text >> id >> lost >> wonAtOnce;) {
        levels[id].won += wonAtOnce;
        ++levels[id].tries;
    }
    return levels;
}

}   // namespace

void PrintGame(const std::string& tries, int rounds) {
    constexpr double Clear = 3;   // standard errors: luck alone goes as far in one match of 370
    std::map<int, Firsts> met = ReadTries(tries);
    const std::span<const CareerLevel> levels = CareerLevels();
    OnAllCores(static_cast<int>(levels.size()), [&](int place) {
        const auto found = met.find(levels[place].id);
        if (found == met.end()) return;
        Firsts& first = found->second;
        // Two rounds more, one of them won: what was never lost here can be lost there
        const double wins = Trials(levels[place], Seeds::Judge).Wins(bots::Habit::Plain, rounds) / 100;
        const double share = (wins * rounds + 1) / (rounds + 2);
        first.expected = wins * first.tries;
        first.variance = share * (1 - share) * first.tries * (1 + 1. * first.tries / rounds);
    });
    std::map<int, Firsts> seasons, matches;
    Firsts all;
    for (const CareerLevel& level : levels)
        if (const auto found = met.find(level.id); found != met.end())
            for (Firsts* sum : {&seasons[level.season], &matches[level.match], &all}) sum->Add(found->second);
    std::printf("won at the first try, in percent\n%18s %5s %6s %6s\n", "tries", "game", "bench", "off");
    for (const auto& [id, season] : seasons) season.Print("season", id);
    all.Print("all", 0);
    for (const auto& [id, match] : matches) {
        if (std::fabs(match.Off()) < Clear) continue;
        match.Print("match", id);
        for (const CareerLevel& level : levels)
            if (level.match == id && met.contains(level.id)) met[level.id].Print("level", level.id);
    }
}
