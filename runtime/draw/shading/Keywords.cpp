/*
 * Turns each keyword text into one bit of a 64-bit set. The list behind the bits is shared, so a
 * bit means the same keyword in each set.
 */
#include "runtime/draw/shading/Keywords.h"

#include <algorithm>

#include "runtime/core/Error.h"

namespace rt {

static std::vector<std::string> knownKeywords;   // only grows, like the names of shader values

static uint64_t KeywordBit(std::string_view keyword) {
    const auto place = static_cast<size_t>(std::ranges::find(knownKeywords, keyword) - knownKeywords.begin());
    // A shift by 64 would be undefined, so a 65th keyword must stop here. `Has` and switching off
    // also add an unknown keyword.
    RT_ASSERT(place < 64);
    if (place == knownKeywords.size()) knownKeywords.emplace_back(keyword);
    return uint64_t{1} << place;
}

const std::vector<std::string>& Keywords::Known() {
    return knownKeywords;
}

void Keywords::Set(std::string_view keyword, bool on) {
    bits = on ? bits | KeywordBit(keyword) : bits & ~KeywordBit(keyword);
}

bool Keywords::Has(std::string_view keyword) const {
    return bits & KeywordBit(keyword);
}

}   // namespace rt
