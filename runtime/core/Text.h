#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace rt {

// Texts are UTF-8. Lengths, limits and indexes count UTF-16 units, as the server and the text tables do.

bool IsValidUtf8(std::string_view text);
/// Broken parts become U+FFFD. Everything that enters a message goes through this.
std::string ValidUtf8(std::string_view text);
std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);
std::u32string ToCodepoints(std::string_view text);
std::string ToUtf8(std::u32string_view text);
int TextLength(std::string_view text);
/// At most so many units; never splits a pair.
std::string CutText(std::string_view text, int units);
/// What somebody has typed, as others may see it: one line of at most so many units, without control
/// characters and marks that turn the writing direction. Empty when nothing of it would show.
std::string CleanText(std::string_view typed, int units);
std::string ToUpper(std::string_view text);   // not by language
std::string ToLower(std::string_view text);
std::string_view Trim(std::string_view text);
std::vector<std::string> Split(std::string_view text, char separator);   // "" gives one empty part
std::string Replace(std::string_view text, std::string_view from, std::string_view to);

// Numbers, whatever the device's language.

/// Seven digits: 2.51, 0.3333333, 1E-05, 1E+07.
std::string ToText(float value);
std::string ToText(double value);   // 15 digits
std::string ToText(int64_t value);
inline std::string ToText(int value) {
    return ToText(int64_t(value));
}
/// Blanks around and one sign are allowed; anything else, also "4.0" and out of range, is false and 0.
[[nodiscard]] bool TryParse(std::string_view text, int& value);
[[nodiscard]] bool TryParse(std::string_view text, int64_t& value);
/// "." only.
[[nodiscard]] bool TryParse(std::string_view text, float& value);
[[nodiscard]] bool TryParse(std::string_view text, double& value);
int ToInt(std::string_view text);   // 0 when it is none
/// Also takes "," between groups of digits; throws `rt::Error` on a bad text.
float ParseFloat(std::string_view text);
/// Exact halves go to the even neighbour. Not-a-number gives 0, too large ones the nearest possible.
int RoundToInt(float value);
int ToIntClamped(double value);   // towards zero, same care

// Order of names.

/// "fr", "zh-Hans"; unknown or empty = the device's.
void SetSortLanguage(std::string_view tag);
/// As the player's language sorts, ignoring case. Below, at or above 0.
int CompareNames(std::string_view a, std::string_view b);
/// "_", digits, letters; case decides last. For dumps of keys.
int CompareKeys(std::string_view a, std::string_view b);

/// `yyyy MM dd HH hh mm ss`, MMM and MMMM in English; others as they are. Seconds since 1970 of the clock to
/// show.
std::string FormatDate(std::string_view pattern, int64_t seconds);

/// Unicode pattern that ignores case, with `\b` and `\W`. A broken pattern throws `rt::Error`.
class Regex {
public:
    explicit Regex(std::string_view pattern);
    Regex(Regex&& other) noexcept;
    Regex& operator=(Regex&& other) noexcept;
    ~Regex();

    struct Match {
        size_t begin, end;   // bytes
        std::vector<std::string> groups;
    };
    bool Matches(std::string_view text) const;   // anywhere
    std::vector<Match> All(std::string_view text) const;
    std::string Replace(std::string_view text, std::string_view with) const;

private:
    void* code = nullptr;
};

}   // namespace rt
