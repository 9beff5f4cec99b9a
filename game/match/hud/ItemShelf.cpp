/*
 * Keeps one slot per item and sets its parts from what is held, what is unlocked and what suits
 * the kick. A tap on a toggle reaches OnSwitched, which locks the other toggles and raises
 * Switched; the owner then calls Show to free them. Show starts from Hide, which switches the
 * toggles off without raising anything. NewItem and ShowGuide build on the state that the last
 * Show left.
 */
#include "game/match/hud/ItemShelf.h"

#include <cmath>
#include <numbers>

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/level/boosts/Boost.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ItemManager.h"
#include "game/ui/Inks.h"
#include "game/ui/controls/PlateButton.h"
#include "game/ui/dialogs/Win_Hint.h"
#include "game/ui/texts/StringID.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/UiText.h"

namespace PZ {
namespace {

// Three swings in 0.4 s that die away to 0, so the lock ends upright: at a share of 1/12 the angle
// is 24 * 11/12 = 22 degrees. A shake still running is stopped first, or both would turn the same
// lock.
void ShakeOnce(rt::Object& lock) {
    rt::Tweens::KillOf(lock);
    rt::AnimateNumber(&lock, 0, 1, 0.4f, [&lock](float share) {
        lock.Place().SetLocalEuler(
            {0, 0, 24 * (1 - share) * std::sin(6 * std::numbers::pi_v<float> * share)});
    }).SetEase(rt::Ease::Linear);
}

}   // namespace

void ItemShelf::Describe(rt::Fields<ItemShelf>& saved) {
    saved("itemBoard", &ItemShelf::itemBoard);
    saved("tutorialMask", &ItemShelf::tutorialMask);
    saved("tutorialHighlight", &ItemShelf::tutorialHighlight);
    saved("tutorialText", &ItemShelf::tutorialText);
}

bool ItemShelf::IsWanted() {
    // Either flag alone is enough to end the sale.
    return !ABTest::SimpleStyle() && !ABTest::SimpleBonusItem();
}

void ItemShelf::Created() {
    // The vectors are filled in the order of the item numbers, so the number serves as index
    // everywhere else. A slot is found by the item's name, which has to match the scene.
    for (int index = 0; index < ItemManager::Count; ++index) {
        const rt::Object& slot = *itemBoard->Find(ItemManager::NameOf(ItemID{index}));
        itemToggles.emplace_back(slot.Find("Item")->Get<rt::Toggle>());
        itemPrices.emplace_back(slot.Find("Item/Price/Text")->Get<rt::UiText>());
        itemQuantities.emplace_back(slot.Find("Item/Count/Text")->Get<rt::UiText>());
        itemLocks.emplace_back(slot.Find("Lock")->Get<rt::Button>());
        itemPrices[index]->SetText(std::to_string(ItemManager::Instance().GetItemPrice(ItemID{index})));
        itemLocks[index]->Clicked.Add({this, [this, index] { TellWhenItOpens(index); }});
        itemToggles[index]->Changed.Add({this, [this, index](bool isOn) { OnSwitched(index, isOn); }});
    }
    tutorialMask->Clicked.Add({this, [this] { tutorialMask->Owner().SetActive(false); }});
}

void ItemShelf::Show(const ComingKick& kick, bool isForSale) {
    // Clears the last choice first; otherwise a toggle could stay on for a kick that knows nothing
    // of it.
    Hide();
    itemBoard->SetActive(true);
    for (int index = 0; index < ItemManager::Count; ++index) {
        const int held = ItemManager::Instance().Quantity(ItemID{index});
        const Boost& boost = BoostOf(ItemID{index});
        // A boost must be offered for this kick, and a power shot also rules out those that decide
        // the kick themselves.
        const bool fits = boost.isOffered(kick) && !(kick.isPowerShot && DecidesKick(boost));
        // Locks belong to the sale: with an unlock level of 5, progress 4 shows the lock and 5 the
        // item. Not for sale, what is held can be used at any progress.
        const bool isLocked =
            isForSale && GameProgress::Progress() < GameData::GetItemUnlockLevel(ItemID{index});
        // The toggle's parent is the whole slot, lock included.
        itemToggles[index]->Owner().Parent()->SetActive(isForSale || held > 0);
        itemLocks[index]->Owner().SetActive(isLocked);
        itemToggles[index]->Owner().SetActive(!isLocked);
        itemToggles[index]->SetInteractable(!isLocked && fits);
        // Price and count exclude each other: at 0 the price tag shows, from 1 on the count.
        itemPrices[index]->Owner().Parent()->SetActive(held == 0);
        itemQuantities[index]->Owner().Parent()->SetActive(held > 0);
        itemQuantities[index]->SetText(std::to_string(held));
    }
}

void ItemShelf::Hide() {
    // SetOn can call OnSwitched, which would report a choice taken back and lead the board to show
    // itself again. The flag stops that.
    isResetting = true;
    for (const auto& toggle : itemToggles) toggle->SetOn(false);
    isResetting = false;
    itemBoard->SetActive(false);
    tutorialMask->Owner().SetActive(false);
}

bool ItemShelf::IsShown() const {
    return itemBoard->IsActive();
}

rt::Vec3 ItemShelf::PlaceOf(ItemID item) const {
    rt::Layout::RebuildNow(*itemBoard);   // its neighbours may just have come or gone
    return itemToggles[static_cast<size_t>(item)]->Place().Position();
}

void ItemShelf::OnSwitched(int index, bool isOn) {
    // The look follows the toggle during a reset too, hence its place before the return.
    itemToggles[index]->Get<PlateButton>()->SetChosen(isOn);
    if (isResetting) return;
    tutorialMask->Owner().SetActive(false);
    // This holds for switching off as well: the others stay locked until the next Show.
    for (int other = 0; other < ItemManager::Count; ++other)
        itemToggles[other]->SetInteractable(other == index);
    Switched.Raise(ItemID{index}, isOn);
}

void ItemShelf::TellWhenItOpens(int index) {
    // The icon shakes, not the button around it, so the area that takes the tap keeps still.
    ShakeOnce(*itemLocks[index]->Owner().Find("Icon"));
    const std::string text = rt::Format(StringLoader::Instance().GetString("unlock_at"),
                                        GameData::GetItemUnlockLevel(ItemID{index}));
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_Hint, false);
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_Hint,
                                               std::any(Win_Hint::Parameter{text, 1, inks::Chalk.color}));
}

// Needs a Show before it, since it reads from the toggles whether an item is usable; a locked or
// unsuitable one is passed over. Of several, the first by item number is taken.
std::optional<ItemShelf::ItemID> ItemShelf::NewItem() const {
    if (!IsWanted()) return std::nullopt;
    for (int index = 0; index < ItemManager::Count; ++index)
        if (ItemManager::Instance().IsItemUnlockLevel(ItemID{index}) &&
            itemToggles[index]->IsInteractable() && !LocalDataBase::IsItemUnlockGuided(index))
            return ItemID{index};
    return std::nullopt;
}

void ItemShelf::ShowGuide(ItemID item) {
    tutorialMask->Owner().SetActive(true);
    // The highlight is placed once and does not follow the slot, so the row must have settled by
    // now.
    tutorialHighlight->Place().SetPosition(itemToggles[static_cast<int>(item)]->Place().Position());
    tutorialText->SetString("item_guide_" + rt::ToLower(ItemManager::NameOf(item)));
}

}   // namespace PZ
