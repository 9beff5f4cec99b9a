/*
 * Keeps the callbacks of queries and payments and matches them to the answers that `IAPResult`
 * brings. `Init` must come first: it creates the object that receives every answer, then asks for
 * the prices. `Buy` stores its callbacks before it calls the service, and `PayResult` picks the
 * one to run. Reporting of revenue stands apart and uses prices from remote configuration, not
 * those of the store.
 */
#include "game/shop/store/IAPManager.h"

#include <optional>
#include <utility>

#include "game/foundation/log/EventLog.h"
#include "game/net/save/EasySave.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ShopSettings.h"
#include "game/shop/store/IAPResult.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/services/Analytics.h"

using PZ::ABTest;

/// What reports say that a product costs.
static std::optional<int> ReportedCents(std::string_view id) {
    if (id == "no_ads") return ABTest::NoAdsUnitPriceIos();
    if (id == "no_ads_1") return ABTest::NoAdsUnitPriceAndroid();
    if (id == "no_ads_2") return ABTest::NoAds2UnitPriceAndroid();
    if (id == "no_ads_3") return ABTest::NoAds3UnitPriceAndroid();
    if (id == "no_ads_4") return ABTest::NoAds4UnitPriceAndroid();
    if (id == "start_package_1") return ABTest::StartPackage1UnitPrice();
    if (id == "subscription_weekly") return ABTest::SubscriptionWeeklyPriceAndroid();
    // Packs count from 1 and the list from 0: "skip_ticket_2" costs prices[1]. An unknown id has
    // no price, so no revenue is reported for it.
    const std::vector<int> prices = ABTest::SkipTicketUnitPrices();
    for (size_t pack = 0; pack < prices.size(); ++pack)
        if (id == rt::Format("skip_ticket_{0}", pack + 1)) return prices[pack];
    return std::nullopt;
}

void IAPManager::Init(const Ids& inAppSkus, const Ids& subsSkus, const Ids& consumables,
                      OrderAction unconsumed, rt::Delegate<> initSuccess, rt::Delegate<> initFailed) {
    unconsumedAction = std::move(unconsumed);
    getProductInfoSuccess = std::move(initSuccess);
    getProductInfoFailed = std::move(initFailed);
    // A second `Init` reuses the listener. `GoogleIAPManager` finds it by this name and needs the
    // `IAPResult` on it, so both must be there before the query below.
    if (!IAPListenerObj) {
        IAPListenerObj = rt::Object::Create("IAPListener");
        IAPListenerObj->Persist();
        IAPListenerObj->Add<IAPResult>();
    }
    GoogleIAPManager::Instance().Init(GetListString(inAppSkus), GetListString(subsSkus));
    GoogleIAPManager::Instance().SetConsumables(GetListString(consumables));
    rt::Log::Info("--------------------IAP init-------------------");
}

std::string IAPManager::GetListString(const Ids& ids) {
    std::string list;
    // Comparing addresses finds the first element, which gets no separator: "a" and "b" give
    // "a;b".
    for (const std::string& id : ids) list += (&id == ids.data() ? "" : ";") + id;
    return list;
}

void IAPManager::QuerySkuDetail(std::string_view sku) {
    GoogleIAPManager::Instance().QuerySkuDetail(sku);
}

void IAPManager::QuerySkuDetail(const Ids& skus) {
    rt::Log::Info("{0}", GetListString(skus));
    QuerySkuDetail(GetListString(skus));
}

void IAPManager::QueryInventoryInApp() {
    GoogleIAPManager::Instance().QueryInventoryInApp();
}

std::string IAPManager::GetLocalPriceByProductID(std::string_view productID) const {
    const auto found = allProducts.find(productID);
    if (found == allProducts.end()) return "";
    const std::string& price = found->second;
    // Free means at least one 0 and no other digit: "$0.00" is free and "$10.00" is not. A text
    // without any of these digits is shown as it is.
    const bool isFree = price.find('0') != price.npos && price.find_first_of("123456789") == price.npos;
    return isFree ? StringLoader::Instance().GetString("store_free") : price;
}

void IAPManager::Buy(const std::string& productId, rt::Delegate<BuyResultInfo> success,
                     rt::Delegate<std::string> failed, std::string_view offerToken) {
    // The entry is never removed, since one payment may be told more than once. Buying the same
    // product again replaces it.
    paySuccess[productId] = std::move(success);
    payFailed = std::move(failed);
    newestProduct = productId;
    GoogleIAPManager::Instance().Buy(productId, offerToken);
}

void IAPManager::PayResult(const std::vector<std::string>& fields) {
    // The callback is taken out before it runs, so it runs once and may itself start a new
    // purchase. The success callback stays, for a payment that goes through later.
    if (fields.size() >= 2 && fields[0] == "Failed") return std::exchange(payFailed, {})(fields[1]);
    if (fields.size() < 4 || fields[0] != "Success") return;
    const BuyResultInfo info{fields[1], fields[2], fields[3]};
    // A late payment for another product must not take away the newest purchase's failure
    // callback.
    if (info.sku == newestProduct) payFailed = {};
    // A product without a callback goes to that of the newest purchase. If nothing was bought in
    // this run, the message is dropped.
    const auto waiting = paySuccess.find(paySuccess.contains(info.sku) ? info.sku : newestProduct);
    if (waiting == paySuccess.end()) return;
    const auto deliver = waiting->second;   // a copy: it may buy again
    deliver(info);
}

void IAPManager::CheckUnconsumedOrder(OrderAction action) {
    // Without a new action the previous one keeps waiting. A query that finds nothing does not use
    // it up.
    if (action) consumeAction = std::move(action);
    GoogleIAPManager::Instance().QueryPurchasesInApp();
}

void IAPManager::OnUnconsumedOrder(const std::string& iap, const std::string& order) {
    unconsumedAction(iap, order);
    // Taken out before the call, so further purchases of the same query reach only
    // `unconsumedAction`.
    std::exchange(consumeAction, {})(iap, order);
}

void IAPManager::ConsumeOrder(std::string_view token, bool isPurchase) {
    GoogleIAPManager::Instance().ConsumOrders(token);
    if (isPurchase) rt::Log::Info("iap success");
}

// Each channel has its own switch. The social event carries only the name; the analytics event
// also needs a known price.
void IAPManager::SendIAPData(std::string_view s) {
    if (ABTest::IAPSendToAdjust()) SendIAPDataToAdjust(s);
    if (ABTest::IAPSendToFacebook() && rt::SocialEvents::IsReady()) rt::SocialEvents::Event(s);
    if (const auto cents = ReportedCents(s); cents && ABTest::IAPSendToFirebase())
        EventLog::LogEvent(s, "value", *cents);
}

void IAPManager::SendIAPDataToAdjust(std::string_view info) {
    const std::string token = ShopSettings::Get(rt::Format("token.{0}", info));
    const auto cents = ReportedCents(info);
    // All three are needed: a running service, a token in the settings under "token." and the id,
    // and a known price.
    if (!rt::Attribution::IsStarted() || token.empty() || !cents) return;
    const rt::EventValue values[] = {{"revenue", *cents / 100.0}, {"currency", "USD"}};
    rt::Attribution::Event(token, values);
    // Keeps a running total in cents, which grows only when the event was sent: 99 and then 299
    // give 398.
    EasySave::SetInt("purchase", EasySave::GetInt("purchase", 0) + *cents);
}
