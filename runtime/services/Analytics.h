#pragma once

#include <cstdint>
#include <span>
#include <variant>

#include "runtime/services/Script.h"

namespace rt {

/// Value of an event: what the services tell apart.
struct EventValue {
    std::string name;
    std::variant<int64_t, double, std::string> value;
};

/// Where events go. All three are recorded to a file instead of being sent; texts must hold no token or id.
class Analytics {
public:
    static void Event(std::string_view name, std::span<const EventValue> values = {});
    static void UserProperty(std::string_view name, std::string_view value);
    /// `type`: "analytics_storage", "ad_storage", "ad_user_data" or "ad_personalization".
    static void SetConsent(std::string_view type, bool isGranted);
    /// "known id=..." or "failed", from any thread.
    static void InstallationId(ServiceReply reply);
};

/// Tells from which campaign a player came.
class Attribution {
public:
    /// "started" once, then perhaps "attributed network= campaign= adgroup= creative= tracker=". Unless
    /// `isAllowed` it follows nobody.
    static void Start(bool isAllowed, ServiceReply reply);
    static bool IsStarted();
    /// Whether partners may get what it learns.
    static void ShareData(bool isInConsentRegion, bool hasConsent);
    static void SetTrackerToken(std::string_view token);   // recorded without the token
    static void DeviceId(ServiceReply reply);              // "known id=" or "failed", from any thread
    static void Event(std::string_view token, std::span<const EventValue> values = {});
    static void Revenue(std::string_view source, double amount, std::string_view currency);
};

/// Events for the social network and for the video platform.
class SocialEvents {
public:
    static void Start();
    static bool IsReady();
    static void Event(std::string_view name, std::span<const EventValue> values = {});
    static void Purchase(double amount, std::string_view currency, std::span<const EventValue> values = {});
};

}   // namespace rt
