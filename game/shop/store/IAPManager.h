#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/Singleton.h"
#include "game/shop/store/GoogleIAPManager.h"
#include "runtime/core/Delegate.h"

/// Prices and payments. It grants nothing: who buys delivers, through `Purchase`. A payment has no time
/// limit.
class IAPManager : public Common::Singleton<IAPManager> {
public:
    using Ids = std::vector<std::string>;
    using OrderAction = rt::Delegate<std::string, std::string>;   // product, receipt

    static constexpr const char* INAPP = "inapp";
    static constexpr const char* SUBS = "subs";

    /// `unconsumed` hears of every purchase that a query finds.
    void Init(const Ids& inAppSkus, const Ids& subsSkus, const Ids& consumables, OrderAction unconsumed,
              rt::Delegate<> initSuccess, rt::Delegate<> initFailed);
    static std::string GetListString(const Ids& ids);

    void QuerySkuDetail(std::string_view sku);
    void QuerySkuDetail(const Ids& skus);
    void QueryInventoryInApp();
    std::string GetLocalPriceByProductID(std::string_view productID) const;   // may be empty

    /// `success` waits for this product, however late and often it comes: first as not paid yet, perhaps. It
    /// also hears of a product that nobody waits for, so compare `sku`. `failed` belongs to the newest
    /// purchase.
    void Buy(const std::string& productId, rt::Delegate<BuyResultInfo> success,
             rt::Delegate<std::string> failed, std::string_view offerToken = {});
    void PayResult(const std::vector<std::string>& fields);

    /// Asks for purchases that are paid and not consumed. `action` hears of the first only.
    void CheckUnconsumedOrder(OrderAction action = {});
    void OnUnconsumedOrder(const std::string& iap, const std::string& order);
    /// The store may sell it again.
    void ConsumeOrder(std::string_view token, bool isPurchase);

    // After a delivery
    static void SendIAPData(std::string_view s);
    static void SendIAPDataToAdjust(std::string_view info);

    bool Inited = false;          // the store has answered; only then is anything sold
    bool CanDiscountVIP = true;   // the subscription has a free trial
    std::string VIPOfferToken;

private:
    friend class IAPResult;

    std::map<std::string, std::string, std::less<>> allProducts;   // prices
    std::map<std::string, rt::Delegate<BuyResultInfo>> paySuccess;
    rt::Delegate<std::string> payFailed;
    std::string newestProduct;
    OrderAction unconsumedAction, consumeAction;
    rt::Delegate<> getProductInfoSuccess, getProductInfoFailed;   // each runs once
    rt::Ref<rt::Object> IAPListenerObj;
};
