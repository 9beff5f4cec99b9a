#pragma once

#include <algorithm>
#include <string>

#include "game/foundation/GameTime.h"
#include "game/net/save/EasySave.h"

/// A moment in the save that the store counts down to.
struct StoreClock {
    const char* key;

    int Time() const { return EasySave::GetInt(key, 0); }   // seconds since 1970; 0: never set
    bool HasPassed() const { return PZ::Utils::GetUtcTime() > Time(); }
    void SetIn(int seconds) const { EasySave::SetInt(key, PZ::Utils::GetUtcTime() + seconds); }
    std::string Left() const {
        return PZ::Utils::FormatRemainSeconds(std::max(0, Time() - PZ::Utils::GetUtcTime()), true, false);
    }
};

inline constexpr StoreClock freeTicketClock{"free_ticket_refresh"}, removeAdClock{"removead_limit"};
