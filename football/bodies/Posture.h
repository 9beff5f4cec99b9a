#pragma once

#include "football/bodies/Pose.h"

/// How a man holds himself, in numbers that mean something to him: "left arm 30 degrees forward". Postures
/// blend number by number, and come from the gait, from clips, or from both. Angles in radians.
namespace football {

struct ArmPosture {
    float forward = 0;   // 0 hangs down, Pi/2 points ahead
    float out = 0;       // away from the trunk
    float twist = 0;     // inwards about its own axis
    float bend = 0;      // of the elbow
};

/// An ankle relative to the middle of the hips, in the axes of the trunk or of the ground below him: which
/// one, the caller knows.
struct FootPosture {
    float side = 0;   // outwards from the middle
    float forward = 0;
    float up = 0;
    float yaw = 0;     // toes outwards
    float pitch = 0;   // toes down, against the shin
};

struct Posture {
    float side = 0, forward = 0, up = 0;   // hips from their place at rest; side is to his left
    // Yaw turns to his left, pitch bows forward, roll tips to his left.
    float hipsYaw = 0, hipsPitch = 0, hipsRoll = 0;
    float chestYaw = 0, chestPitch = 0, chestRoll = 0;   // against the hips
    float headYaw = 0, headPitch = 0, headRoll = 0;      // against the chest
    ArmPosture arms[2];                                  // left, right
    FootPosture feet[2];

    static constexpr int Numbers = 12 + 2 * 4 + 2 * 5;
    float* begin() { return &side; }
    float* end() { return &side + Numbers; }
    const float* begin() const { return &side; }
    const float* end() const { return &side + Numbers; }
};
static_assert(sizeof(Posture) == Posture::Numbers * sizeof(float));

/// The same posture with left and right exchanged.
Posture Mirrored(const Posture& posture);

/// Where an ankle has to be and how the foot lies, in the world.
struct FootTarget {
    Vec3 ankle;
    float yaw = 0;     // heading of the toes, radians as a facing angle's
    float pitch = 0;   // toes down: against the ground when it grips, else against the shin
    float grip = 1;    // 1: flat on the ground's plane, 0: follows the shin
};

/// How the hips are turned in the world.
Quat HipsTurned(const Posture& posture, float facing);

/// Where a leg begins.
Vec3 HipJoint(const Posture& posture, Vec3 root, float facing, float height, int leg);

/// Bends the legs so that the ankles are at their targets, or as near as they reach.
/// `facing` in radians. The hips' place is `root` plus the posture's offset.
Pose SolvePose(const Posture& posture, Vec3 root, float facing, float height, const FootTarget (&feet)[2]);

/// Bends and turns an arm so that the wrist gets to `wrist`, `share` of the way.
void ReachWithArm(Pose& pose, float height, int arm, Vec3 wrist, float share);

}   // namespace football
