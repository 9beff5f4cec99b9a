#pragma once

#include "runtime/math/Vec.h"

namespace rt {

/// Rotation. The product a * b turns by b first, then by a.
struct Quat {
    float x = 0, y = 0, z = 0, w = 1;
    constexpr bool operator==(const Quat&) const = default;

    /// Degrees; turns about z, then x, then y. (90, 90, 0) is (0.5, 0.5, -0.5, 0.5).
    static Quat Euler(Vec3 degrees);
    static Quat Euler(float x, float y, float z) { return Euler(Vec3{x, y, z}); }
    static Quat AngleAxis(float degrees, Vec3 axis);
    static Quat LookRotation(Vec3 forward, Vec3 up = {0, 1, 0});
    static Quat FromTo(Vec3 from, Vec3 to);
    Vec3 EulerAngles() const;   // degrees, each in [0, 360)
};

constexpr Quat operator*(Quat a, Quat b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}
constexpr Vec3 operator*(Quat q, Vec3 v) {
    const Vec3 axis{q.x, q.y, q.z};
    const Vec3 twice = Cross(axis, v) * 2;
    return v + twice * q.w + Cross(axis, twice);
}
constexpr Quat Inverse(Quat q) {
    return {-q.x, -q.y, -q.z, q.w};
}
constexpr float Dot(Quat a, Quat b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}
Quat Normalized(Quat q);
Quat Lerp(Quat a, Quat b, float t);    // normalised; t clamped to 0..1
Quat Slerp(Quat a, Quat b, float t);   // t clamped to 0..1
float Angle(Quat a, Quat b);           // degrees

/// Degrees from one direction to the other, positive clockwise seen along the axis.
float SignedAngle(Vec3 from, Vec3 to, Vec3 axis);
float DeltaAngle(float from, float to);   // shortest way, -180 to 180
/// Critically damped spring; `velocity` belongs to the caller and lives between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float seconds,
                 float maxSpeed = INFINITY);
Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float seconds,
                float maxSpeed = INFINITY);

}   // namespace rt
