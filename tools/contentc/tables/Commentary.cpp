/*
 * Turns the spoken lines of a match into two tables: one row a line with its conditions, and one
 * weight for each condition that some line uses. Both come from one pass, because the second table
 * is built from the set gathered while the first is written. The texts themselves go into `texts`
 * under the id that the row carries.
 */
#include <nlohmann/json.hpp>
#include <set>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"
#include "tools/contentc/tables/Tables.h"

namespace content {
namespace {

constexpr const char* commentarySource = "assets/world/commentary.json";
constexpr size_t conditionsOfALine = 5;

}   // namespace

CsvTexts WriteCommentary(Job& job, Texts& texts) {
    using nlohmann::json;
    CsvText lines("gamedata/B/plot_strings.csv",
                  "Id,Type,Condition1,n1,Condition2,n2,Condition3,n3,Condition4,n4,Condition5,n5");
    CsvText conditions("gamedata/B/plot_condition.csv", "Condition,WeightBase,WeightAdditional,WeightType");
    std::set<std::string> used;
    try {
        const json all = json::parse(job.Read(commentarySource));
        int number = 0;
        for (const json& line : all.at("lines")) {
            // The number counts through all kinds, so inserting a line changes the ids of those
            // after it.
            const std::string kind = line.at(0), text = line.at(2),
                              id = rt::Format("Plot_{0}_{1}", kind, ++number);
            texts.Add(id, text);
            std::vector<std::string> cells;
            for (const std::string& word : rt::Split(line.at(1).get<std::string>(), ' ')) {
                float n;
                if (rt::TryParse(word, n)) {
                    if (cells.empty())
                        throw rt::DataError(commentarySource, text + ": a number without a condition");
                    // A number belongs to the condition before it: "a 3 b" becomes the cells a, 3,
                    // b and an empty one.
                    cells.back() = word;
                    continue;
                }
                used.insert(word);
                cells.insert(cells.end(), {word, ""});
            }
            // This has to come before `resize`, which would silently cut off the surplus.
            if (cells.size() > 2 * conditionsOfALine)
                throw rt::DataError(commentarySource, text + ": more than five conditions");
            cells.resize(2 * conditionsOfALine);
            // Text with "{1}" needs a number in cell 3, beside the second condition.
            for (size_t slot = 0; slot < conditionsOfALine; ++slot)
                if (text.find("{" + std::to_string(slot) + "}") != text.npos && cells[2 * slot + 1].empty())
                    throw rt::DataError(commentarySource, text + ": that condition measures nothing");
            lines.Start();
            lines.AddAll({id, kind});
            lines.AddAll(cells);
            lines.End();
        }
        const json& weights = all.at("weights");
        // The set yields sorted rows without duplicates. "usual" is read even for a condition with
        // a weight of its own, so it must exist.
        for (const std::string& condition : used)
            conditions.Row(condition, weights.value(condition, weights.at("usual").get<int>()), 0,
                           "Variable");
    } catch (const json::exception& error) {
        throw rt::DataError(commentarySource, error.what());
    }
    return {lines, conditions};
}

}   // namespace content
