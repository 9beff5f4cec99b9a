#pragma once

#include <algorithm>
#include <cmath>

#include "runtime/core/Clock.h"

/// A camera that trails something covers in each 60th of a second the same share of the way that is left.
/// This is the share for the present frame, however long it has taken.
inline float ShareInFrame(float speed) {
    constexpr float longest = 0.08f;   // s; after a stall the view goes on where it was, like play
    return 1 -
           std::pow(1 - std::clamp(speed, 0.f, 1.f), 60 * std::min(rt::Clock::UnscaledDeltaTime(), longest));
}
