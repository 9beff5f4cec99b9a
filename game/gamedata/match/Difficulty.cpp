/*
 * Loads the tables that tune the difficulty and finds the row that holds for the player now, by
 * his rank, progress, watched videos or user tag. The loaders build their rows apart and store
 * them once reading has succeeded, so a failed load leaves the previous tables in force.
 * `InitUserTagConfig` has to run before `InitLevelStandardFailed`, because the player's tag may
 * name the plan of that table. The tags in turn are matched against the average that
 * `UpdateLevelUpPer3Day` keeps in the save.
 */
#include "game/gamedata/match/Difficulty.h"

#include "game/foundation/GameTime.h"
#include "game/foundation/data/Numbers.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/NumberTables.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Error.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ::GameData {
namespace {

using Common::Util::FileName;
using Common::Util::IsCsvExist;
using Common::Util::TableFile;
using Common::Util::TableRow;

rt::Static<DifficultyTables> tables;

/// The file of a plan, or the general one where the plan has none.
std::string PlanFileOr(const char* pattern, int plan, const char* general) {
    // For plan 3, "user_tag_auto_difficulty{0}.csv" becomes "user_tag_auto_difficulty3.csv". The
    // general file is not checked here.
    const std::string file = FileName(pattern, plan);
    return IsCsvExist(file) ? file : general;
}

/// Every player gets a row of these tables, so one without rows must not replace the last one.
template <class Rows>
void NeedRows(const Rows& rows, const std::string& file) {
    if (rows.Empty()) throw rt::DataError(file, "has no rows");
}

// A rank without a row still gets one: below 1 the first, otherwise the last. With rows 0, 1, 2
// and 5, rank 9 gets row 5, but so does rank 3, as there is no search for the nearest. The
// reference points into the table and must not be kept across a reload.
template <class Key, class Value>
const Value& RowOfRank(const TableMap<Key, Value>& rows, int rank) {
    if (rows.Empty()) throw rt::Error("A difficulty table without rows");
    const Value* row = rows.Find(rank);
    return row ? *row : rank < 1 ? rows.First().second : rows.Last().second;
}

int VideosWatched() {
    return EasySave::GetInt(saveKey::videoRewindCount, 0);
}

std::vector<UserTag> ReadUserTags(int plan) {
    std::vector<UserTag> tags;
    for (const TableRow row :
         TableFile(PlanFileOr("user_tag_auto_difficulty{0}.csv", plan, "user_tag_auto_difficulty.csv"))) {
        UserTag& tag = tags.emplace_back();
        // -7 means "below 7", 7 means "at least 7".
        const auto readBound = [&](int column, std::optional<int>& below, std::optional<int>& atLeast) {
            // An empty cell sets neither bound, so the tag then fits any value.
            if (row.Text(column).empty()) return;
            const int bound = row.NeedInt(column);
            (bound < 0 ? below : atLeast) = std::abs(bound);
        };
        readBound(1, tag.LastActiveL, tag.LastActiveGE);
        readBound(2, tag.LevelUpPerDayL, tag.LevelUpPerDayGE);
        readBound(3, tag.CurrentLevelL, tag.CurrentLevelGE);
        tag.UpSensitivity = row.NeedFloat(4);
        tag.DownSensitivity = row.NeedFloat(5);
        if (!row.Text(6).empty()) tag.StandardFailedPlan = row.NeedInt(6);
    }
    return tags;
}

TableMap<int, float> ReadLevelStandardFailed(int mode) {
    // The plan of the player's tag goes before that of the flag. It is looked up while loading, so
    // a tag that changes later takes effect at the next load only.
    const int plan =
        GetUserTagConfig(mode).StandardFailedPlan.value_or(ABTest::AutoDifficultyStandardFailedPlan());
    TableMap<int, float> failures;
    for (const TableRow row :
         TableFile(PlanFileOr("level_standard_failed_times{0}.csv", plan, "level_standard_failed_times.csv")))
        if (!row.Text(1).empty()) failures.Put(row.NeedInt(0), row.NeedFloat(1));
    return failures;
}

TableMap<int, DeflectDirection> ReadDeflectDirections(int plan) {
    const std::string file = PlanFileOr("auto_difficulty_deflect_direction{0}.csv", plan,
                                        "auto_difficulty_deflect_direction1.csv");
    TableMap<int, DeflectDirection> directions;
    for (const TableRow row : TableFile(file))
        directions.Put(row.NeedInt(0), {LevelList::Read(row, 1), LevelList::Read(row, 11), row.Int(21)});
    // Row 0 serves every progress beyond the last row. Without it the rows themselves must reach
    // the last scene, or `DeflectDirectionNow` would find nothing late in the career. Checking
    // here brings that to light at loading.
    const bool coversCareer =
        directions.Has(0) || std::any_of(directions.begin(), directions.end(),
                                         [](const auto& entry) { return entry.first >= GetMaxSceneId(); });
    if (!coversCareer) throw rt::DataError(file, "ends before the career does");
    return directions;
}

int DeflectDirectionNow(const TableMap<int, DeflectDirection>& directions, LevelPlace place) {
    // A key is the last scene its row covers, and the search relies on ascending keys. With rows
    // 10 and 50, progress 10 takes row 10 and progress 11 takes row 50.
    const auto row = std::find_if(directions.begin(), directions.end(),
                                  [](const auto& entry) { return entry.first >= GameProgress::Progress(); });
    const DeflectDirection* direction = row == directions.end() ? directions.Find(0) : &row->second;
    if (!direction) throw rt::Error("auto_difficulty_deflect_direction ends before the player's progress");
    return (VideosWatched() < direction->videosNeeded ? direction->before : direction->after).At(place);
}

// Counts changes of date in UTC, not spans of 24 hours: a minute after midnight, yesterday is
// already 1 day ago. A date in the future gives a number below 0.
int DaysSince(std::chrono::sys_days date) {
    return static_cast<int>((std::chrono::floor<std::chrono::days>(Utils::GetUtcDate()) - date).count());
}

}   // namespace

LevelList LevelList::Read(const TableRow& row, int column) {
    LevelList list;
    for (int& value : list.values) value = row.NeedInt(column++);
    return list;
}

// The lists for 1, 2, 3 and 4 levels lie one after another, so the list for n begins at n x (n -
// 1) / 2. Place 1 of 3 is value 3 + 1 = 4. More than 4 levels count as 4, and an index outside its
// list takes the nearest end.
int LevelList::At(LevelPlace place) const {
    const int group = std::clamp(place.count, 1, 4) - 1;
    return values[group * (group + 1) / 2 + std::clamp(place.index, 0, group)];
}

const DifficultyTables& Difficulty() {
    return *tables;
}

void InitSublevelDiffByRank() {
    const std::string file =
        PlanFileOr("sub_level_difficulty_by_rank{0}.csv", ABTest::AutoDifficultySublevelPlan(),
                   "sub_level_difficulty_by_rank.csv");
    TableMap<int, RankDifficulty> rows;
    for (const TableRow row : TableFile(file))
        rows.Put(row.NeedInt(0), {LevelList::Read(row, 1), row.Int(11), row.Int(12)});
    NeedRows(rows, file);
    tables->SublevelDiffByRank = std::move(rows);
}

void InitSublevelFRByRank() {
    const std::string file =
        PlanFileOr("sub_level_freerewind_by_rank{0}.csv", ABTest::AutoDifficultySublevelPlan(),
                   "sub_level_freerewind_by_rank.csv");
    TableMap<int, RankFreeRewind> rows;
    int mode = 0;
    for (const TableRow row : TableFile(file)) {
        // The mode stands in the first row only, so it has to be taken before that row is put into
        // the table.
        if (rows.Empty()) mode = row.Int(12);
        rows.Put(row.NeedInt(0), {LevelList::Read(row, 1), row.Int(11)});
    }
    NeedRows(rows, file);
    // Rows and mode change together, since the mode decides which rank is looked up in these rows.
    tables->SublevelFRByRank = std::move(rows);
    tables->FRDiffMode = mode;
}

void InitSublevelFormationByRank() {
    const std::string file =
        PlanFileOr("sub_level_formation_by_rank{0}.csv", ABTest::AutoDifficultySublevelPlan(),
                   "sub_level_formation_by_rank.csv");
    TableMap<int, RankFormation> rows;
    int mode = 0;
    for (const TableRow row : TableFile(file)) {
        if (rows.Empty()) mode = row.Int(7);
        RankFormation formation;
        for (int column = 1; column <= 5; ++column) {
            // Both names refer to the stored pair, so the parsing below writes straight into
            // `formation`. A cell that is not exactly two parts keeps type 1 and change 0.
            auto& [type, change] = formation.pairs[column - 1] = {1, 0};
            const auto parts = row.List(column);
            if (parts.size() != 2) continue;
            Common::IntUS::TryParse(parts[0], type);
            Common::FloatUS::TryParse(parts[1], change);
        }
        formation.videosNeeded = row.Int(6);
        formation.frontLineMax = row.Float(8);
        rows.Put(row.NeedInt(0), formation);
    }
    NeedRows(rows, file);
    tables->SublevelFormationByRank = std::move(rows);
    tables->FormationDiffMode = mode;
}

void InitUserTagConfig() {
    // Both lists are read before either is stored, so the two modes never come from different
    // loads.
    auto first = ReadUserTags(ABTest::UserTagAutoDifficultyPlan());
    auto second = ReadUserTags(ABTest::UserTagAutoDifficultyPlanMode2());
    tables->userTags = std::move(first);
    tables->userTagsMode2 = std::move(second);
}

void InitLevelStandardFailed() {
    auto first = ReadLevelStandardFailed(1);
    auto second = ReadLevelStandardFailed(2);
    tables->LevelStandardFailed = std::move(first);
    tables->LevelStandardFailedMode2 = std::move(second);
}

void InitAdjustDiffData() {
    tables->AdjustDiffData = ReadNumbers<6>("adjust_difficulty_userdata.csv", 2);
}

void InitChallengeDiff() {
    auto start = ReadPairs("daily_challenge_dynamic_difficulty_default.csv");
    auto change = ReadPairs("daily_challenge_dynamic_difficulty.csv");
    tables->ChallengeDefaultDiff = std::move(start);
    tables->ChallengeAdjustDiff = std::move(change);
}

void InitAutoDifficultyDeflectDirection() {
    auto notReady = ReadDeflectDirections(ABTest::AutoDifficultyDeflectDirectionRVnotReady());
    auto ready = ReadDeflectDirections(ABTest::AutoDifficultyDeflectDirectionRVReady());
    tables->autoDifficultyDeflectDirectionRVnotReady = std::move(notReady);
    tables->autoDifficultyDeflectDirectionRVReady = std::move(ready);
}

void InitInstanceAutoDiffConfig() {
    const std::string file =
        PlanFileOr("auto_difficulty_champion_plan{0}.csv", ABTest::ChampionRoadDifficulty(),
                   "auto_difficulty_champion_plan.csv");
    TableMap<int, std::vector<float>> rows;
    for (const TableRow row : TableFile(file)) {
        std::vector<float> values;
        // Rows may differ in length; the first column that is missing ends the list.
        // `GetInstanceAutoDiffConfig` goes by that length.
        for (int column = 1; row.Has(column); ++column) values.push_back(row.NeedFloat(column));
        rows.Put(row.NeedInt(0), std::move(values));
    }
    NeedRows(rows, file);
    tables->instanceAutoDiffConfig = std::move(rows);
}

// Returns a copy because the answer can be mixed. With 2 videos watched and a row that needs 3,
// the offsets come from rank 0 and the second value is -1, but the 3 of the player's own row is
// kept, so the caller still learns what is needed.
RankDifficulty GetCurrentPlayerRankConfig(bool ignoreVideo) {
    const RankDifficulty& row = RowOfRank(tables->SublevelDiffByRank, ABTest::GetAutoDifficultyRank(0));
    if (ignoreVideo || VideosWatched() >= row.videosNeeded) return row;
    return {GetPlayerRankConfigById(0).offsets, -1, row.videosNeeded};
}

const RankDifficulty& GetPlayerRankConfigById(int rank) {
    return RowOfRank(tables->SublevelDiffByRank, rank);
}

int GetCurrentPlayerRank() {
    const auto& rows = tables->SublevelDiffByRank;
    const int rank = ABTest::GetAutoDifficultyRank(0);
    if (VideosWatched() < RowOfRank(rows, rank).videosNeeded) return 0;
    // Names the row that `RowOfRank` would give, not the rank asked for: when the last row is 10,
    // rank 12 is reported as 10.
    return rows.Has(rank) ? rank : rank < 1 ? rows.First().first : rows.Last().first;
}

const RankFreeRewind& GetCurrentPlayerRankFRConfig() {
    // The rank depends on the mode read from the table's first row, so `InitSublevelFRByRank` has
    // to come first.
    return RowOfRank(tables->SublevelFRByRank, ABTest::GetAutoDifficultyRank(tables->FRDiffMode));
}

const RankFormation& GetCurrentPlayerRankFormConfig() {
    const int rank = ABTest::GetAutoDifficultyRank(tables->FormationDiffMode);
    const RankFormation& row = RowOfRank(tables->SublevelFormationByRank, rank);
    // Until enough videos are watched, the whole row of rank 0 stands in, with its own
    // `videosNeeded`, unlike in `GetCurrentPlayerRankConfig`.
    return VideosWatched() < row.videosNeeded ? GetPlayerRankFormConfigById(0) : row;
}

const RankFormation& GetPlayerRankFormConfigById(int rank) {
    return RowOfRank(tables->SublevelFormationByRank, rank);
}

UserTag GetUserTagConfig(int mode) {
    const int daysAway = DaysSince(PlayerSetting::LastLoginDate());
    const float perDay = GetLevelUpPer3Day();
    const int scene = GameProgress::Progress();
    // A missing bound always fits. "Below 7" takes 6 and refuses 7, while "at least 7" takes 7, so
    // neighbouring tags can meet without a gap.
    const auto fits = [](float value, const std::optional<int>& below, const std::optional<int>& atLeast) {
        return (!below || value < static_cast<float>(*below)) &&
               (!atLeast || value >= static_cast<float>(*atLeast));
    };
    // The first tag that fits wins, so the order of the file's rows matters and narrow tags belong
    // above wide ones. When none fits, the caller gets a default tag.
    for (const UserTag& tag : mode == 1 ? tables->userTags : tables->userTagsMode2)
        if (fits(static_cast<float>(daysAway), tag.LastActiveL, tag.LastActiveGE) &&
            fits(perDay, tag.LevelUpPerDayL, tag.LevelUpPerDayGE) &&
            fits(static_cast<float>(scene), tag.CurrentLevelL, tag.CurrentLevelGE))
            return tag;
    return {};
}

// Reads "date:count|date:count" and keeps today and the three days before it. Entries that are not
// two parts are dropped.
TableMap<int, int> ParseLevelUpPer3Day() {
    TableMap<int, int> counts;
    for (const auto& part : rt::Split(EasySave::GetString("level_up_per_3_day", ""), '|')) {
        const auto entry = rt::Split(part, ':');
        if (entry.size() != 2) continue;
        const int date = Common::IntUS::Parse(entry[0]);
        const int age = DaysSince(Utils::FromDateNumber(date));   // below 0: noted by a clock that was ahead
        if (age >= 0 && age <= 3) counts.Put(date, Common::IntUS::Parse(entry[1]));
    }
    return counts;
}

// Writes back only what the parsing let through, so entries that are too old leave the save here.
// The first level of a day starts its count at 1.
void UpdateLevelUpPer3Day() {
    auto counts = ParseLevelUpPer3Day();
    const int* today = counts.Find(Utils::Today());
    counts.Put(Utils::Today(), today ? *today + 1 : 1);
    std::string text;
    for (const auto& [date, count] : counts)
        text += rt::Format(text.empty() ? "{0}:{1}" : "|{0}:{1}", date, count);
    EasySave::SetString("level_up_per_3_day", text);
}

// Today is left out because its count is still growing. Counts of 4 and 2 on earlier days and 9
// today give (4 + 2) / 2 = 3. Days without an entry do not lower the average, and with no earlier
// day it is 0.
float GetLevelUpPer3Day() {
    float sum = 0, days = 0;
    for (const auto& [date, count] : ParseLevelUpPer3Day()) {
        if (date == Utils::Today()) continue;
        sum += static_cast<float>(count);
        ++days;
    }
    return days > 0 ? sum / days : 0;
}

std::pair<int, int> GetAutoDifficultyDeflectDirection(LevelPlace place) {
    return {DeflectDirectionNow(tables->autoDifficultyDeflectDirectionRVnotReady, place),
            DeflectDirectionNow(tables->autoDifficultyDeflectDirectionRVReady, place)};
}

std::vector<float> GetInstanceAutoDiffConfig(int finishedChapters) {
    const auto& rows = tables->instanceAutoDiffConfig;
    if (rows.Empty()) throw rt::Error("auto_difficulty_champion_plan has no rows");
    // Starts with the first row, so a progress below all keys still gets a list; after that the
    // last key not above the progress wins.
    const std::vector<float>* list = &rows.First().second;
    for (const auto& [scene, values] : rows)
        if (scene <= GameProgress::Progress()) list = &values;
    const int played = EasySave::GetInt(saveKey::championRoadPlayedSeason, 1);
    // Only a list of nine has a short form, used while fewer chapters are finished than the stored
    // number, which is 1 when nothing is saved. It keeps value 0 and then values 5 to 8, so the
    // caller gets five instead of nine.
    if (finishedChapters >= played || list->size() != 9) return *list;
    return {(*list)[0], (*list)[5], (*list)[6], (*list)[7], (*list)[8]};
}

}   // namespace PZ::GameData
