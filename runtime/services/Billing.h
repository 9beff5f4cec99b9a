#pragma once

#include "runtime/services/Script.h"

namespace rt {

/// The store's payments. Ids are product ids; lists are joined by ";".
class Billing {
public:
    /// One "product id= price=" for each product that the store knows, then "done" or "failed". A free trial
    /// adds "offer= offer-price=". In the script "all price=" stands for every id that was asked.
    static void Details(std::string_view ids, ServiceReply reply);
    /// One "owned id= token= data= signature=" for each purchase that was not consumed, then "done".
    static void Owned(ServiceReply reply);
    /// "paid id= token= data= signature=", "cancelled", "failed text=". `data` is the receipt, as JSON. What
    /// the script leaves out is made here: the id that was asked, a new token, a true signature.
    static void Pay(std::string_view id, std::string_view offer, ServiceReply reply);
    static void Consume(std::string_view token, ServiceReply reply);   // "consumed", "failed"

    /// The public key of the stand-in store, which makes a new pair in each run. Ed25519, as Base64.
    static std::string StoreKey();
    [[nodiscard]] static bool IsSigned(std::string_view data, std::string_view signature,
                                       std::string_view key);
};

}   // namespace rt
