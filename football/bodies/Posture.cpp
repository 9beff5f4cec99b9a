#include "football/bodies/Posture.h"

#include <utility>

namespace football {
namespace {

constexpr float Thigh = 0.42f, Shin = 0.41f;
constexpr float UpperArm = 0.28f, Forearm = 0.26f;

struct SinCos {
    float sine, cosine;
};

/// Of half an angle. A pose turns 17 times; within half a circle these series are right to 0.000004.
SinCos OfHalf(float angle) {
    const float x = angle / 2, s = x * x;
    if (s > 2.5f) return {std::sin(x), std::cos(x)};
    return {x * (1 + s * (-1 / 6.0f + s * (1 / 120.0f + s * (-1 / 5040.0f + s / 362880.0f)))),
            1 + s * (-0.5f + s * (1 / 24.0f + s * (-1 / 720.0f + s * (1 / 40320.0f - s / 3628800.0f))))};
}

Quat TurnX(float angle) {
    const SinCos half = OfHalf(angle);
    return {half.sine, 0, 0, half.cosine};
}
Quat TurnY(float angle) {
    const SinCos half = OfHalf(angle);
    return {0, half.sine, 0, half.cosine};
}
Quat TurnZ(float angle) {
    const SinCos half = OfHalf(angle);
    return {0, 0, half.sine, half.cosine};
}

/// About x, from the cosine of the angle (0 to Pi); `sign` is the way round.
Quat TurnXByCosine(float cosine, float sign) {
    return {sign * std::sqrt(std::max(0.0f, (1 - cosine) / 2)), 0, 0,
            std::sqrt(std::max(0.0f, (1 + cosine) / 2))};
}

/// In a body that looks to -y: bowing tips +z to -y, his left is +x.
Quat Trunk(float yaw, float pitch, float roll) {
    return TurnZ(yaw) * TurnX(pitch) * TurnY(roll);
}

/// `side` is 1 for the left arm. At rest it points sideways; hanging is a quarter turn from there.
Quat Shoulder(const ArmPosture& arm, float side) {
    return TurnX(-arm.forward) * TurnY(side * (Pi / 2 - arm.out)) * TurnX(arm.twist);
}
Quat Elbow(const ArmPosture& arm, float side) {
    return TurnZ(-side * arm.bend);
}

/// Distance that a limb of this length takes for a wanted one: nearly straight, it gives in softly, so that
/// the joint never snaps.
float SoftLength(float wanted, float length) {
    const float soft = 0.97f * length, rest = 0.028f * length;
    if (wanted <= soft) return std::max(wanted, 0.25f * length);
    return soft + rest * (1 - std::exp(-(wanted - soft) / rest));
}

void BendLeg(Pose& pose, float scale, int leg, const FootTarget& foot) {
    const Bone thigh = leg == 0 ? LeftThigh : RightThigh, shin = Bone(thigh + 1), ankle = Bone(thigh + 2);
    const Quat hips = pose.bones[Hips];
    const Vec3 middle = pose.place + Vec3{0, 0, HipHeight * scale};
    const Vec3 way = hips.Inverse() * (foot.ankle - middle) - (RestJoint[thigh] - RestJoint[Hips]) * scale;
    const float upper = Thigh * scale, lower = Shin * scale;
    const float distance = SoftLength(Length(way), upper + lower);
    const Vec3 direction = Unit(way, {0, 0, -1});

    // The knee looks where the trunk looks, turned out a good part of the way that the toes are.
    const Vec3 ahead = hips * Vec3{0, -1, 0};
    const float upright = Smooth((Length(ahead.Flat()) - 0.3f) / 0.4f);   // lying men look up or down
    const float toesOut = WrapAngle(foot.yaw - std::atan2(-ahead.x, -ahead.y)) * foot.grip * upright;
    const float twist = std::clamp(-0.6f * toesOut, -1.0f, 1.0f);
    const Quat line = RotationBetween({0, 0, -1}, direction) * TurnZ(twist);

    const float hipCosine = (upper * upper + distance * distance - lower * lower) / (2 * upper * distance);
    const float kneeCosine = (upper * upper + lower * lower - distance * distance) / (2 * upper * lower);
    pose.bones[thigh] = line * TurnXByCosine(std::min(hipCosine, 1.0f), -1);
    pose.bones[shin] = TurnXByCosine(std::clamp(-kneeCosine, -1.0f, 1.0f), 1);

    const Quat free = TurnZ(twist * -0.3f) * TurnX(foot.pitch);
    if (foot.grip <= 0) {
        pose.bones[ankle] = free;
        return;
    }
    const Quat shinInWorld = hips * pose.bones[thigh] * pose.bones[shin];
    const Quat flat = shinInWorld.Inverse() * TurnZ(-foot.yaw) * TurnX(foot.pitch);
    pose.bones[ankle] = foot.grip >= 1 ? flat : Mix(free, flat, foot.grip);
}

/// Hands swing round the shoulder, in front of the body; a straight way would fold the arm.
Vec3 Swung(Vec3 from, Vec3 to, float share) {
    const Vec3 one = Unit(from), other = Unit(to), apart = other - one;
    const Vec3 way = one + apart * share + Vec3{0, -0.7f, 0} * (share * (1 - share) * Dot(apart, apart));
    return Unit(way) * (Length(from) + (Length(to) - Length(from)) * share);
}

}   // namespace

Posture Mirrored(const Posture& posture) {
    Posture other = posture;
    for (float* value : {&other.side, &other.hipsYaw, &other.hipsRoll, &other.chestYaw, &other.chestRoll,
                         &other.headYaw, &other.headRoll})
        *value = -*value;
    std::swap(other.arms[0], other.arms[1]);
    std::swap(other.feet[0], other.feet[1]);
    return other;
}

Quat HipsTurned(const Posture& posture, float facing) {
    return TurnZ(-facing) * Trunk(posture.hipsYaw, posture.hipsPitch, posture.hipsRoll);
}

Vec3 HipJoint(const Posture& posture, Vec3 root, float facing, float height, int leg) {
    const Vec2 ahead{-std::sin(facing), -std::cos(facing)}, left{-ahead.y, ahead.x};
    const Vec3 hips = Raise(left * posture.side + ahead * posture.forward, HipHeight + posture.up);
    const Vec3 joint{leg == 0 ? 0.1f : -0.1f, 0, -0.03f};
    return root + (hips + HipsTurned(posture, facing) * joint) * (height / RestHeight);
}

Pose SolvePose(const Posture& posture, Vec3 root, float facing, float height, const FootTarget (&feet)[2]) {
    const float scale = height / RestHeight;
    const Quat heading = TurnZ(-facing);
    Pose pose;
    pose.place = root + heading * (Vec3{posture.side, -posture.forward, posture.up} * scale);
    pose.bones[Hips] = heading * Trunk(posture.hipsYaw, posture.hipsPitch, posture.hipsRoll);
    pose.bones[Chest] = Trunk(posture.chestYaw, posture.chestPitch, posture.chestRoll);
    pose.bones[Head] = Trunk(posture.headYaw, posture.headPitch, posture.headRoll);
    for (int arm = 0; arm < 2; ++arm) {
        const float side = arm == 0 ? 1.0f : -1.0f;
        const int bone = arm == 0 ? LeftArm : RightArm;
        pose.bones[bone] = Shoulder(posture.arms[arm], side);
        pose.bones[bone + 1] = Elbow(posture.arms[arm], side);
    }
    for (int leg = 0; leg < 2; ++leg) BendLeg(pose, scale, leg, feet[leg]);
    return pose;
}

void ReachWithArm(Pose& pose, float height, int arm, Vec3 wrist, float share) {
    if (share <= 0) return;
    const float scale = height / RestHeight, side = arm == 0 ? 1.0f : -1.0f;
    const Bone shoulder = arm == 0 ? LeftArm : RightArm, elbow = Bone(shoulder + 1);
    const Joints joints(pose, height);
    const Quat chest = joints.turned[Chest];
    const Vec3 now = chest.Inverse() * (joints.at[elbow + 1] - joints.at[shoulder]);
    const Vec3 goal = Swung(now, chest.Inverse() * (wrist - joints.at[shoulder]), share);
    const float upper = UpperArm * scale, lower = Forearm * scale;
    const float distance = SoftLength(Length(goal), upper + lower);
    const float cosine = (upper * upper + lower * lower - distance * distance) / (2 * upper * lower);
    const float bend = Pi - std::acos(std::clamp(cosine, -1.0f, 1.0f));
    pose.bones[elbow] = TurnZ(-side * bend);

    // From where the bent arm points now it turns by way of the front: no elbow ever flips.
    const Vec3 reach = Vec3{side * upper, 0, 0} + pose.bones[elbow] * Vec3{side * lower, 0, 0};
    const Vec3 before = Unit(pose.bones[shoulder] * reach), after = Unit(goal);
    const Vec3 between = Unit(Swung(before, after, 0.5f));
    pose.bones[shoulder] =
        RotationBetween(between, after) * RotationBetween(before, between) * pose.bones[shoulder];
}

}   // namespace football
