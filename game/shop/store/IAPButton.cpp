/*
 * Handles a press on an offer to remove adverts. Both entry points first try `OpenStoreInstead`;
 * below the required progress, one opens the offer's window and the other starts a `Purchase`
 * directly.
 */
#include "game/shop/store/IAPButton.h"

#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/save/GameProgress.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/store/Purchase.h"
#include "runtime/scene/Fields.h"

void IAPButton::Describe(rt::Fields<IAPButton>& saved) {
    saved("loading", &IAPButton::loading);
    saved("log", &IAPButton::log);
    saved("ButtonId", &IAPButton::ButtonId);
    saved.Method("ShowIAPDialog", &IAPButton::ShowIAPDialog);
    saved.Method("ShowWindow", &IAPButton::ShowWindow);
}

bool IAPButton::OpenStoreInstead() {
    // With a level of 20, progress 19 keeps the offer and progress 20 opens the store.
    if (GameProgress::Progress() < PZ::ABTest::IAPStoreLevel()) return false;
    Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_Store, std::any(false));
    return true;
}

void IAPButton::ShowWindow() {
    if (!OpenStoreInstead())
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_RemoveADNew, std::any(ButtonId));
    // Counts the press whichever window has opened.
    EventLog::LogEvent("iap_removead_click_main", "id", ButtonId);
}

void IAPButton::ShowIAPDialog() {
    if (OpenStoreInstead()) return;
    if (ButtonId <= 1 && !log.empty()) EventLog::LogEvent(log);
    // May run long after the press, when the button can be gone. So it keeps its own copy of the
    // id and tests the reference before hiding.
    const auto deliver = [self = rt::Ref(this), id = ProductId()] {
        Purchase::RemoveAds();
        Purchase::Report(id);
        if (self) self->Hide();
        Purchase::TellSuccess(true);
    };
    // Locks the whole window around the button while the payment runs, or just the button's own
    // object if there is no window.
    const auto* window = Owner().GetAbove<Common::WindowBase>();
    Purchase{.productId = ProductId(),
             .window = window ? window->Owner() : Owner(),
             .loading = loading,
             .deliver = deliver}
        .Begin();
}
