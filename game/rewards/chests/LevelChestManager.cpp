/*
 * Finds the level chest that follows the last one rewarded, counts those already reached, and pays
 * them one by one. The rewarded id in the save is the only bookmark: the queries just read it, and
 * a claim moves it on.
 */
#include "game/rewards/chests/LevelChestManager.h"

#include "game/foundation/data/TableRow.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/Rewards.h"

void LevelChestManager::Init() {
    LevelChestPlan plan;
    for (const Common::Util::TableRow row : Common::Util::TableFile("levelchest.csv"))
        plan.LevelChestConfig.push_back({BaseRewardConfig::Read(row, 2), row.NeedInt(0), row.NeedInt(1)});
    localPlan = std::move(plan);
}

std::optional<LevelChestConfig> LevelChestManager::ConfigAfter(int lastId) const {
    const auto remote = PZ::ABTest::LevelChestPlan().GetLevelChestConfig(lastId);
    const auto local = localPlan.GetLevelChestConfig(lastId);
    return remote && (!local || remote->id >= local->id) ? remote : local;
}

std::optional<LevelChestConfig> LevelChestManager::GetCurrentConfig() const {
    return ConfigAfter(GameProgress::LevelChestRewarded());
}

int LevelChestManager::WaitingCount() const {
    int count = 0;
    // Steps from id to id without touching the save, and ends at the first chest whose scene is
    // not reached.
    for (auto chest = GetCurrentConfig(); chest && chest->sceneId <= GameProgress::Progress();
         chest = ConfigAfter(chest->id))
        ++count;
    return count;
}

LevelChestManager::Claim LevelChestManager::ClaimReward() {
    const std::optional<LevelChestConfig> chest = GetCurrentConfig();
    if (!chest) return {};
    const int avatar = PayReward(*chest, rt::Format("chest_{0}_reward", chest->id), "level_chest", true);
    // Without this the next call would find the same chest and pay it again.
    GameProgress::SetLevelChestRewarded(chest->id);
    return {true, avatar > 0 ? avatar : -1};
}
