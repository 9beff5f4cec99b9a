#pragma once

#include <optional>

#include "game/shop/revenue/AdEarnedLog.h"

namespace Assets::Scripts::Ads {

/// What the service says that one advert has paid.
struct AdValue {
    int64_t micros = 0;
    std::string currency, precision;
};

/// Carries the service's paid events to the main thread and into the accounts.
class AdmobEarnedLog {
public:
    /// Any thread. Other currencies are reported, and counted as dollars.
    void OnEarned(AdFormat formatname, const std::optional<AdValue>& paid, std::string tunnel);

private:
    AdEarnedLog log{"admob_sdk"};
};

}   // namespace Assets::Scripts::Ads
