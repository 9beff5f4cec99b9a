#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "server/topics/duels/DuelRules.h"

namespace server {

/// The levels of one duel, the same for both seats: all duel levels in an order that the seed decides, again
/// and again. A level that comes again has its gate again, for the game files gates by level id.
class Course {
public:
    struct Level {
        int id = 0;
        DuelRules::Gate gate;
    };

    explicit Course(uint32_t seed);

    const Level& At(int index) const { return levels[static_cast<size_t>(index) % levels.size()]; }

private:
    std::vector<Level> levels;
};

/// The computer's whole duel, drawn before the kick-off. It never learns what its opponent scores.
class ComputerGame {
public:
    ComputerGame(const Course& course, int tier, uint32_t seed);

    int ScoreAfter(double seconds) const;

private:
    struct Goal {
        double second;
        int worth;
    };
    std::vector<Goal> goals;
};

}   // namespace server
