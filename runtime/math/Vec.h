/*
 * Gives small vector, rectangle and colour values and the arithmetic on them. The types are plain
 * structs without shared state; the operators work part by part and return new values, while the
 * compound ones such as += assign the plain operator's result back to their left side. Lengths
 * build on Dot and the colour blend builds on the float Lerp, so a change to either of these
 * reaches further than its own line.
 */
#pragma once

#include <cmath>
#include <cstdint>

namespace rt {

/// Scene axes are left-handed: x right, y up, z forward. Metres.
struct Vec2 {
    float x = 0, y = 0;
    constexpr bool operator==(const Vec2&) const = default;
};
struct Vec3 {
    float x = 0, y = 0, z = 0;
    constexpr bool operator==(const Vec3&) const = default;
};
struct Vec4 {
    float x = 0, y = 0, z = 0, w = 0;
    constexpr bool operator==(const Vec4&) const = default;
};

// One line each reads best.
// clang-format off
constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vec2 operator-(Vec2 a) { return {-a.x, -a.y}; }
constexpr Vec2 operator*(Vec2 a, float s) { return {a.x * s, a.y * s}; }
constexpr Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
constexpr Vec2 operator/(Vec2 a, float s) { return {a.x / s, a.y / s}; }
constexpr Vec2& operator+=(Vec2& a, Vec2 b) { return a = a + b; }
constexpr Vec2& operator-=(Vec2& a, Vec2 b) { return a = a - b; }
constexpr float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
inline float Length(Vec2 a) { return std::sqrt(Dot(a, a)); }
constexpr Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }

constexpr Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vec3 operator-(Vec3 a) { return {-a.x, -a.y, -a.z}; }
constexpr Vec3 operator*(Vec3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
constexpr Vec3 operator*(Vec3 a, Vec3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
constexpr Vec3 operator/(Vec3 a, float s) { return {a.x / s, a.y / s, a.z / s}; }
constexpr Vec3& operator+=(Vec3& a, Vec3 b) { return a = a + b; }
constexpr Vec3& operator-=(Vec3& a, Vec3 b) { return a = a - b; }
constexpr Vec3& operator*=(Vec3& a, float s) { return a = a * s; }
constexpr float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vec3 Cross(Vec3 a, Vec3 b) {
    // The order of the arguments sets the sign: x (1, 0, 0) with y (0, 1, 0) gives z (0, 0, 1),
    // and swapping them gives (0, 0, -1).
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float Length(Vec3 a) { return std::sqrt(Dot(a, a)); }
inline Vec3 Normalized(Vec3 a) {
    const float length = Length(a);
    // A vector of 1e-5 or shorter gives zero instead of a division by almost nothing, so the
    // result does not have length 1 in every case.
    return length > 1e-5f ? a / length : Vec3{};
}
constexpr Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }

constexpr float Clamp(float value, float least, float most) {
    // A NaN fails both comparisons and comes out unchanged.
    return value < least ? least : value > most ? most : value;
}
constexpr float Clamp01(float value) { return Clamp(value, 0, 1); }
// t is not clamped: Lerp(2, 4, 1.5) is 5, beyond b.
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
// clang-format on

/// x, y = lower left corner.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    constexpr float Right() const { return x + width; }
    constexpr float Top() const { return y + height; }
    constexpr Vec2 Center() const { return {x + width / 2, y + height / 2}; }
    // The left and lower edges belong to the rectangle, the right and upper ones do not.
    // Neighbours that share an edge therefore never both claim a point on it, and a width of 0
    // contains nothing.
    constexpr bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
    constexpr bool operator==(const Rect&) const = default;
};

/// 0 to 1, blended as stored, without conversion to linear light.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    constexpr bool operator==(const Color&) const = default;
    /// Color::Hex(0xFFC01E)
    static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
        // For 0xFFC01E the bytes are 255, 192 and 30, which gives about (1, 0.753, 0.118). Bits
        // above the lowest 24 are ignored.
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
    }
};
constexpr Color operator*(Color a, Color b) {
    return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a};
}
constexpr Color Lerp(Color a, Color b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

}   // namespace rt
