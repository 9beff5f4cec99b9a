/*
 * Turns the rows of Levels.csv into level records, kept in the order of the table. A row counts
 * only when it has at least eight cells and its first and seventh read as numbers.
 */
#include "game/trainmode/TrainModeLevelInfo.h"

#include "game/foundation/data/Csv.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

namespace TrainMode {

std::vector<TrainModeLevelInfo> ReadLevelInfos() {
    // Empty parts are dropped, so "a,,b" gives two names and an empty cell gives none.
    const auto names = [](const std::string& cell) {
        auto parts = rt::Split(cell, ',');
        std::erase(parts, "");
        return parts;
    };
    std::vector<TrainModeLevelInfo> levels;
    for (int line = 1; const auto& row : Common::Util::ReadCsv("Assets/GameData/TrainMode/LevelConfigs/",
                                                               "Levels.csv", true, true)) {
        ++line;
        if (int id = 0, rounds = 0;
            row.size() >= 8 && rt::TryParse(row[0], id) && rt::TryParse(row[6], rounds))
            levels.push_back({id, names(row[1]), names(row[2]), rt::ToLower(row[3]) == "true",
                              rt::ToLower(row[4]) == "true", names(row[5]), rounds, row[7]});
        else
            rt::Log::Warning("Levels.csv, line {0}: no level of the practice", line);
    }
    return levels;
}

}   // namespace TrainMode
