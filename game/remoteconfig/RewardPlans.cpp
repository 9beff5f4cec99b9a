/*
 * Ties the plans for buffs, level chests and hero stars to their saved keys and picks the entry
 * that applies to a player. The Describe methods bind members to keys; the getters then walk a
 * list from its front and return a copy, or nothing when no entry fits. The order of entries in a
 * plan therefore decides which one wins.
 */
#include "game/remoteconfig/RewardPlans.h"

#include <cstdio>

#include "game/foundation/GameTime.h"
#include "game/foundation/data/TableRow.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Clock.h"

/// Seconds since 1970; 0 for what is no date.
static int64_t PlanMoment(const std::string& text) {
    // Without a time part split is npos, and substr takes the whole text as the date.
    const size_t split = text.find_first_of("T ");
    const auto day = PZ::Utils::ParseDate(text.substr(0, split));
    // A start that cannot be read thus counts as long past, and an end that cannot be read closes
    // the plan.
    if (!day) return 0;
    int hour = 0, minute = 0, second = 0;
    // Parts that are missing stay 0. "2026-06-01T18:30" gives midnight of that day plus 18 * 3600
    // + 30 * 60 = 66600 seconds.
    if (split != text.npos) std::sscanf(text.c_str() + split + 1, "%2d:%2d:%2d", &hour, &minute, &second);
    return std::chrono::sys_seconds(*day).time_since_epoch().count() + hour * 3600 + minute * 60 + second;
}

void BuffConfig::Describe(rt::Fields<BuffConfig>& saved) {
    saved("id", &BuffConfig::id);
    saved("buffs", &BuffConfig::buffs);
    saved("startTime", &BuffConfig::startTime);
    saved("endTime", &BuffConfig::endTime);
    saved("levelLimit", &BuffConfig::levelLimit);
}

std::chrono::sys_seconds BuffConfig::End() const {
    return std::chrono::sys_seconds(std::chrono::seconds(PlanMoment(endTime)));
}

void BuffPlan::Describe(rt::Fields<BuffPlan>& saved) {
    saved("BuffConfig", &BuffPlan::BuffConfig);
    saved("DefaultSightAngle", &BuffPlan::DefaultSightAngle);
}

std::optional<BuffConfig> BuffPlan::GetBuffConfig() const {
    const int64_t now = rt::Clock::UtcSeconds();
    // The start belongs to the time and the end does not, so of two plans that meet at one moment
    // just the later one runs then. The leading :: is needed because the member of the same name
    // hides the type.
    for (const ::BuffConfig& config : BuffConfig)
        if (PlanMoment(config.startTime) <= now && now < PlanMoment(config.endTime) &&
            GameProgress::Progress() >= config.levelLimit)
            return config;
    return std::nullopt;
}

void BaseRewardConfig::Describe(rt::Fields<BaseRewardConfig>& saved) {
    saved("medal", &BaseRewardConfig::medal);
    saved("energy", &BaseRewardConfig::energy);
    saved("itemFeint", &BaseRewardConfig::itemFeint);
    saved("itemTargetMate", &BaseRewardConfig::itemTargetMate);
    saved("itemForceShoot", &BaseRewardConfig::itemForceShoot);
    saved("avatar", &BaseRewardConfig::avatar);
}

BaseRewardConfig BaseRewardConfig::Read(const Common::Util::TableRow& row, int firstColumn) {
    const auto count = [&](int cell) {
        // Checked before the cast, which would turn -1 into 4294967295.
        if (row.NeedInt(firstColumn + cell) < 0) row.Fail(firstColumn + cell, "below 0");
        return static_cast<unsigned>(row.NeedInt(firstColumn + cell));
    };
    return {row.NeedInt(firstColumn),    row.NeedInt(firstColumn + 1), count(2), count(3), count(4),
            row.NeedInt(firstColumn + 5)};
}

void LevelChestConfig::Describe(rt::Fields<LevelChestConfig>& saved) {
    saved.Inherit<BaseRewardConfig>();
    saved("id", &LevelChestConfig::id);
    saved("sceneId", &LevelChestConfig::sceneId);
}

void HeroStarConfig::Describe(rt::Fields<HeroStarConfig>& saved) {
    saved.Inherit<BaseRewardConfig>();
    saved("id", &HeroStarConfig::id);
    saved("Count", &HeroStarConfig::Count);
}

void LevelChestPlan::Describe(rt::Fields<LevelChestPlan>& saved) {
    saved("LevelChestConfig", &LevelChestPlan::LevelChestConfig);
}

// Takes the first greater id in list order, so the ids must ascend for it to be the next one. With
// 1, 2, 4 a lastGranted of 2 gives 4, and 4 gives nothing.
std::optional<LevelChestConfig> LevelChestPlan::GetLevelChestConfig(int lastGranted) const {
    for (const ::LevelChestConfig& chest : LevelChestConfig)
        if (chest.id > lastGranted) return chest;
    return std::nullopt;
}

void HeroStarPlan::Describe(rt::Fields<HeroStarPlan>& saved) {
    saved("HeroStarConfig", &HeroStarPlan::HeroStarConfig);
}

std::optional<HeroStarConfig> HeroStarPlan::GetConfig(int currentId) const {
    for (const ::HeroStarConfig& row : HeroStarConfig)
        if (row.id > currentId) return row;
    return std::nullopt;
}

// Runs through the whole list, and a later match replaces an earlier one. With ids 1, 2, 4 a
// currentId of 3 gives 2, and 0 gives nothing.
std::optional<HeroStarConfig> HeroStarPlan::GetLastConfig(int currentId) const {
    std::optional<::HeroStarConfig> last;
    for (const ::HeroStarConfig& row : HeroStarConfig)
        if (row.id <= currentId) last = row;
    return last;
}
