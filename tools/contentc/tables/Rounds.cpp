/*
 * Expands rows with a number range into one row a number, found by a regular expression.
 */
#include "tools/contentc/tables/Rounds.h"

#include <regex>

#include "runtime/core/Text.h"

namespace content {

std::string RepeatRounds(const std::string& table) {
    if (table.find("..") == std::string::npos) return table;
    const std::regex withRange(R"((|.*,)(\d{1,4})\.\.(\d{1,4})(?:/([1-9]\d?))?(|,.*))");
    std::string rows;
    for (const std::string& row : rt::Split(table, '\n')) {
        std::smatch parts;
        // Rows without a range are copied, but empty lines are dropped.
        if (!std::regex_match(row, parts, withRange)) {
            if (!row.empty()) rows += row + '\n';
            continue;
        }
        const int last = std::stoi(parts[3]), step = parts[4].matched ? std::stoi(parts[4]) : 1;
        // "2..10/4" gives 2, 6 and 10. The pattern admits no step of 0, which would never end; a
        // range that runs backwards gives no rows.
        for (int round = std::stoi(parts[2]); round <= last; round += step)
            rows += parts.str(1) + std::to_string(round) + parts.str(5) + '\n';
    }
    return rows;
}

}   // namespace content
