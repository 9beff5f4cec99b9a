#include "tools/look/scenes/Posing.h"

#include <algorithm>

using rt::Quat;
using rt::Vec3;

/// From the postures' axes (z forwards) to those of the rest pose (he looks along -z).
static Vec3 Turned(Vec3 v) {
    return rt::Normalized(Vec3{v.x, v.y, -v.z});
}

/// Rotation that takes rest axes to this right hand and this up.
static Quat Frame(Vec3 right, Vec3 up) {
    const Vec3 y = Turned(up);
    const Vec3 x = rt::Normalized(Turned(right) * -1 - y * Dot(Turned(right) * -1, y));
    return Quat::LookRotation(Cross(x, y), y);
}

FigurePose PoseOf(const Posture& posture, Vec3 position, float facing, float height, bool isGrounded) {
    std::array<Quat, BoneCount> world;
    const Quat turn = Quat::Euler(0, facing, 0);
    const auto set = [&](Bone bone, Quat rotation) { world[static_cast<size_t>(bone)] = rotation; };
    const auto get = [&](Bone bone) { return world[static_cast<size_t>(bone)]; };
    const auto point = [&](Bone bone, Bone parent, Vec3 rest, Vec3 target) {
        const Quat before = get(parent);
        set(bone, Quat::FromTo(before * rest, turn * Turned(target)) * before);
    };
    set(Bone::Player, {});
    set(Bone::Body, turn * Frame(posture.bodyRight, posture.bodyUp));
    set(Bone::Middle, turn * Frame(posture.chestRight, posture.chestUp));
    set(Bone::Neck, turn * Quat::LookRotation(Turned(posture.headForward) * -1, Turned(posture.headUp)));
    const auto limbs = [&](const Posture::Side& side, int offset, float out) {
        const auto bone = [&](Bone left) { return static_cast<Bone>(static_cast<int>(left) + offset); };
        point(bone(Bone::LeftShoulder), Bone::Middle, {out, 0, 0}, side.upperArm);
        point(bone(Bone::LeftElbow), bone(Bone::LeftShoulder), {out, 0, 0}, side.forearm);
        set(bone(Bone::LeftHand), get(bone(Bone::LeftElbow)));
        point(bone(Bone::LeftThigh), Bone::Body, {0, -1, 0}, side.thigh);
        point(bone(Bone::LeftKnee), bone(Bone::LeftThigh), {0, -1, 0}, side.shin);
        point(bone(Bone::LeftAnkle), bone(Bone::LeftKnee), {0, 0, -1}, side.foot);
    };
    limbs(posture.left, 0, 1);
    limbs(posture.right, 3, -1);

    FigurePose pose;
    for (int i = 0; i < BoneCount; ++i)
        pose.bones[i] = i ? Inverse(world[static_cast<size_t>(Skeleton[i].parent)]) * world[i] : Quat{};
    pose.position =
        position + turn * Vec3{posture.hips.x, posture.hips.y, -posture.hips.z} * (height / RestHeight);
    if (!isGrounded) return pose;
    const auto bones = PlaceBones(pose, height);
    float lowest = 1e9f;
    for (const Bone ankle : {Bone::LeftAnkle, Bone::RightAnkle}) {
        const BonePlace& place = bones[static_cast<size_t>(ankle)];
        for (const Vec3 sole : {Vec3{0, -0.09f, 0.05f}, Vec3{0, -0.09f, -0.165f}})
            lowest = std::min(lowest, (place.position + place.rotation * sole * (height / RestHeight)).y);
    }
    pose.position.y -= lowest;
    return pose;
}

namespace postures {

const Posture Stand{.bodyUp = {0, 1, 0.05f},
                    .chestRight = {-1, 0, -0.1f},
                    .chestUp = {0, 1, 0.05f},
                    .right = {{-0.45f, -0.88f, -0.05f},
                              {-0.25f, -0.80f, 0.55f},
                              {-0.16f, -0.98f, 0.10f},
                              {-0.08f, -0.99f, -0.10f},
                              {-0.3f, 0, 1}},
                    .left = {{0.42f, -0.90f, -0.05f},
                             {0.30f, -0.90f, 0.30f},
                             {0.20f, -0.97f, 0.02f},
                             {0.10f, -0.99f, -0.06f},
                             {0.4f, 0, 1}}};
const Posture Run{.bodyRight = {-1, 0, -0.18f},
                  .bodyUp = {0, 0.95f, 0.28f},
                  .chestRight = {-1, 0, 0.25f},
                  .chestUp = {0, 0.93f, 0.32f},
                  .right = {{-0.35f, -0.70f, -0.65f},
                            {-0.15f, -0.25f, 0.95f},
                            {-0.05f, -0.55f, 0.85f},
                            {-0.03f, -0.95f, -0.30f},
                            {0, -0.05f, 1}},
                  .left = {{0.35f, -0.75f, 0.50f},
                           {0.05f, 0.25f, 1},
                           {0.08f, -0.90f, -0.42f},
                           {0.05f, -0.15f, -1},
                           {0.05f, -0.9f, -0.45f}}};
const Posture Ready{.bodyUp = {0, 0.94f, 0.30f},
                    .chestUp = {0, 0.90f, 0.42f},
                    .headUp = {0, 1, 0.1f},
                    .headForward = {0, -0.1f, 1},
                    .right = {{-0.72f, -0.66f, 0.05f},
                              {-0.55f, -0.35f, 0.75f},
                              {-0.30f, -0.88f, 0.36f},
                              {-0.14f, -0.95f, -0.28f},
                              {-0.35f, 0, 1}},
                    .left = {{0.72f, -0.66f, 0.05f},
                             {0.55f, -0.35f, 0.75f},
                             {0.30f, -0.88f, 0.36f},
                             {0.14f, -0.95f, -0.28f},
                             {0.35f, 0, 1}}};
const Posture Lunge{.bodyRight = {-0.95f, -0.1f, 0.2f},
                    .bodyUp = {-0.10f, 0.90f, 0.30f},
                    .chestRight = {-0.95f, -0.05f, 0.1f},
                    .chestUp = {-0.05f, 0.90f, 0.40f},
                    .headUp = {0, 1, 0.1f},
                    .headForward = {0.15f, -0.15f, 1},
                    .right = {{-0.88f, -0.10f, -0.20f},
                              {-0.85f, 0.35f, 0.2f},
                              {-0.72f, -0.45f, 0.55f},
                              {-0.45f, -0.80f, 0.35f},
                              {-0.5f, 0.1f, 0.9f}},
                    .left = {{0.85f, 0.15f, -0.25f},
                             {0.75f, 0.55f, 0.1f},
                             {0.62f, -0.60f, -0.25f},
                             {0.55f, -0.75f, -0.35f},
                             {0.4f, -0.2f, 0.8f}}};
const Posture Keeper{.bodyUp = {0, 0.93f, 0.34f},
                     .chestUp = {0, 0.90f, 0.42f},
                     .headForward = {0, -0.08f, 1},
                     .right = {{-0.92f, -0.32f, 0.25f},
                               {-0.70f, 0.50f, 0.60f},
                               {-0.40f, -0.84f, 0.36f},
                               {-0.16f, -0.94f, -0.28f},
                               {-0.4f, 0, 1}},
                     .left = {{0.92f, -0.32f, 0.25f},
                              {0.70f, 0.50f, 0.60f},
                              {0.40f, -0.84f, 0.36f},
                              {0.16f, -0.94f, -0.28f},
                              {0.4f, 0, 1}}};
const Posture WindUp{.bodyRight = {-0.92f, 0.05f, -0.40f},
                     .bodyUp = {0.25f, 0.95f, -0.12f},
                     .chestRight = {-0.80f, 0.22f, 0.50f},
                     .chestUp = {0.38f, 0.90f, -0.18f},
                     .headUp = {0.15f, 1, 0.2f},
                     .headForward = {-0.22f, -0.22f, 1},
                     .right = {{-0.90f, 0.05f, -0.35f},
                               {-0.80f, 0.45f, -0.2f},
                               {-0.30f, -0.78f, -0.55f},
                               {-0.20f, 0.05f, -1},
                               {-0.25f, -0.75f, -0.6f}},
                     .left = {{0.80f, 0.60f, 0.15f},
                              {0.70f, 0.70f, 0.2f},
                              {-0.05f, -0.95f, 0.32f},
                              {-0.12f, -0.97f, 0.05f},
                              {-0.1f, -0.1f, 1}}};
const Posture Point = [] {
    Posture point = Run;
    point.left.upperArm = {0.75f, 0.55f, 0.25f};
    point.left.forearm = {0.65f, 0.75f, 0.2f};
    return point;
}();
const Posture Cheer = [] {
    Posture cheer = Stand;
    cheer.right.upperArm = {-0.72f, 0.55f, 0.15f};
    cheer.right.forearm = {-0.35f, 0.95f, 0.05f};
    cheer.left.upperArm = {0.80f, 0.35f, 0.10f};
    cheer.left.forearm = {0.65f, 0.75f, 0.10f};
    return cheer;
}();

}   // namespace postures
