#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace rt {

/// Which way the letters of a text run. Texts are stored as one reads them, also Arabic and Persian ones;
/// only lines that are broken already are put in the order in which they stand.
struct Direction {
    Direction() = default;
    /// `fromRight`: that of a language whose lines begin there. Texts without Arabic letters never run so,
    /// texts of nothing else always do; an Arabic name among other words is turned by itself.
    Direction(std::u16string_view text, bool fromRight);
    /// Of what somebody has typed, in whatever language: most of its letters tell.
    static Direction OfTyped(std::u16string_view text);

    bool RunsLeft(int letter) const { return !levels.empty() && levels[letter] % 2 == 1; }
    /// The letters from `first` up to `end` as they stand in a line, from left to right.
    std::vector<int> FromLeft(int first, int end) const;

    bool fromRight = false;        // where its lines begin
    std::vector<uint8_t> levels;   // of each letter, odd: it runs left. Empty: all run right
};

}   // namespace rt
