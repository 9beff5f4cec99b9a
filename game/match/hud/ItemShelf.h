#pragma once

#include <optional>
#include <vector>

#include "game/gamedata/Items.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"

class StringID;
namespace rt {
class Button;
class Toggle;
class UiText;
}   // namespace rt

namespace PZ {

struct ComingKick;

/// The items in a row, each with its count, its price in medals or its lock, and the guide to one that is
/// new.
class ItemShelf : public rt::Component {
public:
    using ItemID = GameData::ItemID;

    static void Describe(rt::Fields<ItemShelf>& saved);
    /// The other style sells items, unless bonus items are on.
    static bool IsWanted();

    /// With every item switched off. Not for sale: only what the player holds.
    void Show(const ComingKick& kick, bool isForSale);
    void Hide();
    bool IsShown() const;
    rt::Vec3 PlaceOf(ItemID item) const;   // of one that is shown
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

    // By item, each from the slot that bears its name
    std::vector<rt::Ref<rt::Toggle>> itemToggles;
    std::vector<rt::Ref<rt::UiText>> itemPrices, itemQuantities;   // each on a tag, its parent
    std::vector<rt::Ref<rt::Button>> itemLocks;

    rt::Ref<rt::Object> itemBoard, tutorialHighlight;
    rt::Ref<rt::Button> tutorialMask;
    rt::Ref<StringID> tutorialText;
    bool isResetting = false;
};

}   // namespace PZ
