#pragma once

#include <functional>
#include <string>

/// What the player has achieved in each career scene: stars, goals, assists, legends met.
///
/// The save holds one list for each kind; entry 0 belongs to scene 1. A total also takes over what very old
/// versions kept in the settings, once, for entries that the list does not have yet.
namespace PZ::Utils {

int GetLevelStarRecordCount(int sceneId);
void SetLevelStarRecordCount(int sceneId, int star);
int GetMeetLegendRecordCount(int sceneId);
void SetMeetLegendRecordCount(int sceneId, int c);
int GetLevelHeroGoalRecordCount(int sceneId);

int GetAllLevelStarRecordCount();    // career and champion road
int GetAllLevelStarPerfectCount();   // scenes with all three
bool HasWonWithStars();              // a match that has some on the pitch
/// The last won match of the career that has stars left to win; the very last one if none has.
int LastSceneWithOpenStar();
int GetSeasonStarRecordCount(int seasonId);
int GetCurrentSeasonStarRecordCount();

int GetAllHeroGoalRecordCount();
int GetSeasonHeroGoalRecordCount(int seasonId);
int GetAllHeroAssistRecordCount();
int GetSeasonHeroAssistRecordCount(int seasonId);
void ClearSeasonHeroRecords(int seasonId);   // goals and assists

void RefreshMeetLegendRecord();
void UnlockAllLevelStars();

}   // namespace PZ::Utils
