#pragma once

#include <array>
#include <set>
#include <vector>

namespace PZ {

/// How the attempt at the match stands: what play reads and counts while the controller runs it.
class Attempt {
public:
    /// None outside a match.
    static Attempt* Current() { return current; }

    int TotalScore = 0;     // sum of the `CurrentScore` of all goals
    int CurrentScore = 0;   // of a score level; gates change it
    int TargetScore = 0;    // from here on the goal is open
    bool DecreaseScore = false;
    int MyScore = 0, OppoScore = 0;   // goals of this attempt
    int MyGoalCount = 0, AIGoalCount = 0;
    int RemainSteps = 0;
    int UsedSteps = 0, CurrentUsedSteps = 0;   // kicks in the match and in this entry
    std::array<int, 3> RatingStarScores{};
    int CoinCount = 0;                  // stars or coins taken on the pitch
    std::vector<bool> HeroStarRecord;   // of the levels before this one
    bool MinigameSkippedThisLevel = false;
    bool videoPlaying = false;
    std::set<int> guidedItem;   // items whose guide was shown in this match

protected:
    ~Attempt() {
        if (current == this) current = nullptr;
    }

    static inline Attempt* current = nullptr;
};

}   // namespace PZ
