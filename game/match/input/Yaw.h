#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

#include "runtime/math/Quat.h"

/// Directions on the pitch: degrees about the vertical axis, 0 along +x, positive towards -z.
namespace Yaw {

constexpr float Radians = std::numbers::pi_v<float> / 180;   // of one degree

inline float Of(rt::Vec3 way) {
    return std::atan2(-way.z, way.x) / Radians;
}
inline rt::Quat Turn(float degrees) {
    return rt::Quat::AngleAxis(degrees, {0, 1, 0});
}
inline rt::Vec3 Forward(rt::Quat turn) {
    return turn * rt::Vec3{1, 0, 0};
}
inline float Of(rt::Quat turn) {
    return Of(Forward(turn));
}

/// Unsigned, of any two vectors; 0 when one has no length.
template <class Vector>
float Between(Vector a, Vector b) {
    const double lengths = std::sqrt(double{Dot(a, a)} * Dot(b, b));
    if (lengths < 1e-15) return 0;
    return static_cast<float>(std::acos(std::clamp(Dot(a, b) / lengths, -1.0, 1.0))) / Radians;
}

}   // namespace Yaw
