#pragma once

#include <chrono>
#include <string>

#include "game/remoteconfig/Flags.h"

namespace PZ {

/// First and last day of an event, as a flag says: "2026-6-1,2026-7-31", midnight UTC. Anything else closes
/// the event and is logged once. Whether a player takes part is for the event to say.
struct Calendar {
    std::chrono::sys_days start{};
    std::chrono::sys_days end{};

    bool IsOpen() const;
    /// For a countdown; "-" once it is over. Empty while the last day is more than ten years away:
    /// such a day stands for an event that never ends.
    std::string Remain() const;

    static Calendar DailyChallenge();
    static Calendar DailyTraining();
    static Calendar Jigsaw();
    static Calendar MiniGame();
    static Calendar OuterBuild();
    static Calendar CardCollection();
    static Calendar Duel();

    /// Reads all of them once, so that a broken one shows in the log of the start.
    static void CheckAll();
};

}   // namespace PZ
