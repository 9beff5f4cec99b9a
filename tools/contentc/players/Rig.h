#pragma once

#include <array>
#include <cstdint>

#include "runtime/draw/Mesh.h"

/// The player model. In the rest pose he is 1.80 m tall, holds his arms out and looks along -z; his own left
/// is +x, and no bone is turned.
namespace content::figure {

/// Each right bone follows its left one by `SideApart` places.
enum Bone : uint8_t {
    Top,
    Pelvis,
    Spine,
    Neck,
    Head,
    Clavicle,
    UpperArm,
    Forearm,
    Hand,
    Thigh,
    Calf,
    Foot,
    SideApart = Foot - Head,
    BoneCount = Foot + SideApart + 1,
};

constexpr Bone RightOf(uint8_t bone) {
    return static_cast<Bone>(bone > Head && bone <= Foot ? bone + SideApart : bone);
}

struct BoneRest {
    const char* name;
    const char* referenceName;   // in the skeleton that the match reads the rest pose from
    Bone parent;
    rt::Vec3 position;   // in the model
};

inline constexpr std::array<BoneRest, BoneCount> Rig = {{
    {"Bip01", "Bip01", Top, {0, 0.95f, 0}},
    {"Bip01 Pelvis", "body", Top, {0, 0.95f, 0}},
    {"Bip01 Spine", "middle", Pelvis, {0, 1.10f, 0}},
    {"Bip01 Neck", "neck", Spine, {0, 1.50f, 0}},
    {"Bip01 Head", "Bip01 Head", Neck, {0, 1.58f, 0}},
    {"Bip01 L Clavicle", "Bip01 L Clavicle", Spine, {0.04f, 1.44f, 0}},
    {"Bip01 L UpperArm", "left_shoulder", Clavicle, {0.19f, 1.44f, 0}},
    {"Bip01 L Forearm", "left_elbow", UpperArm, {0.47f, 1.44f, 0}},
    {"Bip01 L Hand", "left_hand", Forearm, {0.73f, 1.44f, 0}},
    {"Bip01 L Thigh", "left_thigh", Pelvis, {0.10f, 0.92f, 0}},
    {"Bip01 L Calf", "left_knee", Thigh, {0.10f, 0.50f, 0}},
    {"Bip01 L Foot", "left_ankle", Calf, {0.10f, 0.09f, 0}},
    {"Bip01 R Clavicle", "Bip01 R Clavicle", Spine, {-0.04f, 1.44f, 0}},
    {"Bip01 R UpperArm", "right_shoulder", RightOf(Clavicle), {-0.19f, 1.44f, 0}},
    {"Bip01 R Forearm", "right_elbow", RightOf(UpperArm), {-0.47f, 1.44f, 0}},
    {"Bip01 R Hand", "right_hand", RightOf(Forearm), {-0.73f, 1.44f, 0}},
    {"Bip01 R Thigh", "right_thigh", Pelvis, {-0.10f, 0.92f, 0}},
    {"Bip01 R Calf", "right_knee", RightOf(Thigh), {-0.10f, 0.50f, 0}},
    {"Bip01 R Foot", "right_ankle", RightOf(Calf), {-0.10f, 0.09f, 0}},
}};

enum class Detail { Fine, Middle, Far, Farthest };

inline constexpr rt::Vec3 Up{0, 1, 0}, Down{0, -1, 0}, Left{1, 0, 0}, Front{0, 0, -1};
inline constexpr float Pi = 3.14159265f;

/// 0 at `from`, 1 at `to`, and level beyond.
constexpr float Ramp(float value, float from, float to) {
    return rt::Clamp01((value - from) / (to - from));
}

}   // namespace content::figure
