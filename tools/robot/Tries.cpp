/*
 * Gathers in one text file the tries that levels have cost over several runs, and ranks the levels
 * by it. NoteTries appends three numbers for each level; TellTries reads them back in the same
 * order, adds up the runs of a level and prints those with the highest mean.
 */
#include "tools/robot/Tries.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <functional>
#include <vector>

#include "runtime/core/Error.h"

namespace robot {

void NoteTries(const std::string& file, const std::map<int, Tries>& tries) {
    std::ofstream lines(file, std::ios::app);
    for (const auto& [level, cost] : tries)
        lines << level << ' ' << cost.lost << ' ' << cost.wonAtOnce << '\n';
}

void TellTries(const std::string& file) {
    constexpr std::size_t shown = 20;
    std::ifstream text(file);
    if (!text) throw rt::Error("cannot read " + file);
    struct Level {
        int id = 0, runs = 0, lost = 0, most = 0;
        double Mean() const { return static_cast<double>(lost) / runs; }
    };
    std::map<int, Level> found;
    for (int id = 0, lost = 0, wonAtOnce = 0; text >> id >> lost >> wonAtOnce;) {
        Level& level = found[id];
        // Two lines of one level with 2 and 5 lost tries give 2 runs, 7 lost and at most 5, so a
        // mean of 3.5.
        level = {id, level.runs + 1, level.lost + lost, std::max(level.most, lost)};
    }
    std::vector<Level> levels;
    for (const auto& [id, level] : found) levels.push_back(level);
    // Levels of equal mean stay in the order of their ids, which the map has given.
    std::ranges::stable_sort(levels, std::greater(), &Level::Mean);
    levels.resize(std::min(levels.size(), shown));
    std::printf("tries: the hardest of %zu levels: tries lost on average, and at most\n", found.size());
    for (const Level& level : levels)
        std::printf("tries: %d %6.1f %4d, in %d runs\n", level.id, level.Mean(), level.most, level.runs);
}

}   // namespace robot
