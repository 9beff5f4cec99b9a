#pragma once

#include <vector>

#include "game/gamedata/match/Timeline.h"

namespace EngineMessages {
enum CelebrationType : int;
}

namespace PZ {

class Match;

/// Picks how a goal is celebrated: by its occasion, and none again within five goals, also of other days.
class CelebrationChoice {
public:
    struct Choice {
        EngineMessages::CelebrationType type;
        const GameData::Celebration* celebration = nullptr;   // none when nothing fits
    };

    /// `scorer`: where he is.
    static Choice Choose(const Match& match, rt::Vec3 scorer, bool isFemale, bool isLegend);
    /// It plays on his side of the pitch, not on that for which it was staged.
    static bool IsMirrored(const GameData::Celebration& celebration, rt::Vec3 scorer);

    /// What is special about the last goal, the most special first.
    static std::vector<GameData::CelebrationNewType> GetSuitableTypes(const Match& match);
};

}   // namespace PZ
