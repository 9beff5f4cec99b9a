/*
 * Tells the time from two sources, the device's clock and a network time carried forward by
 * uptime, and converts it to local times, dates and display text. SetNetworkTime feeds NetworkNow,
 * which falls back to the device's clock until then. Remaining times and Today use the device's
 * clock throughout. The start of 1970 stands for "none", both for the network time and for dates
 * that cannot be read.
 */
#include "game/foundation/GameTime.h"

#include <set>

#include "game/foundation/data/Numbers.h"
#include "game/foundation/data/TableRow.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Format.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/core/Uptime.h"
#include "runtime/device/Profile.h"

namespace PZ::Utils {
namespace {

using namespace std::chrono;

// Both fields are set together: time was right at the moment when uptime stood at gotAt.
struct NetworkClock {
    sys_seconds time{};
    double gotAt = 0;   // on the clock that a sleeping machine does not stop
};
rt::Static<NetworkClock> network;

struct Units {
    std::string day = "D", hour = "H", minute = "M", second = "S";
};
rt::Static<Units> units;

sys_seconds UtcNow() {
    return sys_seconds(seconds(rt::Clock::UtcSeconds()));
}

local_seconds ToLocal(sys_seconds time) {
    const auto sinceEpoch = time.time_since_epoch();
    // The offset is asked for the moment being converted, not for now, so a summer date gets its
    // summer offset even in winter.
    return local_seconds(sinceEpoch + seconds(rt::Clock::ZoneOffsetSeconds(sinceEpoch.count())));
}

sys_days DateOrNone(year_month_day date) {
    // A date such as 30 February would otherwise roll over into March.
    return date.ok() ? sys_days(date) : sys_days();
}

void LogOnce(std::string_view text) {
    static rt::Static<std::set<std::string>> logged;
    // The set's insert succeeds only for a new text, so a bad date that is read again and again is
    // logged once.
    if (logged->emplace(text).second) rt::Log::Warning("'{0}' is no date", text);
}

std::string WriteSeconds(int remainSeconds, bool accurateToSecond, bool showAllAccuracy) {
    const auto& [day, hour, minute, second] = *units;
    const int days = remainSeconds / 86400;
    // For 93784 seconds, days is 1 and 1563 - 1440 leaves 123 minutes: 2 hours, 3 minutes, with 4
    // seconds as rest. That reads "1D 2H 3M 04S" in full and "1D 2H" otherwise.
    const int minutesOfDay = remainSeconds / 60 - days * 1440;
    const int hours = minutesOfDay / 60, minutes = minutesOfDay % 60, rest = remainSeconds % 60;
    if (showAllAccuracy)
        return rt::Format("{0}{4} {1}{5} {2}{6} {3:D2}{7}", days, hours, minutes, rest, day, hour, minute,
                          second);
    if (remainSeconds > 86399) return rt::Format("{0}{2} {1}{3}", days, hours, day, hour);
    // Less than a day is left here, so days is 0 and minutesOfDay covers the whole span: 3725
    // seconds give "1H 2M".
    if (minutesOfDay > 59) return rt::Format("{0}{2} {1}{3}", hours, minutes, hour, minute);
    if (accurateToSecond) return rt::Format("{0}{2} {1:D2}{3}", minutes, rest, minute, second);
    return rt::Format("{0}{1}", minutes, minute);
}

}   // namespace

void SetNetworkTime(sys_seconds time) {
    *network = {time, rt::UptimeSeconds()};
}

sys_seconds NetworkTime() {
    return network->time;
}

sys_seconds NetworkNow() {
    if (network->time == sys_seconds()) return UtcNow();
    // Changing the device's clock does not shift this result. A time received at uptime 100.0 has
    // moved on by 60 seconds at 160.9, as fractions are cut off.
    return network->time + seconds(static_cast<int64_t>(rt::UptimeSeconds() - network->gotAt));
}

bool IsOnlineWithTime() {
    // Needs both a network time received earlier and a connection at this moment.
    return network->time != sys_seconds() && rt::Profile::NetworkNow() != rt::Profile::Network::None;
}

int GetUtcTime(seconds ahead) {
    return GetUTCTimeStamp(UtcNow() + ahead);
}
sys_seconds GetUtcTime(uint32_t timeStamp) {
    return sys_seconds(seconds(timeStamp));
}
int GetUTCTimeStamp(sys_seconds time) {
    return static_cast<int>(time.time_since_epoch().count());
}
sys_seconds GetUtcDate(seconds ahead) {
    // Counts from midnight UTC, not from now: at 15:20 an hour ahead gives 01:00 of the same day.
    return floor<days>(UtcNow()) + ahead;
}

local_seconds GetLocalTime(uint32_t timeStamp) {
    return ToLocal(GetUtcTime(timeStamp));
}
local_seconds GetLocalTime() {
    return ToLocal(UtcNow());
}

local_seconds GetNetworkLocalTime() {
    // Unlike NetworkNow, this does not fall back to the device's clock; without a network time it
    // gives the start of 1970 in local time.
    return ToLocal(network->time == sys_seconds() ? sys_seconds() : NetworkNow());
}

int GetNextHourLocal(int hour) {
    const local_seconds now = GetNetworkLocalTime();
    local_seconds next = floor<days>(now) + hours(hour);
    // The hour itself counts as past: for hour 5, 04:59 gives today and 05:00 gives tomorrow.
    if (floor<hours>(now) >= next) next += days(1);
    // The offset may change on the way; the one now in force finds the moment, the one there corrects it.
    const auto offsetAt = [](local_seconds local, int offset) {
        return rt::Clock::ZoneOffsetSeconds(local.time_since_epoch().count() - offset);
    };
    // For 05:00 local at two hours ahead of UTC, the inner call asks for the offset at 05:00 UTC,
    // and the outer one asks again at 03:00 UTC, the moment meant.
    const int offset = offsetAt(next, offsetAt(next, 0));
    return static_cast<int>(next.time_since_epoch().count() - offset);
}

std::optional<sys_days> ParseDate(std::string_view text) {
    const auto parts = rt::Split(text, '-');
    int date[3] = {};
    bool good = parts.size() == 3;
    for (size_t i = 0; good && i < 3; ++i) good = Common::IntUS::TryParse(parts[i], date[i]) && date[i] > 0;
    const year_month_day read{year(date[0]), month(date[1]), day(date[2])};
    // The raw numbers are checked too, because the calendar types store narrow values and 257
    // could come back as month 1. ok() then refuses days that the month lacks, such as 29 February
    // 2023.
    if (good && date[0] < 10000 && date[1] <= 12 && date[2] <= 31 && read.ok()) return read;
    return std::nullopt;
}

sys_days StringToDate(std::string_view text) {
    const auto date = ParseDate(text);
    if (!date) LogOnce(text);
    // The text "1970-01-01" gives the same value as a bad one; ParseDate tells them apart.
    return date.value_or(sys_days());
}

int ToDateNumber(sys_days date) {
    // 5 March 2024 becomes 20240305, so for years from 0 on, comparing the numbers compares the
    // dates.
    const year_month_day parts(date);
    return int(parts.year()) * 10000 +
           static_cast<int>(unsigned(parts.month()) * 100 + unsigned(parts.day()));
}

sys_days FromDateNumber(int yyyymmdd) {
    if (yyyymmdd < 0) return {};
    // 20240305 splits into 2024, 3 and 5. The number 0 has month 0 and so gives no date.
    return DateOrNone({year(yyyymmdd / 10000), month(yyyymmdd / 100 % 100), day(yyyymmdd % 100)});
}

int Today() {
    return ToDateNumber(floor<days>(UtcNow()));
}

void SetTimeUnits(std::string_view written) {
    const auto words = rt::Split(written, ' ');
    // The order is day, hour, minute, second. With any other count of words the units in force
    // stay.
    if (words.size() != 4) return rt::Log::Error("'{0}' are not four units of time", written);
    *units = {std::string(words[0]), std::string(words[1]), std::string(words[2]), std::string(words[3])};
}

std::string FormatRemainSeconds(int remainSeconds, bool accurateToSecond, bool showAllAccuracy) {
    // Zero is not yet past and is written out, as "0M" without seconds.
    if (remainSeconds < 0) return "-";
    return WriteSeconds(remainSeconds, accurateToSecond, showAllAccuracy);
}

std::string FormatRemainingTime(sys_seconds endTime, bool accurateToSecond, bool showAllAccuracy) {
    const auto left = endTime - UtcNow();
    // An event without an end has more seconds left than an int holds; such a span is only told in days.
    if (const auto whole = std::chrono::floor<std::chrono::days>(left); whole.count() > 9999)
        return rt::Format("{0}{1}", static_cast<int>(whole.count()), units->day);
    // At most 9999 whole days get here, under 864 million seconds, which an int holds.
    return FormatRemainSeconds(static_cast<int>(left.count()), accurateToSecond, showAllAccuracy);
}

}   // namespace PZ::Utils
