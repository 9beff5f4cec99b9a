#pragma once

#include <chrono>

#include "game/foundation/GameTime.h"
#include "game/foundation/data/Numbers.h"
#include "game/gamedata/match/LegendaryRun.h"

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
