#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>

#include "game/gamedata/career/Plot.h"

namespace PZ {

/// Writes the story lines of a match. The tables hold many lines of each kind, each with up to five
/// conditions; of those that fit the moment one is drawn by weight.
class AutoPlotString {
public:
    /// Empty when no line fits, or the tables lack the level. The last ten come again only when no other
    /// fits, also in later matches.
    static std::string Format(GameData::PlotStringType type, int levelId);

    struct Candidate {
        const GameData::PlotString* line = nullptr;
        std::array<int, GameData::PlotStringConditionCount> values{};   // what its conditions have measured
        float weight = 0;
    };
    /// The lines that take part in the draw.
    static std::vector<Candidate> Candidates(std::span<const GameData::PlotString> lines,
                                             GameData::PlotStringType type, int levelId);
};

}   // namespace PZ
