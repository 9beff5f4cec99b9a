#pragma once

#include <set>
#include <string>
#include <vector>

#include "tools/contentc/frame/Job.h"

namespace content {

/// A row of `assets/situations/levels.csv`, the one place where level ids are made.
struct ListedLevel {
    static constexpr const char* File = "assets/situations/levels.csv";

    int id = 0;
    int match = 0;   // of the career; 0: free for events, or a cutscene
    std::string situation, variant;
};

/// In the order of the file. Throws `rt::DataError`.
std::vector<ListedLevel> ReadLevelList(Job& job);

/// Where the career repeats itself, one sentence each; none when all is well.
std::vector<std::string> Repetitions(const std::vector<ListedLevel>& levels,
                                     const std::set<std::string>& setPieces);

}   // namespace content
