#pragma once

#include <cstdint>

namespace PZ::Utils {

/// A moment in the save at which a wait of at most `longest` seconds ends. One that lies farther ahead was
/// noted by a clock that was wrong, and reads as 0: long past. All in seconds since 1970.
constexpr int CredibleDeadline(int stored, int64_t now, int64_t longest) {
    return stored > now + longest ? 0 : stored;
}

}   // namespace PZ::Utils
