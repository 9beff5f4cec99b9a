#pragma once

#include <set>
#include <string>
#include <vector>

#include "game/gamedata/match/Timeline.h"

namespace EngineMessages {
enum CelebrationType : int;
}

namespace PZ {

class Match;

/// Picks how a goal is celebrated: by the score, by who has scored, and never the same twice in a match
/// or in four goals.
class CelebrationChoice {
public:
    struct Choice {
        EngineMessages::CelebrationType type;
        const GameData::Celebration* celebration = nullptr;   // none when nothing fits
    };

    Choice Choose(const Match& match, bool isFemale, bool isLegend);
    void Forget() { playedCelebrations.clear(); }

    /// What is special about the last goal, the most special first.
    static std::vector<GameData::CelebrationNewType> GetSuitableTypes(const Match& match);

private:
    std::vector<const GameData::Celebration*> Unplayed(EngineMessages::CelebrationType type) const;

    std::set<std::string> playedCelebrations;   // by timeline
};

}   // namespace PZ
