#pragma once

#include <array>
#include <string>

#include "game/foundation/data/TableRow.h"
#include "game/gamedata/TableMap.h"

namespace PZ::GameData {

/// A table of two columns. A key that stands there twice is a fault.
inline TableMap<int, int> ReadPairs(const std::string& file) {
    TableMap<int, int> pairs;
    for (const Common::Util::TableRow row : Common::Util::TableFile(file)) {
        if (pairs.Has(row.NeedInt(0))) row.Fail(0, "stands here twice");
        pairs.Put(row.NeedInt(0), row.NeedInt(1));
    }
    return pairs;
}

/// So many numbers behind each key, from that column on.
template <size_t Count>
TableMap<int, std::array<int, Count>> ReadNumbers(const std::string& file, int column) {
    TableMap<int, std::array<int, Count>> rows;
    for (const Common::Util::TableRow row : Common::Util::TableFile(file)) {
        std::array<int, Count> numbers;
        for (size_t place = 0; place < Count; ++place)
            numbers[place] = row.NeedInt(column + static_cast<int>(place));
        rows.Put(row.NeedInt(0), numbers);
    }
    return rows;
}

}   // namespace PZ::GameData
