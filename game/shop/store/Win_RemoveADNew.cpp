/*
 * Presents the one offer whose number it is opened with: OnOpen fills in title, prices and
 * countdown and leaves visible only the buy button with that number. A click on it is just logged
 * here. The countdown reads removeAdClock, the same clock as the map and the store.
 */
#include "game/shop/store/Win_RemoveADNew.h"

#include "game/foundation/log/EventLog.h"
#include "game/shop/store/IAPManager.h"
#include "game/shop/store/ShowIAPItem.h"
#include "game/shop/store/StoreClock.h"
#include "game/ui/controls/Optional.h"
#include "runtime/scene/Fields.h"

void Win_RemoveADNew::Describe(rt::Fields<Win_RemoveADNew>& saved) {
    saved("closeBtn", &Win_RemoveADNew::closeBtn);
    saved("title", &Win_RemoveADNew::title);
    saved("countdown", &Win_RemoveADNew::countdown);
    saved("oldPrice", &Win_RemoveADNew::oldPrice);
    saved("buttons", &Win_RemoveADNew::buttons);
}

void Win_RemoveADNew::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    id = ParameterAs<int>(parameter);
    CloseOnClick(closeBtn);
    title->SetString(rt::Format("no_ads_offer{0}", id));
    countdown->SetText(removeAdClock.Left());
    ui::Show(ui::ParentOf(countdown), ShowIAPItem::CheckLimit());
    const IAPManager& store = IAPManager::Instance();
    oldPrice->SetText(store.GetLocalPriceByProductID("no_ads_2"));
    // The price of no_ads_2 serves as the comparison, so it appears only from offer 3 on.
    ui::Show(oldPrice, id > 2);
    for (const auto& button : buttons) {
        button->Owner().GetBelow<rt::UiText>(true)->SetText(
            store.GetLocalPriceByProductID(button->ProductId()));
        ui::Show(button, button->ButtonId == id);
        button->Get<rt::Button>()->Clicked.Add(
            {this, [offer = button->ButtonId] {
                 EventLog::LogEvent("iap_removead_click_window", {{"id", offer}, {"button_id", 1}});
             }});
    }
}

void Win_RemoveADNew::OnUpdate(float deltaTime) {
    // A hidden countdown also ends here, so once the clock has passed and its plate is gone, no
    // later update brings it back.
    if ((timer += deltaTime) < 0.5f || !countdown->Owner().IsActiveInScene()) return;
    timer = 0;
    countdown->SetText(removeAdClock.Left());
    ui::Show(ui::ParentOf(countdown), !removeAdClock.HasPassed());
}

void Win_RemoveADNew::OnClose() {
    WindowBase::OnClose();
    Closed = true;
}
