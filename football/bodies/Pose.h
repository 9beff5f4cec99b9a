#pragma once

#include <array>

#include "football/world/Vector.h"

/// The skeleton that the engine poses and the game's models follow.
namespace football {

enum Bone {
    Root,   // always at rest: turning and leaning sit in Hips
    Hips,
    Chest,
    Head,
    LeftArm,
    LeftForearm,
    LeftHand,
    RightArm,
    RightForearm,
    RightHand,
    LeftThigh,
    LeftShin,
    LeftFoot,
    RightThigh,
    RightShin,
    RightFoot,
    BoneCount
};

constexpr std::array<int, BoneCount> BoneParent{-1, 0, 1, 2, 2, 4, 5, 2, 7, 8, 1, 10, 11, 1, 13, 14};

/// Joints of a man of 1.80 m who stands at the origin with his arms out and looks to -y.
constexpr std::array<Vec3, BoneCount> RestJoint{{{0, 0, 0},
                                                 {0, 0, 0.95f},
                                                 {0, 0, 1.10f},
                                                 {0, 0, 1.50f},
                                                 {0.19f, 0, 1.44f},
                                                 {0.47f, 0, 1.44f},
                                                 {0.73f, 0, 1.44f},
                                                 {-0.19f, 0, 1.44f},
                                                 {-0.47f, 0, 1.44f},
                                                 {-0.73f, 0, 1.44f},
                                                 {0.10f, 0, 0.92f},
                                                 {0.10f, 0, 0.50f},
                                                 {0.10f, 0, 0.09f},
                                                 {-0.10f, 0, 0.92f},
                                                 {-0.10f, 0, 0.50f},
                                                 {-0.10f, 0, 0.09f}}};
constexpr float RestHeight = 1.8f;
constexpr float HipHeight = 0.95f;
constexpr Vec3 ToeTip{0, -0.165f, -0.06f};   // from the ankle, in the foot's axes
constexpr Vec3 SkullMiddle{0, 0, 0.17f};     // from the neck, in the head's axes

/// One man as a frame shows him.
struct Pose {
    Vec3 place;                            // of the hips, minus their height at rest
    std::array<Quat, BoneCount> bones{};   // relative to the parent
};

/// A pose's joints in the world.
struct Joints {
    std::array<Vec3, BoneCount> at;
    std::array<Quat, BoneCount> turned;

    Joints(const Pose& pose, float height);

    Vec3 Toe(Bone foot) const { return at[foot] + turned[foot] * (ToeTip * scale); }
    Vec3 Skull() const { return at[Head] + turned[Head] * (SkullMiddle * scale); }

private:
    float scale;
};

}   // namespace football
