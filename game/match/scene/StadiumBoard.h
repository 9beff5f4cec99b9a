#pragma once

#include <utility>

namespace PZ::GameData {
struct Level;
}

/// The score board of the stadium, and how every board tells a score: the home side stands first.
namespace PZ::StadiumBoard {

bool IsHomeMatch();
/// In a camp match the camps' scores stand in for the level's.
std::pair<int, int> HomeAndGuest(const GameData::Level& level);
std::pair<int, int> PenaltiesOfHomeAndGuest(const GameData::Level& level);
/// In a shoot-out the penalties stand in place of the clock.
void Show(const GameData::Level& level);
void ShowMinute(int minute);

}   // namespace PZ::StadiumBoard
