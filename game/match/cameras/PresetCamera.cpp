/*
 * Reads the object's angles each frame and writes them back only if pitch or yaw has left its
 * limits; roll passes through untouched.
 */
#include "game/match/cameras/PresetCamera.h"

namespace {

/// The nearer limit, round the circle, for an angle outside.
float WithinLimits(float angle, float least, float most) {
    // Limits may be negative, while angles may come as 0 to 360. With limits -5 and 90, 358 counts
    // as -2 and is returned unchanged; 350 counts as -10 and gives -5, being 5 away against 100.
    const float turned = angle > 180 ? angle - 360 : angle;
    if (turned >= least && turned <= most) return angle;
    return std::abs(rt::DeltaAngle(turned, least)) <= std::abs(rt::DeltaAngle(turned, most)) ? least : most;
}

}   // namespace

void PresetCamera::Describe(rt::Fields<PresetCamera>& saved) {
    saved("xRotMin", &PresetCamera::xRotMin);
    saved("xRotMax", &PresetCamera::xRotMax);
    saved("yRotMin", &PresetCamera::yRotMin);
    saved("yRotMax", &PresetCamera::yRotMax);
}

void PresetCamera::Update() {
    const rt::Vec3 now = Place().Euler();
    const rt::Vec3 allowed{WithinLimits(now.x, float(xRotMin), float(xRotMax)),
                           WithinLimits(now.y, float(yRotMin), float(yRotMax)), now.z};
    if (allowed != now) Place().SetEuler(allowed);
}
