/*
 * Finds out for each UTF-16 unit of a text whether it runs left, and puts the letters of a broken
 * line in the order in which they stand. The constructor chooses between the full Unicode rules,
 * for texts that begin at the right, and a simpler search for Arabic names in other texts. Both
 * leave levels, which FromLeft later reads line by line.
 */
#include "runtime/text/Direction.h"

#include <unicode/ubidi.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <numeric>

namespace rt {
namespace {

bool IsArabic(char16_t letter) {
    const UCharDirection direction = u_charDirection(letter);
    return direction == U_RIGHT_TO_LEFT_ARABIC || direction == U_RIGHT_TO_LEFT;
}

bool RunsRight(char16_t letter) {
    return u_charDirection(letter) == U_LEFT_TO_RIGHT;
}

/// By the rules of Unicode.
std::vector<uint8_t> LevelsFromRight(std::u16string_view text) {
    // If ICU fails, these stay: everything runs left.
    std::vector<uint8_t> levels(text.size(), 1);
    UErrorCode error = U_ZERO_ERROR;
    UBiDi* const order = ubidi_open();
    ubidi_setPara(order, text.data(), static_cast<int>(text.size()), 1, nullptr, &error);
    if (const UBiDiLevel* found = ubidi_getLevels(order, &error); U_SUCCESS(error))
        std::copy_n(found, levels.size(), levels.begin());
    ubidi_close(order);
    return levels;
}

/// By those rules a score behind an Arabic name would be turned with it.
std::vector<uint8_t> LevelsOfNames(std::u16string_view text) {
    constexpr std::u16string_view between = u" -'\u200C";
    std::vector<uint8_t> levels(text.size(), 0);
    size_t end = text.npos;   // of the name so far
    for (size_t at = 0; at < text.size(); ++at) {
        if (IsArabic(text[at]) || (at == end && u_charType(text[at]) == U_NON_SPACING_MARK)) {
            // Also takes in the blanks since the last Arabic letter. With X and Y for such
            // letters, "X Y 3" gets the levels 1 1 1 0 0.
            std::fill(levels.begin() + std::min(end, at), levels.begin() + at + 1, 1);
            end = at + 1;
        } else if (between.find(text[at]) == between.npos) {
            end = text.npos;
        }
    }
    return levels;
}

}   // namespace

Direction::Direction(std::u16string_view text, bool fromRight) {
    if (std::ranges::none_of(text, IsArabic)) return;
    this->fromRight = fromRight || std::ranges::none_of(text, RunsRight);
    levels = this->fromRight ? LevelsFromRight(text) : LevelsOfNames(text);
}

Direction Direction::OfTyped(std::u16string_view text) {
    // A tie counts as running from the left.
    return {text, std::ranges::count_if(text, IsArabic) > std::ranges::count_if(text, RunsRight)};
}

std::vector<int> Direction::FromLeft(int first, int end) const {
    std::vector<int> letters(end - first);
    if (levels.empty())
        std::iota(letters.begin(), letters.end(), 0);
    else
        ubidi_reorderVisual(levels.data() + first, end - first, letters.data());
    // ICU counts from the start of the line: levels 0 1 1 give 0 2 1, and with first = 5 this
    // becomes 5 7 6.
    for (int& letter : letters) letter += first;
    return letters;
}

}   // namespace rt
