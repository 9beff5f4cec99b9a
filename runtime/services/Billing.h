#pragma once

#include "runtime/services/Script.h"

namespace rt {

/// The store's payments. Ids are product ids; lists are joined by ";".
class Billing {
public:
    /// One "product id= price= currency= micros=" for each product that the store knows, then "done".
    static void Details(std::string_view ids, ServiceReply reply);
    /// One "owned id= token=" for each purchase that was not consumed, then "done".
    static void Owned(ServiceReply reply);
    /// Exactly one answer: "paid id= token=", "cancelled", "failed text=".
    static void Pay(std::string_view id, std::string_view offer, ServiceReply reply);
    static void Consume(std::string_view token, ServiceReply reply);   // "consumed", "failed"
};

}   // namespace rt
