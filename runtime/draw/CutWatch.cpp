/*
 * Reports a cut when a view has moved or turned too far since the call before.
 */
#include "runtime/draw/CutWatch.h"

#include <cmath>

#include "runtime/draw/View.h"

namespace rt {

float YawOf(const View& view) {
    const Vec3 right = view.rotation * Vec3{1, 0, 0};
    return std::atan2(-right.z, right.x) * 57.29578f;
}

bool CutWatch::IsCut(const View& view) {
    constexpr float longestStep = 6, widestTurn = 25;   // m, degrees
    // Stored on a cut too, so the next call measures from here.
    const auto before = std::exchange(last, Place{view.position, YawOf(view)});
    return !before || Length(view.position - before->position) > longestStep ||
           std::abs(DeltaAngle(before->yaw, last->yaw)) > widestTurn;
}

}   // namespace rt
