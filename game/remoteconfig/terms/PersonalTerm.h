#pragma once

#include <chrono>
#include <string>

#include "game/remoteconfig/Calendar.h"
#include "game/remoteconfig/terms/EventKeys.h"

namespace PZ {

/// An event that runs for each player on his own: from the day on which he first finds it open, for some
/// days, also beyond the end of its calendar. A view of the save; make one where it is needed.
///
///     return term.Join(calendar, level) || (term.IsOver() && term.Renew(calendar, level));
///
/// A wrong clock costs him nothing: whenever the clock stands within the days of a term that has ended, that
/// term is his again, just as he left it.
struct PersonalTerm {
    const char* startKey;       // his first day
    const char* finishIdKey;    // the last event that has ended for him
    const char* currentIdKey;   // the one he takes part in
    const char* announcedKey;
    EventKeys earned;
    int eventId = 0;   // the one on offer; only a higher id than the finished one opens
    int days = 0;

    /// Starts his term when he has none, is beyond `joinLevel` and the calendar is open. True while it runs.
    bool Join(const Calendar& calendar, int joinLevel) const;
    /// An event has opened for him and has not been ended.
    bool IsTakingPart() const;
    /// Also true while he has no term.
    bool IsOver(int moreDays = 0) const;
    /// Puts the term aside, notes its event as finished, and clears the first day and what he has earned.
    void End() const;
    /// Ends it, and joins the next event if that is on by now.
    bool Renew(const Calendar& calendar, int joinLevel) const;

    std::chrono::sys_days Start() const;   // 1970-01-01 while he has no term
    std::string Remain() const;            // begins with "-" once it is over

private:
    void FollowClock(const Calendar& calendar) const;
    void PutAside() const;
    EventKeys AllKeys() const;
};

}   // namespace PZ
