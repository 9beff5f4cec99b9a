#pragma once

#include <string>

#include "game/level/timeline/TimeLineLoadParameter.h"
#include "runtime/core/Delegate.h"

namespace PZ {

/// One cutscene of a match, and what happens around it. One that is skipped goes on like one that has ended.
/// `Play` may call back before it returns, so it is the last thing that a step does.
struct MatchCutscene {
    std::string path;   // empty: none, and it is over at once
    TimeLineLoadParameter options{};
    bool takesCamera = false;   // the play camera goes off just before it starts
    rt::Delegate<> loaded{}, over{};

    void Play() const;

    /// Seconds that the longest of their kind take.
    static constexpr float longestSetPiece = 3.5f, longestCelebration = 3.6f;
    /// The cutscenes of a plain match keep the player waiting for this long at most. The opening and the last
    /// goal's always play; those between them only while there is time.
    static constexpr float mostWaiting = 15;
    static bool HasTimeFor(float seconds);
    /// The match begins, or begins again.
    static void ForgetWaiting();

    /// It stays on its last picture until the next one replaces it; the hero keeps his height where he may.
    static TimeLineLoadParameter Staying(const std::string& path, float skipTime);
};

}   // namespace PZ
