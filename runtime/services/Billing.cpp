#include "runtime/services/Billing.h"

namespace rt {

void Billing::Details(std::string_view ids, ServiceReply reply) {
    ServiceScript::Ask("billing.details", ids, std::move(reply));
}
void Billing::Owned(ServiceReply reply) {
    ServiceScript::Ask("billing.owned", {}, std::move(reply));
}
void Billing::Pay(std::string_view id, std::string_view /*offer*/, ServiceReply reply) {
    ServiceScript::Ask("billing.pay", id, std::move(reply));
}
/// The token proves a payment: it stays out of the record.
void Billing::Consume(std::string_view /*token*/, ServiceReply reply) {
    ServiceScript::Ask("billing.consume", {}, std::move(reply));
}

}   // namespace rt
