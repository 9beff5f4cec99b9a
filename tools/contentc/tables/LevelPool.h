#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "tools/contentc/levels/LevelList.h"

namespace content {

/// Hands out the ids of `assets/situations/levels.csv`: to the career those that name its matches, to events
/// the free ones, each once. Rows added at the end of that list leave the levels of all others alone.
class LevelPool {
public:
    explicit LevelPool(Job& job);

    /// In the order of play.
    std::vector<int> OfMatch(int match) const;
    /// The next free level whose situation has this word in its name, such as "corner"; else any free one.
    /// Throws `rt::DataError` when none is left.
    int Take(std::string_view kind);
    /// This one, which `file` names. Throws `rt::DataError` when it is taken, or no such level is free.
    int Reserve(int id, const std::string& file);
    const std::string& SituationOf(int id) const { return situations.at(id); }

private:
    std::vector<ListedLevel> career, free;
    std::map<int, std::string> situations;
};

}   // namespace content
