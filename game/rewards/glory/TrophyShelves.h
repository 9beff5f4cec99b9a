#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace PZ::GameData {
struct Scene;
}

/// The kind of a trophy: each has a shelf of its own.
struct TrophyType {
    int Priority = 0;    // low ones stand on top
    std::string Title;   // id of a competition's name in the career's texts, or of a prize's in the screen's

    bool operator==(const TrophyType&) const = default;
};

/// What the career has won so far, put in order for the glory room.
namespace TrophyShelves {

inline constexpr const char* SeasonAwardGlobeTitle = "goldenglobe";
inline constexpr const char* SeasonAwardBootTitle = "Goldenboot";

struct Trophy {
    TrophyType kind;
    int season = 0, matchType = 0;
    std::string picture, plainPicture;   // of its competition; of its kind, for when that has none
    bool isSecondPlace = false;
    std::string team;   // id of its name; empty for a prize

    bool IsPrize() const { return matchType < 0; }
};
using Shelf = std::vector<Trophy>;   // oldest first; never empty

std::vector<Shelf> Collect();
/// None when the match has earned none, or is still to be played.
std::optional<Trophy> TrophyOf(const PZ::GameData::Scene& scene, int matchType);
TrophyType KindOfPrize(const std::string& prize);
/// Priorities of the competitions that have their own.
const std::map<std::string, int, std::less<>>& TrophyTypeDict();

}   // namespace TrophyShelves
