/*
 * Runs an event on a player's own days, with all its state in the save: the first day, the id he
 * takes part in and the id he has finished. Join first lets FollowClock bring back a term that
 * fits the clock, then starts a new one if there is none. End puts the term aside and makes the
 * two ids equal, which closes it; Renew does this and tries to join again.
 */
#include "game/remoteconfig/terms/PersonalTerm.h"

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Format.h"

namespace PZ {

namespace {

// Reads back as the epoch day, which Join takes as having no term.
constexpr const char* noTerm = "1970-1-1";
// 20000 * 86400 = 1728000000 seconds, below the 2147483647 of a signed 32-bit number.
constexpr int longestTerm = 20000;   // days; its seconds still fit a countdown

std::chrono::sys_seconds TermClock() {
    return std::chrono::sys_seconds(std::chrono::seconds(rt::Clock::UtcSeconds()));
}

std::chrono::days TermLength(int64_t days) {
    return std::chrono::days(std::clamp<int64_t>(days, 0, longestTerm));
}

// The end is excluded: 3 days from 1 June cover 1 to 3 June, and 4 June at midnight is outside.
bool IsWithinTerm(std::chrono::sys_days start, int days) {
    return start <= TermClock() && TermClock() < start + TermLength(days);
}

}   // namespace

bool PersonalTerm::Join(const Calendar& calendar, int joinLevel) const {
    FollowClock(calendar);
    if (Start() == std::chrono::sys_days{}) {
        if (GameProgress::Progress() <= joinLevel || !calendar.IsOpen()) return false;
        const int today = Utils::Today();
        // Today is one number: 20260601 splits into 2026, 6 and 1. This text later names the
        // term's copy too.
        EasySave::SetString(startKey,
                            rt::Format("{0}-{1}-{2}", today / 10000, today / 100 % 100, today % 100));
    }
    const int finished = EasySave::GetInt(finishIdKey, 0);
    if (!IsWithinTerm(Start(), days) || finished >= eventId) return false;
    // A term that is already running keeps its own id, even when a newer event is on offer by now.
    if (!IsTakingPart()) EasySave::SetInt(currentIdKey, eventId);
    return true;
}

void PersonalTerm::FollowClock(const Calendar& calendar) const {
    if (IsWithinTerm(Start(), days)) return;
    for (const std::string& firstDay : AllKeys().RoundsAside()) {
        if (!IsWithinTerm(Utils::StringToDate(firstDay), days)) continue;
        // Must come before TakeBack, which overwrites the same keys.
        PutAside();
        AllKeys().TakeBack(firstDay);
        // The first day is not among AllKeys; it is the copy's name and is restored from there.
        return EasySave::SetString(startKey, firstDay);
    }

    // A term in the future keeps the event closed until then. It gives way when it holds nothing, or when an
    // earlier event that he has not had fits in before it.
    if (Start() <= TermClock() || !calendar.IsOpen()) return;
    const int finished = EasySave::GetInt(finishIdKey, 0);
    // With event 5 on offer, 4 finished, 6 waiting from 20 June and 7 days: on 10 June the term
    // would end on 17 June and fits; late on 13 June it would not.
    const bool fitsBefore = finished < eventId && eventId < EasySave::GetInt(currentIdKey, 0) &&
                            TermClock() + TermLength(days) <= Start();
    if (!earned.AreBlank() && !fitsBefore) return;
    if (!earned.AreBlank()) PutAside();
    // With the ids equal, End makes no second copy and leaves the finished id as it is.
    EasySave::SetInt(currentIdKey, finished);
    End();
}

bool PersonalTerm::IsTakingPart() const {
    return EasySave::GetInt(currentIdKey, 0) > EasySave::GetInt(finishIdKey, 0);
}

bool PersonalTerm::IsOver(int moreDays) const {
    // Widened before the sum, so that it cannot overflow; TermLength then caps it.
    return TermClock() >= Start() + TermLength(int64_t(days) + moreDays);
}

void PersonalTerm::End() const {
    // Must come first: the copy needs the earned values, the first day as its name, and ids that
    // still differ.
    PutAside();
    earned.Clear();
    EasySave::SetInt(announcedKey, 0);
    EasySave::SetInt(finishIdKey, EasySave::GetInt(currentIdKey, 0));
    EasySave::SetString(startKey, noTerm);
}

bool PersonalTerm::Renew(const Calendar& calendar, int joinLevel) const {
    End();
    // End has just raised the finished id, so the same event does not open twice.
    return EasySave::GetInt(finishIdKey, 0) < eventId && Join(calendar, joinLevel);
}

void PersonalTerm::PutAside() const {
    if (IsTakingPart()) AllKeys().PutAside(EasySave::GetString(startKey, noTerm));
}

EventKeys PersonalTerm::AllKeys() const {
    EventKeys keys = earned;
    keys.numbers.insert(keys.numbers.end(), {finishIdKey, currentIdKey, announcedKey});
    return keys;
}

std::chrono::sys_days PersonalTerm::Start() const {
    return Utils::StringToDate(EasySave::GetString(startKey, noTerm));
}

std::string PersonalTerm::Remain() const {
    return Utils::FormatRemainingTime(Start() + TermLength(days), true, false);
}

}   // namespace PZ
