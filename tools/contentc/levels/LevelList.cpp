#include "tools/contentc/levels/LevelList.h"

#include <set>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"

namespace content {

std::vector<ListedLevel> ReadLevelList(Job& job) {
    std::vector<ListedLevel> levels;
    std::set<int> ids;
    size_t row = 0;
    for (const std::string& line : rt::Split(job.Read(ListedLevel::File), '\n')) {
        if (++row == 1 || line.empty()) continue;
        const std::vector<std::string> cells = rt::Split(line, ',');
        ListedLevel& level = levels.emplace_back();
        if (cells.size() != 4 || !rt::TryParse(cells[0], level.id))
            throw rt::DataError(ListedLevel::File, row, "id");
        if (!ids.insert(level.id).second) throw rt::DataError(ListedLevel::File, row, "id", "stands twice");
        if (!cells[1].empty() && !rt::TryParse(cells[1], level.match))
            throw rt::DataError(ListedLevel::File, row, "match");
        level.situation = cells[2];
        level.variant = cells[3];
    }
    return levels;
}

}   // namespace content
