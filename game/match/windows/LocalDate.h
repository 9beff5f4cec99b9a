#pragma once

#include <chrono>
#include <string>

#include "game/foundation/GameTime.h"
#include "runtime/core/Format.h"

/// On the player's calendar.
inline std::chrono::year_month_day LocalToday() {
    return std::chrono::year_month_day(std::chrono::floor<std::chrono::days>(PZ::Utils::GetLocalTime()));
}

/// "2026/06/01"
inline std::string MatchDateText(std::chrono::year_month_day date) {
    return rt::Format("{0:D4}/{1:D2}/{2:D2}", static_cast<int>(date.year()),
                      static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()));
}
