/*
 * Loads six design tables into one shared set and answers look-ups from it. Init picks the file
 * for the current variant, parses it and replaces the whole set, so it has to run before the
 * look-ups can give anything but their empty answers. Parsing follows one pattern: ReadTable
 * checks the file and its columns, then the parser goes through the rows, logs what is wrong and
 * keeps what is usable. The look-ups report nothing; they fall back to the nearest row, a default
 * row, 0 or null.
 */
#include "game/gamedata/awards/SeasonAwardConfig.h"

#include <algorithm>
#include <map>
#include <optional>
#include <vector>

#include "game/foundation/data/Csv.h"
#include "game/foundation/data/Numbers.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ {
namespace {

using Common::IntUS;
using Common::Util::CsvRow;
using Common::Util::CsvTable;
using DynamicAdjustRow = SeasonAwardConfig::DynamicAdjustRow;
using ScoreType = SeasonAwardConfig::ScoreType;
using TargetRow = SeasonAwardConfig::TargetRow;

constexpr std::string_view CsvExt = ".csv";
constexpr std::string_view FileTarget = "SeasonAwardTarget.csv", FileScore = "GoldenGlobeScore.csv",
                           FileTeamHonor = "TeamHonorScore.csv", FileClubAdjust = "GoldenGlobeClubAdjust.csv",
                           FileBootDynamic = "GoldenBootDynamicAdjust.csv",
                           FileGlobeDynamic = "GoldenGlobeDynamicAdjust.csv";
// The row with the default key scores the competitions that have no row of their own. The prefix
// marks the columns that hold club ids.
constexpr std::string_view DefaultTeamHonorKey = "DefaultTeamHonor", ClubIdColumnPrefix = "ClubID_",
                           ScoreTypeCount = "Count";
// The position in this list is cast to ScoreType, so the order must follow the enum. The assertion
// below catches a missing name but not two that are swapped.
constexpr std::string_view ScoreTypeNames[] = {
    "HeroGoal",          "HeroAssist",       "Star1", "Star2", "Star3", "FirstClear", "FirstClearStreak3",
    "FirstClearStreak5", "FirstClearStreak7"};
static_assert(std::size(ScoreTypeNames) == static_cast<size_t>(ScoreType::Count));

/// Numbers by an id, whatever its case.
class PointsById {
public:
    /// False when the id had a number already.
    bool Put(std::string_view id, int number) {
        // A repeated id takes the later number; the result only tells the caller whether to report
        // it.
        return points.insert_or_assign(rt::ToLower(id), number).second;
    }
    std::optional<int> Find(std::string_view id) const {
        const auto found = points.find(rt::ToLower(id));
        return found == points.end() ? std::nullopt : std::optional(found->second);
    }

private:
    // Keys are in lower case. Put and Find both convert the id first, so "ABC" and "abc" are one
    // entry.
    std::map<std::string, int> points;
};

// Init fills this by position. The two PointsById and the two band lists have the same types, so a
// change in the order of members must be repeated there, as the compiler would accept a mix-up.
struct AwardTables {
    // Sorted by season: the first key decides from when awards exist, the last one which row later
    // seasons repeat.
    std::map<int, TargetRow> targets;
    std::map<ScoreType, int> scores;
    PointsById teamHonor, clubAdjust;
    std::vector<DynamicAdjustRow> bootDynamic, globeDynamic;   // by `GapMin`
};
rt::Static<AwardTables> awardTables;

// Without this, an empty line at the end of a sheet would be reported as a bad row by the parsers
// that need a number in it.
void DropBlankRows(CsvTable& table) {
    std::erase_if(table.Rows, [](const CsvRow& row) {
        return std::ranges::all_of(row, [](const std::string& cell) { return rt::Trim(cell).empty(); });
    });
}

// An empty result means that the fault is already logged, so the parsers return an empty table
// without a further message. A table without rows is still a valid result.
std::optional<CsvTable> ReadTable(const std::string& file, std::initializer_list<std::string_view> required) {
    if (!Common::Util::IsCsvExist(file)) {
        rt::Log::Error("[SeasonAward] csv not exist: {0}", file);
        return {};
    }
    CsvTable table;
    try {
        table = Common::Util::ReadCsvTable(file);
    } catch (const std::exception& error) {
        rt::Log::Warning("{0}", error.what());
    }
    // After an exception the table was never assigned, so its header is empty too and this check
    // also ends that case.
    if (table.Header.empty()) {
        rt::Log::Error("[SeasonAward] csv read failed: {0}", file);
        return {};
    }
    // Checked once for the whole file; otherwise a missing column would show up as a bad cell in
    // row after row.
    for (const std::string_view column : required) {
        if (table.HasField(column)) continue;
        rt::Log::Error("[SeasonAward] {0} 缺少必需列 {1}", file, column);
        return {};
    }
    DropBlankRows(table);
    return table;
}

/// 0 for a bad cell.
int TryGetInt(const CsvTable& table, const CsvRow& row, std::string_view column, const std::string& file) {
    const std::string text = table.Get(row, column, "");
    int value = 0;
    if (!IntUS::TryParse(text, value))
        rt::Log::Error("[SeasonAward] {0} 字段 {1} 解析失败: '{2}'", file, column, text);
    return value;
}

/// Gives the base target to use.
int CheckTargetValues(const std::string& file, int season, bool isGoldenBoot, int base, int min, int max) {
    const char* award = isGoldenBoot ? "金靴" : "金球";
    // std::clamp needs ordered bounds, so the base is returned as it is. The row keeps its
    // reversed limits, and whoever applies them later has to cope with that.
    if (min > max) {
        rt::Log::Error("[SeasonAward] {0} season {1} {2} Min>Max ({3}>{4}) 请改配表", file, season, award,
                       min, max);
        return base;
    }
    // A base of 30 with limits 10 and 25 is used as 25.
    const int used = std::clamp(base, min, max);
    if (used != base)
        rt::Log::Error(
            "[SeasonAward] {0} season {1} {2} BaseTarget={3} 不在 [{4},{5}] 内，按 {6} 使用（请改配表）",
            file, season, award, base, min, max, used);
    return used;
}

std::map<int, TargetRow> ParseTargets(const std::string& file) {
    std::map<int, TargetRow> targets;
    const auto table =
        ReadTable(file, {"SeasonID", "GoldenBootBaseTarget", "GoldenBootMinTarget", "GoldenBootMaxTarget",
                         "GoldenGlobeBaseTarget", "GoldenGlobeMinTarget", "GoldenGlobeMaxTarget"});
    if (!table) return targets;
    for (const CsvRow& cells : table->Rows) {
        const std::string seasonText = table->Get(cells, "SeasonID", "");
        int season = 0;
        if (!IntUS::TryParse(seasonText, season)) {
            rt::Log::Error("[SeasonAward] {0} 行解析失败 SeasonID='{1}'", file, seasonText);
            continue;
        }
        // The first row of a season stays and later ones are skipped, unlike the score, honour and
        // club tables, where the later row wins.
        if (targets.contains(season)) {
            rt::Log::Error("[SeasonAward] {0} 赛季重复配置: {1}", file, season);
            continue;
        }
        // A bad number does not drop the row: that cell counts as 0 and the season keeps its other
        // targets.
        const auto cell = [&](std::string_view column) { return TryGetInt(*table, cells, column, file); };
        TargetRow row{season,
                      cell("GoldenBootBaseTarget"),
                      cell("GoldenBootMinTarget"),
                      cell("GoldenBootMaxTarget"),
                      cell("GoldenGlobeBaseTarget"),
                      cell("GoldenGlobeMinTarget"),
                      cell("GoldenGlobeMaxTarget")};
        row.GoldenBootBaseTarget = CheckTargetValues(file, season, true, row.GoldenBootBaseTarget,
                                                     row.GoldenBootMinTarget, row.GoldenBootMaxTarget);
        row.GoldenGlobeBaseTarget = CheckTargetValues(file, season, false, row.GoldenGlobeBaseTarget,
                                                      row.GoldenGlobeMinTarget, row.GoldenGlobeMaxTarget);
        targets[season] = row;
    }
    return targets;
}

// None instead of 0 for a bad cell, so that the caller can skip the row and an earlier good value
// for the same key survives.
std::optional<int> ScoreValueOf(const CsvTable& table, const CsvRow& row, std::string_view key,
                                const std::string& file) {
    const std::string text = table.Get(row, "ScoreValue", "");
    if (int value = 0; IntUS::TryParse(text, value)) return value;
    rt::Log::Error("[SeasonAward] {0} {1} 行 ScoreValue 解析失败: '{2}'", file, key, text);
    return {};
}

std::map<ScoreType, int> ParseScores(const std::string& file) {
    std::map<ScoreType, int> scores;
    const auto table = ReadTable(file, {"ScoreType", "ScoreValue"});
    if (!table) return scores;
    for (const CsvRow& row : table->Rows) {
        const std::string name(rt::Trim(table->Get(row, "ScoreType", "")));
        const auto isName = [&](std::string_view known) { return rt::ToLower(known) == rt::ToLower(name); };
        // The enum's closing entry may appear in the sheet as a row; it is passed over silently,
        // as are rows without a name.
        if (name.empty() || isName(ScoreTypeCount)) continue;
        const auto* known = std::ranges::find_if(ScoreTypeNames, isName);
        if (known == std::end(ScoreTypeNames)) {
            rt::Log::Error("[SeasonAward] {0} 未知 ScoreType: '{1}'", file, name);
            continue;
        }
        const auto value = ScoreValueOf(*table, row, name, file);
        // The distance from the start of the names is the enum value: "Star2" is at position 3 and
        // so becomes ScoreType::Star2.
        if (value && !scores.insert_or_assign(static_cast<ScoreType>(known - ScoreTypeNames), *value).second)
            rt::Log::Error("[SeasonAward] {0} ScoreType 重复配置: {1}（后写覆盖）", file, *known);
    }
    return scores;
}

PointsById ParseTeamHonor(const std::string& file) {
    PointsById honours;
    const auto table = ReadTable(file, {"CompetitionID", "ScoreValue"});
    if (!table) return honours;
    for (const CsvRow& row : table->Rows) {
        const std::string id(rt::Trim(table->Get(row, "CompetitionID", "")));
        if (id.empty()) continue;
        const auto value = ScoreValueOf(*table, row, id, file);
        if (value && !honours.Put(id, *value))
            rt::Log::Error("[SeasonAward] {0} CompetitionID 重复配置: {1}（后写覆盖）", file, id);
    }
    // The table is used even without the default row; GetTeamHonor then gives 0 for competitions
    // that are not listed.
    if (!honours.Find(DefaultTeamHonorKey))
        rt::Log::Error("[SeasonAward] {0} 缺少兜底行 {1}，未单独配置的赛事将按 0 分计", file,
                       DefaultTeamHonorKey);
    return honours;
}

// A row holds one adjustment and the clubs that share it, spread over several columns. With an
// adjustment of 3 and clubs A and B in the row, both A and B map to 3.
PointsById ParseClubAdjust(const std::string& file) {
    PointsById adjusts;
    const auto table = ReadTable(file, {"TargetAdjust"});
    if (!table) return adjusts;
    std::vector<int> clubColumns;
    // Columns are found by their prefix in whatever case, so the sheet can gain club columns
    // without a change here.
    for (int column = 0; column < std::ssize(table->Header); ++column)
        if (rt::ToLower(rt::Trim(table->Header[column])).starts_with(rt::ToLower(ClubIdColumnPrefix)))
            clubColumns.push_back(column);
    if (clubColumns.empty()) {
        rt::Log::Error("[SeasonAward] {0} 未找到任何 {1}* 列", file, ClubIdColumnPrefix);
        return adjusts;
    }
    for (const CsvRow& row : table->Rows) {
        const std::string text = table->Get(row, "TargetAdjust", "");
        int adjust = 0;
        if (!IntUS::TryParse(text, adjust)) {
            rt::Log::Error("[SeasonAward] {0} 行 TargetAdjust 解析失败: '{1}'", file, text);
            continue;
        }
        for (const int column : clubColumns) {
            // Rows may name different numbers of clubs, so blank cells are normal and are not
            // reported.
            const std::string club(rt::Trim(CsvTable::GetAt(row, column, "")));
            if (!club.empty() && !adjusts.Put(club, adjust))
                rt::Log::Error("[SeasonAward] {0} 俱乐部跨档重复配置: {1}（后写覆盖）", file, club);
        }
    }
    return adjusts;
}

// Compares neighbours, so the bands must already be sorted by GapMin. It only logs and leaves the
// bands as they are. [0,4] and [4,9] overlap at 4; [0,4] and [6,9] leave a hole at 5.
void ReportOverlapsAndHoles(const std::vector<DynamicAdjustRow>& bands, const std::string& file) {
    for (size_t place = 1; place < bands.size(); ++place) {
        const DynamicAdjustRow &lower = bands[place - 1], &upper = bands[place];
        if (lower.GapMax >= upper.GapMin)
            rt::Log::Error("[SeasonAward] {0} 档位重叠: [{1},{2}] 与 [{3},{4}]", file, lower.GapMin,
                           lower.GapMax, upper.GapMin, upper.GapMax);
        else if (upper.GapMin != lower.GapMax + 1)
            rt::Log::Error("[SeasonAward] {0} 档位空洞: [{1},{2}] 与 [{3},{4}] 之间缺 {5}", file,
                           lower.GapMin, lower.GapMax, upper.GapMin, upper.GapMax, lower.GapMax + 1);
    }
}

std::vector<DynamicAdjustRow> ParseDynamic(const std::string& file) {
    std::vector<DynamicAdjustRow> bands;
    const auto table = ReadTable(file, {"GapMax", "GapMin", "TargetAdjust"});
    if (!table) return bands;
    for (const CsvRow& row : table->Rows) {
        const std::string max = table->Get(row, "GapMax", ""), min = table->Get(row, "GapMin", ""),
                          adjust = table->Get(row, "TargetAdjust", "");
        DynamicAdjustRow band;
        // All three numbers must parse, since a band with a 0 put in for a bad end would cover the
        // wrong gaps.
        if (!IntUS::TryParse(max, band.GapMax) || !IntUS::TryParse(min, band.GapMin) ||
            !IntUS::TryParse(adjust, band.TargetAdjust))
            rt::Log::Error("[SeasonAward] {0} 行解析失败: Max='{1}' Min='{2}' Adjust='{3}'", file, max, min,
                           adjust);
        else if (band.GapMax < band.GapMin)
            rt::Log::Error("[SeasonAward] {0} GapMin>GapMax ({1}>{2})", file, band.GapMin, band.GapMax);
        else
            bands.push_back(band);
    }
    // Stable, so of two bands with the same GapMin the one that stands first in the file stays
    // first, and GetDynamicAdjust picks it.
    std::ranges::stable_sort(bands, {}, &DynamicAdjustRow::GapMin);
    ReportOverlapsAndHoles(bands, file);
    return bands;
}

}   // namespace

// All files are parsed before the shared set is assigned. The assignment replaces the rows, which
// is why a pointer from GetTargetRow must not be kept across it.
void SeasonAwardConfig::Init() {
    *awardTables = {ParseTargets(ResolveFile(FileTarget)),      ParseScores(ResolveFile(FileScore)),
                    ParseTeamHonor(ResolveFile(FileTeamHonor)), ParseClubAdjust(ResolveFile(FileClubAdjust)),
                    ParseDynamic(ResolveFile(FileBootDynamic)), ParseDynamic(ResolveFile(FileGlobeDynamic))};
}

// With variant 2, "SeasonAwardTarget.csv" becomes "SeasonAwardTarget_2.csv". The check is made per
// file, so a variant may replace some tables and share the rest. A negative variant means the base
// file.
std::string SeasonAwardConfig::ResolveFile(std::string_view baseName) {
    const int variant = ABTest::AwardConfigVariant();
    const std::string name =
        rt::Format("{0}_{1}{2}", baseName.substr(0, baseName.size() - CsvExt.size()), variant, CsvExt);
    return variant >= 0 && Common::Util::IsCsvExist(name) ? name : std::string(baseName);
}

// True from the first season in the table onwards, without an upper end. It can also be true for a
// season missing inside the table, for which GetTargetRow gives null.
bool SeasonAwardConfig::IsEnabled(int seasonId) {
    const auto& targets = awardTables->targets;
    return !targets.empty() && seasonId >= targets.begin()->first;
}

const TargetRow* SeasonAwardConfig::GetTargetRow(int seasonId) {
    const auto& targets = awardTables->targets;
    if (targets.empty()) return nullptr;
    // With rows for seasons 3, 4 and 6, season 9 gets the row of 6, while seasons 2 and 5 get
    // none.
    const auto found = targets.find(std::min(seasonId, targets.rbegin()->first));
    return found == targets.end() ? nullptr : &found->second;
}

int SeasonAwardConfig::GetScore(ScoreType type) {
    const auto found = awardTables->scores.find(type);
    return found == awardTables->scores.end() ? 0 : found->second;
}

int SeasonAwardConfig::GetTeamHonor(std::string_view competitionId) {
    const PointsById& honours = awardTables->teamHonor;
    // The competition's own row comes first, then the default row, then 0. A row that holds 0
    // counts as found and does not fall through to the default.
    return honours.Find(competitionId).value_or(honours.Find(DefaultTeamHonorKey).value_or(0));
}

int SeasonAwardConfig::GetClubAdjust(std::string_view clubId) {
    return awardTables->clubAdjust.Find(clubId).value_or(0);
}

int SeasonAwardConfig::GetDynamicAdjust(bool isGoldenBoot, int gap) {
    const auto& bands = isGoldenBoot ? awardTables->bootDynamic : awardTables->globeDynamic;
    if (bands.empty()) return 0;
    // The upper end is the largest GapMax and not that of the last band, because an overlapping
    // earlier band may reach further. With bands [-5,-1] and [0,3], a gap of 10 is treated as 3
    // and one of -8 as -5.
    gap =
        std::clamp(gap, bands.front().GapMin, std::ranges::max(bands, {}, &DynamicAdjustRow::GapMax).GapMax);
    const auto band = std::ranges::find_if(
        bands, [gap](const DynamicAdjustRow& row) { return row.GapMin <= gap && gap <= row.GapMax; });
    // A gap that falls into a hole between two bands changes nothing.
    return band == bands.end() ? 0 : band->TargetAdjust;
}

}   // namespace PZ
