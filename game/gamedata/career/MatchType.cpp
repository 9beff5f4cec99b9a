/*
 * Reads a match type from a table cell that holds either its number or its name.
 */
#include "game/gamedata/career/MatchType.h"

#include "game/foundation/data/Numbers.h"

namespace PZ::GameData {

MatchType NeedMatchType(const Common::Util::TableRow& row, int column) {
    // Place 0 stands for -3, so "training" is found at place 3 and becomes 0, just as the number 0
    // does.
    constexpr std::string_view names[] = {"prize_goldenboot", MATCH_TYPES(ENUM_TEXT)};
    constexpr int first = static_cast<int>(MatchType::prize_goldenboot);
    const std::string& text = row.Text(column);
    int number;
    const auto place = Common::IntUS::TryParse(text, number) ? number - first : FindEnum(names, text);
    if (!place || *place < 0 || *place >= static_cast<int>(std::size(names)))
        row.Fail(column, "unknown match type: '" + text + "'");
    return static_cast<MatchType>(first + *place);
}

}   // namespace PZ::GameData
