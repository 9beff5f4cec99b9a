#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/Singleton.h"

/// A payment that has succeeded. Never log the last two.
struct BuyResultInfo {
    std::string sku;
    std::string signture;       // sic
    std::string signtureData;   // sic; the receipt, as JSON
};

/// The bridge to the billing service. Calls return at once; answers reach the `IAPResult` on the object
/// "IAPListener" as texts, on the main thread. It passes on only purchases that the store has signed, and
/// each receipt once. Lists of ids are joined by ";".
class GoogleIAPManager : public Common::Singleton<GoogleIAPManager> {
public:
    void Init(std::string_view inAppSkus, std::string_view subsSkus);
    void SetConsumables(std::string_view consumables);
    bool IsConsumable(std::string_view sku) const;

    void QueryInventoryInApp();
    /// "Successed;ID;SIGNATURE;RECEIPT" for each, or "Successed;none".
    void QueryPurchasesInApp();
    /// "Successed;ID:OFFER|OFFER;..." or "Failed". An offer ends in "#PRICE".
    void QuerySkuDetail(std::string_view sku);
    /// "Success;ID;SIGNATURE;RECEIPT" or "Failed;TEXT"; a player who cancels leaves the text empty.
    void Buy(std::string_view buykey, std::string_view offerToken);
    void ConsumOrders(std::string_view token);   // sic

private:
    std::vector<std::string> consumables;
};
