#pragma once

#include <utility>

namespace Srv {
class AllSettings;
}

/// How far a save or a copy of one has come, and in which career. Only this decides whether one may take the
/// place of another.
struct CareerPoint {
    int match = 0;
    int days = 0;    // on which he has played: behind the last match only they go on
    int begun = 0;   // the day, yyyymmdd: it tells careers apart. 0: a copy that doesn't know it

    static CareerPoint Of(const Srv::AllSettings& save);
    /// That one is the same career, with no less in it.
    bool IsReachedBy(const CareerPoint& other) const {
        return std::pair(match, days) <= std::pair(other.match, other.days) &&
               (begun == 0 || begun == other.begun);
    }
};
