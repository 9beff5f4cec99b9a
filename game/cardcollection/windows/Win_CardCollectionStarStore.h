#pragma once

#include <functional>

#include "game/cardcollection/rules/CardRecords.h"
#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"

/// One bag of the store: what it holds, its price, and a bubble that tells how many cards each pack has.
class UI_StarStoreSlot : public rt::Component {
public:
    static void Describe(rt::Fields<UI_StarStoreSlot>& saved);
    void Show(const CardCollectionStoreBag& bag, int balance);

    rt::Ref<rt::Button> button, bagButton;
    rt::Ref<rt::Object> bubble;

private:
    rt::Ref<rt::Object> light;   // while it can be paid
    rt::Ref<rt::UiText> priceText;
    std::vector<rt::Ref<rt::Object>> contents;          // each a picture with a count below it
    std::vector<rt::Ref<rt::UiText>> bubbleBagCounts;   // by type
};

/// Tells where its graphic was tapped.
class TapCatcher : public rt::Component, public rt::PointerClickHandler {
public:
    void PointerClick(rt::PointerEvent& event) override { Tapped(event.position); }
    rt::Delegate<rt::Vec2> Tapped;
};

/// Sells bags for the stars that duplicates have paid.
class Win_CardCollectionStarStore : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_CardCollectionStarStore>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

private:
    void Enabled() override;
    void Refresh();
    void ShowBubble(UI_StarStoreSlot* slot);   // none: no bubble
    void OnBlockerTapped(rt::Vec2 place);
    void OnBuyClicked(int storeBag);

    rt::Ref<rt::Button> closeBtn;
    rt::Ref<rt::UiText> starCountText;
    std::vector<rt::Ref<UI_StarStoreSlot>> bags;
    rt::Ref<TapCatcher> bubbleBlocker;

    std::vector<CardCollectionStoreBag> sortedBags;
    rt::Ref<UI_StarStoreSlot> openBubble;
    bool purchasing = false;   // until its show is over
};
