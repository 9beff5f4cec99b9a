#pragma once

#include <optional>
#include <set>
#include <string>

#include "game/foundation/Event.h"
#include "game/gamedata/Items.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"

namespace rt {
class Button;
class UiImage;
}   // namespace rt
namespace EngineMessages {
class PzInput;
}

namespace PZ {

class ItemShelf;

/// Offers the items for the coming kick on its shelf. With the flag for bonus items these are only those that
/// the player holds, beside the buff that he has brought along and a gift; without it the other style also
/// sells them.
class ItemBoard : public rt::Component {
public:
    using ItemID = GameData::ItemID;

    static void Describe(rt::Fields<ItemBoard>& saved);
    /// One has just been unlocked and not yet explained.
    bool HasNewItem() const;
    /// The player holds one, and a board to take it from.
    static bool Holds(ItemID item);
    /// Explains it once in a match, when the shelf has come up for this decision.
    rt::Routine ShowItemTutorial();

    void Show(const EngineMessages::PzInput& input);
    void Hide();
    void ShowAgain();
    /// The buff flies to the middle of the screen and is gone.
    void SpendBuff(rt::Delegate<> spent);
    std::set<int> guidedItem;   // whose guide was shown in this match

    Common::Event<std::optional<ItemID>> OnChosen;             // for the coming kick; none: taken back
    Common::Event<std::string, rt::Delegate<>> OnShopWanted;   // for what, and what follows it

private:
    void Created() override;
    void GiveNewItems();
    void ShowBuff();
    void OnUseItem(ItemID item, bool isOn);
    void ProcessItemUsage(ItemID item);
    void UseItem(ItemID item);
    void OpenBonusChest();
    void GrantBonusItem();
    void Fly(rt::UiImage& icon, rt::Vec3 from, rt::Vec3 to, rt::Delegate<> arrived);

    rt::Ref<rt::Button> bonusItemChest;
    rt::Ref<rt::UiImage> bonusBuffItemIcon, flyItemIcon, flyBuffItemIcon;
    rt::Ref<ItemShelf> shelf;
};

}   // namespace PZ
