/*
 * Turns a table cell into a place in a list of names: first by comparing the text with each name,
 * then by reading it as a number within the list.
 */
#include "game/gamedata/EnumNames.h"

#include <algorithm>

#include "game/foundation/data/Numbers.h"

namespace PZ::GameData {

std::optional<int> FindEnum(std::span<const std::string_view> names, std::string_view text,
                            LetterCase letters) {
    // Only A to Z are folded, such as 'B' (66) to 'b' (98); other bytes must match exactly.
    const auto same = [letters](char a, char b) {
        const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
        return letters == LetterCase::Exact ? a == b : lower(a) == lower(b);
    };
    for (size_t i = 0; i < names.size(); ++i)
        if (std::equal(text.begin(), text.end(), names[i].begin(), names[i].end(), same))
            return static_cast<int>(i);
    // With three names "2" gives 2, but "3" and "-1" give nothing.
    int number;
    const bool known =
        Common::IntUS::TryParse(text, number) && number >= 0 && number < static_cast<int>(names.size());
    return known ? std::optional(number) : std::nullopt;
}

}   // namespace PZ::GameData
