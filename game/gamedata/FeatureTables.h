#pragma once

#include <array>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/gamedata/TableMap.h"

// Small tables that each tune one feature: awards, transfers, the champion road, kits, duels against the
// machine.
namespace PZ::GameData {

/// How strong a club is, from the top clubs of the top leagues down.
enum class ClubTier : int { L4T4, L4T3, L4T2, L3T3, L3T2, L2T3, L1T3, Count };

struct FeatureTables {
    TableMap<int, int> goldenGlobeConfig;   // stars needed, by season
    TableMap<int, int>
        dailyChallengeLevelPlanConfig;   // variant, by career scene; -1 to -3 have rules of their own
    std::map<int, std::vector<int>> TransferNumbers;   // shirt numbers by class 1 to 4
    TableMap<int, std::array<int, 5>> AvatarNewPlan;
    TableMap<std::string, std::vector<std::string>> TeamRankTags;   // clubs by tier
    TableMap<std::string, int> LeagueRank;
    TableMap<int, int> InstanceUnlockLevel;                  // offset in scenes, by chapter
    TableMap<int, int> InstanceRotation;                     // chapter, by day
    std::map<int, std::vector<std::string>> ForColorClash;   // spare kits -1, -2 and so on
    std::map<std::string, float> JerseyUpCompareWeight;      // share of a coat's first colour
    std::set<std::string, std::less<>> BusyCoats;            // only outlined digits can be read on them
    /// The machine in a duel, by strength 1 to 6.
    std::map<int, std::array<int, 3>> pvpKicksAIChance;
    std::map<int, std::array<std::pair<int, int>, 3>> pvpKicksAISteps;
    std::vector<int> pvpAIStepTime, pvpAIStepChance;
};
const FeatureTables& Features();

void InitGoldenGlobeConfig();
void InitDailyChallengeLevelPlanConfig();
void InitTransferNumbers();
void InitAvatarNewPlan();
void InitTeamRankTags();
void InitLeagueRank();
void InitInstanceUnlockLevel();
void InitInstanceRotation();
void InitForColorClash();
void InitJerseyUpCompareWeight();
void InitPvPKicksAIStepsChance();
void InitPvPAIStepTimeChance();

/// Stars that earn the golden globe of a season, -1 when the award is off.
int GetGoldenGlobeConfig(int seasonId);
bool HasGoldenGlobeNew(int seasonId);
/// Variant of the daily challenge's scenes and levels.
int GetDailyChallengeLevelPlanConfig();
std::vector<int> GetCurrentSeasonTransferTargetsConfig();
/// Place of the club's tier; the number of tiers for a club in none.
int GetClubTier(std::string_view clubId);
int GetLeagueRank(std::string_view leagueId);

/// Career scene from which a chapter of the champion road is open.
int GetInstanceUnlockLevel(int seasonId);
int GetInstanceRotation(int id);
/// The three chapters offered today: one by the calendar, two drawn among those not finished.
std::vector<int> GetInstanceRotation1(int id, bool includeRandom, int finishedChapters);

/// Chapters of the champion road, as lists in the save.
struct ChampionRoadLists {
    static std::vector<int> Get(const std::string& list);
    static void Add(const std::string& list, int chapter);   // once
    /// The chapters of today, with the date.
    static void SetRotations(const std::vector<int>& chapters);
};

}   // namespace PZ::GameData
