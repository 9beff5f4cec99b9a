/*
 * Moves each paid event to the main thread, scales its amount by a remote factor and books it in
 * the account.
 */
#include "game/shop/revenue/AdmobEarnedLog.h"

#include <cmath>

#include "game/foundation/MonoHelper.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/revenue/AdEventLog.h"

namespace Assets::Scripts::Ads {

void AdmobEarnedLog::OnEarned(AdFormat formatname, const std::optional<AdValue>& paid, std::string tunnel) {
    if (!paid) return;
    // The task holds its own copies but a bare `this`, so this object must outlive it.
    Common::MonoHelper::AddTaskToMainThread([this, formatname, value = *paid, tunnel = std::move(tunnel)] {
        if (value.currency != "USD")
            AdEventLog::LogEvent("wrong_adrevenue", "currency",
                                 value.currency.empty() ? "null" : value.currency);
        // With a factor of 1.5, 1001 micros become 1502.
        const int64_t micros = std::llround(static_cast<double>(value.micros) * PZ::ABTest::EarnMultiple());
        log.OnEarned(formatname, micros, tunnel, value.precision, "");
    });
}

}   // namespace Assets::Scripts::Ads
