/*
 * Turns numbers into text and back with `to_chars` and `from_chars`, which know no locale, so the
 * point stays a point on any device. The `TryParse` overloads share `Parse`, which takes the whole
 * text or nothing; `ToInt` and `ParseFloat` differ in how they answer a bad text. Rounding ends in
 * `ToIntClamped`, which keeps the result within an int.
 */
#include <charconv>
#include <cmath>
#include <limits>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"

namespace {

template <class Number>
std::string RealToText(Number value, int digits) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    // Covers negative zero as well, which would come out as "-0".
    if (value == 0) return "0";
    char text[64];
    const auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::general, digits);
    for (char* letter = text; letter != end.ptr; ++letter)
        if (*letter == 'e') *letter = 'E';
    return {text, end.ptr};
}

template <class Number, class... Form>
bool Parse(std::string_view text, Number& value, Form... form) {
    // Set first, so that each failure below leaves 0.
    value = 0;
    text = rt::Trim(text);
    // `from_chars` takes no "+", so it is removed here; "+-5" must then be refused, or it would
    // read as -5.
    if (text.starts_with('+')) {
        text.remove_prefix(1);
        if (text.starts_with('-')) return false;
    }
    Number read = 0;
    const char* end = text.data() + text.size();
    const auto result = std::from_chars(text.data(), end, read, form...);
    if (result.ec != std::errc() || result.ptr != end) return false;
    if constexpr (std::is_floating_point_v<Number>)
        if (!std::isfinite(read)) return false;   // "inf" and "nan" are words, not numbers
    value = read;
    return true;
}

}   // namespace

namespace rt {

std::string ToText(float value) {
    return RealToText(value, 7);
}
std::string ToText(double value) {
    return RealToText(value, 15);
}
std::string ToText(int64_t value) {
    return std::to_string(value);
}

bool TryParse(std::string_view text, int& value) {
    return Parse(text, value);
}
bool TryParse(std::string_view text, int64_t& value) {
    return Parse(text, value);
}
bool TryParse(std::string_view text, float& value) {
    return Parse(text, value, std::chars_format::general);
}
bool TryParse(std::string_view text, double& value) {
    return Parse(text, value, std::chars_format::general);
}

int ToInt(std::string_view text) {
    int value = 0;
    return TryParse(text, value) ? value : 0;
}

float ParseFloat(std::string_view text) {
    std::string plain;
    bool whole = true;   // groups belong to the part before the point
    for (const char letter : text) {
        if (letter == '.' || letter == 'e' || letter == 'E') whole = false;
        // A comma is dropped only right behind a digit and before the point or exponent. "1,234.5"
        // is read as 1234.5; in "1.5,0" the comma stays and the parse fails.
        const bool group =
            letter == ',' && whole && !plain.empty() && plain.back() >= '0' && plain.back() <= '9';
        if (!group) plain += letter;
    }
    float value = 0;
    if (!TryParse(plain, value)) throw Error(Format("\"{0}\" is not a number", text));
    return value;
}

int RoundToInt(float value) {
    // In the default rounding mode 2.5 gives 2 and 3.5 gives 4.
    return ToIntClamped(std::nearbyint(static_cast<double>(value)));
}

int ToIntClamped(double value) {
    using Limits = std::numeric_limits<int>;
    // Not-a-number passes both comparisons below, and casting it or a value out of range is
    // undefined, so these tests come before the cast.
    if (std::isnan(value)) return 0;
    if (value >= Limits::max()) return Limits::max();
    if (value <= Limits::min()) return Limits::min();
    return static_cast<int>(value);
}

}   // namespace rt
