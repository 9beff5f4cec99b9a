#pragma once

#include <optional>
#include <vector>

#include "game/gamedata/GameData.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"

class StringID;
namespace rt {
class Button;
class Toggle;
class UiText;
}   // namespace rt

namespace PZ {

/// The classic item board: all four items side by side, each with its count, its price in medals or its lock,
/// and the guide to one that is new. `ItemBoard` shows it in the other style, unless bonus items are on.
class ItemShelf : public rt::Component {
public:
    using ItemID = GameData::ItemID;

    static void Describe(rt::Fields<ItemShelf>& saved);
    static bool IsWanted();

    /// With every item switched off. `fits`: by item, whether this decision allows it.
    void Show(const std::vector<bool>& fits);
    void Hide();
    bool IsShown() const;
    /// While one is on, the others take no taps.
    rt::Callbacks<ItemID, bool> Switched;

    /// One that this match unlocks, that can be used now and that has not been explained in a won match.
    std::optional<ItemID> NewItem() const;
    /// Darkens all else until the player taps.
    void ShowGuide(ItemID item);

private:
    void Created() override;
    void OnSwitched(int index, bool isOn);
    void TellWhenItOpens(int index);

    // By item
    std::vector<rt::Ref<rt::Toggle>> itemToggles;
    std::vector<rt::Ref<rt::UiText>> itemPrices, itemQuantities;   // each on a tag, its parent
    std::vector<rt::Ref<rt::Button>> itemLocks;

    rt::Ref<rt::Object> itemBoard, tutorialHighlight;
    rt::Ref<rt::Button> tutorialMask;
    rt::Ref<StringID> tutorialText;
    bool isResetting = false;
};

}   // namespace PZ
