/*
 * Turns one reward into calls to the wallet, the items and the avatars, and returns what the
 * avatar step gives.
 */
#include "game/shop/Rewards.h"

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/remoteconfig/RewardPlans.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ShopData.h"

int PayReward(const BaseRewardConfig& reward, std::string_view medalUsage, std::string_view energyUsage,
              bool onTop) {
    ShopData::Instance().BuyMedal(reward.medal, medalUsage);
    // The bag counts minutes and the wallet seconds: 30 becomes 1800.
    ShopData::Instance().GainInfinitEnergy(reward.energy * 60, energyUsage);
    // AddItem ignores an amount of zero, so items need no check here.
    ItemManager::Instance().AddItem(ItemManager::ItemID::Feint, reward.itemFeint);
    ItemManager::Instance().AddItem(ItemManager::ItemID::TargetMate, reward.itemTargetMate);
    ItemManager::Instance().AddItem(ItemManager::ItemID::ForceShoot, reward.itemForceShoot);
    return reward.avatar > 0 ? AvatarManager::Instance().AddNewItem(reward.avatar, onTop) : 0;
}
