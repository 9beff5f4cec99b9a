/*
 * Fills numbered places in a text with values. One pass copies plain letters and hands each place
 * to the plain or, when something follows its colon, the styled conversion, which rounds, pads and
 * groups digits as text. A place that cannot be read or styled makes the whole call return the
 * original text, even when earlier places were already filled.
 */
#include "runtime/core/Format.h"

#include <charconv>
#include <cmath>
#include <optional>

#include "runtime/core/Text.h"

namespace {

/// All decimals of a double fit behind so many places once it is large enough to be shown.
constexpr int exactDecimals = 80;

/// Decimal text; exact halves away from zero, while the library rounds them to even.
std::string Fixed(double value, int decimals) {
    // Room for the longest case: 309 digits before the point, a sign, the point and 99 + 80
    // decimals make 490.
    char text[512];
    const auto print = [&](int places) {
        const auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::fixed, places);
        return std::string(text, end.ptr);
    };
    const double scaled = std::fabs(value) * std::pow(10.0, decimals);
    // The product is rounded itself, so it only tells that a half is near; the exact digits below
    // decide. 0.125 with two decimals goes on with a '5' and becomes 0.13, while 2.675 is stored
    // slightly lower, goes on with a '4' and stays 2.67.
    const bool nearHalf = std::fabs(scaled - std::floor(scaled) - 0.5) < 1e-6;
    if (!nearHalf || scaled > 1e15) return print(decimals);

    std::string digits = print(decimals + exactDecimals);
    const size_t cut = digits.size() - exactDecimals;
    const bool up = digits[cut] >= '5';
    digits.resize(cut);
    // Carries the one leftwards through nines. When they run out, a new digit goes in front,
    // behind a minus if there is one: 9.5 without decimals becomes "10", -9.5 becomes "-10".
    for (size_t place = digits.size(); up && place-- > 0;) {
        if (digits[place] == '.') continue;
        if (digits[place] == '-') {
            digits.insert(1, "1");
            break;
        }
        if (digits[place] != '9') {
            ++digits[place];
            break;
        }
        digits[place] = '0';
        if (place == 0) digits.insert(0, "1");
    }
    if (digits.back() == '.') digits.pop_back();
    return digits;
}

// Works from the right, so the places still to come do not shift: "1234567", "1234,567",
// "1,234,567". The sign is no digit; counting it would turn "-123" into "-,123".
void GroupThousands(std::string& number) {
    size_t end = number.find('.');
    if (end == std::string::npos) end = number.size();
    const size_t first = number[0] == '-' ? 1 : 0;
    while (end > first + 3) number.insert(end -= 3, ",");
}

std::string Plain(const rt::FormatValue& value) {
    switch (value.kind) {
        case rt::FormatValue::Kind::Integer:
            return rt::ToText(value.integer);
        case rt::FormatValue::Kind::Float:
            // Narrowing loses nothing, since this kind was widened from a float.
            return rt::ToText(static_cast<float>(value.real));
        case rt::FormatValue::Kind::Double:
            return rt::ToText(value.real);
        case rt::FormatValue::Kind::Text:
            break;
    }
    return std::string(value.text);
}

/// None when the format does not fit the value.
std::optional<std::string> Styled(const rt::FormatValue& value, std::string_view style) {
    using Kind = rt::FormatValue::Kind;
    // Stays -1 when the style is a letter alone: D then pads nothing, F and N show two decimals.
    int digits = -1;
    if (style.size() > 1) {
        const auto end = std::from_chars(style.data() + 1, style.data() + style.size(), digits);
        if (end.ptr != style.data() + style.size() || digits < 0 || digits > 99) return {};
    }
    if (value.kind == Kind::Text) return {};
    const char letter = static_cast<char>(style[0] & ~0x20);
    if (letter == 'D' && value.kind == Kind::Integer) {
        std::string text = rt::ToText(value.integer);
        // Zeros go behind the sign, which does not count as a digit: -5 with D3 gives "-005".
        const size_t sign = text[0] == '-' ? 1 : 0;
        const size_t wanted = static_cast<size_t>(std::max(digits, 0)) + sign;
        if (text.size() < wanted) text.insert(sign, wanted - text.size(), '0');
        return text;
    }
    if (letter != 'F' && letter != 'N') return {};
    if (value.kind != Kind::Integer && !std::isfinite(value.real)) return Plain(value);

    const int decimals = digits < 0 ? 2 : digits;
    std::string text;
    if (value.kind == Kind::Integer) {
        text = rt::ToText(value.integer);   // a double would lose the last digits of large ones
        if (decimals > 0) text.append(1, '.').append(static_cast<size_t>(decimals), '0');
    } else {
        text = Fixed(value.real, decimals);
    }
    // A negative value that rounds to zero loses its sign: -0.001 with F2 gives "0.00".
    if (text[0] == '-' && text.find_first_not_of("-0.") == std::string::npos) text.erase(0, 1);
    if (letter == 'N') GroupThousands(text);
    return text;
}

}   // namespace

std::string rt::FormatList(std::string_view text, std::span<const FormatValue> values) {
    std::string result;
    result.reserve(text.size() + 16);
    for (size_t place = 0; place < text.size(); ++place) {
        const char letter = text[place];
        const bool doubled = place + 1 < text.size() && text[place + 1] == letter;
        if (letter != '{' && letter != '}') {
            result += letter;
            continue;
        }
        if (doubled) {   // "{{" stands for "{"
            result += letter;
            ++place;
            continue;
        }
        const size_t end = text.find('}', place);
        if (letter == '}' || end == std::string_view::npos) return std::string(text);
        const std::string_view inside = text.substr(place + 1, end - place - 1);
        const size_t colon = std::min(inside.find(':'), inside.size());
        size_t number = 0;
        const auto parsed = std::from_chars(inside.data(), inside.data() + colon, number);
        // The number must fill everything before the colon, so "{x}" or "{0 }" is refused, as is
        // an index without a value.
        if (colon == 0 || parsed.ec != std::errc() || parsed.ptr != inside.data() + colon ||
            number >= values.size())
            return std::string(text);

        const FormatValue& value = values[number];
        if (colon + 1 >= inside.size()) {
            result += Plain(value);
        } else if (const auto styled = Styled(value, inside.substr(colon + 1))) {
            result += *styled;
        } else {
            return std::string(text);
        }
        place = end;
    }
    return result;
}
