#pragma once

#include <map>
#include <utility>

#include "game/ui/ThemeManager.h"

/// Flags whose meaning depends on the design tables or the career. Plain ones are read from `PZ::ABTest`.
namespace PZ::GameData {

/// The difficulty rank may choose a variant of the levels.
bool AutoDifficultyRangeEnable();
/// From the player's latest results; mode 0 takes the flag's. Below 0 is easier.
int GetAutoDifficultyRank(int mode);

ThemeManager::Theme DailyChallengeUIPlan();
/// Whole days since the daily challenge began, negative before it.
int DailyChallengeProgress();
/// Index of the scene when days count in the order in which they are played, else -1.
int DailyChallengeActuallyProgress();
/// Own and opponent's place, by scene.
std::map<int, std::pair<int, int>> DailyChallengeClubOrders();
/// Chapter by day of the rotation.
std::map<int, int> ChampionRoadRotationChapter();

}   // namespace PZ::GameData
