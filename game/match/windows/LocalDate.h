#pragma once

#include <chrono>
#include <string>

#include "game/foundation/GameTime.h"
#include "game/foundation/data/Numbers.h"
#include "game/gamedata/match/LegendaryRun.h"
#include "runtime/core/Format.h"

/// On the player's calendar.
inline std::chrono::year_month_day LocalToday() {
    return std::chrono::year_month_day(std::chrono::floor<std::chrono::days>(PZ::Utils::GetLocalTime()));
}

/// On which the next legendary match was played.
inline std::chrono::year_month_day LegendaryDay() {
    const auto* match = PZ::GameData::NextLegendaryScene();
    if (!match) return LocalToday();
    return PZ::Utils::FromDateNumber(Common::IntUS::Parse(match->Date));
}

/// "2026/06/01"
inline std::string MatchDateText(std::chrono::year_month_day date) {
    return rt::Format("{0:D4}/{1:D2}/{2:D2}", static_cast<int>(date.year()),
                      static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()));
}
