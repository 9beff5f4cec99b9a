#pragma once

#include <map>
#include <span>
#include <vector>

#include "game/gamedata/career/Scene.h"

namespace PZ::GameData {

/// Recorded goals that can stand in for those of a match that nobody plays. Empty while the flag
/// `RandomCinematics` is off.
struct Cinematics {
    std::vector<int> SelfGoalCineList, OppoGoalCineList;   // level ids
    std::map<int, Level> CineLevels;                       // those that a match has put into its row
};
const Cinematics& LoadedCinematics();

/// `levelIds`: all that ship.
void InitRandomCinematics(std::span<const int> levelIds);
void SetCineLevelById(int id, const Level& level);

}   // namespace PZ::GameData
