/*
 * Splits the level list into those tied to a match and those free for events, and keeps the
 * situation of each id for lookups.
 */
#include "tools/contentc/tables/LevelPool.h"

#include <algorithm>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"

namespace content {

LevelPool::LevelPool(Job& job) {
    for (const ListedLevel& level : ReadLevelList(job)) {
        // Match 0 means free. Ids of zero or less are never handed out, but their situations can
        // still be looked up.
        if (level.id > 0) (level.match ? career : free).push_back(level);
        situations[level.id] = level.situation;
    }
}

std::vector<int> LevelPool::OfMatch(int match) const {
    std::vector<int> ids;
    for (const ListedLevel& level : career)
        if (level.match == match) ids.push_back(level.id);
    return ids;
}

int LevelPool::Take(std::string_view kind) {
    if (free.empty()) throw rt::DataError(ListedLevel::File, "the events need more levels without a match");
    auto level = std::ranges::find_if(
        free, [kind](const ListedLevel& one) { return one.situation.find(kind) != std::string::npos; });
    // Without a fitting level the first free one serves.
    if (level == free.end()) level = free.begin();
    const int id = level->id;
    free.erase(level);
    return id;
}

// Call this before `Take`, which might otherwise hand out the same level first and make this
// throw.
int LevelPool::Reserve(int id, const std::string& file) {
    if (std::erase_if(free, [id](const ListedLevel& one) { return one.id == id; }) == 0)
        throw rt::DataError(file, rt::Format("level {0} is named twice, or none of the free ones of {1}", id,
                                             ListedLevel::File));
    return id;
}

}   // namespace content
