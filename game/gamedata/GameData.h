#pragma once

#include <climits>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "game/gamedata/career/Club.h"
#include "game/gamedata/career/Competition.h"
#include "game/gamedata/career/Plot.h"
#include "game/gamedata/career/Scene.h"
#include "game/gamedata/career/Season.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/gamedata/match/Timeline.h"
#include "runtime/core/Delegate.h"

/// The game's world: all design tables, and the look-ups in them.
///
/// `Init` reads everything once, after the save and the flags. Scenes, levels and seasons may be read again
/// later; a new table is complete before it takes the place of the old one. Look-ups give none for what is
/// missing. A record stays where it is for several reloads after the one that has replaced it.
namespace PZ::GameData {

struct ItemConfig;

struct Tables : LevelTables {
    std::vector<Season> Seasons;
    std::vector<InstanceSeason> InstanceSeasons;

    std::vector<Club> Clubs;
    std::vector<Nation> Nations;
    CitiesByCountry LocalizedCityInfos;
    std::vector<Competition> Competitions;
    std::vector<CompetitionColor> CompetitionsColor, CompetitionsColorB;
    std::vector<LegendaryCompetition> LegendaryCompetitions;
    std::vector<LegendarySeason> LegendarySeasons;
    std::unordered_map<std::string, String> Strings;
    GameData::PlotConditions PlotConditions;
    GameData::PlotStrings PlotStrings;
    std::vector<ItemConfig> ItemConfigs;
    std::vector<InstanceSeasonImgConfig> InstanceSeasonImgConfigs;
    std::vector<std::vector<int>> TransferTargetsConfig;

    std::vector<TimelineConfig> TimelineConfigs;
    std::vector<Season1> Season1s, NewSeason1s;
    std::vector<Celebration> Celebrations;
};
const Tables& Loaded();

// Loading.

/// Reads all tables and brings old saves up to date. Throws `rt::DataError` for a missing or bad table: the
/// start tells the player and ends.
void Init();
/// `init` false: the plan may have changed with a save that was taken over.
void Load(bool init);
/// The next `ReloadLevels` reads scenes, levels and seasons again.
void MarkLevelsDirty();
/// Called where a new set of levels may begin. A bad file is logged and the old set stays.
void ReloadLevels();
void LoadCelebrations();
void LoadTimelineConfig();
void LoadNationLeague();
void LoadNewSeason1s();
/// End of the file names of a level table: the number of the variant, "" for the normal table.
std::string GetVariant(std::string_view csv, int variant, std::string_view planName);
/// Throws `rt::DataError` for the first thing in which the tables contradict each other.
void CheckTogether(const Tables& tables);
/// The part of it that may change while the game runs.
void CheckCareer(const LevelTables& levels, const std::vector<Season>& seasons);

rt::Callbacks<>& LevelsParsed();
rt::Callbacks<std::string>& OnHeroNameChanged();

constexpr const char* DefaultName = "Player";
std::string HeroName();
void SetHeroName(std::string_view name);
std::string InstanceHeroName();
void SetInstanceHeroName(std::string_view name);

// Scenes and levels. Scenes come from the table of the mode.

const Scene* GetSceneById(int id, const MatchMode& mode = CurrentMode());
const std::vector<Scene>& GetScenes();
const std::vector<Scene>& GetDailyScenes();
const std::vector<Scene>& GetMinigameScenes();
const std::vector<Scene>& GetInstanceScenes();
const Scene* GetPvPTimeScene();
const Scene* GetSceneByLevelId(int levelId);
std::vector<const Scene*> GetScenesBySeason(int seasonId);
/// From this scene on, the first that is no star training.
const Scene* GetNextNonTrainingScene(int id, const MatchMode& mode = CurrentMode());
bool IsTrainingStar(int sceneId, const MatchMode& mode = CurrentMode());
int GetMaxSceneId();

const std::vector<Level>& GetLevels();
const Level* GetLevelById(int id, const MatchMode& mode = CurrentMode());
std::vector<int> GetCountStepLevelIds(int area);
/// Goals of both sides that were shown as cutscenes in the career before this scene.
std::pair<int, int> GetCineCountBeforeScene(int matchSceneId);

// Seasons, competitions, clubs.

const Season* GetSeasonById(int seasonId);
const Season* GetSeasonByProgress(int progress, const MatchMode& mode = CurrentMode());
const Competition* GetCompetitionById(std::string_view compId);

const Club* GetClubById(std::string_view clubId);
const Club* GetClubByIndex(int index);
/// England's team when the nation has none.
const Club* GetNationalTeam(std::string_view nation, bool female);
const Club* GetNationalTeamByAvatarId(int avatarId, bool female);
std::vector<const Club*> GetClubsByNation(std::string_view nation, std::string_view compId);
std::vector<const Club*> GetClubsByNation(std::string_view nation);   // men's
std::vector<std::string> GetClubsNation();
bool IsValidNation(std::string_view n);
std::vector<const Club*> GetMotherLeagueClubs(std::string_view compId);
/// Clubs near the player, as found when the game last knew where he is.
std::vector<const Club*> GetLocalizedTeam(const std::vector<const Club*>& exclude);
/// Clubs of the league in the city nearest to the player. `cityInfo` is country, city, latitude, longitude.
std::vector<const Club*> GetLocalizedTeam(const std::vector<std::string>& cityInfo, std::string_view compId);
/// All countries, nearest first; the player's own leads when `hasLocal`.
std::vector<std::string> GetNearestCountries(const std::vector<std::string>& cityInfo, bool& hasLocal);

// Texts, cutscenes.

/// In the player's language; the id itself when there is no such text.
std::string GetString(const std::string& id);
std::string GetNationName(std::string_view id);
std::vector<TimelineConfig> GetTimelineConfigs(int sceneId);
bool HavePrize(int sceneId);

/// In the order of LegendarySchedule.
inline constexpr const char* LegendaryScheduleName[] = {
    "legendary_match_round0",       "legendary_match_round1",        "legendary_match_round2",
    "legendary_match_eighth_final", "legendary_match_quarter_final", "legendary_match_semi_final",
    "legendary_match_final",
};
/// Stages of a competition, as text ids.
inline constexpr const char* InfoStrs[] = {"CompName_Group_Stage", "CompName_Qualifier", "CompName_Round16",
                                           "CompName_QTR",         "CompName_Semi",      "CompName_Final"};

}   // namespace PZ::GameData
