#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// How the play camera frames a kick. A height is a share of the way from its nearest to its farthest
// distance. Score levels of the daily challenge may have a second set; every look-up takes the set of the
// match.
namespace PZ::GameData {

void InitCameraAutoLength();
/// The flag has named another table. It is read after the match, never in the middle of one.
bool& ReloadCameraAutoLength();

// Each gives the value of the greatest key that is not above its argument, 0 below all keys.

/// Added after a kick, by its squared length.
float GetCameraH2(float len);
/// Nearest and farthest distance, by the field of view.
std::pair<float, float> GetCameraHeightLimit(float fov);

float CameraStartHMAct();   // twice the height at which a level begins
int GKMAct();               // tenths by which the opponents' keeper is better
float CYMAct();             // factor on the height of the point looked at

/// The text that a duel's camera plan puts in the place of a flag.
std::optional<std::string> GetPvpCameraPlanOverride(std::string_view switchKey);
std::map<std::string, std::string, std::less<>> LoadPvpCameraPlanRow(int plan);

}   // namespace PZ::GameData
