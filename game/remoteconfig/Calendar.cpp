/*
 * Turns flag texts into the days of events and tells whether an event is open and how long it
 * still runs. Most events go through Read and Between; the training and the card collection split
 * their own texts. A text that cannot be used yields the default Calendar, whose start and end are
 * equal, so IsOpen is false for it.
 */
#include "game/remoteconfig/Calendar.h"

#include "game/foundation/GameTime.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ {

using Flag = Flags::CONFIG_NAME;

namespace {

/// Closed if either day is none: a start that reads as 1970 would open it.
Calendar Between(std::string_view first, std::string_view last) {
    const Calendar calendar{Utils::StringToDate(first), Utils::StringToDate(last)};   // these tell the log
    return Utils::ParseDate(first) && Utils::ParseDate(last) ? calendar : Calendar{};
}

Calendar Read(Flag flag) {
    const auto days = rt::Split(ABTest::ReadFromPrefs(flag), ',');
    if (days.size() != 2) return {};
    return Between(days[0], days[1]);
}

struct CardWarning {
    bool wasLogged = false;
};
rt::Static<CardWarning> cardWarning;

}   // namespace

// The end is the midnight with which that day begins: with 2026-7-31 as its end, an event is
// closed from the first second of 31 July.
bool Calendar::IsOpen() const {
    const std::chrono::sys_seconds now{std::chrono::seconds(rt::Clock::UtcSeconds())};
    return start <= now && now < end;
}

std::string Calendar::Remain() const {
    const std::chrono::sys_seconds now{std::chrono::seconds(rt::Clock::UtcSeconds())};
    if (end <= now) return "-";
    return end - now > std::chrono::years(10) ? "" : Utils::FormatRemainingTime(end, true, false);
}

Calendar Calendar::DailyChallenge() {
    return Read(Flag::DailyChallengeCalendar);
}
Calendar Calendar::Jigsaw() {
    return Read(Flag::JigsawDuration);
}
Calendar Calendar::MiniGame() {
    return Read(Flag::MiniGameDuration);
}
Calendar Calendar::OuterBuild() {
    return Read(Flag::OuterBuildDuration);
}
Calendar Calendar::Duel() {
    return Read(Flag::PvpDuration);
}

/// The progress that opens the training stands in front of its days.
Calendar Calendar::DailyTraining() {
    const auto parts = rt::Split(ABTest::ReadFromPrefs(Flag::DailyTraining), ',');
    // Two days and the progress make three parts; further ones are ignored.
    if (parts.size() < 3) return {};
    return Between(parts[1], parts[2]);
}

Calendar Calendar::CardCollection() {
    const std::string text = ABTest::ReadFromPrefs(Flag::CardCollectionCalendar);
    const auto days = rt::Split(text, ',');
    const auto start = Utils::ParseDate(days[0]);
    const auto end = Utils::ParseDate(days.back());
    // With a single piece, front and back are the same day, so the count has to be tested as well.
    if (days.size() == 2 && start && end) return {*start, *end};
    // The exchange sets the mark as it reads it, so repeated calls log just once.
    if (!std::exchange(cardWarning->wasLogged, true))
        rt::Log::Error("[CardCollection] invalid card_collection_calendar '{0}', activity disabled: {1}",
                       text, days.size() == 2 ? "no such day" : "expect 'start,end'");
    return {};
}

// The results are dropped; the calls are made for what they log.
void Calendar::CheckAll() {
    for (const auto read :
         {DailyChallenge, DailyTraining, Jigsaw, MiniGame, OuterBuild, CardCollection, Duel})
        read();
}

}   // namespace PZ
