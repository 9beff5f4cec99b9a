#pragma once

#include "game/gamedata/EnumNames.h"

/// What the player holds or buys to make one kick better; `level/boosts` says what each does.
namespace PZ::GameData {

#define ITEM_IDS(X) X(Feint) X(TargetMate) X(ForceShoot) X(Sight)
NAMED_ENUM(ItemID, ITEM_IDS)

struct ItemConfig {
    ItemID Id{};
    int UnlockLevel = 0;
};

/// `INT_MAX` for an item that is never unlocked.
int GetItemUnlockLevel(ItemID id);

}   // namespace PZ::GameData
