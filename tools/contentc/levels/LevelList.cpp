/*
 * Reads the table of levels into rows and looks for monotony among those of the career.
 * `ReadLevelList` stops at the first bad row, while `Repetitions` collects its findings and throws
 * nothing, so the caller decides what they mean. It also needs the names of the set pieces, which
 * the rows do not tell.
 */
#include "tools/contentc/levels/LevelList.h"

#include <map>

#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Text.h"

namespace content {

std::vector<ListedLevel> ReadLevelList(Job& job) {
    std::vector<ListedLevel> levels;
    std::set<int> ids;
    size_t row = 0;
    for (const std::string& line : rt::Split(job.Read(ListedLevel::File), '\n')) {
        // Counted before the skip, so that an error names the line of the file, header and blank
        // lines included.
        if (++row == 1 || line.empty()) continue;
        const std::vector<std::string> cells = rt::Split(line, ',');
        ListedLevel& level = levels.emplace_back();
        if (cells.size() != 4 || !rt::TryParse(cells[0], level.id))
            throw rt::DataError(ListedLevel::File, row, "id");
        if (!ids.insert(level.id).second) throw rt::DataError(ListedLevel::File, row, "id", "stands twice");
        if (!cells[1].empty() && !rt::TryParse(cells[1], level.match))
            throw rt::DataError(ListedLevel::File, row, "match");
        level.situation = cells[2];
        level.variant = cells[3];
    }
    return levels;
}

std::vector<std::string> Repetitions(const std::vector<ListedLevel>& levels,
                                     const std::set<std::string>& setPieces) {
    constexpr int matchesApart = 8;
    std::vector<std::string> found;
    std::map<std::string, int> lastMatch, sameAs;
    int all = 0, deadBalls = 0;
    for (const ListedLevel& level : levels) {
        // Match 0 is outside of the career and counts neither as a repetition nor in the share of
        // set pieces.
        if (!level.match) continue;
        ++all;
        deadBalls += setPieces.contains(level.situation);
        // `emplace` keeps the first level of a pair, so a third copy is also reported against the
        // first.
        if (const auto [first, isNew] = sameAs.emplace(level.situation + "," + level.variant, level.id);
            !isNew)
            found.push_back(rt::Format("level {0} is the same as {1}", level.id, first->second));
        // A situation not seen yet gets 0 here, which the next line takes as no earlier match.
        int& last = lastMatch[level.situation];
        // Matches 3 and 11 are 8 apart and reported, 3 and 12 are not. The distance is taken to
        // the row before, so the rows should rise by match.
        if (last && level.match - last <= matchesApart)
            found.push_back(
                rt::Format("{0} comes in match {1} and again in {2}", level.situation, last, level.match));
        last = level.match;
    }
    // Multiplied instead of divided, so nothing is rounded: 5 of 20 pass, 6 of 20 give 24 > 20. An
    // empty career passes too.
    if (4 * deadBalls > all)
        found.push_back(rt::Format("{0} of {1} levels are set pieces: more than a quarter", deadBalls, all));
    return found;
}

}   // namespace content
