#pragma once

#include <array>
#include <vector>

#include "game/protocol/DuelRanks.h"

namespace server {

/// The numbers of `assets/server/rules.json`, which is compiled in. Lists by tier begin with tier 1.
struct DuelRules {
    static constexpr int Cells = 12;   // of the goal mouth: three rows of four, from the top

    /// What a goal through it is worth.
    struct Gate {
        int cell = 1;
        bool multiplies = false;
        int value = 0;

        int Apply(int worth) const { return multiplies ? worth * value : worth + value; }
    };

    static const DuelRules& Get();

    int seconds = 0;
    std::vector<int> levels;
    int goalWorth = 0;
    std::array<Gate, Cells> gates;

    // The computer
    std::array<float, 2> secondsALevel{};   // from, to
    std::array<float, DuelRanks::Tiers> goalChance{}, gateChance{};

    // The ladder
    int pointsForWin = 0;
    int pointsForPlayingOn = 0;   // a draw, or a loss that he played to its end
    std::array<int, DuelRanks::Tiers> pointsAStar{};
};

}   // namespace server
