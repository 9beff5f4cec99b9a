#pragma once

#include <string>
#include <vector>

#include "game/avatar/catalogue/AvatarSave.h"

/// The looks that a new hero is chosen from, and the nations that he may play for. `instance`: the hero of
/// the champion road.
namespace Candidates {

constexpr int GroupSize = 5;

/// From the table of the flags' plan or of the player's country. Throws `rt::DataError` for a bad row, and
/// when there is no whole group.
std::vector<AvatarMap> ParseCadinate(bool instance);   // sic
/// The hero begins anew with this look, and owns it and the things that everybody starts with.
void Adopt(const AvatarMap& look, bool instance);

/// Where the player sits, as a nation's id; empty when that is not known. It need not be a nation of ours.
std::string PlayersCountry();

struct Nations {
    std::vector<std::string> recommended;   // the nearest ones lead
    std::vector<std::string> others;        // by their names in the player's language
    int nearbyCount = 0, hotCount = 0;      // the two parts of `recommended`, for analytics
    bool hasLocal = false;                  // the first one is where he sits
};
Nations ListNations(bool instance);

}   // namespace Candidates
