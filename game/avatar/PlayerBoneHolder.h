#pragma once

#include <array>
#include <map>
#include <span>
#include <string>
#include <vector>

#include "runtime/scene/Component.h"

namespace Common {

/// The bones that the match engine turns, in its order.
enum class BoneName : int {
    none = -1,
    player,   // the model's root
    body,     // the top of the rig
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

/// Speed over the last few places of something.
class VelocityCalculator {
public:
    explicit VelocityCalculator(int size) : positions(static_cast<size_t>(size)) {}

    /// A step of 0 s only notes the place.
    void RecordPosition(rt::Vec3 position, float seconds);
    rt::Vec3 Velocity;

private:
    std::vector<rt::Vec3> positions;
    size_t currentIndex = 0;
};

/// Poses a player's bones from the engine's frames, and keeps his marks under his feet and his name towards
/// the camera.
///
/// The engine sends offsets from the rest pose: arms out, looking along -z. That is read once, when the
/// component is created, so nobody may turn a bone before. Every `t` is clamped to 0..1.
class PlayerBoneHolder : public rt::Component {
public:
    static constexpr int BoneCount = static_cast<int>(BoneName::count);
    struct BonePose {
        rt::Vec3 position;
        rt::Quat rotation;
    };
    static void Describe(rt::Fields<PlayerBoneHolder>& saved);

    std::array<rt::Ref<rt::Object>, BoneCount> body;
    rt::Object& Bone(BoneName bone) const { return *body[static_cast<size_t>(bone)]; }

    // Each may be none. Those of the template start hidden; the match adds the last four.
    rt::Ref<rt::Object> selectedMark, selectedMark2;
    rt::Ref<rt::Object> buffStrengthen, buffAutoShoot, effectStrengthen, effectAutoShoot;
    rt::Ref<rt::Object> heroHaloYellow, heroHaloPurple;
    rt::Ref<rt::Object> heroMark, heroName, offsideMark, shadowNight;

    void ApplyRotationOffset(BoneName bone, rt::Quat previous, rt::Quat current, float t);
    void ApplyRotationOffset(BoneName bone, rt::Quat offset);
    /// From where the bone is.
    void ApplyRotationOffset(BoneName bone, rt::Quat offset, float t);
    /// All bones from where they are, by offsets in the world.
    void ApplyRotationOffset(std::span<const rt::Quat, BoneCount> offsets, float t);
    void ApplyPositionOffset(rt::Vec3 previous, rt::Vec3 current, float t);
    void ApplyPositionOffset(rt::Vec3 position, float t);
    void ApplyPositionOffset(std::span<const rt::Vec3> positions, float t);

    void UpdateFootVelocity(float seconds);
    rt::Vec3 LeftFootVelocity() const { return leftFootVelocityCalculator.Velocity; }
    rt::Vec3 RightFootVelocity() const { return rightFootVelocityCalculator.Velocity; }
    /// Where his body faces.
    rt::Vec3 Forward() const;

    /// Past the offsets: slot 0 is the top of the rig here, slot 1 the pelvis.
    void SetLocalRotation(BoneName bone, rt::Quat rotation);
    /// Turns the root round for `SetLocalRotation`; switching it off brings the rest pose back.
    void SetLocalRootYaw(bool local);
    void TransferBodyRotationToPlayer(bool revise);
    /// Lifts him until no bone is below the grass.
    void EnsureOnTheGround();

    /// The root in the world, then "Bip01" and all below it in their parents, depth first.
    std::vector<BonePose> CloneBoneTransform(bool revise) const {
        return CloneBoneTransform(Owner(), revise);
    }
    static std::vector<BonePose> CloneBoneTransform(const rt::Object& root, bool revise);
    /// Hair and cards hang on bones but are no part of a pose.
    static bool IsPoseAttachment(const rt::Object& node, const rt::Object& skeletonRoot);
    /// The first call looks up all `names`; none for any other.
    rt::Object* GetSkinBoneNode(const std::string& name, std::span<const std::string> names);

private:
    void Created() override;
    void Update() override;
    void LateUpdate() override;
    void ReadRestPose();
    void FindMarks();
    void ShowNameLabel();
    rt::Quat LocalOfOffset(BoneName bone, rt::Quat offset);

    bool knowsRestPose = false;
    std::array<rt::Quat, BoneCount> TposRotations, TposInverselocalRotations, localBindRotations;
    std::array<rt::Ref<rt::Object>, BoneCount> localBody;
    bool localProtocolActive = false;
    bool animating = false;   // the name is on its way back to its size
    VelocityCalculator leftFootVelocityCalculator{2}, rightFootVelocityCalculator{2};
    std::map<std::string, rt::Ref<rt::Object>> skinBoneNodes;
};

}   // namespace Common
