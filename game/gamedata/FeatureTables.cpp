/*
 * Reads the tables of single features into one shared `featureTables` and answers questions about
 * them, partly mixed with saved values and test flags. The `Init` functions read a whole table
 * before they store it, so a row that throws leaves the former content in place. The getters need
 * their table loaded first: an empty one is no error to them but has a meaning, such as a feature
 * switched off. The champion road lists live in the save instead, as numbers joined by commas.
 */
#include "game/gamedata/FeatureTables.h"

#include <set>

#include "game/foundation/GameTime.h"
#include "game/foundation/data/Numbers.h"
#include "game/foundation/data/TableRow.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/NumberTables.h"
#include "game/gamedata/career/SceneRecords.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Error.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ::GameData {
namespace {

using Common::Util::FileName;
using Common::Util::IsCsvExist;
using Common::Util::TableFile;
using Common::Util::TableRow;

rt::Static<FeatureTables> featureTables;

TableMap<int, int> ReadFeaturePairs(const std::string& file) {
    TableMap<int, int> pairs;
    for (const TableRow row : TableFile(file)) pairs.Put(row.NeedInt(0), row.NeedInt(1));
    return pairs;
}

/// Plans without a file switch the feature off.
TableMap<int, int> ReadPlan(const std::string& file) {
    return IsCsvExist(file) ? ReadPairs(file) : TableMap<int, int>();
}

// A gap ends the list: the cells a, b, empty, c give a and b. `Has` comes first, so no cell beyond
// the row is read.
std::vector<std::string> UpToFirstEmpty(const TableRow& row, int column) {
    std::vector<std::string> cells;
    for (; row.Has(column) && !row.Text(column).empty(); ++column) cells.push_back(row.Text(column));
    return cells;
}

// Writes the form that `ChampionRoadLists::Get` reads back: 3 and 7 become "3,7", no numbers an
// empty text.
std::string JoinedNumbers(const std::vector<int>& numbers) {
    std::string text;
    for (int number : numbers) text += (text.empty() ? "" : ",") + std::to_string(number);
    return text;
}

}   // namespace

const FeatureTables& Features() {
    return *featureTables;
}

void InitGoldenGlobeConfig() {
    TableMap<int, int> stars;
    // A positive count outside 20 to 60 is replaced: 15 and 70 become 55, while 20 stays. Zero and
    // less pass unchanged, and `HasGoldenGlobeNew` takes them as never reached.
    for (const auto& [season, needed] :
         ReadPlan(FileName("golden_globe_plan{0}.csv", ABTest::GoldenGlobeNew())))
        stars.Put(season, needed > 0 && (needed < 20 || needed > 60) ? 55 : needed);
    featureTables->goldenGlobeConfig = std::move(stars);
}

void InitDailyChallengeLevelPlanConfig() {
    featureTables->dailyChallengeLevelPlanConfig =
        ReadPlan(FileName("daily_challenge_level_plan{0}.csv", ABTest::DailyChallengeLevelPlan()));
}

void InitTransferNumbers() {
    std::map<int, std::vector<int>> numbers;
    // Each of the four columns is a list of its own under the keys 1 to 4. A cell that reads as 0
    // is skipped, so the lists may differ in length.
    for (const TableRow row : TableFile("transfer_numbers.csv"))
        for (int column = 0; column < 4; ++column)
            if (const int number = row.Int(column)) numbers[column + 1].push_back(number);
    featureTables->TransferNumbers = std::move(numbers);
}

void InitAvatarNewPlan() {
    featureTables->AvatarNewPlan = ReadNumbers<5>("collection_avatar_new_plan.csv", 1);
}

void InitTeamRankTags() {
    const std::string planned = FileName("team_rank_tags{0}.csv", ABTest::TeamRankTagsPlan());
    TableMap<std::string, std::vector<std::string>> tiers;
    for (const TableRow row : TableFile(IsCsvExist(planned) ? planned : "team_rank_tags1.csv")) {
        // A tier's place in this map is its rank in `GetClubTier`, so each name may stand only
        // once.
        if (tiers.Has(row.Text(0))) row.Fail(0, "stands here twice");
        tiers.Put(row.Text(0), UpToFirstEmpty(row, 1));
    }
    featureTables->TeamRankTags = std::move(tiers);
}

void InitLeagueRank() {
    TableMap<std::string, int> ranks;
    for (const TableRow row : TableFile("league_rank_tags.csv")) ranks.Put(row.Text(0), row.NeedInt(1));
    featureTables->LeagueRank = std::move(ranks);
}

void InitInstanceUnlockLevel() {
    featureTables->InstanceUnlockLevel = ReadFeaturePairs("champion_road_unlock.csv");
}
void InitInstanceRotation() {
    featureTables->InstanceRotation = ReadFeaturePairs("champion_road_rotation.csv");
}

void InitForColorClash() {
    std::map<int, std::vector<std::string>> kits;
    for (const TableRow row : TableFile("for_color_clash.csv"))
        kits[-static_cast<int>(kits.size()) - 1] = UpToFirstEmpty(row, 0);
    featureTables->ForColorClash = std::move(kits);
}

void InitJerseyUpCompareWeight() {
    std::map<std::string, float> weights;
    std::set<std::string, std::less<>> busy;
    for (const TableRow row : TableFile("jersey_up_compare_weight.csv")) {
        // `emplace` keeps an existing entry and reports it, which is how a repeated name is
        // noticed.
        if (!weights.emplace(row.Text(0), row.NeedFloat(1)).second) row.Fail(0, "stands here twice");
        if (row.NeedBoolIfAny(2)) busy.insert(row.Text(0));
    }
    featureTables->JerseyUpCompareWeight = std::move(weights);
    featureTables->BusyCoats = std::move(busy);
}

void InitPvPKicksAIStepsChance() {
    std::vector<std::array<int, 3>> lines;
    for (const TableRow row : TableFile("pvp_AI_steps_chance1.csv"))
        lines.push_back({row.NeedInt(1), row.NeedInt(2), row.NeedInt(3)});
    if (lines.size() < 18) throw rt::DataError("pvp_AI_steps_chance1.csv", "needs six groups of three rows");
    FeatureTables& all = *featureTables;
    for (int strength = 1; strength <= 6; ++strength) {
        const auto* group = &lines[(strength - 1) * 3];
        all.pvpKicksAIChance[strength] = group[0];
        for (int i = 0; i < 3; ++i) all.pvpKicksAISteps[strength][i] = {group[1][i], group[2][i]};
    }
}

// The two lists belong together by index: entry i of one goes with entry i of the other.
void InitPvPAIStepTimeChance() {
    std::vector<int> times, chances;
    for (const TableRow row : TableFile("pvp_AI_step_time_chance.csv")) {
        times.push_back(row.NeedInt(0));
        chances.push_back(row.NeedInt(1));
    }
    featureTables->pvpAIStepTime = std::move(times);
    featureTables->pvpAIStepChance = std::move(chances);
}

// Without any plan the answer is -1; a plan that lacks this season gives 55.
int GetGoldenGlobeConfig(int seasonId) {
    if (featureTables->goldenGlobeConfig.Empty()) return -1;
    const int* stars = featureTables->goldenGlobeConfig.Find(seasonId);
    return stars ? *stars : 55;
}

bool HasGoldenGlobeNew(int seasonId) {
    const int needed = GetGoldenGlobeConfig(seasonId);
    return needed >= 1 && Utils::GetSeasonStarRecordCount(seasonId) >= needed;
}

// The sources are asked in a fixed order: the test flag if there is no plan, the saved variant,
// the plan's negative rows for events, and last the row for the player's progress. Only a variant
// from a negative row is saved here.
int GetDailyChallengeLevelPlanConfig() {
    const auto& plan = featureTables->dailyChallengeLevelPlanConfig;
    if (plan.Empty()) return ABTest::DailyChallengeVariant();
    if (EasySave::HasInt(saveKey::dailyChallengeVariant))
        return EasySave::GetInt(saveKey::dailyChallengeVariant, 0);

    constexpr int firstStart = -1, usualEvent = -2, specialEvent = -3, specialEventId = 56;
    const bool isSpecial = EasySave::GetInt(saveKey::dailyChallengeEventId, 12) == specialEventId;
    // The first-start row counts only while no `newActivityStart` is saved. If the plan lacks it,
    // the row for the kind of event is used.
    const int* fixed = EasySave::HasInt(saveKey::newActivityStart) ? nullptr : plan.Find(firstStart);
    if (!fixed) fixed = plan.Find(isSpecial ? specialEvent : usualEvent);
    if (fixed) {
        EasySave::SetInt(saveKey::dailyChallengeVariant, *fixed);   // stays for the whole event
        return *fixed;
    }

    // Finds the last row below the progress, so rows must ascend. With rows 0, 10 and 20 a
    // progress of 15 gives row 10, but a progress of 10 still gives row 0. Not being saved, the
    // result moves on with the career.
    int last = 0;
    for (const auto& [scene, variant] : plan) {
        if (scene >= GameProgress::Progress()) break;
        last = scene;
    }
    const int* variant = plan.Find(last);
    if (!variant) throw rt::DataError("daily_challenge_level_plan", "has no row 0");
    return *variant;
}

std::vector<int> GetCurrentSeasonTransferTargetsConfig() {
    const auto& targets = Loaded().TransferTargetsConfig;
    const int season = GameProgress::SeasonID();
    if (season <= 0 || targets.empty()) return {};
    // Seasons beyond the table use its last entry: season 7 of 5 gives index 4. The test above
    // keeps 0 and negative seasons out of the unsigned arithmetic.
    return targets[std::min<size_t>(season, targets.size()) - 1];
}

// The tier is the number of entries passed before the club is found: 0 in the first, 2 in the
// third. An unknown club comes after them all, limited to `ClubTier::Count`.
int GetClubTier(std::string_view clubId) {
    int tier = 0;
    for (const auto& [name, clubs] : featureTables->TeamRankTags) {
        if (std::find(clubs.begin(), clubs.end(), clubId) != clubs.end()) return tier;
        ++tier;
    }
    return std::min(tier, static_cast<int>(ClubTier::Count));
}

int GetLeagueRank(std::string_view leagueId) {
    const int* rank = featureTables->LeagueRank.Find(std::string(leagueId));
    return rank ? *rank : 0;
}

int GetInstanceUnlockLevel(int seasonId) {
    const int* offset = featureTables->InstanceUnlockLevel.Find(seasonId);
    if (!offset) return 0;
    // Integer division rounds down to a full ten: 23 saved plus an offset of 14 is 37 and gives
    // 30.
    const int level = (EasySave::GetInt(saveKey::championRoadUnlockedLevel, 0) + *offset) / 10 * 10;
    return std::min(level,
                    ABTest::MaxSceneId());   // whoever comes late meets all of them at the career's end
}

int GetInstanceRotation(int id) {
    const auto& fromFlag = ABTest::ChampionRoadRotationChapter();
    if (const auto chapter = fromFlag.find(id); chapter != fromFlag.end()) return chapter->second;
    const auto& rotation = featureTables->InstanceRotation;
    const int last = rotation.Empty() ? 0 : rotation.Last().first;
    // Ids beyond the last row wrap round: with 12 as last, id 14 becomes 14 % 12 + 1 = 3. An empty
    // table has 0 as last, which must not reach the modulo; the search then finds nothing and the
    // answer is 0.
    if (last < id) id = last == 0 ? id + 1 : id % last + 1;
    const int* chapter = rotation.Find(id);
    return chapter ? *chapter : 0;
}

// Returns the saved list if there is one; else it draws the rotation's own chapter and two random
// ones and saves them, so later calls give the same three. The saved date plays no part here.
std::vector<int> GetInstanceRotation1(int id, bool includeRandom, int finishedChapters) {
    if (const auto today = ChampionRoadLists::Get(saveKey::championRoadRotations); !today.empty())
        return today;

    std::set<int> excluded;
    // The range includes `id` itself, so a random pick cannot repeat the rotation's own chapter.
    for (int near = id - 3; near <= id + 3; ++near) excluded.insert(GetInstanceRotation(near));
    for (int chapter : ChampionRoadLists::Get("champion_road_finish_rotation")) excluded.insert(chapter);
    if (!includeRandom)
        for (int chapter : ChampionRoadLists::Get("champion_road_random_rotation")) excluded.insert(chapter);

    std::vector<int> candidates;
    for (const Scene& scene : GetInstanceScenes())
        if (scene.SeasonId > finishedChapters && excluded.insert(scene.SeasonId).second)
            candidates.push_back(scene.SeasonId);

    std::vector<int> chapters{GetInstanceRotation(id)};
    for (int pick = 0; pick < 2; ++pick) {
        chapters.push_back(rt::Random::Shared().Pick(candidates));
        // Taken out so that the second pick differs from the first.
        std::erase(candidates, chapters.back());
    }
    const bool ranOut = std::find(chapters.begin(), chapters.end(), 0) != chapters.end();
    // A 0 stands for a missing chapter. The second try also admits the chapters of the random
    // list, and its `true` keeps it from calling itself again.
    if (ranOut && !includeRandom) return GetInstanceRotation1(id, true, finishedChapters);
    ChampionRoadLists::SetRotations(chapters);
    return chapters;
}

std::vector<int> ChampionRoadLists::Get(const std::string& list) {
    std::vector<int> chapters;
    for (const auto& part : rt::Split(EasySave::GetString(list, ""), ',')) {
        int chapter;
        // Parts that are no number are dropped: "3,x,7" gives 3 and 7, and an empty text no
        // chapters.
        if (Common::IntUS::TryParse(part, chapter)) chapters.push_back(chapter);
    }
    return chapters;
}

// Keeps each chapter once and in the order of adding; a known one leaves the save untouched.
void ChampionRoadLists::Add(const std::string& list, int chapter) {
    auto chapters = Get(list);
    if (std::find(chapters.begin(), chapters.end(), chapter) != chapters.end()) return;
    chapters.push_back(chapter);
    EasySave::SetString(list, JoinedNumbers(chapters));
}

void ChampionRoadLists::SetRotations(const std::vector<int>& chapters) {
    EasySave::SetString(saveKey::championRoadRotations, JoinedNumbers(chapters));
    // The day is one number, year, month and day in turn: 20310407 is written as "2031-4-7",
    // without leading zeros.
    const int today = Utils::Today();
    EasySave::SetString(saveKey::championRoadRotationsDate,
                        rt::Format("{0}-{1}-{2}", today / 10000, today / 100 % 100, today % 100));
}

}   // namespace PZ::GameData
