/*
 * Two shared objects, one for saved values and one for flags, stand behind groups of static
 * accessors. A setter changes the shared object and the next getter reads it back; nothing is
 * cached in between or written to disk here. The language is the exception, as it lives in a
 * static of its own. Reading a missing key or season gives a default and leaves the maps as they
 * were. There is no locking, so threads that share these values have to arrange that themselves.
 */
#pragma once

#include <chrono>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/ui/ThemeManager.h"
#include "runtime/core/Statics.h"

// What the tables read of the save and of the remote flags, held in memory at the defaults of a new player.
// The names are those of the save's views and of the flag store: once a file includes the real ones instead
// of this header, its code stays as it is.
namespace PZ::GameData {

// The typed fields and the two keyed maps are independent: a value written through `EasySave` does
// not show up in `progress` or any other field.
struct SeamSave {
    std::map<std::string, int> ints;
    std::map<std::string, std::string> strings;
    // For `selectRole` 0 means that no role is chosen, see `SyncIntData::HasRole`.
    int progress = 1, seasonId = 1, selectRole = 0, nationalCompetitionRand = 0;
    // Both go by season id, and a season without an entry reads as 0.
    std::map<int, int> clubChoices, stayedSeasons;
    std::string localizedClubId, heroName, nationality = "England", instanceNationality = "England";
    std::vector<std::string> cityInfo;
    // The braces make this the epoch day instead of an undefined value.
    std::chrono::sys_days lastLoginDate{};
    // The index starts at -1, which keeps a fresh save distinct from one that stands at index 0.
    int legendarySeasonId = 1, legendaryMatchIndex = -1, legendaryMatchSceneId = 0;
    std::string legendaryMatchLevelIds, legendaryMatchClubId;
    std::vector<int> levelStarRecords, heroGoalRecords, heroAssistRecords, meetLegendRecords;
};
// `inline` gives all files that include this header the same object; a separate copy in each would
// let a setter in one file go unseen in another.
inline rt::Static<SeamSave> seamSave;

// Numbers and texts have separate maps. The same key can stand in both, and deleting it from one
// leaves the other alone.
struct EasySave {
    static bool HasInt(const std::string& key) { return seamSave->ints.contains(key); }
    // The key is checked first because `[]` on a map inserts what it does not find. After
    // `GetInt("a", 5)` has returned 5, `HasInt("a")` is still false.
    static int GetInt(const std::string& key, int missing) {
        return HasInt(key) ? seamSave->ints[key] : missing;
    }
    static void SetInt(const std::string& key, int value) { seamSave->ints[key] = value; }
    static void DeleteInt(const std::string& key) { seamSave->ints.erase(key); }
    static bool HasString(const std::string& key) { return seamSave->strings.contains(key); }
    // Returns a copy, so the result stays valid when the key is later overwritten or deleted.
    static std::string GetString(const std::string& key, std::string_view missing) {
        return HasString(key) ? seamSave->strings[key] : std::string(missing);
    }
    static void SetString(const std::string& key, std::string_view value) { seamSave->strings[key] = value; }
    static void DeleteString(const std::string& key) { seamSave->strings.erase(key); }
};

struct GameProgress {
    static int Progress() { return seamSave->progress; }
    // Reads the same field as `Progress()`, so the two cannot differ here.
    static int RawProgress() { return seamSave->progress; }
    static int SeasonID() { return seamSave->seasonId; }
    // A choice of 0 and a season without a choice look the same to the caller. `find` is used so
    // that asking does not add an entry.
    static int GetClubChoice(int seasonId) {
        const auto found = seamSave->clubChoices.find(seasonId);
        return found == seamSave->clubChoices.end() ? 0 : found->second;
    }
    // The choice comes first and the season second: `SetClubChoice(2, 5)` makes `GetClubChoice(5)`
    // return 2. Both are plain numbers, so the compiler does not notice when they are swapped.
    static void SetClubChoice(int choice, int seasonId) { seamSave->clubChoices[seasonId] = choice; }
    static std::string LocalizedClubId() { return seamSave->localizedClubId; }
    static void SetLocalizedClubId(std::string_view id) { seamSave->localizedClubId = id; }
    static int NationalCompetitionRand() { return seamSave->nationalCompetitionRand; }
    static void SetNationalCompetitionRand(int value) { seamSave->nationalCompetitionRand = value; }
};

struct PlayerSeasonDataSave {
    static int GetStayedSeason(int season) {
        const auto found = seamSave->stayedSeasons.find(season);
        return found == seamSave->stayedSeasons.end() ? 0 : found->second;
    }
};

struct PlayerSetting {
    static std::string HeroName() { return seamSave->heroName; }
    static void SetHeroName(std::string_view name) { seamSave->heroName = name; }
    // Kept apart from `InstanceNationality()`: both start as "England", but a change to one does
    // not reach the other.
    static std::string Nationality() { return seamSave->nationality; }
    static std::string InstanceNationality() { return seamSave->instanceNationality; }
    static std::chrono::sys_days LastLoginDate() { return seamSave->lastLoginDate; }
    // Hands out the live list, not a copy. A caller that keeps the reference sees later changes,
    // and its iterators may become invalid with them. The list is empty at first, so check the
    // size before taking an entry.
    static const std::vector<std::string>& CityInfo() { return seamSave->cityInfo; }
};

struct SyncIntData {
    static bool HasRole() { return seamSave->selectRole != 0; }
};

struct LanguageSetting {
    // The returned reference is also the setter: `Language() = 2` changes the language for all
    // later callers. Because the value is not part of `SeamSave`, replacing the save's contents
    // leaves it untouched.
    static int& Language() {
        static int language = 0;
        return language;
    }
};

struct ABTestSave {
    // Only declared at this point, because the body needs `seamFlags`, which comes further down.
    static void SetString(std::string_view key, std::string_view value);
};

struct LocalDataBase {
    static int LegendarySeasonId() { return seamSave->legendarySeasonId; }
    static void SetLegendarySeasonId(int value) { seamSave->legendarySeasonId = value; }
    static int LegendaryMatchIndex() { return seamSave->legendaryMatchIndex; }
    static void SetLegendaryMatchIndex(int value) { seamSave->legendaryMatchIndex = value; }
    static int LegendaryMatchSceneId() { return seamSave->legendaryMatchSceneId; }
    static void SetLegendaryMatchSceneId(int value) { seamSave->legendaryMatchSceneId = value; }
    static std::string LegendaryMatchLevelIds() { return seamSave->legendaryMatchLevelIds; }
    static void SetLegendaryMatchLevelIds(std::string_view ids) { seamSave->legendaryMatchLevelIds = ids; }
    static std::string LegendaryMatchClubId() { return seamSave->legendaryMatchClubId; }
    static void SetLegendaryMatchClubId(std::string_view id) { seamSave->legendaryMatchClubId = id; }
    // The record lists are returned as copies. To change one entry, take the list, change it and
    // pass the whole list back to the setter; altering the copy alone has no effect on the save.
    static std::vector<int> LevelStarRecords() { return seamSave->levelStarRecords; }
    // Taken by value and then moved, so a caller that passes a temporary list pays for no copy.
    // The old list is replaced as a whole, not merged.
    static void SetLevelStarRecords(std::vector<int> stars) { seamSave->levelStarRecords = std::move(stars); }
    static std::vector<int> HeroGoalRecords() { return seamSave->heroGoalRecords; }
    static void SetHeroGoalRecords(std::vector<int> goals) { seamSave->heroGoalRecords = std::move(goals); }
    static std::vector<int> HeroAssistRecords() { return seamSave->heroAssistRecords; }
    static void SetHeroAssistRecords(std::vector<int> assists) {
        seamSave->heroAssistRecords = std::move(assists);
    }
    static std::vector<int> MeetLegendRecords() { return seamSave->meetLegendRecords; }
    static void SetMeetLegendRecords(std::vector<int> met) { seamSave->meetLegendRecords = std::move(met); }
};

// Defaults for the flags that `ABTest` reports. Changing a field through `seamFlags` takes effect
// at the next call of its accessor.
struct SeamFlags {
    std::string ABPlan = "B";
    int LevelsVariant = -1, DailyChallengeVariant = 0, WomenInstanceSeasonPlan = -1, CelebrationPlan = -1;
    bool AutoDifficultyRangeEnable = true;   // default "1,3000,0" within progress 2 to 2999
    int MaxSceneId = 5680;
    bool ClubChampionCupLevel2 = true, CompetitionColorPlanB = false, CompetitionColorVariant = true;
    bool Localized1stSeason = true, Localized1stSeasonClub = false, LocalizedClub = true;
    bool TransferFirstSeasonNew = false, TrainingVestAvailable = true;
    int StadiumStyleNew = 1;
    std::map<int, std::pair<int, int>> DailyChallengeClubOrders;
    int DailyChallengeProgress = 0, DailyChallengeActuallyProgress = -1, DailyChallengeLevelorder = -1;
    int DailyChallengeLevelPlan = -1, DailyChallengePKLevel = 3;
    bool DailyChallengePK = false;
    int LegendaryMatchDifficultyNormal = 30;
    int AutoDifficultySublevelPlan = 1, UserTagAutoDifficultyPlan = 1, UserTagAutoDifficultyPlanMode2 = 2;
    int AutoDifficultyStandardFailedPlan = -1, AutoDifficultyDeflectDirectionRVnotReady = 1;
    int AutoDifficultyDeflectDirectionRVReady = 1, ChampionRoadDifficulty = -1;
    int GoldenGlobeNew = 1, TeamRankTagsPlan = 1;
    std::map<int, int> ChampionRoadRotationChapter;
    int AutoDifficultyRank = 0;
    int DailyChallengeEventId = 19;
};
inline rt::Static<SeamFlags> seamFlags;

struct ABTest {
    static std::string ABPlan() { return seamFlags->ABPlan; }
    static int LevelsVariant() { return seamFlags->LevelsVariant; }
    static int DailyChallengeVariant() { return seamFlags->DailyChallengeVariant; }
    static int WomenInstanceSeasonPlan() { return seamFlags->WomenInstanceSeasonPlan; }
    static int CelebrationPlan() { return seamFlags->CelebrationPlan; }
    static bool AutoDifficultyRangeEnable() { return seamFlags->AutoDifficultyRangeEnable; }
    static int MaxSceneId();
    static bool ClubChampionCupLevel2() { return seamFlags->ClubChampionCupLevel2; }
    static bool CompetitionColorPlanB() { return seamFlags->CompetitionColorPlanB; }
    static bool CompetitionColorVariant() { return seamFlags->CompetitionColorVariant; }
    static bool Localized1stSeason() { return seamFlags->Localized1stSeason; }
    static bool Localized1stSeasonClub() { return seamFlags->Localized1stSeasonClub; }
    static bool LocalizedClub() { return seamFlags->LocalizedClub; }
    static bool TransferFirstSeasonNew() { return seamFlags->TransferFirstSeasonNew; }
    static bool TrainingVestAvailable() { return seamFlags->TrainingVestAvailable; }
    static int StadiumStyleNew() { return seamFlags->StadiumStyleNew; }
    // A reference to the live map, which is empty by default, so look entries up with `find` and
    // expect misses.
    static const std::map<int, std::pair<int, int>>& DailyChallengeClubOrders() {
        return seamFlags->DailyChallengeClubOrders;
    }
    static int DailyChallengeProgress() { return seamFlags->DailyChallengeProgress; }
    static int DailyChallengeActuallyProgress() { return seamFlags->DailyChallengeActuallyProgress; }
    static int DailyChallengeLevelorder() { return seamFlags->DailyChallengeLevelorder; }
    static int DailyChallengeLevelPlan() { return seamFlags->DailyChallengeLevelPlan; }
    static int DailyChallengePKLevel() { return seamFlags->DailyChallengePKLevel; }
    static bool DailyChallengePK() { return seamFlags->DailyChallengePK; }
    static int LegendaryMatchDifficultyNormal() { return seamFlags->LegendaryMatchDifficultyNormal; }
    static int AutoDifficultySublevelPlan() { return seamFlags->AutoDifficultySublevelPlan; }
    static int UserTagAutoDifficultyPlan() { return seamFlags->UserTagAutoDifficultyPlan; }
    static int UserTagAutoDifficultyPlanMode2() { return seamFlags->UserTagAutoDifficultyPlanMode2; }
    static int AutoDifficultyStandardFailedPlan() { return seamFlags->AutoDifficultyStandardFailedPlan; }
    static int AutoDifficultyDeflectDirectionRVnotReady() {
        return seamFlags->AutoDifficultyDeflectDirectionRVnotReady;
    }
    static int AutoDifficultyDeflectDirectionRVReady() {
        return seamFlags->AutoDifficultyDeflectDirectionRVReady;
    }
    static int ChampionRoadDifficulty() { return seamFlags->ChampionRoadDifficulty; }
    static int GoldenGlobeNew() { return seamFlags->GoldenGlobeNew; }
    static int TeamRankTagsPlan() { return seamFlags->TeamRankTagsPlan; }
    static const std::map<int, int>& ChampionRoadRotationChapter() {
        return seamFlags->ChampionRoadRotationChapter;
    }
    static int AutoDifficultyRank() { return seamFlags->AutoDifficultyRank; }
    // This answer and the theme below are fixed in code; no field of `SeamFlags` can switch them.
    static bool SimpleStyle() { return true; }
    static ThemeManager::Theme DailyChallengeUIPlan() { return ThemeManager::Theme::DailyChallenge; }
    static int DailyChallengeEventId() { return seamFlags->DailyChallengeEventId; }
    // The argument is ignored: every value gives the same rank as `AutoDifficultyRank()`.
    static int GetAutoDifficultyRank(int) { return seamFlags->AutoDifficultyRank; }
};
// The key is not looked at, so any text set here becomes the `ABPlan`. `inline` is needed because
// the body stands outside its class in a header that several files may include.
inline void ABTestSave::SetString(std::string_view, std::string_view value) {
    seamFlags->ABPlan = value;
}

}   // namespace PZ::GameData
