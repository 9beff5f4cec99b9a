/*
 * Holds how many of each boost the player owns and settles how one use is paid. Init copies the
 * saved counts into memory and has to run before the rest, since AddItem adds to the number in
 * memory and then saves the sum. Later changes go through SetQuantity, which keeps array and save
 * equal. UseItem takes from the stock first and turns to ShopData for medals when there is none.
 */
#include "game/shop/ItemManager.h"

#include "game/foundation/log/EventLog.h"
#include "game/gamedata/career/SceneCode.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/level/boosts/Boost.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ShopData.h"
#include "game/shop/ads/AdsManager.h"
#include "runtime/core/Log.h"

using PZ::ABTest;

static constexpr const char* bonusItemKey = "bonus_item_aquired";

void ItemManager::Init() {
    for (int item = 0; item < Count; ++item) ItemQuantity[item] = ItemSave::GetItemCount(item);
}

std::string_view ItemManager::NameOf(ItemID id) {
    const auto names = NamesOf(id);
    // An id past the texts, such as Count itself, reads as "Count" instead of running off the
    // list.
    return static_cast<size_t>(id) < names.size() ? names[static_cast<size_t>(id)] : "Count";
}

int ItemManager::GetItemPrice(ItemID id) const {
    // The cast makes a negative id huge, so this one test turns away both ends.
    if (static_cast<size_t>(id) < Count) return PZ::BoostOf(id).price;
    rt::Log::Error("unkown item price for {0}", NameOf(id));   // sic
    return ItemPrice;
}

bool ItemManager::RemainMedalCanBuyItem(ItemID id) const {
    return ShopData::Instance().Medal >= GetItemPrice(id);
}

void ItemManager::SetQuantity(ItemID id, int quantity) {
    // Throws for an id outside the array, before the save is touched.
    ItemQuantity.at(static_cast<size_t>(id)) = quantity;
    ItemSave::SetItemCount(static_cast<int>(id), quantity);
}

void ItemManager::AddItem(ItemID id, unsigned quantity) {
    // PayReward passes amounts of zero through here; they leave no event and no write.
    if (quantity == 0) return;
    EventLog::LogEvent("gain_item", NameOf(id), static_cast<int>(quantity));
    SetQuantity(id, Quantity(id) + static_cast<int>(quantity));
}

bool ItemManager::UseItem(ItemID id) {
    const int held = Quantity(id);
    // With 2 held this logs "consume" and 1 remains. With 0 held it logs "video" in the simple
    // style and "medal" otherwise.
    const char* paidBy = held > 0 ? "consume" : ABTest::SimpleStyle() ? "video" : "medal";
    EventLog::LogEvent("use_item", {{"name", NameOf(id)}, {"type", paidBy}, {"level", PZ::SceneCode()}});
    OnItemUse.RaiseGuarded(id);
    if (held > 0) {
        SetQuantity(id, held - 1);
        return true;
    }
    return !ABTest::SimpleStyle() &&
           ShopData::Instance().UseMedal(GetItemPrice(id), "item_" + std::string(NameOf(id)));
}

void ItemManager::ClearItems() {
    for (int item = 0; item < Count; ++item) SetQuantity(static_cast<ItemID>(item), 0);
}

bool ItemManager::BonusItemAquired() {
    // The key's presence is the answer and its value is not read, so RenewBonusItem has to delete
    // the key; storing 0 would still count as taken.
    return EasySave::HasInt(bonusItemKey);
}

void ItemManager::TakeBonusItem(ItemID id) {
    AddItem(id, 1);
    EasySave::SetInt(bonusItemKey, 1);
}

void ItemManager::RenewBonusItem() {
    EasySave::DeleteInt(bonusItemKey);
}

bool ItemManager::IsItemUnlockLevel(ItemID id) const {
    // Equality, so this holds at one point of the career and is false again after it.
    return GameProgress::Progress() == PZ::GameData::GetItemUnlockLevel(id);
}

bool ItemManager::IsItemAvailable(ItemID id) const {
    // Outside the simple style the balance is not looked at here; RemainMedalCanBuyItem answers
    // that.
    if (!Empty(id) || !ABTest::SimpleStyle()) return true;
    return AdsManager::Instance().IsRewardAdLoaded();
}

bool ItemManager::HasTutorial() const {
    return !ABTest::SimpleStyle() && !ABTest::SimpleBonusItem() && !PZ::CurrentMode().IsLegendaryMatch &&
           ABTest::ABPlan() != "H";
}
