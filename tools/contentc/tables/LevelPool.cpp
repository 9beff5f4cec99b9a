#include "tools/contentc/tables/LevelPool.h"

#include <algorithm>

#include "runtime/core/Error.h"
#include "runtime/core/Text.h"

namespace content {
namespace {

constexpr const char* list = "assets/situations/levels.csv";

/// Cutscenes, and penalties that the player saves: those need tables of their own.
bool IsForAnyScene(int id) {
    return id > 0 && (id < 31000 || id > 31999);
}

}   // namespace

LevelPool::LevelPool(Job& job) {
    if (job.Exists(list)) {
        auto lines = rt::Split(job.Read(list), '\n');
        lines.erase(lines.begin());
        for (const std::string& line : lines) {
            const auto cells = rt::Split(line, ',');
            if (cells.size() >= 2 && IsForAnyScene(rt::ToInt(cells[0])))
                entries.push_back({rt::ToInt(cells[0]), cells[1]});
        }
    }
    if (entries.empty()) entries.push_back({11000, "open"});
}

int LevelPool::Take(std::string_view kind) {
    const auto find = [&](auto fits) {
        return std::find_if(entries.begin(), entries.end(),
                            [&](const Entry& entry) { return !entry.taken && fits(entry); });
    };
    auto entry = find([&](const Entry& level) { return level.situation.find(kind) != std::string::npos; });
    if (entry == entries.end()) entry = find([](const Entry&) { return true; });
    if (entry == entries.end()) {
        ++repeated;
        return entries[nextRepeated++ % entries.size()].id;
    }
    entry->taken = true;
    return entry->id;
}

}   // namespace content
