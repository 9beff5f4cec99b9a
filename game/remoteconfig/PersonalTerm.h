#pragma once

#include <chrono>
#include <string>

#include "game/remoteconfig/Calendar.h"

namespace PZ {

/// An event that runs for each player on his own: from the day on which he first finds it open, for some
/// days, also beyond the end of its calendar. A view of three keys of the save; make one where it is needed.
///
///     if (term.Join(calendar, level)) return true;
///     if (term.IsOver()) { term.End(); /* and clear what the event keeps */ }
struct PersonalTerm {
    const char* startKey;       // his first day
    const char* finishIdKey;    // the last event that has ended for him
    const char* currentIdKey;   // the one he takes part in
    int eventId = 0;            // the one on offer; only a higher id than the finished one opens
    int days = 0;

    /// Starts his term when he has none, is beyond `joinLevel` and the calendar is open. True while it runs.
    bool Join(const Calendar& calendar, int joinLevel) const;
    /// Also true while he has no term.
    bool IsOver(int moreDays = 0) const;
    /// Notes his event as finished and forgets the first day.
    void End() const;

    std::chrono::sys_days Start() const;   // 1970-01-01 while he has no term
    std::string Remain() const;            // begins with "-" once it is over

    static PersonalTerm Jigsaw();
    static PersonalTerm MiniGame();
    static PersonalTerm OuterBuild();
};

}   // namespace PZ
