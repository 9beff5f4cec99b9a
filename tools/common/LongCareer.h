/*
 * Rewrites three tables in the content's own folder so that the career runs for `seasons` seasons:
 * rows before the second season stay, its own rows are repeated with shifted ids, and later rows
 * are dropped.
 */
#pragma once

#include <string>
#include <vector>

#include "runtime/core/Text.h"
#include "tools/common/OwnContent.h"

/// The second season over and over. Its scenes have ids 21 to 40.
inline void LengthenCareer(const OwnContent& content, int seasons) {
    const auto repeat = [&](const char* table, int first, int length, size_t seasonColumn) {
        const std::string path = std::string("Assets/GameData/excels/gamedata/B/") + table;
        std::string text;
        std::vector<std::vector<std::string>> model;
        for (const std::string& line : rt::Split(content.Read(path), '\n')) {
            const int id = rt::ToInt(line.substr(0, line.find(',')));
            if (line.empty() || id >= first + length) continue;
            id < first ? void(text += line + "\n") : model.push_back(rt::Split(line, ','));
        }
        for (int season = 2; season <= seasons; ++season)
            for (std::vector<std::string> cells : model) {
                // Season 2 keeps its ids. With 20 scenes a season, scene 21 becomes 41 in season 3
                // and 61 in season 4, so the blocks follow one another without overlap.
                cells[0] = std::to_string(rt::ToInt(cells[0]) + (season - 2) * length);
                if (seasonColumn) cells[seasonColumn] = std::to_string(season);
                for (const std::string& cell : cells) text += cell + ",";
                text.back() = '\n';
            }
        content.Replace(path, text);
    };
    repeat("seasons.csv", 2, 1, 0);
    repeat("scenes.csv", 21, 20, 2);
    repeat("levels.csv", 21, 20, 0);
}
