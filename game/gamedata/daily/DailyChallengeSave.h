#pragma once

#include <vector>

/// How one day of the daily challenge went.
struct DailyChallengeSave {
    bool Finished = false;
    std::vector<bool> HeroStarRecord;   // for each coin on the pitch, whether it was taken

    bool operator==(const DailyChallengeSave&) const = default;
};

/// The results of this month, as one text in the save: "1:1-101,2:0-,". Earlier months are not kept.
namespace DailyResults {

/// One for each daily scene. The first reading in a month clears the text.
std::vector<DailyChallengeSave> ReadDailyChallengeSave();
/// Takes a list that was read.
void WriteDailyChallengeSave(const std::vector<DailyChallengeSave>& days);

}   // namespace DailyResults
