#pragma once

#include <algorithm>
#include <array>
#include <cmath>

#include "football/bodies/Pose.h"

/// A man's body in simple solids: to draw him, and to tell whether somebody stands in him.

/// A capsule, or a ball when both ends are one.
struct Limb {
    football::Vec3 a, b;
    float radius = 0.05f;
};

/// Hips, belly, shoulders, neck, skull, nose; then of the left and the right side upper arm, forearm, hand,
/// thigh, shin, foot.
using Limbs = std::array<Limb, 18>;

inline Limbs LimbsOf(const football::Pose& pose, float height) {
    using namespace football;
    const Joints joints(pose, height);
    const auto local = [&](int bone, Vec3 offset) { return joints.at[bone] + joints.turned[bone] * offset; };
    Limbs limbs{{{local(Hips, {0.07f, 0, 0}), local(Hips, {-0.07f, 0, 0}), 0.11f},
                 {joints.at[Chest], local(Chest, {0, 0, 0.2f}), 0.125f},
                 {local(Chest, {0.1f, 0, 0.24f}), local(Chest, {-0.1f, 0, 0.24f}), 0.11f},
                 {joints.at[Head], local(Head, {0, 0, 0.08f}), 0.05f},
                 {local(Head, {0, 0, 0.14f}), local(Head, {0, 0, 0.2f}), 0.095f},
                 {local(Head, {0, -0.09f, 0.15f}), local(Head, {0, -0.12f, 0.15f}), 0.02f}}};
    Limb* next = &limbs[6];
    for (const bool isLeft : {true, false}) {
        const int arm = isLeft ? LeftArm : RightArm, thigh = isLeft ? LeftThigh : RightThigh;
        const int elbow = arm + 1, hand = arm + 2, knee = thigh + 1, foot = thigh + 2;
        *next++ = {joints.at[arm], joints.at[elbow], 0.05f};
        *next++ = {joints.at[elbow], joints.at[hand], 0.038f};
        *next++ = {joints.at[hand], local(hand, {isLeft ? 0.1f : -0.1f, 0, 0}), 0.035f};
        *next++ = {joints.at[thigh], joints.at[knee], 0.075f};
        *next++ = {joints.at[knee], joints.at[foot], 0.052f};
        *next++ = {local(foot, {0, 0.04f, -0.045f}),
                   joints.Toe(Bone(foot)) + joints.turned[foot] * Vec3{0, 0.03f, 0.01f}, 0.04f};
    }
    return limbs;
}

/// m between the middle lines of two limbs.
inline float Between(const Limb& one, const Limb& two) {
    using namespace football;
    const Vec3 d1 = one.b - one.a, d2 = two.b - two.a, r = one.a - two.a;
    const float a = Dot(d1, d1) + 1e-8f, e = Dot(d2, d2) + 1e-8f, b = Dot(d1, d2);
    const float c = Dot(d1, r), f = Dot(d2, r), across = a * e - b * b;
    float s = across > 1e-9f ? Clamp01((b * f - c * e) / across) : 0;
    const float t = Clamp01((b * s + f) / e);
    s = Clamp01((b * t - c) / a);
    return Length(r + d1 * s - d2 * t);
}

/// How deep the bodies are in each other where they are deepest, m; 0 if they don't touch.
inline float Overlap(const Limbs& one, const Limbs& two) {
    float deepest = 0;
    for (const Limb& a : one)
        for (const Limb& b : two) deepest = std::max(deepest, a.radius + b.radius - Between(a, b));
    return deepest;
}

/// Whether the ball's middle, on its way from one place to the next, goes through one of these limbs of his,
/// or so close past it.
inline bool GoesThroughOneOf(std::initializer_list<int> limbs, const Limbs& man, football::Vec3 from,
                             football::Vec3 to, float room = 0) {
    return std::ranges::any_of(limbs, [&](int limb) {
        return Between({from, to}, man[limb]) < man[limb].radius + room;
    });
}

/// ... through his trunk or head.
inline bool GoesThrough(const Limbs& man, football::Vec3 from, football::Vec3 to) {
    return GoesThroughOneOf({0, 1, 2, 3, 4}, man, from, to);
}

/// ... through a thigh or a shin.
inline bool GoesThroughLeg(const Limbs& man, football::Vec3 from, football::Vec3 to) {
    return GoesThroughOneOf({9, 10, 15, 16}, man, from, to);
}

/// So near to a hand that he seems to have it.
inline bool IsAtHand(const Limbs& man, football::Vec3 ball) {
    return GoesThroughOneOf({8, 14}, man, ball, ball, 0.19f);
}

/// m between the grass and the lower one of his feet.
inline float AboveGrass(const Limbs& man) {
    const auto sole = [](const Limb& foot) { return std::min(foot.a.z, foot.b.z) - foot.radius; };
    return std::min(sole(man[11]), sole(man[17]));
}
