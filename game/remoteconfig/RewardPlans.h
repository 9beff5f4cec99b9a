#pragma once

#include <chrono>
#include <optional>
#include <string>
#include <vector>

#include "runtime/scene/Fields.h"

namespace Common::Util {
class TableRow;
}

// Records that flags hold as JSON; members are named like its keys.

/// A time in which wins in a row switch buffs on.
struct BuffConfig {
    int id = 0;
    std::vector<int> buffs;           // `BuffID`s, one for each slot
    std::string startTime, endTime;   // UTC: "2026-06-01" or "2026-06-01T18:30:00"
    int levelLimit = 0;               // least career progress

    static void Describe(rt::Fields<BuffConfig>& saved);
    std::chrono::sys_seconds End() const;
};

struct BuffPlan {
    std::vector<::BuffConfig> BuffConfig;
    float DefaultSightAngle = -1;   // degrees; below 0 the plan does not say

    static void Describe(rt::Fields<BuffPlan>& saved);
    /// The first that runs now and that the player has come far enough for.
    std::optional<::BuffConfig> GetBuffConfig() const;
};

/// What one chest or step gives.
struct BaseRewardConfig {
    int medal = 0;
    int energy = 0;   // minutes without limit
    unsigned itemFeint = 0, itemTargetMate = 0, itemForceShoot = 0;
    int avatar = 0;   // none up to 0

    static void Describe(rt::Fields<BaseRewardConfig>& saved);
    /// Six cells, in the order above.
    static BaseRewardConfig Read(const Common::Util::TableRow& row, int firstColumn);
};

struct LevelChestConfig : BaseRewardConfig {
    int id = 0;
    int sceneId = 0;   // of the career: from there on

    static void Describe(rt::Fields<LevelChestConfig>& saved);
};

struct HeroStarConfig : BaseRewardConfig {
    int id = 0;
    int Count = 0;   // stars that it takes

    static void Describe(rt::Fields<HeroStarConfig>& saved);
};

struct LevelChestPlan {
    std::vector<::LevelChestConfig> LevelChestConfig;

    static void Describe(rt::Fields<LevelChestPlan>& saved);
    /// The first after the one with that id.
    std::optional<::LevelChestConfig> GetLevelChestConfig(int lastGranted) const;
};

struct HeroStarPlan {
    std::vector<::HeroStarConfig> HeroStarConfig;

    static void Describe(rt::Fields<HeroStarPlan>& saved);
    /// The first after the one with that id.
    std::optional<::HeroStarConfig> GetConfig(int currentId) const;
    /// The last up to that one.
    std::optional<::HeroStarConfig> GetLastConfig(int currentId) const;
};
