/*
 * Sells card bags for stars. OnOpen copies the configured bags into sortedBags and wires each slot
 * to the bag at the same index; Refresh then draws balance, prices and contents from the save, and
 * runs again after a purchase, a failed attempt or a return to the window. A slot's bag button
 * opens a bubble, at most one at a time, with a blocker to catch the next tap. OnBuyClicked buys
 * first and plays the opening afterwards, with purchasing holding off further buys until that show
 * reports back.
 */
#include "game/cardcollection/windows/Win_CardCollectionStarStore.h"

#include "game/cardcollection/CardCollectionFlow.h"
#include "game/cardcollection/rules/CardCollectionAnalytics.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/cardcollection/views/CardLook.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/Win_HighlightBanner.h"
#include "game/ui/controls/Optional.h"
#include "runtime/core/Text.h"

void UI_StarStoreSlot::Describe(rt::Fields<UI_StarStoreSlot>& saved) {
    saved("button", &UI_StarStoreSlot::button);
    saved("bagButton", &UI_StarStoreSlot::bagButton);
    saved("bubble", &UI_StarStoreSlot::bubble);
    saved("light", &UI_StarStoreSlot::light);
    saved("priceText", &UI_StarStoreSlot::priceText);
    saved("contents", &UI_StarStoreSlot::contents);
    saved("bubbleBagCounts", &UI_StarStoreSlot::bubbleBagCounts);
}

void UI_StarStoreSlot::Show(const CardCollectionStoreBag& bag, int balance) {
    priceText->SetText(rt::ToText(bag.Stars));
    // A balance equal to the price is enough: 100 stars buy a bag that costs 100.
    button->SetInteractable(balance >= bag.Stars);
    ui::Show(light, balance >= bag.Stars);
    // Places beyond the bag's rewards are hidden, as slots may show other contents on a later
    // refresh. With 2 rewards and 3 places, the third goes.
    for (size_t place = 0; place < contents.size(); ++place) {
        ui::Show(contents[place], place < bag.Rewards.size());
        if (place >= bag.Rewards.size()) continue;
        const auto [id, count] = bag.Rewards[place];
        // Id 0 stands for the ticket and has its own sprite; other ids are looked up as card
        // rewards.
        contents[place]->Get<rt::UiImage>()->SetSprite(
            id == 0 ? CardLook::Sprite("store_ticket") : CardCollectionManager::GetCardRewardSprite(id));
        contents[place]->GetBelow<rt::UiText>(true)->SetText(rt::Format("×{0}", count));
    }
    // Bag types count from 1 and the texts from 0, so type 1 fills bubbleBagCounts[0]. A type
    // without drops keeps its old text and is logged.
    for (int type = 1; type <= std::ssize(bubbleBagCounts); ++type) {
        const int cards = static_cast<int>(CardCollectionConfig::GetBagDrop(type).size());
        cards > 0
            ? bubbleBagCounts[type - 1]->SetText(rt::ToText(cards))
            : rt::Log::Warning("[CardCollection] star store bubble bag type {0} has no drop config", type);
    }
}

void Win_CardCollectionStarStore::Describe(rt::Fields<Win_CardCollectionStarStore>& saved) {
    saved("closeBtn", &Win_CardCollectionStarStore::closeBtn);
    saved("starCountText", &Win_CardCollectionStarStore::starCountText);
    saved("bags", &Win_CardCollectionStarStore::bags);
    saved("bubbleBlocker", &Win_CardCollectionStarStore::bubbleBlocker);
}

void Win_CardCollectionStarStore::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    Win_HighlightBanner::HideBanner();
    if (!CardCollectionManager::EnsureSaveReady()) {
        rt::Log::Error("[CardCollection] Win_CardCollectionStarStore opened with invalid event id");
        return CloseWithoutAnim();
    }
    if (CardCollectionManager::IsCardCollectionClosed()) {
        rt::Log::Warning("[CardCollection] Win_CardCollectionStarStore ignored: activity closed");
        return CloseWithoutAnim();
    }
    CloseOnClick(closeBtn);
    for (const auto& [id, bag] : CardCollectionConfig::StoreBags()) sortedBags.push_back(bag);
    if (sortedBags.size() != bags.size())
        rt::Log::Warning("[CardCollection] the store has {0} bags and {1} slots", int(sortedBags.size()),
                         int(bags.size()));
    // Wires as many slots as both lists can fill. With 3 bags and 4 slots the fourth gets no
    // handlers, and Refresh hides it.
    for (size_t place = 0; place < std::min(bags.size(), sortedBags.size()); ++place) {
        UI_StarStoreSlot* slot = bags[place].Get();
        // The bag's id is copied into the handler, so a click does not depend on the loop variable
        // or on a later lookup by place.
        slot->button->Clicked.Add({this, [this, id = sortedBags[place].StoreBag] { OnBuyClicked(id); }});
        slot->bagButton->Clicked.Add({this, [this, slot] { ShowBubble(slot); }});
    }
    bubbleBlocker->Tapped = {this, &Win_CardCollectionStarStore::OnBlockerTapped};
    Refresh();
}

/// It is back from behind the show of a purchase.
void Win_CardCollectionStarStore::Enabled() {
    // Skips a window that is not open, such as one OnOpen has turned away, whose slots were never
    // wired.
    if (!IsOpen()) return;
    Win_HighlightBanner::HideBanner();
    Refresh();
}

void Win_CardCollectionStarStore::OnClose() {
    WindowBase::OnClose();
    CardCollectionFlow::RestoreBannerIfNoCardWindow("star_store_close");
}

void Win_CardCollectionStarStore::Refresh() {
    // A refresh closes an open bubble too, which also takes the blocker away and frees the slots
    // for clicks.
    ShowBubble(nullptr);
    starCountText->SetText(rt::ToText(CardCollectionSave::StarBalance()));
    for (size_t place = 0; place < bags.size(); ++place) {
        ui::Show(bags[place], place < sortedBags.size());
        if (place < sortedBags.size())
            bags[place]->Show(sortedBags[place], CardCollectionSave::StarBalance());
    }
}

// Keeps openBubble, the bubbles and the blocker in step, so they should be changed here and
// nowhere else. Null matches no slot and so closes everything.
void Win_CardCollectionStarStore::ShowBubble(UI_StarStoreSlot* slot) {
    openBubble = slot;
    for (const auto& other : bags) ui::Show(other->bubble, other.Get() == slot);
    ui::Show(bubbleBlocker, slot != nullptr);
}

/// The tap closes the bubble and then counts for what lies below it, unless that is the bubble's own bag.
void Win_CardCollectionStarStore::OnBlockerTapped(rt::Vec2 place) {
    // Must be read before ShowBubble(nullptr), which clears openBubble.
    const rt::Button* ownBag = openBubble ? openBubble->bagButton.Get() : nullptr;
    // The blocker has to be gone before the hits are asked for, or it could be the front one
    // itself.
    ShowBubble(nullptr);
    const auto hits = rt::PointerEvents::HitsAt(place);
    // Just the front hit counts; from it the search goes upwards, so a tap on a label or icon
    // inside a button still finds that button.
    rt::Button* below = hits.empty() ? nullptr : hits.front()->Owner().GetAbove<rt::Button>();
    // A tap on another slot's bag button thus closes this bubble and opens that one in a single
    // tap. Clicking the bubble's own bag would reopen what was just closed, and a button on the
    // window's own object is left out as well.
    if (below && below != ownBag && &below->Owner() != &Owner()) below->Click();
}

void Win_CardCollectionStarStore::OnBuyClicked(int storeBag) {
    // The activity may have closed while the window stayed open, so it is asked again at each
    // purchase.
    if (purchasing || CardCollectionManager::IsCardCollectionClosed()) return;
    const CardCollectionStorePurchaseResult result = CardCollectionManager::PurchaseStoreBag(storeBag);
    if (!result.Success) {
        rt::Log::Warning("[CardCollection] purchase store bag {0} failed: {1}", storeBag, result.Error);
        // Redraws from the save, so that prices and buttons fit the balance as it is now.
        return Refresh();
    }
    // The balance logged is the one left after the purchase.
    CardCollectionAnalytics::LogStorePurchase(storeBag, CardCollectionSave::StarBalance());
    // Set before the show starts, so that it is already in force if the show reports back at once;
    // the other way round, the flag would stay set.
    purchasing = true;
    CardCollectionFlow::PlayStoreBagOpen(result, rt::Delegate<>(this, [this] {
                                             purchasing = false;
                                             Refresh();
                                         }));
}
