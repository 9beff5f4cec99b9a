#pragma once

#include "runtime/core/Clock.h"
#include "runtime/scene/Routine.h"

/// `co_await WaitUpTo(3, [this] { return isAnswered; });` goes on when the condition holds, or after so many
/// seconds of frames. Time in the background does not count. Ask the condition again afterwards.
template <class Condition>
auto WaitUpTo(float seconds, Condition isDone) {
    return rt::Until([isDone, end = rt::Clock::UnscaledTime() + seconds] {
        return isDone() || rt::Clock::UnscaledTime() >= end;
    });
}
