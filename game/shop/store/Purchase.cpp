/*
 * Takes one payment from the press to the delivery. `Begin` locks the window, starts a timer and
 * calls `IAPManager::Buy`; the answer unlocks the window and is checked. The goods are granted and
 * saved before the store is told to consume the purchase, because after that a query no longer
 * finds it. Digests of delivered tokens are kept in the save, so that a receipt which comes again
 * grants nothing.
 */
#include "game/shop/store/Purchase.h"

#include <memory>
#include <nlohmann/json.hpp>

#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/store/IAPItem.h"
#include "game/shop/store/IAPManager.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/dialogs/Win_AlertBox.h"
#include "runtime/core/Digest.h"
#include "runtime/scene/Routine.h"
#include "runtime/ui/Canvas.h"

static void ShowWaiting(const Purchase& purchase, bool isWaiting) {
    // The window may have been closed by the time the answer comes.
    if (purchase.window) purchase.window->GetOrAdd<rt::UiGroup>().isInteractable = !isWaiting;
    ui::Show(purchase.loading, isWaiting);
}

/// A store that never answers must not hold him. When it does in the end, it still delivers.
static rt::Routine StopWaiting(Purchase purchase, std::shared_ptr<const bool> isAnswered) {
    // Both parameters are copies, because the routine goes on after `Begin` has returned.
    co_await rt::RealSeconds(30);
    // After an answer the player may have started another purchase in the same window, and this
    // timer must not unlock that one.
    if (!*isAnswered) ShowWaiting(purchase, false);
}

void Purchase::Begin() const {
    // One flag for both callbacks and the timer, separate for each purchase.
    const auto isAnswered = std::make_shared<bool>(false);
    // May run more than once: a payment still waiting gives no token and only unlocks the window,
    // and the paid receipt delivers later.
    const auto paid = [self = *this, isAnswered](const BuyResultInfo& result) {
        *isAnswered = true;
        ShowWaiting(self, false);
        const std::string token = TokenOf(result.signtureData);
        if (result.sku != self.productId || token.empty()) return;   // stays owned: a later query finds it
        const bool isSafe = DeliverOnce(token, self.deliver);
        // Consumes only listed consumables and products of the catalogue; others stay owned. If
        // saving did not succeed, nothing is consumed and a later query can find the purchase
        // again.
        if (isSafe && (GoogleIAPManager::Instance().IsConsumable(result.sku) || IAPItem::GetItem(result.sku)))
            IAPManager::Instance().ConsumeOrder(token, true);
    };
    const auto refused = [self = *this, isAnswered](const std::string& error) {
        *isAnswered = true;
        ShowWaiting(self, false);
        self.failed(error);
    };
    // Locks before buying, so that the answer's unlocking comes last.
    ShowWaiting(*this, true);
    rt::StartRoutine(StopWaiting(*this, isAnswered));
    IAPManager::Instance().Buy(productId, {nullptr, paid}, {nullptr, refused}, offerToken);
}

bool Purchase::DeliverOnce(std::string_view token, const std::function<void()>& deliver) {
    constexpr size_t digestLength = 16, mostKept = 200;
    // Sixteen digits and ";" make 17 characters. The ";" keeps a search from matching across two
    // neighbouring entries.
    const std::string entry = rt::Sha256Hex(token).substr(0, digestLength) + ";";
    std::string delivered = EasySave::GetString("delivered_orders", "");
    if (delivered.find(entry) == std::string::npos) {
        // At 200 entries, or 3400 characters, the oldest is dropped to make room.
        if (delivered.size() >= mostKept * entry.size()) delivered.erase(0, entry.size());
        // Noted before the goods are granted, so that `deliver` can't lead to a second grant for
        // the same token.
        EasySave::SetString("delivered_orders", delivered + entry);
        deliver();
    }
    // Saves also when the token was known, which gives a repeated receipt another chance to be
    // saved and consumed.
    return PlayerSetting::SaveBeforeLeaving();
}

std::string Purchase::TokenOf(std::string_view receipt) {
    // With exceptions off, broken text gives a value that is no object. The record is not const
    // because looking up a missing key adds a null.
    auto record = nlohmann::json::parse(receipt, nullptr, false);
    if (!record.is_object() || !record["purchaseToken"].is_string()) return {};
    const auto& state = record["purchaseState"];
    // A missing state counts as paid, and so does 0 as number or text. Any other, such as 1, gives
    // no token.
    return state.is_null() || state == 0 || state == "0" ? record["purchaseToken"].get<std::string>() : "";
}

void Purchase::Report(std::string_view productId) {
    EventLog::LogEvent("iap", "id", productId);
    IAPManager::SendIAPData(productId);
}

void Purchase::TellSuccess(bool closeOther, bool onTop) {
    Common::ViewManager::Instance().OpenWindow(
        Common::WindowID::Win_AlertBox,
        {.parameter =
             Win_AlertBox::AlertBoxParameter{
                 .Title = "purchase_thanks", .Content = "purchase_successful", .isGoodNews = true},
         .closeOther = closeOther,
         .onTop = onTop});
}

// An empty error means that the player cancelled: no box is shown, but the event is still logged.
void Purchase::TellFailure(const std::string& error, bool onTop) {
    if (!error.empty())
        Common::ViewManager::Instance().OpenWindow(
            Common::WindowID::Win_AlertBox,
            {.parameter =
                 Win_AlertBox::AlertBoxParameter{.Content = "purchase_failed", .ContentParam = error},
             .onTop = onTop});
    EventLog::LogEvent("iap_failed");
}

void Purchase::RemoveAds() {
    LocalIntSave::SetInt(Srv::remove_ad, 1);
    // The flag alone would leave a banner that is already showing on the screen.
    AdsManager::Instance().HideBanner(AdsManager::BannerPosition::Bottom);
}
