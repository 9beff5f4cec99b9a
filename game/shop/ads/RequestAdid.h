#pragma once

#include <string_view>

namespace Common {

/// Tells analytics the device's advertising id. Only for a player who has allowed that.
class RequestAdid {
public:
    static void SendAdid();
    static void OnGetAdid(std::string_view id);
};

}   // namespace Common
