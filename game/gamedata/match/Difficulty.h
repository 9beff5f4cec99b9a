#pragma once

#include <array>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/foundation/data/TableRow.h"
#include "game/gamedata/TableMap.h"

// How hard the levels are. A rank, computed from the player's latest results, selects rows of the tables
// here.
namespace PZ::GameData {

/// Place of a level within the scene that is played.
struct LevelPlace {
    int index = 0;   // from 0
    int count = 1;   // levels of the scene
};

/// Ten columns: the value of a scene with one level, then two, three and four values for longer scenes.
struct LevelList {
    std::array<int, 10> values{};

    static LevelList Read(const Common::Util::TableRow& row, int column);
    int At(LevelPlace place) const;
};

struct RankDifficulty {
    LevelList offsets;       // added to each level's difficulty
    int levelsVariant = 0;   // variant of the level tables for this rank
    int videosNeeded = 0;    // rewind videos the player must have watched
};
struct RankFreeRewind {
    LevelList chances;   // percent, -1 = the remote default
    int repeats = 0;
};
struct RankFormation {
    std::array<std::pair<int, float>, 5> pairs{};   // for five lengths of a level: 1 adds, else it multiplies
    int videosNeeded = 0;
    float frontLineMax = 0;   // m beyond the half-way line
};

/// Players told apart by behaviour. An absent bound holds for everybody.
struct UserTag {
    std::optional<int> LastActiveL, LastActiveGE;   // days since the last login: below, at least
    std::optional<int> LevelUpPerDayL, LevelUpPerDayGE;
    std::optional<int> CurrentLevelL, CurrentLevelGE;
    float UpSensitivity = 6, DownSensitivity = 6;
    std::optional<int> StandardFailedPlan;
};

struct DeflectDirection {
    LevelList before, after;   // the player has watched the videos
    int videosNeeded = 0;
};

struct DifficultyTables {
    TableMap<int, RankDifficulty> SublevelDiffByRank;
    TableMap<int, RankFreeRewind> SublevelFRByRank;
    TableMap<int, RankFormation> SublevelFormationByRank;
    int FRDiffMode = 0, FormationDiffMode = 0;   // how the rank for these two is computed
    std::vector<UserTag> userTags, userTagsMode2;
    TableMap<int, float> LevelStandardFailed, LevelStandardFailedMode2;   // by career scene
    TableMap<int, std::array<int, 6>> AdjustDiffData;
    TableMap<int, int> ChallengeDefaultDiff, ChallengeAdjustDiff;
    TableMap<int, DeflectDirection> autoDifficultyDeflectDirectionRVnotReady,
        autoDifficultyDeflectDirectionRVReady;
    TableMap<int, std::vector<float>> instanceAutoDiffConfig;
};
const DifficultyTables& Difficulty();

// Each reads its table again as a whole; a bad file leaves the old one in place.
void InitSublevelDiffByRank();
void InitSublevelFRByRank();
void InitSublevelFormationByRank();
void InitUserTagConfig();
void InitLevelStandardFailed();
void InitAdjustDiffData();
void InitChallengeDiff();
void InitAutoDifficultyDeflectDirection();
void InitInstanceAutoDiffConfig();

/// The row of the player's rank; the neutral one until he has watched enough videos for his.
RankDifficulty GetCurrentPlayerRankConfig(bool ignoreVideo);
const RankDifficulty& GetPlayerRankConfigById(int rank);
int GetCurrentPlayerRank();
const RankFreeRewind& GetCurrentPlayerRankFRConfig();
const RankFormation& GetCurrentPlayerRankFormConfig();
const RankFormation& GetPlayerRankFormConfigById(int rank);
/// The first tag that fits the player; mode 1 or 2.
UserTag GetUserTagConfig(int mode);

/// Career scenes won on each of the last days, by date as yyyymmdd.
TableMap<int, int> ParseLevelUpPer3Day();
void UpdateLevelUpPer3Day();   // after a win
float GetLevelUpPer3Day();     // mean of the days before today

/// Where a deflected ball goes: without and with a video ready.
std::pair<int, int> GetAutoDifficultyDeflectDirection(LevelPlace place);
/// Difficulty of the champion road. Five values until the chapters played before are finished, then nine.
std::vector<float> GetInstanceAutoDiffConfig(int finishedChapters);

}   // namespace PZ::GameData
