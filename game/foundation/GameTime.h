#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// Dates and remaining times of the game. A `sys_` time is UTC, a `local_` time what the player's clock
/// shows. Servers and saves hold whole seconds since 1970 as `int`; a date in 1970 means "not known yet".
namespace PZ::Utils {

using std::chrono::local_seconds;
using std::chrono::seconds;
using std::chrono::sys_days;
using std::chrono::sys_seconds;

/// The time service has answered. Kept with the moment, since the time runs on from there.
void SetNetworkTime(sys_seconds time);
/// As last received; 1970 until then.
sys_seconds NetworkTime();
/// The network's time now, or the device's while that is unknown. Whoever means "now" for an event asks here.
sys_seconds NetworkNow();

/// There is a network, and its time is known: what comes anew each day is counted by that clock.
bool IsOnlineWithTime();

int GetUtcTime(seconds ahead = {});
sys_seconds GetUtcTime(uint32_t timeStamp);
int GetUTCTimeStamp(sys_seconds time);
sys_seconds GetUtcDate(seconds ahead = {});   // midnight, then `ahead`
local_seconds GetLocalTime(uint32_t timeStamp);
local_seconds GetLocalTime();
/// 1970 while the network's time is unknown.
local_seconds GetNetworkLocalTime();
/// When the player's clock next reaches this full hour.
int GetNextHourLocal(int hour);

/// "2026-2-28". Anything that is no date gives 1970-01-01, which closes every event, and one log line.
sys_days StringToDate(std::string_view text);
/// The same for who says himself what is wrong.
std::optional<sys_days> ParseDate(std::string_view text);
/// 20260228, and back; 1970-01-01 for numbers that are no date.
int ToDateNumber(sys_days date);
sys_days FromDateNumber(int yyyymmdd);
int Today();   // UTC, as a date number

/// The language's units of a remaining time, from the day to the second: "D H M S", as it is until then.
void SetTimeUnits(std::string_view written);
/// As labels show it: "1D 1H", "1M"; exact to the second "1M 01S"; `showAllAccuracy`: "0D 0H 1M 01S". "-"
/// when it is over.
std::string FormatRemainSeconds(int remainSeconds, bool accurateToSecond, bool showAllAccuracy);
std::string FormatRemainingTime(sys_seconds endTime, bool accurateToSecond, bool showAllAccuracy);

}   // namespace PZ::Utils
