/*
 * Sends requests to the billing service and turns its answers into the texts that `IAPResult`
 * reads. Each request wraps its handler in `ToListener`, which moves every answer to the main
 * thread and finds the receiver there. What a handler must remember between answers, such as a
 * count or the receipts already told, belongs to that one request. Purchases pass `IsGenuine`
 * before they are told as owned or paid.
 */
#include "game/shop/store/GoogleIAPManager.h"

#include <algorithm>
#include <memory>
#include <set>

#include "game/foundation/MonoHelper.h"
#include "game/shop/ShopSettings.h"
#include "game/shop/store/IAPResult.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/services/Billing.h"

namespace {

/// `take` runs on the main thread, and keeps what it has captured from one answer to the next.
template <class Take>
rt::ServiceReply ToListener(Take take) {
    // The handler is held by pointer so that every answer changes the same state; a copy in each
    // task would start afresh every time.
    return [kept = std::make_shared<Take>(std::move(take))](const rt::ServiceAnswer& answer) {
        Common::MonoHelper::RunTaskInMainThread([kept, answer] {
            // The receiver is looked up for each answer. Without one the answer is dropped, and
            // the handler's state stays as it was.
            const rt::Object* listener = rt::Object::FindInScenes("IAPListener");
            if (IAPResult* receiver = listener ? listener->Get<IAPResult>() : nullptr)
                (*kept)(*receiver, answer);
        });
    };
}

// Checks the signature against the receipt text exactly as it came. A key from the settings takes
// precedence over the billing service's own.
bool IsGenuine(const rt::ServiceAnswer& purchase) {
    const std::string key = ShopSettings::Get("store_key");
    if (rt::Billing::IsSigned(purchase.Text("data"), purchase.Text("signature"),
                              key.empty() ? rt::Billing::StoreKey() : key))
        return true;
    rt::Log::Error("the store has not signed the purchase of {0}", purchase.Text("id"));
    return false;
}

std::string PurchaseFields(const rt::ServiceAnswer& purchase) {
    return rt::Format("{0};{1};{2}", purchase.Text("id"), purchase.Text("signature"), purchase.Text("data"));
}

// With an offer "t" at "$0.00" and a price of "$4.99", product "a" gives
// "a:subscription-weekly-offer#t#$0.00|$4.99". The offer goes first because
// `IAPResult::ReadProduct` takes the first price it finds.
std::string ProductField(const rt::ServiceAnswer& product) {
    std::string field = product.Text("id") + ":";
    if (!product.Text("offer").empty())
        field += rt::Format("subscription-weekly-offer#{0}#{1}|", product.Text("offer"),
                            product.Text("offer-price"));
    return field + product.Text("price");
}

}   // namespace

void GoogleIAPManager::Init(std::string_view inAppSkus, std::string_view subsSkus) {
    QuerySkuDetail(subsSkus.empty() ? std::string(inAppSkus) : rt::Format("{0};{1}", inAppSkus, subsSkus));
}

void GoogleIAPManager::SetConsumables(std::string_view ids) {
    consumables = rt::Split(ids, ';');
}
bool GoogleIAPManager::IsConsumable(std::string_view sku) const {
    return std::ranges::count(consumables, sku) > 0;
}

void GoogleIAPManager::QueryInventoryInApp() {
    // The answers are ignored: nothing reaches `IAPResult` from here.
    rt::Billing::Owned([](const rt::ServiceAnswer&) {});
}

void GoogleIAPManager::QueryPurchasesInApp() {
    rt::Billing::Owned(ToListener([owned = 0](IAPResult& receiver, const rt::ServiceAnswer& answer) mutable {
        // Any other answer ends the list. "none" is told only if no purchase was passed on; those
        // that failed the signature check do not count.
        if (answer.result != "owned")
            return owned == 0 ? receiver.QueryPurchasesedResult("Successed;none") : void();
        if (!IsGenuine(answer)) return;
        ++owned;
        receiver.QueryPurchasesedResult("Successed;" + PurchaseFields(answer));
    }));
}

void GoogleIAPManager::QuerySkuDetail(std::string_view sku) {
    rt::Billing::Details(
        sku,
        ToListener([products = std::string()](IAPResult& receiver, const rt::ServiceAnswer& answer) mutable {
            // Products pile up until the closing answer, so the receiver gets one text for the
            // whole request.
            if (answer.result == "product")
                products += ";" + ProductField(answer);
            else
                receiver.GetSkuDetails(answer.result == "done" ? "Successed" + products : "Failed");
        }));
}

void GoogleIAPManager::Buy(std::string_view buykey, std::string_view offerToken) {
    // A payment that waits, as one made at a counter, is told twice: its receipt changes when it is paid.
    const auto take = [told = std::set<std::string>()](IAPResult& receiver,
                                                       const rt::ServiceAnswer& answer) mutable {
        const bool isPaid = answer.result == "paid" && IsGenuine(answer);
        // A paid receipt is told unless the same one was told before. A failure is told only if
        // nothing was, so it can't follow a success.
        if (isPaid ? !told.insert(answer.Text("data")).second : !told.empty()) return;
        if (isPaid) return receiver.GooglePayResultMessgae("Success;" + PurchaseFields(answer));
        // Marks the failure as told. Later failures are then silent, but a receipt that is paid
        // after all still gets through.
        told.insert("");
        receiver.GooglePayResultMessgae("Failed;" +
                                        (answer.result == "paid" ? "bad signature" : answer.Text("text")));
    };
    rt::Billing::Pay(buykey, offerToken, ToListener(take));
}

void GoogleIAPManager::ConsumOrders(std::string_view token) {
    rt::Billing::Consume(token, {});
}
