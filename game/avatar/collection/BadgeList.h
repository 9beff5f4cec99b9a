#pragma once

#include <string>
#include <vector>

struct Badge {
    int Id = 0;
    int ChallengeId = 0;   // its event: Id / 10
    std::string Date;      // as stored: "2026.3.5"
};

/// The badges that events have given, as one text in the save: "191:2026.3.5,192:2026.3.9,". It only grows.
namespace BadgeList {

/// In the order in which they came; of two with one id the first.
std::vector<Badge> Read();
/// With today's date, without telling the player.
void Append(int id);
/// The same, and marks it as new for the glory room.
void Grant(int id);

}   // namespace BadgeList
