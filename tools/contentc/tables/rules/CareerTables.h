#pragma once

#include <algorithm>
#include <vector>

#include "game/gamedata/GameData.h"

namespace content {

/// All career tables of the tree that is tested, as the game reads them.
PZ::GameData::Tables ReadCareerTables();

template <class Record, class Id>
const Record* Find(const std::vector<Record>& records, const Id& id) {
    const auto found =
        std::find_if(records.begin(), records.end(), [&](const Record& record) { return record.Id == id; });
    return found == records.end() ? nullptr : &*found;
}

/// Row of a scene in its table.
inline size_t RowOf(const PZ::GameData::Scene& scene) {
    return static_cast<size_t>(scene.Id) + 1;
}

}   // namespace content
