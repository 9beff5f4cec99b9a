#pragma once

#include <algorithm>
#include <cmath>

/// Vectors and rotations of the match engine. Axes: x along the pitch, y across, z up, right-handed.
namespace football {

constexpr float Pi = 3.14159265f;
constexpr float FrameTime = 0.01f;   // s; one step of the engine

constexpr float Radians(float degrees) {
    return degrees * (Pi / 180);
}
constexpr float Degrees(float radians) {
    return radians * (180 / Pi);
}
constexpr float Clamp01(float value) {
    return std::clamp(value, 0.0f, 1.0f);
}
constexpr float Mix(float from, float to, float share) {
    return from + (to - from) * share;
}

/// Ease from 0 to 1 with no speed at either end.
constexpr float Smooth(float share) {
    share = Clamp01(share);
    return share * share * (3 - 2 * share);
}

/// The same direction within -Pi ... Pi.
constexpr float WrapAngle(float radians) {
    if (radians > -3.14f && radians < 3.14f) return radians;
    const float turns = radians / (2 * Pi);
    return radians - 2 * Pi * static_cast<float>(static_cast<int>(turns + (turns < 0 ? -0.5f : 0.5f)));
}

constexpr float WrapDegrees(float degrees) {
    return Degrees(WrapAngle(Radians(degrees)));
}

struct Vec2 {
    float x = 0, y = 0;

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(float k) const { return {x * k, y * k}; }
    constexpr Vec2 operator/(float k) const { return {x / k, y / k}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(float k) { return *this = *this * k; }
    constexpr bool operator==(const Vec2&) const = default;
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator-() const { return {-x, -y, -z}; }
    constexpr Vec3 operator*(float k) const { return {x * k, y * k, z * k}; }
    constexpr Vec3 operator/(float k) const { return {x / k, y / k, z / k}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    constexpr Vec3& operator*=(float k) { return *this = *this * k; }
    constexpr bool operator==(const Vec3&) const = default;

    constexpr Vec2 Flat() const { return {x, y}; }
};

constexpr Vec3 Raise(Vec2 flat, float height) {
    return {flat.x, flat.y, height};
}

constexpr float Dot(Vec2 a, Vec2 b) {
    return a.x * b.x + a.y * b.y;
}
constexpr float Dot(Vec3 a, Vec3 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr float Cross(Vec2 a, Vec2 b) {
    return a.x * b.y - a.y * b.x;
}
constexpr Vec3 Cross(Vec3 a, Vec3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Length(Vec2 v) {
    return std::sqrt(Dot(v, v));
}
inline float Length(Vec3 v) {
    return std::sqrt(Dot(v, v));
}
inline float Distance(Vec2 a, Vec2 b) {
    return Length(a - b);
}
inline float Distance(Vec3 a, Vec3 b) {
    return Length(a - b);
}
constexpr Vec2 Mix(Vec2 a, Vec2 b, float share) {
    return a + (b - a) * share;
}
constexpr Vec3 Mix(Vec3 a, Vec3 b, float share) {
    return a + (b - a) * share;
}

/// Length 1; `otherwise` when v has no direction.
inline Vec2 Unit(Vec2 v, Vec2 otherwise = {1, 0}) {
    const float length = Length(v);
    return length > 1e-6f ? v / length : otherwise;
}
inline Vec3 Unit(Vec3 v, Vec3 otherwise = {1, 0, 0}) {
    const float length = Length(v);
    return length > 1e-6f ? v / length : otherwise;
}

/// The vector, shortened to at most `limit`.
inline Vec2 Limit(Vec2 v, float limit) {
    const float length = Length(v);
    return length > limit ? v * (limit / length) : v;
}
inline Vec3 Limit(Vec3 v, float limit) {
    const float length = Length(v);
    return length > limit ? v * (limit / length) : v;
}

/// atan2 to within 0.0001, several times as fast: every man looks at the ball in every frame.
inline float AngleOf(float y, float x) {
    const float ax = std::fabs(x), ay = std::fabs(y);
    const float small = std::min(ax, ay) / std::max(std::max(ax, ay), 1e-20f), s = small * small;
    float angle =
        ((((0.0208351f * s - 0.0851330f) * s + 0.1801410f) * s - 0.3302995f) * s + 0.9998660f) * small;
    if (ay > ax) angle = Pi / 2 - angle;
    if (x < 0) angle = Pi - angle;
    return y < 0 ? -angle : angle;
}

inline Vec2 Turn(Vec2 v, float radians) {
    const float c = std::cos(radians), s = std::sin(radians);
    return {c * v.x - s * v.y, s * v.x + c * v.y};
}

/// Facing angle in degrees: 0 looks to -y, -90 to +x.
inline Vec2 FacingDirection(float degrees) {
    const float a = Radians(degrees);
    return {-std::sin(a), -std::cos(a)};
}
inline float FacingAngle(Vec2 direction) {
    return Degrees(AngleOf(-direction.x, -direction.y));
}

/// A quarter turn: the left hand of a man who looks `ahead`.
constexpr Vec2 LeftOf(Vec2 ahead) {
    return {-ahead.y, ahead.x};
}

/// A rotation, of length 1.
struct Quat {
    float x = 0, y = 0, z = 0, w = 1;

    constexpr bool operator==(const Quat&) const = default;

    /// First `o`, then this one.
    constexpr Quat operator*(Quat o) const {
        return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y - x * o.z + y * o.w + z * o.x,
                w * o.z + x * o.y - y * o.x + z * o.w, w * o.w - x * o.x - y * o.y - z * o.z};
    }
    constexpr Quat Inverse() const { return {-x, -y, -z, w}; }
    constexpr Vec3 operator*(Vec3 v) const {
        const Vec3 axis{x, y, z};
        const Vec3 t = Cross(axis, v) * 2;
        return v + t * w + Cross(axis, t);
    }
};

inline Quat Unit(Quat q) {
    const float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
    return length > 1e-6f ? Quat{q.x / length, q.y / length, q.z / length, q.w / length} : Quat{};
}

/// Turn by the length of `turn`, in radians, about its direction.
inline Quat Rotation(Vec3 turn) {
    const float angle = Length(turn);
    if (angle < 1e-6f) return {};
    const float s = std::sin(angle / 2) / angle;
    return {turn.x * s, turn.y * s, turn.z * s, std::cos(angle / 2)};
}

/// The shortest turn that brings `from` to `to`; both of length 1.
inline Quat RotationBetween(Vec3 from, Vec3 to) {
    const float cosine = Dot(from, to);
    if (cosine < -0.99999f) {   // half a turn: any axis across will do
        const Vec3 across = std::fabs(from.x) < 0.7f ? Vec3{1, 0, 0} : Vec3{0, 1, 0};
        const Vec3 axis = Unit(Cross(from, across));
        return {axis.x, axis.y, axis.z, 0};
    }
    const Vec3 axis = Cross(from, to);
    return Unit(Quat{axis.x, axis.y, axis.z, 1 + cosine});
}

/// Straight blend the short way round, made length 1 again.
inline Quat Mix(Quat a, Quat b, float share) {
    const float sign = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0 ? -1.0f : 1.0f;
    const float k = 1 - share, l = share * sign;
    return Unit(Quat{a.x * k + b.x * l, a.y * k + b.y * l, a.z * k + b.z * l, a.w * k + b.w * l});
}

}   // namespace football
