#pragma once

#include <algorithm>
#include <cstdint>
#include <string>

#include "game/foundation/Deadline.h"
#include "game/foundation/GameTime.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"

/// A moment in the save that the store counts down to.
struct StoreClock {
    const char* key;
    int longest;   // s that it is ever set ahead

    int Time() const {   // seconds since 1970; 0: never set
        return PZ::Utils::CredibleDeadline(EasySave::GetInt(key, 0), PZ::Utils::GetUtcTime(), longest);
    }
    bool HasPassed() const { return PZ::Utils::GetUtcTime() > Time(); }
    void SetIn(int seconds) const {
        EasySave::SetInt(key, PZ::Utils::GetUtcTime() + std::min(seconds, longest));
    }
    std::string Left() const {
        return PZ::Utils::FormatRemainSeconds(std::max(0, Time() - PZ::Utils::GetUtcTime()), true, false);
    }
};

inline constexpr StoreClock freeTicketClock{"free_ticket_refresh", 10 * 60},
    removeAdClock{saveKey::removeadLimit, 31 * 86400};
