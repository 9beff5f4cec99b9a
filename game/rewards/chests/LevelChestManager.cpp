#include "game/rewards/chests/LevelChestManager.h"

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/foundation/data/TableRow.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ShopData.h"

void LevelChestManager::Init() {
    LevelChestPlan plan;
    for (const Common::Util::TableRow row : Common::Util::TableFile("levelchest.csv")) {
        const auto count = [&row](int column) {
            if (row.NeedInt(column) < 0) row.Fail(column, "below 0");
            return static_cast<unsigned>(row.NeedInt(column));
        };
        plan.LevelChestConfig.push_back(
            {{row.NeedInt(2), row.NeedInt(3), count(4), count(5), count(6), row.NeedInt(7)},
             row.NeedInt(0),
             row.NeedInt(1)});
    }
    localPlan = std::move(plan);
}

std::optional<LevelChestConfig> LevelChestManager::GetCurrentConfig() const {
    const int last = GameProgress::LevelChestRewarded();
    const auto remote = PZ::ABTest::LevelChestPlan().GetLevelChestConfig(last);
    const auto local = localPlan.GetLevelChestConfig(last);
    return remote && (!local || remote->id >= local->id) ? remote : local;
}

LevelChestManager::Claim LevelChestManager::ClaimReward() {
    const std::optional<LevelChestConfig> chest = GetCurrentConfig();
    if (!chest) return {};
    ShopData::Instance().BuyMedal(chest->medal, rt::Format("chest_{0}_reward", chest->id));
    ShopData::Instance().GainInfinitEnergy(chest->energy * 60, "level_chest");
    ItemManager::Instance().AddItem(ItemManager::ItemID::Feint, chest->itemFeint);
    ItemManager::Instance().AddItem(ItemManager::ItemID::TargetMate, chest->itemTargetMate);
    ItemManager::Instance().AddItem(ItemManager::ItemID::ForceShoot, chest->itemForceShoot);
    const int avatar =
        chest->avatar >= 1 ? AvatarManager::Instance().AddUnlockedItem(chest->avatar, false, true) : -1;
    GameProgress::SetLevelChestRewarded(chest->id);
    return {true, std::max(avatar, -1)};
}
