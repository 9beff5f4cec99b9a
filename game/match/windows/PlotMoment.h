#pragma once

#include <optional>

#include "game/gamedata/GameData.h"

namespace PZ {

class Match;

/// The match at one moment, as the conditions of story lines see it.
class PlotMoment {
public:
    /// `isWon`: the level's goal has been scored.
    PlotMoment(const GameData::Scene& scene, const GameData::Level& level, bool isWon);

    /// None when the condition fails; else what it has measured, 0 for those that only ask.
    std::optional<int> Test(GameData::PlotConditionId condition, float n) const;

private:
    using Id = GameData::PlotConditionId;
    enum class Is { Equal, More, Less };
    struct Measure {
        std::optional<float> value;   // none: it cannot be told now
        Is wanted;
    };

    std::optional<Measure> MeasureFor(Id condition) const;
    std::optional<Measure> MeasureOfCareer(Id condition) const;   // of the matches before this one
    std::optional<Measure> MeasureOnPitch(Id condition) const;
    bool Holds(Id condition) const;
    bool HoldsOnPitch(Id condition) const;
    bool IsCompetition(Id condition) const;
    std::optional<float> LastMatchGap() const;
    bool OpponentScoresNext() const;
    std::optional<size_t> NextPlace() const;

    const GameData::Scene& scene;
    const GameData::Level& level;
    const int own, theirs;     // goals
    const bool isScoreShown;   // who sees none is told of none
    const Match* match;        // none outside a match
};

}   // namespace PZ
