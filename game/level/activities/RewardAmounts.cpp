/*
 * Translates the server's reward names into amounts by kind and pays them out to the shop, the
 * items and the avatars. Amounts enter through Set, which bounds them, and Grant then pays the
 * kinds that are above zero.
 */
#include "game/level/activities/RewardAmounts.h"

#include <algorithm>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ItemManager.h"
#include "game/shop/ShopData.h"

std::optional<RewardAmounts::Kind> RewardAmounts::KindOf(std::string_view type) {
    // In the order of Kind, because the index found is cast to it: item_feint at index 2 becomes
    // Feint.
    constexpr std::string_view types[Count] = {"medal",           "energy",          "item_feint",
                                               "item_targetmate", "item_forceshoot", "avatar"};
    const auto* found = std::ranges::find(types, type);
    if (found == std::end(types)) return std::nullopt;
    return static_cast<Kind>(found - types);
}

RewardAmounts::RewardAmounts(const Srv::RewardPack& pack) {
    for (const Srv::Reward& reward : pack.rewards()) Set(reward.type(), reward.amount());
}

void RewardAmounts::Set(std::string_view type, int amount) {
    constexpr int most = 1'000'000;   // sums and seconds stay within an int
    // A negative amount becomes 0 and is not paid. At the upper bound, the 60 seconds per minute
    // in Grant give 60,000,000, which fits.
    if (const auto kind = KindOf(type)) amounts[*kind] = std::clamp(amount, 0, most);
}

void RewardAmounts::Grant(std::string_view usage) {
    using ItemID = ItemManager::ItemID;
    if (amounts[Medal] > 0) ShopData::Instance().BuyMedal(amounts[Medal], usage);
    if (amounts[Energy] > 0) ShopData::Instance().GainInfinitEnergy(amounts[Energy] * 60, usage);
    for (const auto& [kind, item] : {std::pair{Feint, ItemID::Feint},
                                     {TargetMate, ItemID::TargetMate},
                                     {ForceShoot, ItemID::ForceShoot}})
        if (amounts[kind] > 0) ItemManager::Instance().AddItem(item, static_cast<unsigned>(amounts[kind]));
    if (amounts[Avatar] > 0)
        amounts[Avatar] = std::max(0, AvatarManager::Instance().AddNewItem(amounts[Avatar], true));
}
