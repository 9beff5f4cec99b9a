#pragma once

#include <string>
#include <string_view>

#include "runtime/core/Digest.h"

/// A device keeps one secret for all servers, and none of them learns it: each gets one of its own, made with
/// its pin. So whoever runs a server can pass for his players nowhere else.
namespace ServerSecret {

/// 32 hexadecimal digits. `digest` is the device's secret as `rt::Sha256Hex`: an older server has kept only
/// that, and goes on with the same players.
inline std::string For(std::string_view pin, std::string_view digest) {
    return rt::Sha256Hex(std::string(pin).append(digest)).substr(0, 32);
}

}   // namespace ServerSecret
