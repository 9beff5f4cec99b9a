/*
 * Runs the building event: points gather as uncollected, are multiplied when they are collected,
 * and pay for raising buildings level by level. Points, levels, completion and reward are read
 * from the save at each call, while the winning streak also has a copy in memory. The upgrade that
 * finishes the last building marks the scene as complete. `Term` names the saved values that
 * belong to one round, and `NoteLapse` has to look at them before they change hands.
 */
#include "game/level/events/OuterBuildManager.h"

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/foundation/data/Numbers.h"
#include "game/foundation/log/EventLog.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/terms/PersonalTerm.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

// The result points into `Levels` and is no copy; null when no row has that level.
const OuterBuildLevelConfig* OuterBuildBuildingConfig::GetLevel(int level) const {
    const auto found = std::ranges::find(Levels, level, &OuterBuildLevelConfig::Level);
    return found == Levels.end() ? nullptr : &*found;
}

const OuterBuildLevelConfig* OuterBuildBuildingConfig::GetNextLevel(int currentLevel) const {
    // Takes the first row above the current level, so the rows have to ascend: from level 0 with
    // rows 0, 1 and 2 it is 1. A row without a price is passed over.
    for (const OuterBuildLevelConfig& row : Levels)
        if (row.Level > currentLevel && row.NeedPoint > 0) return &row;
    return nullptr;
}

// --- Buildings

int OuterBuildManager::GetBuildingVisualLevel(int buildingId) {
    const OuterBuildBuildingConfig* building = GetBuilding(buildingId);
    if (!building) return -1;
    const std::map<int, int> levels = LoadLevels();
    // A saved level goes first. Without one, a building with a free level 0 stands at 0 and
    // another at -1, so that a level 0 with a price can be its next one.
    if (const auto bought = levels.find(buildingId); bought != levels.end()) return bought->second;
    return building->HasFreeLevel0() ? 0 : -1;
}

const OuterBuildLevelConfig* OuterBuildManager::GetCurrentLevelConfig(int buildingId) {
    const OuterBuildBuildingConfig* building = GetBuilding(buildingId);
    return building ? building->GetLevel(GetBuildingVisualLevel(buildingId)) : nullptr;
}

const OuterBuildLevelConfig* OuterBuildManager::GetNextLevelConfig(int buildingId) {
    const OuterBuildBuildingConfig* building = GetBuilding(buildingId);
    return building ? building->GetNextLevel(GetBuildingVisualLevel(buildingId)) : nullptr;
}

// Configuration, next level and points are all checked before the first write, so a refusal leaves
// the save as it was.
bool OuterBuildManager::UpgradeBuilding(int buildingId) {
    if (!GetBuilding(buildingId)) {
        rt::Log::Error("[OuterBuild] UpgradeBuilding: No config found for BuildingId {0}", buildingId);
        return false;
    }
    const OuterBuildLevelConfig* next = GetNextLevelConfig(buildingId);
    if (!next) {
        rt::Log::Warning("[OuterBuild] UpgradeBuilding: BuildingId {0} already max level ({1}).", buildingId,
                         GetBuildingVisualLevel(buildingId));
        return false;
    }
    if (GetCurrentPoints() < next->NeedPoint) {
        rt::Log::Warning(
            "[OuterBuild] UpgradeBuilding: Not enough points to upgrade BuildingId {0} to level {1}. Current "
            "points: {2}, Needed: {3}",
            buildingId, next->Level, GetCurrentPoints(), next->NeedPoint);
        return false;
    }
    // With 120 points and a price of 100, 20 remain. The check above keeps this from going below
    // 0.
    EasySave::SetInt(OuterBuildPointsSaveKey, GetCurrentPoints() - next->NeedPoint);
    std::map<int, int> levels = LoadLevels();
    levels[buildingId] = next->Level;
    SaveLevels(levels);
    // Has to come after `SaveLevels`: the test reads the levels from the save and would otherwise
    // miss the one just bought.
    if (IsAllBuildingsMaxed() && currentSceneId >= 1) {
        EasySave::SetInt(OuterBuildSceneCompletedSaveKey, currentSceneId);
        // Keeps the highest scene: completing 2 after 5 leaves 5.
        EasySave::SetInt(OuterBuildLastCompletedSceneSaveKey,
                         std::max(GetLastCompletedSceneId(), currentSceneId));
    }
    LogOuterBuildObtained(buildingId, next->Level);
    return true;
}

bool OuterBuildManager::CanAffordAnyUpgrade() {
    // Each price is held against the full balance by itself, so a true answer promises one
    // upgrade, not several.
    return std::ranges::any_of(Buildings(), [this](const OuterBuildBuildingConfig& building) {
        const OuterBuildLevelConfig* next = GetNextLevelConfig(building.BuildingId);
        return next && next->NeedPoint <= GetCurrentPoints();
    });
}

bool OuterBuildManager::IsAllBuildingsMaxed() {
    // The test for an empty list is needed because `all_of` is true for one. A building whose
    // highest level is below 1 also keeps the scene from being complete.
    return !Buildings().empty() &&
           std::ranges::all_of(buildings, [this](const OuterBuildBuildingConfig& building) {
               return building.MaxLevel() >= 1 &&
                      GetBuildingVisualLevel(building.BuildingId) >= building.MaxLevel();
           });
}

bool OuterBuildManager::HasSceneBuildCompleted() {
    EnsureLoaded();
    // The save holds the number of the completed scene, so the mark of an earlier scene does not
    // count for the current one.
    return currentSceneId >= 1 && EasySave::GetInt(OuterBuildSceneCompletedSaveKey, 0) == currentSceneId;
}

int OuterBuildManager::GetLastCompletedSceneId() {
    return EasySave::GetInt(OuterBuildLastCompletedSceneSaveKey, 0);
}

bool OuterBuildManager::HasClaimedReward() {
    return EasySave::GetInt(OuterBuildRewardClaimedSaveKey, 0) != 0;
}

void OuterBuildManager::MarkRewardClaimed() {
    EasySave::SetInt(OuterBuildRewardClaimedSaveKey, 1);
}

// The text holds pairs such as `3:2,5:1`: building 3 at level 2 and building 5 at level 1. A pair
// that cannot be read is skipped, and of two entries for one building the later wins.
std::map<int, int> OuterBuildManager::LoadLevels() {
    std::map<int, int> levels;
    for (const std::string& pair : rt::Split(EasySave::GetString(OuterBuildBuildingLevelsSaveKey, ""), ',')) {
        const auto halves = rt::Split(pair, ':');
        int building = 0, level = 0;
        if (halves.size() == 2 && Common::IntUS::TryParse(halves[0], building) &&
            Common::IntUS::TryParse(halves[1], level))
            levels[building] = level;
    }
    return levels;
}

// Replaces the whole text, in the form that `LoadLevels` reads. A caller has to load all levels,
// change one and save them together, or the other buildings are lost.
void OuterBuildManager::SaveLevels(const std::map<int, int>& levels) {
    std::string text;
    for (const auto& [building, level] : levels)
        text += rt::Format("{0}{1}:{2}", text.empty() ? "" : ",", building, level);
    EasySave::SetString(OuterBuildBuildingLevelsSaveKey, text);
}

void OuterBuildManager::LogOuterBuildObtained(int buildingId, int level) const {
    int code = 0;
    // The digits are strung together: scene 2, building 3 and level 1 give 231. A text that is no
    // valid number is logged as 0.
    if (!Common::IntUS::TryParse(rt::Format("{0}{1}{2}", currentSceneId, buildingId, level), code)) code = 0;
    // Counts the upgrades from 1. The key is among those of the term.
    const int order = EasySave::GetInt(OuterBuildObtainedOrderSaveKey, 0) + 1;
    EasySave::SetInt(OuterBuildObtainedOrderSaveKey, order);
    EventLog::LogEvent("outer_build_obtained",
                       {{"building_id", code}, {"day", GetActivityDay()}, {"obtained_order", order}});
}

// --- Points and streak

int OuterBuildManager::GetCurrentPoints() {
    return EasySave::GetInt(OuterBuildPointsSaveKey, 0);
}

int OuterBuildManager::GetUncollectPoints() {
    return EasySave::GetInt(OuterBuildUncollectPointsSaveKey, 0);
}

void OuterBuildManager::AddUncollectPoints(int points) {
    EasySave::SetInt(OuterBuildUncollectPointsSaveKey, GetUncollectPoints() + points);
}

void OuterBuildManager::GainUncollectPoints() {
    // The factor applies when points are collected, not when they are added: 7 waiting points at a
    // factor of 3 bring 21.
    if (const int gained = GetUncollectPoints() * CurrentMultiplier(); gained > 0) {
        EasySave::SetInt(OuterBuildPointsSaveKey, GetCurrentPoints() + gained);
        EventLog::LogEvent("outer_build_point_earn", "points", gained);
    }
    // Cleared in every case, so the same points cannot be collected twice.
    EasySave::SetInt(OuterBuildUncollectPointsSaveKey, 0);
}

void OuterBuildManager::SetWinningStreak(int wins) {
    // Memory and save change together, because `HandleAppPause` later writes the save from memory.
    winningStreak = wins;
    EasySave::SetInt(OuterBuildWinningStreakSaveKey, wins);
}

void OuterBuildManager::LoadWinningStreak() {
    winningStreak = EasySave::GetInt(OuterBuildWinningStreakSaveKey, 0);
}

void OuterBuildManager::HandleAppPause(bool paused) const {
    // The saved streak is gone during a pause and comes back from memory on return. If the app
    // ends while paused, the next load finds no entry and the streak starts at 0.
    paused ? EasySave::DeleteInt(OuterBuildWinningStreakSaveKey)
           : EasySave::SetInt(OuterBuildWinningStreakSaveKey, winningStreak);
}

int OuterBuildManager::GetMultiplier(int combo) {
    int factor = 1;
    // The last tier reached wins, so the tiers have to ascend by `Combo`. With a factor of 2 from
    // 2 wins and 3 from 5 wins, 4 wins give 2; below the first tier the factor is 1.
    for (const OuterBuildMultiplier& tier : Multipliers())
        if (tier.Combo <= combo) factor = tier.Multiplier;
    return factor;
}

// --- The term

static constexpr const char* lapsedKey = "outerbuild_lapsed";

// A new value that belongs to one term needs its key in `earned`, numbers in the first list and
// texts in the second. The mark of a lapse is left out, as it has to outlast the term that set it.
PZ::PersonalTerm OuterBuildManager::Term() {
    return {.startKey = "outerbuild_start",
            .finishIdKey = "outerbuild_finish_id",
            .currentIdKey = "outerbuild_current_id",
            .announcedKey = saveKey::newOuterbuildStart,
            .earned = {"outerbuild_aside",
                       {OuterBuildPointsSaveKey, OuterBuildUncollectPointsSaveKey,
                        OuterBuildWinningStreakSaveKey, OuterBuildSceneCompletedSaveKey,
                        OuterBuildRewardClaimedSaveKey, OuterBuildObtainedOrderSaveKey},
                       {OuterBuildBuildingLevelsSaveKey, OuterBuildPurchasedBuildingsSaveKey}},
            .eventId = PZ::Flags::OuterBuildId(),
            .days = PZ::Flags::OuterBuildPersonalTerm()};
}

void OuterBuildManager::NoteLapse() {
    // Either a saved building level or points, collected or not, show that he took part. A lapse
    // is noted only if he also left the scene unfinished.
    const bool hasEarned = !LoadLevels().empty() || GetCurrentPoints() + GetUncollectPoints() > 0;
    if (hasEarned && !IsAllBuildingsMaxed()) EasySave::SetInt(lapsedKey, 1);
}

bool OuterBuildManager::TakeLapse() {
    const bool hasLapsed = EasySave::GetInt(lapsedKey, 0) != 0;
    // Asking uses the mark up: a second call returns false until another lapse is noted.
    EasySave::DeleteInt(lapsedKey);
    return hasLapsed;
}

int OuterBuildManager::GetActivityDay() {
    const std::chrono::sys_days start = Term().Start();
    // A term without a start gives day 0; otherwise the day it starts is 1 and the next one 2.
    if (start == std::chrono::sys_days{}) return 0;
    return static_cast<int>((PZ::Utils::FromDateNumber(PZ::Utils::Today()) - start).count()) + 1;
}
