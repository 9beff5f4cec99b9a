/*
 * Reads the career's texts and the commentary lines with their conditions. Conditions must be read
 * first, because ReadPlotStrings looks them up and keeps pointers to them.
 */
#include "game/gamedata/career/Plot.h"

namespace PZ::GameData {

using Common::Util::TableFile;
using Common::Util::TableRow;

std::unordered_map<std::string, String> ReadStrings(const std::string& file) {
    std::unordered_map<std::string, String> strings;
    for (const TableRow row : TableFile(file)) {
        const auto [added, isNew] = strings.try_emplace(row.Text(0));
        if (!isNew) continue;   // the first row with an id answers for it
        String& string = added->second;
        string.Id = row.Text(0);
        for (int language = 0; language < LanguageCount; ++language)
            string.Contents[language] = row.Text(1 + language);
    }
    return strings;
}

PlotConditions ReadPlotConditions(const std::string& file) {
    PlotConditions conditions;
    for (const TableRow row : TableFile(file)) {
        const auto id = NeedEnum<PlotConditionId>(row, 0);
        // Both weights are read whatever the weight type is.
        const PlotCondition condition{id, row.Float(1), row.Float(2), NeedEnum<PlotWeightType>(row, 3)};
        if (!conditions.emplace(id, condition).second) row.Fail(0, "stands here twice");
    }
    return conditions;
}

PlotStrings ReadPlotStrings(const std::string& file, const PlotConditions& conditions) {
    PlotStrings strings;
    for (const TableRow row : TableFile(file)) {
        PlotString string;
        string.Id = row.Text(0);
        string.Type = NeedEnum<PlotStringType>(row, 1);
        for (int place = 0; place < PlotStringConditionCount; ++place) {
            // Condition and parameter stand side by side: place 0 uses columns 2 and 3, place 4
            // uses 10 and 11. An empty place is skipped without moving the later ones up.
            const int column = 2 + 2 * place;
            if (row.Text(column).empty()) continue;
            const auto found = conditions.find(NeedEnum<PlotConditionId>(row, column));
            if (found == conditions.end()) row.Fail(column, "has no weight in plot_condition.csv");
            // Points at the map's own node, which stays where it is when other conditions are
            // added. Erasing the condition would leave the pointer dangling.
            string.Conditions[place] = &found->second;
            string.Params[place] = row.Float(column + 1);
        }
        // Lines are grouped by type and keep the table's order within their group.
        strings[string.Type].push_back(std::move(string));
    }
    return strings;
}

}   // namespace PZ::GameData
