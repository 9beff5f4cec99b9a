#pragma once

#include <array>
#include <string_view>

#include "game/foundation/Singleton.h"
#include "game/gamedata/Items.h"
#include "runtime/core/Delegate.h"

/// The boosts for one kick that the player owns. Every change is written through to the save.
class ItemManager : public Common::Singleton<ItemManager> {
public:
    using ItemID = PZ::GameData::ItemID;
    static constexpr int Count = std::size(PZ::GameData::ItemIDTexts);

    void Init();

    int Quantity(ItemID id) const { return ItemQuantity.at(static_cast<size_t>(id)); }
    bool Empty(ItemID id) const { return Quantity(id) == 0; }
    static std::string_view NameOf(ItemID id);   // "Feint"
    int GetItemPrice(ItemID id) const;           // medals
    bool RemainMedalCanBuyItem(ItemID id) const;

    void AddItem(ItemID id, unsigned quantity);
    /// Takes one that is held, else pays medals. The simple style has paid with a video then, and gets false.
    bool UseItem(ItemID id);
    void ClearItems();

    bool IsItemUnlockLevel(ItemID id) const;   // it opens with the next career match
    bool IsItemAvailable(ItemID id) const;     // held, or there is a way to pay
    bool HasTutorial() const;

    /// The gift of the next match to win. However often he begins that one, it has only this.
    static bool BonusItemAquired();   // sic
    void TakeBonusItem(ItemID id);
    static void RenewBonusItem();

    rt::Callbacks<ItemID> OnItemUse;

private:
    void SetQuantity(ItemID id, int quantity);

    std::array<int, Count> ItemQuantity{};
    int ItemPrice = 50;   // of what the price list lacks
};
