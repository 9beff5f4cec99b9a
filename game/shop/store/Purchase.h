#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "runtime/scene/Object.h"

/// One purchase from the press to the delivery, as every selling window makes it. The window takes no input
/// until the store answers, or half a minute has passed.
///
/// `deliver` runs exactly once for a payment, also when the window has gone by then: let it hold an
/// `rt::Ref`.
struct Purchase {
    std::string productId;
    std::string offerToken;
    rt::Ref<rt::Object> window;
    rt::Ref<rt::Object> loading;   // shown meanwhile; may be none
    std::function<void()> deliver;
    std::function<void(const std::string& error)> failed = [](const std::string& error) {
        TellFailure(error);
    };

    void Begin() const;

    /// Delivers, unless the save knows this payment already, and saves. The save keeps no token, only a
    /// digest. Consume the order only when this is true: the disk has it. Otherwise it stays owned, and the
    /// next query consumes it.
    [[nodiscard]] static bool DeliverOnce(std::string_view token, const std::function<void()>& deliver);
    /// Empty for a broken receipt, and for one that is not paid yet.
    static std::string TokenOf(std::string_view receipt);

    static void Report(std::string_view productId);
    static void TellSuccess(bool closeOther = false, bool onTop = false);
    static void TellFailure(const std::string& error, bool onTop = false);   // silent for an empty text
    static void RemoveAds();
};
