// Reading the tables of the building event.

#include <algorithm>

#include "game/foundation/data/Csv.h"
#include "game/foundation/data/Numbers.h"
#include "game/level/events/OuterBuildManager.h"
#include "game/net/save/EasySave.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/terms/PersonalTerm.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

using Common::IntUS;
using Common::Util::CsvRow;

namespace {

/// Rows with at least so many cells; none of a missing file.
Common::Util::CsvRows BuildingRows(const char* file, size_t cells) {
    if (!Common::Util::IsCsvExist(file)) return {};
    Common::Util::CsvRows rows = Common::Util::ReadCsv(file, true);
    // Rows that are too short go here, so the loops of the callers may index their cells without a
    // check. With a minimum of 4, a row of three cells is dropped and cells[3] exists in the rest.
    std::erase_if(rows, [cells](const CsvRow& row) { return row.size() < cells; });
    return rows;
}

// The plan of the test picks one of several price columns: plan 2 reads "NeedPoint_2". Returns -1
// when the table has no such column at all, which LoadBuildings treats like a missing required
// column.
int PriceColumn(const Common::Util::CsvTable& table) {
    const int plan = PZ::ABTest::OuterBuildConfigPlan();
    if (const int column = table.IndexOf(rt::Format("NeedPoint_{0}", plan)); column >= 0) return column;
    rt::Log::Error(
        "[OuterBuild] LoadConfig: NeedPoint_{0} column not found, fallback to first NeedPoint_ column", plan);
    // The fallback is the first match in the order of the header, not the one with the lowest
    // number.
    for (const std::string& name : table.Header)
        if (name.starts_with("NeedPoint_")) return table.IndexOf(name);
    return -1;
}

}   // namespace

// The table getters go through here, so the first of them to be called loads the tables. It
// returns the manager itself to let a getter read its field in the same expression.
OuterBuildManager& OuterBuildManager::EnsureLoaded() {
    if (!loaded) LoadConfig();
    return *this;
}

void OuterBuildManager::LoadConfig() {
    // Set before anything is read. A load that gives up early still counts as done, so the getters
    // do not open the files again at each call, and a getter used during the load does not start a
    // second one.
    loaded = true;
    configValid = false;
    // A repeated load starts from empty tables. Pointers that GetBuilding or GetLevel gave out
    // before point into these vectors and must not be used afterwards.
    buildings.clear();
    collectionRewards = {};
    bonuses.clear();
    multipliers.clear();
    currentSceneId = PZ::ABTest::OuterBuildId();
    // Without a multiplier plan the streak ends. This comes before the building table is read, so
    // it also happens when that table is missing.
    if (PZ::ABTest::OuterBuildMultiplierPlan() < 1) ResetWinningStreak();
    // When this fails, configValid stays false and the rewards, bonuses and multipliers stay
    // empty.
    if (!LoadBuildings()) return;
    Validate();
    ResetLegacySave();
    LoadCollectionRewards();
    LoadBonuses();
    LoadMultipliers();
}

// Fails only for a missing file or column. A table without a row for the current scene still
// succeeds and leaves no buildings, which Validate then reports.
bool OuterBuildManager::LoadBuildings() {
    constexpr const char* file = "outer_build_config_new.csv";
    if (!Common::Util::IsCsvExist(file)) {
        // With a scene id below 1 the missing file is not logged as an error.
        if (currentSceneId >= 1)
            rt::Log::Error("[OuterBuild] LoadConfig: outer_build_config_new.csv not found");
        return false;
    }
    const Common::Util::CsvTable table = Common::Util::ReadCsvTable(file);
    const int sceneAt = table.IndexOf("SceneId"), idAt = table.IndexOf("BuildingId"),
              levelAt = table.IndexOf("Level"), priceAt = PriceColumn(table);
    // One pass answers two questions: a lowest index below 0 means that some column is missing,
    // and the highest is the cell every row must reach. Columns 0, 1, 2 and 5 give a last of 5, so
    // a row needs at least six cells.
    const auto [first, last] = std::minmax({sceneAt, idAt, levelAt, priceAt});
    if (first < 0) {
        rt::Log::Error(
            "[OuterBuild] LoadConfig: outer_build_config_new.csv missing required columns "
            "(SceneId/BuildingId/Level/NeedPoint_x)");
        return false;
    }
    for (size_t number = 0; number < table.Rows.size(); ++number) {
        const CsvRow& cells = table.Rows[number];
        OuterBuildLevelConfig row;
        // The length is tested first because the later conditions index the cells. Rows of other
        // scenes are skipped without a log, so the errors below concern the current scene only.
        if (std::ssize(cells) <= last || !IntUS::TryParse(cells[sceneAt], row.SceneId) ||
            row.SceneId != currentSceneId || !IntUS::TryParse(cells[idAt], row.BuildingId) ||
            row.BuildingId <= 0)
            continue;
        if (!IntUS::TryParse(cells[levelAt], row.Level) || row.Level < 0) {
            rt::Log::Error("[OuterBuild] LoadConfig: invalid Level '{0}' at row {1}, skip", cells[levelAt],
                           number);
            continue;
        }
        // A negative price becomes 0, which means that the level cannot be bought.
        row.NeedPoint = std::max(IntUS::Parse(cells[priceAt]), 0);
        row.Icon = table.Get(cells, "Icon", "");
        // The reference is good only until another building is added, as the vector may then move
        // its elements. It is fetched anew for each row.
        OuterBuildBuildingConfig& building = GetOrCreateBuilding(row.BuildingId);
        // The first row of a building and level wins; later ones are dropped whatever their price.
        if (building.GetLevel(row.Level)) {
            rt::Log::Error("[OuterBuild] LoadConfig: duplicate BuildingId {0} Level {1}, skip",
                           row.BuildingId, row.Level);
            continue;
        }
        // The row is kept and only loses its price: level 0 at 50 points becomes a free level 0.
        // HasFreeLevel0 relies on this.
        if (row.Level == 0 && row.NeedPoint > 0) {
            rt::Log::Error("[OuterBuild] LoadConfig: BuildingId {0} Level 0 has NeedPoint {1}, force 0",
                           row.BuildingId, row.NeedPoint);
            row.NeedPoint = 0;
        }
        building.Levels.push_back(std::move(row));
    }
    // The file may list levels in any order, but MaxLevel reads the last element. Levels 2, 0, 1
    // become 0, 1, 2, and the maximum is 2.
    for (OuterBuildBuildingConfig& building : buildings)
        std::ranges::sort(building.Levels, {}, &OuterBuildLevelConfig::Level);
    return true;
}

OuterBuildBuildingConfig& OuterBuildManager::GetOrCreateBuilding(int buildingId) {
    // New buildings go to the end, so their order is that of their first usable rows in the file.
    const auto found = std::ranges::find(buildings, buildingId, &OuterBuildBuildingConfig::BuildingId);
    return found != buildings.end() ? *found
                                    : buildings.emplace_back(OuterBuildBuildingConfig{buildingId, {}});
}

void OuterBuildManager::Validate() {
    // A number other than 4 is only a warning and does not decide configValid. An empty list with
    // a scene id below 1 ends in that warning too, since the first condition fails.
    if (buildings.empty() && currentSceneId >= 1)
        rt::Log::Error(
            "[OuterBuild] LoadConfig: No config found for SceneId {0} in outer_build_config_new.csv",
            currentSceneId);
    else if (buildings.size() != 4)
        rt::Log::Warning("[OuterBuild] LoadConfig: expected 4 buildings, got {0}", buildings.size());
    // One priced level above 0 in one building is enough. A building that has only its free level
    // 0 adds nothing here.
    configValid =
        std::ranges::any_of(buildings, [](const auto& building) { return building.GetNextLevel(0); });
    if (!configValid && !buildings.empty())
        rt::Log::Error("[OuterBuild] LoadConfig: no purchasable level for SceneId {0}, activity disabled",
                       currentSceneId);
}

/// Buildings once had no levels.
void OuterBuildManager::ResetLegacySave() {
    const bool hasBuilt = EasySave::GetInt(OuterBuildSceneCompletedSaveKey, 0) != 0 ||
                          !EasySave::GetString(OuterBuildPurchasedBuildingsSaveKey, "").empty();
    // Stored levels show that the save already has the present form, so it is left alone. Only
    // traces of building without them count as old.
    if (!hasBuilt || !EasySave::GetString(OuterBuildBuildingLevelsSaveKey, "").empty()) return;
    rt::Log::Info(
        "[OuterBuild] LoadConfig: legacy save detected, reset old activity state "
        "(levels/points/streak/reward/period anchor)");
    // The streak also lives in memory, so it is reset through its setter and not just in the save.
    ResetWinningStreak();
    const PZ::PersonalTerm term = Term();
    EasySave::SetInt(term.currentIdKey, 0);
    term.End();
}

void OuterBuildManager::LoadCollectionRewards() {
    // No scene is checked here, unlike for the bonuses. The fourth cell is a list: "2|3|5" becomes
    // the counts 2, 3 and 5.
    for (const CsvRow& cells : BuildingRows("collection_avatar_jigsaw_outer_build.csv", 4)) {
        CollectionConfig item;
        item.Id = IntUS::Parse(cells[0]);
        item.Rank = cells[1];
        item.Quantity = IntUS::Parse(cells[2]);
        for (const std::string& pieces : rt::Split(cells[3], '|'))
            item.JigsawCount.push_back(IntUS::Parse(pieces));
        if (collectionRewards.Has(item.Id))
            rt::Log::Error(
                "[OuterBuild] LoadConfig: Duplicate AvatarId {0} in collection_avatar_jigsaw_outer_build, "
                "skip this reward",
                item.Id);
        else
            collectionRewards.Put(item.Id, item);
    }
}

void OuterBuildManager::LoadBonuses() {
    for (const CsvRow& cells : BuildingRows("outer_build_bonus.csv", 3)) {
        if (IntUS::Parse(cells[0]) != currentSceneId) continue;
        // Only 0 is refused. Negative ids must pass, because RewardAvatarId looks for them.
        if (const int reward = IntUS::Parse(cells[1]); reward != 0)
            bonuses.push_back({.Level = currentSceneId, .Id = reward, .Count = IntUS::Parse(cells[2])});
        else
            rt::Log::Error(
                "[OuterBuild] LoadConfig: Invalid RewardId {0} in outer_build_bonus, skip this bonus",
                reward);
    }
    if (bonuses.empty() && currentSceneId >= 1)
        rt::Log::Error(
            "[OuterBuild] LoadConfig: No bonus config found for SceneId {0} in outer_build_bonus.csv",
            currentSceneId);
}

void OuterBuildManager::LoadMultipliers() {
    const int plan = PZ::ABTest::OuterBuildMultiplierPlan();
    // The plan must be at least 1, so a row numbered 0 cannot match when there is no plan.
    for (const CsvRow& cells : BuildingRows("outer_build_mutiplier.csv", 3))   // sic
        if (plan >= 1 && IntUS::Parse(cells[0]) == plan)
            multipliers.push_back({IntUS::Parse(cells[1]), IntUS::Parse(cells[2])});
    // Rows for 5 and 2 wins end up as 2, 5. Rows with an equal Combo keep the order of the file.
    std::ranges::stable_sort(multipliers, {}, &OuterBuildMultiplier::Combo);
}

// The result points into the manager's own table and is null for an unknown id.
const OuterBuildBuildingConfig* OuterBuildManager::GetBuilding(int buildingId) {
    const auto found = std::ranges::find(Buildings(), buildingId, &OuterBuildBuildingConfig::BuildingId);
    return found == Buildings().end() ? nullptr : &*found;
}

int OuterBuildManager::RewardAvatarId() {
    // A negative id stands for an avatar: -12 gives avatar 12. The first such bonus counts, and
    // positive ids are passed over.
    for (const DailyChallengeBonus& bonus : Bonuses())
        if (bonus.Id < 0) return -bonus.Id;
    return 0;
}
