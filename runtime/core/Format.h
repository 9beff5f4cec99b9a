#pragma once

#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

namespace rt {

/// One value for a text with places like `{0}`, `{0:F2}`, `{0:D3}` or `{0:N2}`.
/// Borrows text: it lives as long as the call it is written in.
class FormatValue {
public:
    enum class Kind { Integer, Float, Double, Text };

    FormatValue(bool value) : kind(Kind::Text), text(value ? "True" : "False") {}
    FormatValue(const char* value) : kind(Kind::Text), text(value ? value : "") {}
    FormatValue(std::string_view value) : kind(Kind::Text), text(value) {}
    FormatValue(const std::string& value) : kind(Kind::Text), text(value) {}
    FormatValue(float value) : kind(Kind::Float), real(value) {}
    FormatValue(double value) : kind(Kind::Double), real(value) {}
    template <class T>
    requires(std::is_integral_v<T> || std::is_enum_v<T>) FormatValue(T value)
        : kind(Kind::Integer), integer(static_cast<int64_t>(value)) {}

    Kind kind;
    int64_t integer = 0;
    double real = 0;
    std::string_view text;
};

/// Fills the places. A bad placeholder leaves the text as it is and never fails.
std::string FormatList(std::string_view text, std::span<const FormatValue> values);
inline std::string FormatList(std::string_view text, std::initializer_list<FormatValue> values) {
    return FormatList(text, std::span(values.begin(), values.size()));
}

template <class... Values>
std::string Format(std::string_view text, const Values&... values) {
    return FormatList(text, {FormatValue(values)...});
}

}   // namespace rt
