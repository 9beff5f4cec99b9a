/*
 * Counts down the play time of guests and minors second by second, and blocks play with a tip when
 * it is used up or, for minors, when the hour is wrong. What is left is kept in the settings, so a
 * restart does not renew it.
 */
#include "game/platform/accounts/PlayTime.h"

#include <algorithm>
#include <utility>

#include "game/foundation/GameTime.h"
#include "game/platform/accounts/TestAccounts.h"
#include "game/platform/accounts/Win_Tips.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Text.h"

namespace {

// One hour for a guest, renewed after 15 days, and an hour and a half for a minor's account,
// renewed when the day changes.
constexpr int guestAllowance = 3600, accountAllowance = 5400;   // seconds
constexpr const char* guestTimeKey = "remainPlayTimeForGuest";

std::string AccountTimeKey() {
    return TestAccounts::CurrentAccount::Key("remainPlayTime");
}

std::chrono::local_days LocalToday() {
    return std::chrono::floor<std::chrono::days>(PZ::Utils::GetLocalTime());
}

}   // namespace

bool PlayTime::MayMinorsPlayNow() {
    const auto hour =
        std::chrono::floor<std::chrono::hours>(PZ::Utils::GetLocalTime() - LocalToday()).count();
    // Both ends count: play is open from 8:00 until 21:59.
    return hour >= 8 && hour <= 21;
}

int PlayTime::LeftForGuest() {
    return rt::Settings::GetInt(guestTimeKey);
}

int PlayTime::LeftForAccount() {
    return rt::Settings::GetInt(AccountTimeKey());
}

rt::Routine PlayTime::LoopCheckTime() {
    for (;;) {
        co_await rt::Seconds(1);
        CheckTime();
    }
}

void PlayTime::CheckTime() {
    // An empty IsAdult means a guest, true an adult without limits, false a minor.
    if (!IsAdult) return RefreshRemainTimeForGuest();
    if (*IsAdult) return;
    MayMinorsPlayNow() || restrict ? RefreshRemainTime() : Block(Win_Tips::TimeLimit);
}

void PlayTime::RefreshRemainTimeForGuest() {
    const auto today = LocalToday().time_since_epoch();
    const auto begun = PZ::Utils::ParseDate(rt::Settings::GetString("date", "2000-1-1"));
    // The default date is long past, so a first run gets the full hour. After 14 days nothing is
    // renewed, after 15 it is.
    if (!begun || today - begun->time_since_epoch() >= std::chrono::days(15)) {
        rt::Settings::SetString("date", rt::FormatDate("yyyy-MM-dd", std::chrono::seconds(today).count()));
        rt::Settings::SetInt(guestTimeKey, guestAllowance);
    }
    Charge(guestTimeKey, guestAllowance, Win_Tips::GuestTimeUp);
}

void PlayTime::RefreshRemainTime() {
    const int day = static_cast<int>(unsigned(std::chrono::year_month_day(LocalToday()).day()));
    const std::string dayKey = TestAccounts::CurrentAccount::Key("day");
    // The default of -1 matches no day, so a new account starts with its full allowance.
    if (day != rt::Settings::GetInt(dayKey, -1)) {
        rt::Settings::SetInt(dayKey, day);
        rt::Settings::SetInt(AccountTimeKey(), accountAllowance);
    }
    Charge(AccountTimeKey(), accountAllowance, Win_Tips::TimeUp);
}

void PlayTime::Charge(const std::string& key, int allowance, const char* timeUpTip) {
    const int now = static_cast<int>(rt::Clock::RealTime());
    // Takes off the time since the last charge: 5000 left, last charged at 100 and now at 101,
    // gives 4999.
    const int remaining =
        std::clamp(rt::Settings::GetInt(key) + std::exchange(lastPlayTime, now) - now, 0, allowance);
    rt::Settings::SetInt(key, remaining);
    if (remaining == 600) Win_Tips::Open(Win_Tips::Tenmin);
    if (remaining == 0) Block(timeUpTip);
}

void PlayTime::Block(const char* tip) {
    // Charge comes here every second once nothing is left; the exchange lets only the first call
    // open a tip.
    if (!std::exchange(restrict, true)) Win_Tips::Open(tip);
}
