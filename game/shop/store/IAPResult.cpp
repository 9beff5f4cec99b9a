/*
 * Splits the texts of `GoogleIAPManager` into fields and passes them to `IAPManager`. Payments and
 * owned purchases go on to its methods; product details are written straight into its prices and
 * offer token, after which the waiting callback runs. The separators used here must match those
 * with which the texts are built.
 */
#include "game/shop/store/IAPResult.h"

#include <utility>

#include "game/shop/store/IAPManager.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

namespace {

/// The receipt is the fourth field and the last, whatever it holds.
std::vector<std::string> FieldsOfMessage(std::string_view message) {
    std::vector<std::string> fields = rt::Split(message, ';');
    // A receipt may itself contain ";". "Success;a;s;{x;y}" splits into five fields; the last two
    // are joined again to "{x;y}".
    for (size_t place = 4; place < fields.size(); ++place) fields[3] += ";" + fields[place];
    if (fields.size() > 4) fields.resize(4);
    return fields;
}

/// "US$0.99" is shown as "$0.99".
std::string WithoutCurrencyCode(std::string price) {
    const auto isCode = [&](size_t place) {
        const auto isLetter = [](char sign) {
            // Plain ranges keep the bytes of signs such as "€" from counting as letters, whatever
            // the locale.
            return (sign >= 'A' && sign <= 'Z') || (sign >= 'a' && sign <= 'z');
        };
        // The size is tested first. For a price shorter than two characters, `price.size() - 2`
        // below wraps round, and this test stops it from being used as an index.
        return price.size() > 2 && isLetter(price[place]) && isLetter(price[place + 1]);
    };
    if (isCode(0)) price.erase(0, 2);
    if (isCode(price.size() - 2)) price.resize(price.size() - 2);
    return price;
}

}   // namespace

void IAPResult::GooglePayResultMessgae(std::string_view payResult) {
    const auto fields = FieldsOfMessage(payResult);
    rt::Log::Info("[IAPResult] payment: {0} {1}", fields[0],
                  fields[0] == "Success" && fields.size() > 1 ? fields[1] : "");
    IAPManager::Instance().PayResult(fields);
}

void IAPResult::QueryPurchasesedResult(std::string_view payResult) {
    const auto fields = FieldsOfMessage(payResult);
    // "Successed;none" has only two fields and ends here, so `IAPManager` never hears of an empty
    // result.
    if (fields.size() < 4 || fields[1].find("none") != std::string::npos) return;
    rt::Log::Info("[IAPResult] owned: {0}", fields[1]);
    IAPManager::Instance().OnUnconsumedOrder(fields[1], fields[3]);
}

void IAPResult::GetSkuDetails(std::string_view details) {
    IAPManager& store = IAPManager::Instance();
    const auto fields = rt::Split(details, ';');
    rt::Log::Info("[IAPResult] details: {0}", fields[0]);
    // Taking the callback out first lets it call `Init` again without losing the new ones. The
    // success callback stays, so a later query that succeeds still runs it.
    if (fields[0] == "Failed") return std::exchange(store.getProductInfoFailed, {})();
    if (fields[0] != "Successed") return rt::Log::Info("[IAPResult] query error");
    for (size_t place = 1; place < fields.size(); ++place)
        if (const auto halves = rt::Split(fields[place], ':'); halves.size() == 2)
            ReadProduct(halves[0], halves[1]);
    // Runs after all products are read, so the callback can already ask for prices.
    std::exchange(store.getProductInfoSuccess, {})();
}

void IAPResult::ReadProduct(const std::string& id, std::string_view offers) {
    IAPManager& store = IAPManager::Instance();
    for (const std::string& offer : rt::Split(offers, '|')) {
        const auto parts = rt::Split(offer, '#');
        if (parts.size() == 3 && parts[0] == "subscription-weekly-offer") store.VIPOfferToken = parts[1];
        const std::string price = WithoutCurrencyCode(parts.back());
        // The first offer with a price wins. From "subscription-weekly-offer#t#$0.00|$4.99" the
        // token is "t" and the price "$0.00", which `GetLocalPriceByProductID` shows as free.
        if (price.empty()) continue;
        store.allProducts[id] = price;
        break;
    }
    if (id == "subscription_weekly") store.CanDiscountVIP = !store.VIPOfferToken.empty();
}
