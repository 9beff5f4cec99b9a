#pragma once

#include <string>

/// Counts what the hero has won and for whom he has played. The counters stand in the save for the
/// achievements; they are always counted anew, never added to. Nothing happens while achievements are off.
namespace Titles {

/// Counts the titles, then marks and reports each achievement that has reached a new step.
void CheckAchievement();
void CheckChampionAchievement();
void CheckClubAchievement();

/// The glory room, which opens with the first cup, has something that he has not seen.
bool HasNewHonour();

/// "goldenglobe", or the prize whose ceremony follows this match.
std::string PrizeAfter(int sceneId);

}   // namespace Titles
