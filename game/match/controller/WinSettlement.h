#pragma once

#include <set>
#include <vector>

namespace PZ {

/// Everything that a won match changes in the save. It opens no window and writes no file but the external
/// copy; its caller saves.
struct WinSettlement {
    int finalStar = 0;     // of this match
    int recordStar = 0;    // the scene's best, this match included
    int goals = 0;         // of the own team
    bool failed = false;   // a level was lost on the way
    std::set<int> guidedItems{};
    std::vector<bool> heroStarRecord{};

    void Run() const;
    /// After `Run`: so many stars have been added to `finalStar` since.
    void AddStars(int more) const;

private:
    void RecordCareerWin() const;
    void RaiseStreaks() const;
    void FinishDailyChallenge() const;
    void RecordDay() const;
};

}   // namespace PZ
