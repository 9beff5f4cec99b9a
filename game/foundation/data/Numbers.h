#pragma once

#include <string_view>

namespace Common {

/// Numbers as tables and remote flags write them: "." is the decimal point on every device.
/// Blanks around a number and one sign before it are allowed.
struct IntUS {
    /// 0 for anything that is not a whole number in range, also for "4.0" and "1,000".
    static int Parse(std::string_view text);
    /// Writes 0 when it fails.
    static bool TryParse(std::string_view text, int& result);
};

struct FloatUS {
    /// Accepts "," between groups of digits; throws `rt::Error` for bad text.
    static float Parse(std::string_view text);
    /// Accepts no groups; writes 0 when it fails.
    static bool TryParse(std::string_view text, float& result);
};

struct DoubleUS {
    static double Parse(std::string_view text);
    static bool TryParse(std::string_view text, double& result);
};

}   // namespace Common
