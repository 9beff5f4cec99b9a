#pragma once

#include <map>
#include <string>
#include <string_view>

namespace content {

using Attributes = std::map<std::string, std::string, std::less<>>;

/// One element in a text of SVG, found by its name.
struct Element {
    Attributes attributes;
    std::string inside;   // what stands between its tags
    size_t begin = 0;     // of the whole element in the text
    size_t end = 0;
    bool isFound = false;

    std::string Text(std::string_view name, std::string_view missing = {}) const;
    float Number(std::string_view name, float missing = 0) const;
};

/// The next `<name ...>` from a place on, with everything up to its own end tag.
Element FindElement(std::string_view text, std::string_view name, size_t from = 0);

/// Replaces our own marks by plain SVG. A picture is drawn by hand where a hand is needed; what follows a
/// rule is one line:
///
/// - `<crowd from="0" to="1242" top="767" rise="-.14" rows="11" small="11" large="16" inks="#D33528"/>`
/// - `<grain id="print" cut=".9"/>`, a filter: specks where the ink is missing
/// - `<plate ink="#FFC01E" width="540" height="164" drop="16"/>`
/// - `<crest outline="shield" division="slash" charge="light" field="#FFF6E4" second="#EE3F24"/>`
/// - `<kit shirt="#FFF6E4" second="#EE3F24" pattern="slash" trim="#1B1A3A" shorts="#1B1A3A"/>`
///
/// `shapes` holds the outlines of crests and kits by id. `scale`: pixels for each unit; a coarse picture has
/// coarse specks.
std::string ExpandMarks(std::string text, const std::map<std::string, std::string>& shapes, float scale = 1);

}   // namespace content
