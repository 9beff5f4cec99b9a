#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/avatar/collection/ChestRecords.h"
#include "game/foundation/Singleton.h"

namespace PZ {
struct PersonalTerm;
}

struct OuterBuildLevelConfig {
    int SceneId = 0, BuildingId = 0, Level = 0;
    int NeedPoint = 0;   // 0: it cannot be bought
    std::string Icon;    // in the atlas "OuterBuildScene"
};

struct OuterBuildBuildingConfig {
    int BuildingId = 0;
    std::vector<OuterBuildLevelConfig> Levels;   // rising

    int MaxLevel() const { return Levels.empty() ? 0 : Levels.back().Level; }
    const OuterBuildLevelConfig* GetLevel(int level) const;
    /// The first above it that has a price.
    const OuterBuildLevelConfig* GetNextLevel(int currentLevel) const;
    bool HasFreeLevel0() const { return GetLevel(0); }   // level 0 never has a price
};

struct OuterBuildMultiplier {
    int Combo = 0;   // wins in a row from which it counts
    int Multiplier = 1;
};

/// The building event: goals of first wins in the career become points, wins in a row multiply them, and they
/// buy the levels of four buildings. When all stand there is one chest. Whether it runs:
/// `PZ::EventFlags::OuterBuildEnabled`.
///
/// The tables are read at first use; their records are good until a flag changes. A bad table is logged and
/// leaves fewer rows. Everything earned lies in the save.
class OuterBuildManager : public Common::Singleton<OuterBuildManager> {
public:
    static constexpr const char* OuterBuildPointsSaveKey = "outerbuild_points";
    static constexpr const char* OuterBuildUncollectPointsSaveKey = "outerbuild_uncollect_points";
    static constexpr const char* OuterBuildWinningStreakSaveKey = "outerbuild_winning_streak";
    static constexpr const char* OuterBuildBuildingLevelsSaveKey = "outerbuild_building_levels";
    static constexpr const char* OuterBuildSceneCompletedSaveKey = "outerbuild_scene_completed";
    static constexpr const char* OuterBuildLastCompletedSceneSaveKey = "outerbuild_last_completed_scene";
    static constexpr const char* OuterBuildRewardClaimedSaveKey = "outerbuild_reward_claimed";
    static constexpr const char* OuterBuildObtainedOrderSaveKey = "outerbuild_obtained_order";
    static constexpr const char* OuterBuildPurchasedBuildingsSaveKey =
        "outerbuild_purchased_buildings";   // old saves

    // Tables (OuterBuildManager_Tables.cpp)

    void LoadConfig();
    bool Loaded() const { return loaded; }
    int CurrentSceneId() const { return currentSceneId; }
    /// Something can be bought.
    bool HasValidConfig() { return EnsureLoaded().configValid; }
    const std::vector<OuterBuildBuildingConfig>& Buildings() { return EnsureLoaded().buildings; }
    const Collection& CollectionRewards() { return EnsureLoaded().collectionRewards; }
    const BonusLadder& Bonuses() { return EnsureLoaded().bonuses; }
    const std::vector<OuterBuildMultiplier>& Multipliers() { return EnsureLoaded().multipliers; }
    const OuterBuildBuildingConfig* GetBuilding(int buildingId);
    int RewardAvatarId();   // 0: none

    // Buildings

    /// -1: nothing stands there yet.
    int GetBuildingVisualLevel(int buildingId);
    const OuterBuildLevelConfig* GetCurrentLevelConfig(int buildingId);
    const OuterBuildLevelConfig* GetNextLevelConfig(int buildingId);
    /// False, and nothing changes, without a next level or the points for it.
    [[nodiscard]] bool UpgradeBuilding(int buildingId);
    bool CanAffordAnyUpgrade();
    bool IsAllBuildingsMaxed();
    bool HasSceneBuildCompleted();
    static int GetLastCompletedSceneId();
    static bool HasCompletedScene(int sceneId) { return GetLastCompletedSceneId() >= sceneId; }
    static bool HasClaimedReward();
    static void MarkRewardClaimed();

    // Points

    static int GetCurrentPoints();
    static int GetUncollectPoints();
    static void AddUncollectPoints(int points);
    /// With the factor of the streak as it is now, which counts the win that earned them.
    void GainUncollectPoints();

    // Wins in a row. The number here counts; the save has a copy for the next start.

    int WinningStreak() const { return winningStreak; }
    void SetWinningStreak(int wins);
    void AddWinningStreak() { SetWinningStreak(winningStreak + 1); }
    void ResetWinningStreak() { SetWinningStreak(0); }
    void LoadWinningStreak();
    /// In a match. The copy is gone while the game is away, so that killing it cannot dodge a defeat.
    void HandleAppPause(bool paused) const;
    int GetMultiplier(int combo);
    int CurrentMultiplier() { return GetMultiplier(winningStreak); }
    int NextMultiplier() { return GetMultiplier(winningStreak + 1); }

    // The player's term

    static int GetActivityDay();   // from 1; 0 without a term
    /// Its end forgets all that it has brought, except the highest scene ever completed.
    static PZ::PersonalTerm Term();
    /// Before the term ends: whether it takes a half-built island or points with it is told with the next
    /// one.
    void NoteLapse();
    static bool TakeLapse();   // true once

private:
    OuterBuildManager& EnsureLoaded();
    [[nodiscard]] bool LoadBuildings();
    OuterBuildBuildingConfig& GetOrCreateBuilding(int buildingId);
    void Validate();
    void ResetLegacySave();
    void LoadCollectionRewards();
    void LoadBonuses();
    void LoadMultipliers();

    static std::map<int, int> LoadLevels();   // by building
    static void SaveLevels(const std::map<int, int>& levels);
    void LogOuterBuildObtained(int buildingId, int level) const;

    std::vector<OuterBuildBuildingConfig> buildings;   // in the order of the cards
    Collection collectionRewards;
    BonusLadder bonuses;
    std::vector<OuterBuildMultiplier> multipliers;   // rising
    int currentSceneId = 0;
    bool loaded = false, configValid = false;
    int winningStreak = 0;
};
