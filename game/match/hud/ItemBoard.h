#pragma once

#include <optional>

#include "game/gamedata/GameData.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"

class StringID;
namespace rt {
class Button;
class Toggle;
class UiImage;
}   // namespace rt
namespace EngineMessages {
class PzInput;
}

namespace PZ {

class GameView;
class ItemShelf;

/// Offers the item that the player holds for the coming kick, and shows the buff that he has brought along.
/// Only with the flag for bonus items; without it the other style has its `ItemShelf`.
class ItemBoard : public rt::Component {
public:
    using ItemID = GameData::ItemID;

    static void Describe(rt::Fields<ItemBoard>& saved);
    /// One has just been unlocked and not yet explained.
    bool HasNewItem() const;
    /// Explains it once in a match, when the shelf has come up for this decision.
    rt::Routine ShowItemTutorial();

    void Show(const EngineMessages::PzInput& input);
    void Hide();
    /// The kick is made: the item is no longer switched back.
    void Close();
    /// The buff flies to the middle of the screen and is gone.
    void SpendBuff(rt::Delegate<> spent);

private:
    void Created() override;
    void GiveNewItems();
    void ShowItem(const EngineMessages::PzInput& input);
    void ShowBuff();
    void ShowAgain();
    void OnUseItem(ItemID item, bool isOn);
    void ProcessItemUsage(ItemID item);
    void UseItem(ItemID item);
    void OpenBonusChest();
    void GrantBonusItem();
    void Fly(rt::UiImage& icon, rt::Vec3 from, rt::Vec3 to, rt::Delegate<> arrived);
    GameView& View() const;

    rt::Ref<rt::Object> bonusItemBoard, bonusItemLock, bonusBuffItemLock;
    rt::Ref<rt::Toggle> bonusItem;
    rt::Ref<rt::Button> bonusItemChest;
    rt::Ref<rt::UiImage> bonusItemIcon, bonusBuffItemIcon, flyItemIcon, flyBuffItemIcon;
    rt::Ref<StringID> bonusItemName;
    rt::Ref<ItemShelf> shelf;
    std::optional<ItemID> offered;   // in this decision
};

}   // namespace PZ
