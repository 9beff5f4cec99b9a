/*
 * Turns a written posture into bone rotations and sets the man down on the ground. Pose works from
 * the root outwards: position, body, chest and head, then each arm and leg from the joint nearest
 * the body. Turned and Frame convert the posture's axes to those of the rest pose, in which he
 * looks along -z. Once the legs are in place, the lowest point of his soles decides how far he is
 * moved up or down. The postures at the end are plain data for this, two of them built from
 * others.
 */
#include "tools/look/scenes/Posing.h"

#include <algorithm>

using Common::BoneName;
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

void Pose(Common::PlayerBoneHolder& man, const Posture& posture, Vec3 position, float facing) {
    const Quat turn = Quat::Euler(0, facing, 0);
    const auto bone = [&man](BoneName name, int after = 0) -> rt::Transform& {
        return man.Bone(static_cast<BoneName>(static_cast<int>(name) + after)).Place();
    };
    // Swings a limb by the shortest turn from where its `rest` axis now points to `target`.
    // Clearing the local rotation first makes the outcome independent of the last posture;
    // otherwise its twist would linger. The start depends on the parent bone, so the parent must
    // be posed first.
    const auto point = [&](rt::Transform& limb, Vec3 rest, Vec3 target) {
        limb.SetLocalRotation({});
        limb.SetRotation(Quat::FromTo(limb.Rotation() * rest, turn * Turned(target)) * limb.Rotation());
    };
    // The hips' offset has z negated as in Turned, but is not normalised, since here the length
    // counts.
    man.ApplyPositionOffset(position + turn * Vec3{posture.hips.x, posture.hips.y, -posture.hips.z}, 1);
    // These rotations are absolute: the chest does not add to the body's lean but replaces it.
    // Body comes before chest and chest before neck, as turning a parent carries its children
    // along.
    bone(BoneName::body).SetRotation(turn * Frame(posture.bodyRight, posture.bodyUp));
    bone(BoneName::middle).SetRotation(turn * Frame(posture.chestRight, posture.chestUp));
    bone(BoneName::neck)
        .SetRotation(turn * Quat::LookRotation(Turned(posture.headForward) * -1, Turned(posture.headUp)));

    float lowest = 1e9f;
    for (const int right : {0, 3}) {   // the right bones follow three places later
        const Posture::Side& side = right ? posture.right : posture.left;
        // At rest the arms stretch out sideways, the left towards +x and the right towards -x,
        // while the legs point down and the feet along -z.
        const Vec3 out{right ? -1.f : 1.f, 0, 0};
        point(bone(BoneName::left_shoulder, right), out, side.upperArm);
        point(bone(BoneName::left_elbow, right), out, side.forearm);
        point(bone(BoneName::left_thigh, right), {0, -1, 0}, side.thigh);
        point(bone(BoneName::left_knee, right), {0, -1, 0}, side.shin);
        point(bone(BoneName::left_ankle, right), {0, 0, -1}, side.foot);
        // Two points in the ankle's own space, 0.09 below it: the heel 0.05 behind and the toes
        // 0.165 ahead. Both are tried, since either may be the lower one when the foot tilts.
        for (const Vec3 sole : {Vec3{0, -0.09f, 0.05f}, Vec3{0, -0.09f, -0.165f}})
            lowest = std::min(lowest, bone(BoneName::left_ankle, right).TransformPoint(sole).y);
    }
    // With the lowest sole at 0.07 and the ground at 0, he goes down by 0.07; a sole below the
    // ground lifts him.
    man.ApplyPositionOffset(man.Place().LocalPosition() + Vec3{0, position.y - lowest, 0}, 1);
}

namespace postures {

// Each side lists upper arm, forearm, thigh, shin and foot. Negative x is his right, so the right
// limbs lean that way to point outwards.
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
// The right thigh swings forwards while the right upper arm goes back, the left side does the
// reverse, and the chest is twisted against the hips. The left shin is folded back, so he lands on
// the right foot.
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
// The two sides mirror each other: the same numbers with the sign of x changed. Keep them in step
// when changing one.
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
// Has to stay below Run, which it copies: objects in one source file are initialised from top to
// bottom. Cheer needs Stand in the same way.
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
