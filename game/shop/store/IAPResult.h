#pragma once

#include <string_view>

#include "runtime/scene/Component.h"

/// Reads the messages of `GoogleIAPManager` and hands them to `IAPManager`. One that lacks fields is ignored.
/// It logs products and states, never a receipt.
class IAPResult : public rt::Component {
public:
    void GooglePayResultMessgae(std::string_view payResult);   // sic
    void QueryPurchasesedResult(std::string_view payResult);   // sic
    void GetSkuDetails(std::string_view details);

private:
    static void ReadProduct(const std::string& id, std::string_view offers);
};
