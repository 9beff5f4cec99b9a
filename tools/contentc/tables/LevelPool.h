#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "tools/contentc/frame/Job.h"

namespace content {

/// Hands out level ids from `assets/situations/levels.csv`, each once, to whoever asks for a kind of
/// situation. Rows added at the end of that list leave the levels of all others alone.
class LevelPool {
public:
    explicit LevelPool(Job& job);

    /// The next free level whose situation has this word in its name, such as "corner"; else any free one.
    int Take(std::string_view kind);
    /// How many were handed out a second time, because the list is too short.
    int Repeated() const { return repeated; }

private:
    struct Entry {
        int id;
        std::string situation;
        bool taken = false;
    };
    std::vector<Entry> entries;
    size_t nextRepeated = 0;
    int repeated = 0;
};

}   // namespace content
