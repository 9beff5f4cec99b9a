/*
 * Makes, blends and takes apart rotations held as quaternions, and measures and smooths angles and
 * values. Angles are in degrees outside and radians inside. Since q and -q are the same rotation,
 * the blends and Angle look at the sign of the dot product. Directions without length lead to a
 * default result instead of a division by 0.
 */
#include "runtime/math/Quat.h"

#include <algorithm>

namespace {

constexpr float degree = 3.14159265358979f / 180;

float Turn(float degrees) {   // into [0, 360)
    const float rest = std::fmod(degrees, 360.0f);
    const float positive = rest < 0 ? rest + 360 : rest;
    // A tiny negative rest plus 360 can round to 360 itself, which must not leave the range.
    return positive >= 360 ? 0 : positive;
}

}   // namespace

namespace rt {

Quat Quat::Euler(Vec3 degrees) {
    const Vec3 half = degrees * (degree / 2);
    const Quat x{std::sin(half.x), 0, 0, std::cos(half.x)};
    const Quat y{0, std::sin(half.y), 0, std::cos(half.y)};
    const Quat z{0, 0, std::sin(half.z), std::cos(half.z)};
    // EulerAngles takes apart the matrix of this very order, so the two must change together.
    return y * x * z;
}

Quat Quat::AngleAxis(float degrees, Vec3 axis) {
    const Vec3 unit = Normalized(axis);
    if (unit == Vec3{}) return {};
    const float half = degrees * (degree / 2);
    const float sine = std::sin(half);
    return {unit.x * sine, unit.y * sine, unit.z * sine, std::cos(half)};
}

Quat Quat::LookRotation(Vec3 forward, Vec3 up) {
    const Vec3 z = Normalized(forward);
    if (z == Vec3{}) return {};
    Vec3 x = Normalized(Cross(up, z));
    // Cross gives no side axis here, so the roll about the view is left to FromTo.
    if (x == Vec3{}) return FromTo({0, 0, 1}, z);   // looks along `up`
    const Vec3 y = Cross(z, x);

    // From the rotation matrix with columns x, y, z; divides by the largest part.
    const float trace = x.x + y.y + z.z;
    // The root must stay well above 0 to divide by it. No turn has trace 3, so s = 4 and w = 1;
    // half a turn about x has trace -1 and goes to the next case, where s = 4 and x = 1.
    if (trace > 0) {
        const float s = std::sqrt(trace + 1) * 2;
        return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    }
    if (x.x >= y.y && x.x >= z.z) {
        const float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        return {s / 4, (x.y + y.x) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    }
    if (y.y >= z.z) {
        const float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        return {(x.y + y.x) / s, s / 4, (y.z + z.y) / s, (z.x - x.z) / s};
    }
    const float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
    return {(z.x + x.z) / s, (y.z + z.y) / s, s / 4, (x.y - y.x) / s};
}

Quat Quat::FromTo(Vec3 from, Vec3 to) {
    const Vec3 a = Normalized(from), b = Normalized(to);
    const float cosine = Dot(a, b);
    // Here 1 + cosine is nearly 0 and the cross product vanishes, so the formula below would have
    // nothing to normalise.
    if (cosine < -0.999999f) {   // half a turn about any axis at right angles
        const Vec3 other = std::fabs(a.x) < 0.9f ? Vec3{1, 0, 0} : Vec3{0, 1, 0};
        return AngleAxis(180, Cross(a, other));
    }
    const Vec3 axis = Cross(a, b);
    // Adding 1 to the cosine halves the angle: for a right angle both parts are 1, normalised
    // 0.707, the sine and cosine of 45 degrees.
    return Normalized(Quat{axis.x, axis.y, axis.z, 1 + cosine});
}

Vec3 Quat::EulerAngles() const {
    // Of the matrix of y * x * z: sin(x) = -m12.
    const float sine = 2 * (w * x - y * z);
    // The y and z turns share one axis here, so just their combination is known. It also keeps
    // asin within its range when rounding takes the sine past 1.
    if (std::fabs(sine) > 0.99999f) {   // straight up or down: all of the turn goes to y
        const float sign = sine > 0 ? 1.0f : -1.0f;
        return {Turn(90 * sign), Turn(2 * sign * std::atan2(y * sign, w) / degree), 0};
    }
    return {Turn(std::asin(sine) / degree),
            Turn(std::atan2(2 * (x * z + w * y), 1 - 2 * (x * x + y * y)) / degree),
            Turn(std::atan2(2 * (x * y + w * z), 1 - 2 * (x * x + z * z)) / degree)};
}

Quat Normalized(Quat q) {
    const float length = std::sqrt(Dot(q, q));
    // Written as a negation so that NaN ends here too.
    if (!(length > 1e-12f)) return {};
    return {q.x / length, q.y / length, q.z / length, q.w / length};
}

Quat Lerp(Quat a, Quat b, float t) {
    t = Clamp01(t);
    const float way = Dot(a, b) < 0 ? -t : t;   // the shorter way round
    const float rest = 1 - t;
    return Normalized(
        Quat{a.x * rest + b.x * way, a.y * rest + b.y * way, a.z * rest + b.z * way, a.w * rest + b.w * way});
}

Quat Slerp(Quat a, Quat b, float t) {
    t = Clamp01(t);
    float cosine = Dot(a, b);
    const float sign = cosine < 0 ? -1.0f : 1.0f;
    cosine *= sign;
    // The sine of a tiny angle would make the division below unsteady. Lerp gets b unchanged
    // because it finds the sign itself.
    if (cosine > 0.9995f) return Lerp(a, b, t);
    const float angle = std::acos(cosine);
    const float rest = std::sin((1 - t) * angle) / std::sin(angle);
    const float way = std::sin(t * angle) / std::sin(angle) * sign;
    return {a.x * rest + b.x * way, a.y * rest + b.y * way, a.z * rest + b.z * way, a.w * rest + b.w * way};
}

float Angle(Quat a, Quat b) {
    // The dot product is the cosine of half the angle: 0.5 gives 60, doubled to 120. The limit at
    // 1 keeps acos from NaN.
    const float cosine = std::min(std::fabs(Dot(a, b)), 1.0f);
    return cosine > 0.999999f ? 0 : std::acos(cosine) * 2 / degree;
}

float SignedAngle(Vec3 from, Vec3 to, Vec3 axis) {
    const float length = std::sqrt(Dot(from, from) * Dot(to, to));
    if (length < 1e-15f) return 0;
    const float angle = std::acos(Clamp(Dot(from, to) / length, -1, 1)) / degree;
    return Dot(axis, Cross(from, to)) < 0 ? -angle : angle;
}

float DeltaAngle(float from, float to) {
    // From 350 to 10, Turn(-340) is 20; the other way 340 becomes -20. Half a turn comes out as
    // +180.
    const float turn = Turn(to - from);
    return turn > 180 ? turn - 360 : turn;
}

// Follows the target like a spring damped just enough not to swing. The caller keeps velocity
// between calls; a step without time leaves it untouched.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float seconds,
                 float maxSpeed) {
    if (!(seconds > 0)) return current;
    smoothTime = std::max(smoothTime, 0.0001f);
    const float omega = 2 / smoothTime;
    const float x = omega * seconds;
    // Stands in for exp(-x): at x = 1 it gives 0.368.
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    // Limits speed by limiting the distance the spring feels: maxSpeed 10 and smoothTime 0.5 let
    // it pull as if at most 5 away.
    const float furthest = maxSpeed * smoothTime;
    const float change = Clamp(current - target, -furthest, furthest);
    const float limited = current - change;
    const float push = (velocity + omega * change) * seconds;
    velocity = (velocity - omega * push) * decay;
    const float result = limited + (change + push) * decay;
    // True when the result has passed the target from either side; velocity must go too, or the
    // next step would carry it on.
    if ((target > current) == (result > target)) {   // never beyond the target
        velocity = 0;
        return target;
    }
    return result;
}

Vec3 SmoothDamp(Vec3 current, Vec3 target, Vec3& velocity, float smoothTime, float seconds, float maxSpeed) {
    return {SmoothDamp(current.x, target.x, velocity.x, smoothTime, seconds, maxSpeed),
            SmoothDamp(current.y, target.y, velocity.y, smoothTime, seconds, maxSpeed),
            SmoothDamp(current.z, target.z, velocity.z, smoothTime, seconds, maxSpeed)};
}

}   // namespace rt
