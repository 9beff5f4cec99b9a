/*
 * Reads integers and decimals from text with `from_chars`, so the system's locale has no say.
 * ReadNumber demands that the whole trimmed text is a number and otherwise sets the result to 0.
 * The callers differ in what they make of a failure: TryParse reports it, IntUS::Parse passes the
 * 0 on, and the Parse functions for float and double throw.
 */
#include "game/foundation/Numbers.h"

#include <charconv>
#include <string>

#include "runtime/core/Error.h"

namespace Common {
namespace {

/// Without the blanks around it and without a plus sign, which `from_chars` does not know.
std::string_view Trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\n\v\f\r";
    const size_t first = text.find_first_not_of(blanks);
    if (first == text.npos) return {};
    text = text.substr(first, text.find_last_not_of(blanks) - first + 1);
    // "+5" loses its sign; "+-5" keeps it and so fails instead of turning into -5.
    const bool plus = text.size() > 1 && text[0] == '+' && text[1] != '-';
    return plus ? text.substr(1) : text;
}

template <class Number>
bool ReadNumber(std::string_view text, Number& result) {
    text = Trimmed(text);
    Number read{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), read);
    const bool good = error == std::errc() && end == text.data() + text.size();
    result = good ? read : Number{};
    return good;
}

/// `from_chars` also knows "inf" and "nan", which no table means.
template <class Real>
bool ReadReal(std::string_view text, Real& result) {
    result = 0;
    return text.find_first_of("nN") == text.npos && ReadNumber(text, result);
}

template <class Real>
Real ReadGrouped(std::string_view text) {
    std::string digits(text);
    // "1,234.5" gives 1234.5 here, while TryParse, which keeps the comma, refuses it.
    std::erase(digits, ',');
    Real result;
    if (!ReadReal(digits, result)) throw rt::Error("not a number: '" + std::string(text) + "'");
    return result;
}

}   // namespace

int IntUS::Parse(std::string_view text) {
    int result;
    // The answer can be ignored, since a failed read has set the result to 0.
    TryParse(text, result);
    return result;
}

bool IntUS::TryParse(std::string_view text, int& result) {
    return ReadNumber(text, result);
}

float FloatUS::Parse(std::string_view text) {
    return ReadGrouped<float>(text);
}
bool FloatUS::TryParse(std::string_view text, float& result) {
    return ReadReal(text, result);
}

double DoubleUS::Parse(std::string_view text) {
    return ReadGrouped<double>(text);
}
bool DoubleUS::TryParse(std::string_view text, double& result) {
    return ReadReal(text, result);
}

}   // namespace Common
