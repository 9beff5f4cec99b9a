#pragma once

#include <array>

#include "runtime/scene/Component.h"

namespace Common {

/// The bones that the match engine turns, in its order.
enum class BoneName {
    none = -1,
    player,   // the model's root
    body,
    middle,
    neck,
    left_shoulder,
    left_elbow,
    left_hand,
    right_shoulder,
    right_elbow,
    right_hand,
    left_thigh,
    left_knee,
    left_ankle,
    right_thigh,
    right_knee,
    right_ankle,
    count,
};

/// The speed of a point between its last two places.
class VelocityCalculator {
public:
    void RecordPosition(rt::Vec3 position, float timeStep) {
        if (timeStep > 0) Velocity = (position - last) / timeStep;
        last = position;
    }

    rt::Vec3 Velocity;

private:
    rt::Vec3 last;
};

/// On the root of every player model: turns the engine's rotations, which are offsets from the rest pose,
/// into those of his bones, and keeps his marks at his feet. The bones must stand at rest when it is created.
class PlayerBoneHolder : public rt::Component {
public:
    static constexpr int BoneSlots = static_cast<int>(BoneName::count);
    static void Describe(rt::Fields<PlayerBoneHolder>& saved);

    // `t` is the share of the way, 0 to 1.
    void ApplyRotationOffset(BoneName bone, rt::Quat previous, rt::Quat current, float t) {
        ApplyRotationOffset(bone, rt::Lerp(previous, current, t));
    }
    void ApplyRotationOffset(BoneName bone, rt::Quat offset);
    void ApplyPositionOffset(rt::Vec3 previous, rt::Vec3 current, float t);
    void ApplyPositionOffset(rt::Vec3 position, float t);   // from where he is

    void UpdateFootVelocity(float timeStep);
    rt::Vec3 LeftFootVelocity() const { return leftFootVelocityCalculator.Velocity; }
    rt::Vec3 RightFootVelocity() const { return rightFootVelocityCalculator.Velocity; }
    rt::Vec3 Forward() const;

    rt::Object& Bone(BoneName name) const { return *body[static_cast<int>(name)]; }

    std::array<rt::Ref<rt::Object>, BoneSlots> body;   // by `BoneName`
    // Any of these may be none.
    rt::Ref<rt::Object> selectedMark, selectedMark2;                    // they spin
    rt::Ref<rt::Object> heroMark, heroName, offsideMark, shadowNight;   // the match adds them
    rt::Ref<rt::Object> buffStrengthen, buffAutoShoot, effectStrengthen, effectAutoShoot;
    rt::Ref<rt::Object> heroHaloYellow, heroHaloPurple;

private:
    void Created() override;
    void LateUpdate() override;
    void PlaceGroundMarks();
    void TurnName();

    std::array<rt::Quat, BoneSlots> TposRotations;               // in the world
    std::array<rt::Quat, BoneSlots> TposInverselocalRotations;   // of each bone's parent
    VelocityCalculator leftFootVelocityCalculator, rightFootVelocityCalculator;
};

}   // namespace Common
