#pragma once

#include <cstdint>

#include "football/Messages.h"
#include "football/Vector.h"

/// The deciding half of the match engine: what it remembers from frame to frame. See `State.h`.
namespace football {

/// One player's plans.
struct Mind {};

enum class Phase : uint8_t {
    Idle,   // no level
    Playing,
    Halted,   // at a question
    Over,     // the game knows how it ended; players walk and celebrate
};

/// The level as the rules see it.
struct Play {
    Phase phase = Phase::Idle;
    Question question;   // the open one, or the last
    Result result;
};

}   // namespace football
