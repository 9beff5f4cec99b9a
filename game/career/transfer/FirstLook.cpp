/*
 * Adds up the frames without a touch until 0.8 s are reached, each for at most 0.1 s; a touch
 * before then starts again from zero.
 */
#include "game/career/transfer/FirstLook.h"

#include <algorithm>

#include "runtime/core/Clock.h"
#include "runtime/device/Input.h"

bool FirstLook::IsOver(bool isAllInSight) {
    constexpr float moment = 0.8f, longestFrame = 0.1f;   // s; one that loads shows nothing
    if (calm >= moment) return true;
    const bool isCalm = isAllInSight && rt::Input::Pointers().empty();
    calm = isCalm ? calm + std::min(rt::Clock::UnscaledDeltaTime(), longestFrame) : 0;
    return false;
}
