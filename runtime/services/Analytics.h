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
    static bool IsReady();   // turns true some time after start
    static void Event(std::string_view name, std::span<const EventValue> values = {});
    static void UserProperty(std::string_view name, std::string_view value);
    static void SetUserId(std::string_view id);   // recorded without the id
    /// "known id=..." or "failed", from any thread.
    static void InstallationId(ServiceReply reply);
};

/// Tells from which campaign a player came.
class Attribution {
public:
    static void Start(ServiceReply reply);   // "attributed network= campaign= adgroup= creative= tracker="
    static void Event(std::string_view token, std::span<const EventValue> values = {});
    static void Revenue(std::string_view source, double amount, std::string_view currency);
};

/// Events for the social network and for the video platform.
class SocialEvents {
public:
    static bool IsReady();
    static void Event(std::string_view name, std::span<const EventValue> values = {});
    static void Purchase(double amount, std::string_view currency);
};

}   // namespace rt
