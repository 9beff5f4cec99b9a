#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "game/gamedata/GameData.h"

/// What kind of match a scene is, and who plays it.
namespace PZ::GameData {

/// Grounds that count as training grounds, whatever is played there.
inline constexpr std::string_view TrainingStadiums[] = {"stadium_training", "halloween",    "christmas",
                                                        "playground",       "newyear_2026", "city_training",
                                                        "cyberpunk_city",   "beach",        "beach_street"};

bool IsFormalMatch(const Scene& scene);
bool IsFormalMatch(int sceneId, const MatchMode& mode = CurrentMode());
bool IsTraining(int sceneId, const MatchMode& mode = CurrentMode());
bool IsTrial(int sceneId, const MatchMode& mode = CurrentMode());
bool IsRecruit(int sceneId, const MatchMode& mode = CurrentMode());
bool NeedOfficial(int sceneId, const MatchMode& mode = CurrentMode());   // a referee is on the pitch
bool IsFriendlyMatch(const Scene& scene);
bool IsLeagueCupMatch(const Scene& scene);
bool IsClubChampionCupMatch(const Scene& scene);
bool IsCupMatch(int sceneId, const MatchMode& mode = CurrentMode());
bool IsContinentalMatch(const Scene& scene, bool includeQualifier);
bool IsWorldMatch(const Scene& scene, bool includeQualifier);
bool IsOlympicMatch(const Scene& scene, bool includeQualifier);
bool IsOlympicGroupMatch(const Scene& scene);
bool IsWorldCupGroupMatch(const Scene& scene);
bool IsClubChampionCupGroupMatch(const Scene& scene);
bool IsCupFinal(const Scene& scene);
bool IsQualifier(const Scene& scene);
bool Isknockout(const Scene& scene);   // sic
bool IsKeeperLevel(int levelId);
bool IsTrainingStaduim(int sceneId, const MatchMode& mode = CurrentMode());   // sic
/// A training counts as national when the next real match is.
bool IsNationalMatch(const Scene& scene, const MatchMode& mode = CurrentMode());
bool IsSameChampionMatch(MatchType type1, MatchType type2);
bool IsSameNationMatch(MatchType type1, MatchType type2);

// None when the tables lack the competition or the club.
const Competition* GetCompetitionByScene(const Scene& scene, const MatchMode& mode = CurrentMode());
const Club* GetMyClubByScene(const Scene& scene, const MatchMode& mode = CurrentMode());
/// `instance`: on the champion road, where women play.
const Club* GetOppoClubByScene(const Scene& scene, bool instance, const MatchMode& mode = CurrentMode());
const Club* GetOppoClubByLegendaryMatch(int id, int matchIndex, const Club& myClub);

const LegendarySeason* GetLegendarySeasonById(int id);
const LegendaryCompetition* GetLegendaryCompetition(std::string_view compId, std::string_view clubId);
/// Club tournaments and tournaments of nations take turns.
int NextLegendarySeasonId(int id);

/// Black when the competition has no colours.
rt::Color GetCompetitionColorById(std::string_view compId, eCompetitionColor type, bool bVariant);
std::vector<rt::Color> GetCompetitionStadiumColor(std::string_view compId, bool bVariant);

// Results of the scenes before this one in its season.
int GetSceneWinCombo(const Scene& scene, std::optional<bool> isHome);
int GetSceneLoseCombo(const Scene& scene);
int GetSceneUnbeatenCombo(const Scene& scene);
int GetRecentWinLose(const Scene& scene, int recentN, bool win);
int GetSeasonRemainRound(const Scene& scene);   // league matches still to come

const std::vector<PlotString>& GetPlotStringsByType(PlotStringType type);
std::vector<const Celebration*> GetCelebrationsByType(std::string_view type);
std::vector<const Celebration*> GetCelebrationsByNewType(CelebrationNewType type);

}   // namespace PZ::GameData
