#pragma once

#include <array>
#include <cstdint>

#include "runtime/math/Matrix.h"

/// The bones that the match engine turns, in scene axes. Rest pose: arms out, looking along -z, 1.80 m tall;
/// the own left hand is at +x. In the rest pose every rotation is identity.
enum class Bone : uint8_t {
    Player,
    Body,
    Middle,
    Neck,
    LeftShoulder,
    LeftElbow,
    LeftHand,
    RightShoulder,
    RightElbow,
    RightHand,
    LeftThigh,
    LeftKnee,
    LeftAnkle,
    RightThigh,
    RightKnee,
    RightAnkle,
};
constexpr int BoneCount = 16;
constexpr float RestHeight = 1.8f;

struct BoneRest {
    Bone parent;
    rt::Vec3 position;
};
extern const std::array<BoneRest, BoneCount> Skeleton;

/// One man in one frame. Rotations are relative to the parent bone.
struct FigurePose {
    rt::Vec3 position;   // of the body bone, less its rest height: 0 on the grass, positive in a jump
    std::array<rt::Quat, BoneCount> bones;
};

/// Rotation and place of a bone: a point of the rest pose goes to `position + rotation * (point - rest) *
/// scale`.
struct BonePlace {
    rt::Quat rotation;
    rt::Vec3 position;
};

/// Where the bones are in the world. `height` in metres.
std::array<BonePlace, BoneCount> PlaceBones(const FigurePose& pose, float height);
