/*
 * Runs an event on a player's own dates, kept under three save keys. Join writes the first day
 * and, once an earlier event is finished, the current id; IsOver measures the term, and End moves
 * the current id to the finished one and resets the start. The day 1970-1-1 means no term.
 */
#include "game/remoteconfig/PersonalTerm.h"

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Format.h"

namespace PZ {

namespace {

constexpr const char* noTerm = "1970-1-1";
constexpr int longestTerm = 20000;   // days; its seconds still fit a countdown

std::chrono::sys_seconds TermClock() {
    return std::chrono::sys_seconds(std::chrono::seconds(rt::Clock::UtcSeconds()));
}

std::chrono::sys_days EndOf(const PersonalTerm& term, int moreDays = 0) {
    // Added as 64 bits, so that the sum cannot overflow before it is clamped.
    const int64_t days = std::clamp<int64_t>(int64_t(term.days) + moreDays, 0, longestTerm);
    return term.Start() + std::chrono::days(days);
}

}   // namespace

bool PersonalTerm::Join(const Calendar& calendar, int joinLevel) const {
    if (Start() == std::chrono::sys_days{}) {
        if (GameProgress::Progress() <= joinLevel || !calendar.IsOpen()) return false;
        const int today = Utils::Today();
        // Today is one number: 20260601 is taken apart into 2026-6-1.
        EasySave::SetString(startKey,
                            rt::Format("{0}-{1}-{2}", today / 10000, today / 100 % 100, today % 100));
    }
    const int finished = EasySave::GetInt(finishIdKey, 0);
    if (TermClock() <= Start() || TermClock() >= EndOf(*this) || finished >= eventId) return false;
    // An id moves on only after the last one was finished, so a new event on offer does not rename
    // a term that is still running.
    if (finished >= EasySave::GetInt(currentIdKey, 0)) EasySave::SetInt(currentIdKey, eventId);
    return true;
}

bool PersonalTerm::IsOver(int moreDays) const {
    // Without a term the end is at most 20000 days after 1970, in 2024, so a later clock finds it
    // over.
    return TermClock() > EndOf(*this, moreDays);
}

void PersonalTerm::End() const {
    // Saves the id he took part in, not the one on offer, so a higher one can still open.
    EasySave::SetInt(finishIdKey, EasySave::GetInt(currentIdKey, 0));
    EasySave::SetString(startKey, noTerm);
}

std::chrono::sys_days PersonalTerm::Start() const {
    return Utils::StringToDate(EasySave::GetString(startKey, noTerm));
}

std::string PersonalTerm::Remain() const {
    return Utils::FormatRemainingTime(EndOf(*this), true, false);
}

PersonalTerm PersonalTerm::Jigsaw() {
    return {"jigsaw_activity_start", "jigsaw_finish_id", "jigsaw_current_id", Flags::JigsawId(),
            Flags::JigsawActivityDuration()};
}

PersonalTerm PersonalTerm::MiniGame() {
    return {"minigame_start", "minigame_finish_id", "minigame_current_id", Flags::MiniGameId(),
            Flags::MiniGamePersonalTerm()};
}

PersonalTerm PersonalTerm::OuterBuild() {
    return {"outerbuild_start", "outerbuild_finish_id", "outerbuild_current_id", Flags::OuterBuildId(),
            Flags::OuterBuildPersonalTerm()};
}

}   // namespace PZ
