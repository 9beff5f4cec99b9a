/*
 * Measures text in UTF-16 units and cuts it at a width limit, and scrambles texts by XOR with a
 * repeating key. Both work unit by unit, so one emoji is two units here.
 */
#include "game/foundation/data/LimitedText.h"

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"

namespace PZ::Utils {
namespace {

int WidthOf(char16_t unit, StringCheckType type) {
    switch (type) {
        case StringCheckType::ASCII:
            return unit == '?' || unit > 127 ? 2 : 1;   // what ASCII cannot hold shows as "?"
        case StringCheckType::Unicode:
            return unit < 256 ? 1 : 2;
        default:
            // GB and UTF8 share this case.
            return unit < 128 ? 1 : 2;   // one byte or more
    }
}

bool IsFirstHalf(char16_t unit) {
    return unit >= 0xD800 && unit < 0xDC00;
}

}   // namespace

std::string GetLimitedLengthText(std::string_view text, StringCheckType checkType, int characterLimit) {
    if (checkType < StringCheckType::ASCII || checkType > StringCheckType::UTF8) return {};
    const std::u16string units = rt::ToUtf16(text);
    size_t kept = 0;
    for (int width = 0; kept < units.size(); ++kept) {
        width += WidthOf(units[kept], checkType);
        // The unit that would pass the limit is left out; one that lands exactly on it stays.
        if (width > characterLimit) break;
    }
    // With UTF8 and limit 3, "a" and the first half of an emoji fill 1 + 2, the second half no
    // longer fits, and the lone first half is dropped here.
    if (kept > 0 && IsFirstHalf(units[kept - 1])) --kept;
    return rt::ToUtf8(std::u16string_view(units).substr(0, kept));
}

std::u16string SimpleXor(std::u16string_view context, std::u16string_view key) {
    RT_ASSERT(!key.empty());
    std::u16string result(context);
    for (size_t i = 0; i < result.size(); ++i) result[i] ^= key[i % key.size()];
    return result;
}

}   // namespace PZ::Utils
