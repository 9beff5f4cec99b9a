/*
 * Poses a player's rig from rotations it is given, then hangs his marks and name on the result.
 * Everything rests on the pose that `ReadRestPose` takes once, before any bone is turned. Offsets
 * are combined with the rest rotations and go to `body`; plain local rotations go to `localBody`,
 * whose first two slots sit one bone lower, with `SetLocalRootYaw` turning the root for that path.
 * `LateUpdate` reads the ankles, so it must run after the frame's posing.
 */
#include "game/avatar/PlayerBoneHolder.h"

#include <algorithm>
#include <utility>

#include "game/level/RunningMatch.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Camera.h"
#include "runtime/tween/Tween.h"

namespace Common {

static rt::Quat HalfTurn() {
    return rt::Quat::Euler(0, 180, 0);
}

// After the index moves on it points at the oldest place kept. With the two places used here that
// is the one from the call before: write slot 0, compare with slot 1.
void VelocityCalculator::RecordPosition(rt::Vec3 position, float seconds) {
    positions[currentIndex] = position;
    currentIndex = (currentIndex + 1) % positions.size();
    if (positions.size() >= 2 && seconds > 0) Velocity = (position - positions[currentIndex]) / seconds;
}

void PlayerBoneHolder::Describe(rt::Fields<PlayerBoneHolder>& saved) {
    saved("body", &PlayerBoneHolder::body);
    saved("selectedMark", &PlayerBoneHolder::selectedMark);
    saved("selectedMark2", &PlayerBoneHolder::selectedMark2);
    saved("heroMark", &PlayerBoneHolder::heroMark);
    saved("heroName", &PlayerBoneHolder::heroName);
    saved("offsideMark", &PlayerBoneHolder::offsideMark);
    saved("shadowNight", &PlayerBoneHolder::shadowNight);
}

void PlayerBoneHolder::Created() {
    FindMarks();
    ReadRestPose();
}

void PlayerBoneHolder::FindMarks() {
    // Tells whether it had to look, not whether it found anything. A mark that is already set is
    // neither looked up nor hidden, and its effect is then not looked for either.
    const auto find = [this](rt::Ref<rt::Object>& mark, std::string_view path) {
        if (mark) return false;
        mark = Owner().Find(path);
        if (mark) mark->SetActive(false);
        return true;
    };
    find(selectedMark2, "selected2");
    find(selectedMark, "selected");
    if (find(buffStrengthen, "buff/strengthen")) find(effectStrengthen, "buff/strengthen/effect");
    if (find(buffAutoShoot, "autoshoot")) find(effectAutoShoot, "autoshoot/effect");
    find(heroHaloYellow, "halo_yellow");
    find(heroHaloPurple, "halo_purple");
}

/// Also before the first turn of a model that is posed while it has never been shown.
void PlayerBoneHolder::ReadRestPose() {
    // The flag is set before reading, so later calls return at once and cannot take a turned bone
    // for the rest pose.
    if (std::exchange(knowsRestPose, true)) return;
    for (size_t slot = 0; slot < body.size(); ++slot) {
        if (!body[slot]) continue;
        const rt::Transform& bone = body[slot]->Place();
        TposRotations[slot] = bone.Rotation();
        // World rotation times inverse local rotation is the parent's rotation; its inverse is
        // kept to bring world rotations into the parent's space.
        TposInverselocalRotations[slot] = Inverse(bone.Rotation() * Inverse(bone.LocalRotation()));
    }
    localBody = body;
    localBody[0] = body[1];
    // Without a pelvis, slot 1 stays the top of the rig, the same bone as slot 0.
    if (rt::Object* pelvis = body[1] ? body[1]->Find("Bip01 Pelvis") : nullptr) localBody[1] = pelvis;
    for (size_t slot = 0; slot < body.size(); ++slot)
        if (localBody[slot]) localBindRotations[slot] = localBody[slot]->Place().LocalRotation();
}

void PlayerBoneHolder::Update() {
    for (const auto& ring : {selectedMark, selectedMark2})
        if (ring && ring->IsActive()) ring->Place().Rotate({0, rt::Clock::DeltaTime() * 360, 0});
    if (!buffStrengthen || !buffAutoShoot) return;
    // Shown together, the two stand at -0.5 and 0.5; one alone is centred.
    const float apart = buffStrengthen->IsActive() == buffAutoShoot->IsActive() ? 0.5f : 0;
    buffStrengthen->Place().SetLocalPosition({-apart, 0, 0});
    buffAutoShoot->Place().SetLocalPosition({apart, 0, 0});
}

/// After frames and cutscenes have moved him.
void PlayerBoneHolder::LateUpdate() {
    const auto underFeet = [this](const rt::Ref<rt::Object>& mark, float height) {
        if (!mark || !mark->IsActive()) return;
        // Only x and z come from the ankles. The height is fixed, so a mark stays on the grass
        // while he jumps.
        const rt::Vec3 feet =
            (Bone(BoneName::left_ankle).Place().Position() + Bone(BoneName::right_ankle).Place().Position()) /
            2;
        mark->Place().SetPosition({feet.x, height, feet.z});
    };
    underFeet(heroMark, 0.01f);
    // A millimetre above the hero's mark, so that the two do not lie in one plane.
    underFeet(offsideMark, 0.011f);
    underFeet(shadowNight, 0.011f);
    if (shadowNight && shadowNight->IsActive()) shadowNight->Place().SetRotation({});
    ShowNameLabel();
}

void PlayerBoneHolder::ShowNameLabel() {
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    const rt::Camera* camera = heroName && match ? match->PlayCamera() : nullptr;
    if (!camera || heroName->Name().find("New") != std::string::npos) return;
    rt::Transform& label = heroName->Place();
    label.SetRotation(camera->Place().Rotation());
    if (match->IsPlayCameraFollowing() && match->IsHeroAiming()) {
        // Grows with the camera's height: at 0.84 the scale is 0.6 * 2 = 1.2.
        const float scale = 0.6f * (match->PlayCameraHeight() + 1.16f);
        label.SetLocalScale({scale, scale, scale});
    } else if (label.LocalScale() != rt::Vec3{1, 1, 1} && !animating) {
        // Keeps the following frames from starting another tween while this one runs. The end sets
        // exactly 1, since the test above compares exactly.
        animating = true;
        rt::ScaleTo(*heroName, 1.f, 0.5f).OnComplete([self = rt::Ref(*this)] {
            if (!self) return;
            if (self->heroName) self->heroName->Place().SetLocalScale({1, 1, 1});
            self->animating = false;
        });
    }
}

rt::Quat PlayerBoneHolder::LocalOfOffset(BoneName bone, rt::Quat offset) {
    ReadRestPose();
    const auto slot = static_cast<size_t>(bone);
    // Turns the rest rotation by the offset in the world, then expresses it in the parent's rest
    // space. With no offset this gives back the bone's local rest rotation.
    return TposInverselocalRotations.at(slot) * offset * TposRotations[slot];
}

void PlayerBoneHolder::ApplyRotationOffset(BoneName bone, rt::Quat previous, rt::Quat current, float t) {
    ApplyRotationOffset(bone, rt::Lerp(previous, current, t));
}

void PlayerBoneHolder::ApplyRotationOffset(BoneName bone, rt::Quat offset) {
    const rt::Quat local = LocalOfOffset(bone, offset);
    Bone(bone).Place().SetLocalRotation(local);
}

void PlayerBoneHolder::ApplyRotationOffset(BoneName bone, rt::Quat offset, float t) {
    const rt::Quat local = LocalOfOffset(bone, offset);
    // Starts from the present rotation, so repeated calls close in on the goal: two calls with 0.5
    // cover three quarters of the way.
    Bone(bone).Place().SetLocalRotation(rt::Slerp(Bone(bone).Place().LocalRotation(), local, t));
}

void PlayerBoneHolder::ApplyRotationOffset(std::span<const rt::Quat, BoneCount> offsets, float t) {
    ReadRestPose();
    for (size_t slot = 0; slot < body.size(); ++slot) {
        rt::Transform& bone = body[slot]->Place();
        // The present rotation is read after earlier slots have turned, so it includes what a
        // parent among them passed on. Each slot must hold a bone.
        bone.SetRotation(rt::Lerp(bone.Rotation(), offsets[slot] * TposRotations[slot], t));
    }
}

void PlayerBoneHolder::ApplyPositionOffset(rt::Vec3 previous, rt::Vec3 current, float t) {
    Place().SetLocalPosition(rt::Lerp(previous, current, rt::Clamp01(t)));
}

void PlayerBoneHolder::ApplyPositionOffset(rt::Vec3 position, float t) {
    ApplyPositionOffset(Place().LocalPosition(), position, t);
}

void PlayerBoneHolder::ApplyPositionOffset(std::span<const rt::Vec3> positions, float t) {
    // Only the first position counts; an empty list leaves him where he is.
    if (!positions.empty()) ApplyPositionOffset(positions[0], t);
}

// Call once per step with that step's length, because each speed is measured from the previous
// call.
void PlayerBoneHolder::UpdateFootVelocity(float seconds) {
    leftFootVelocityCalculator.RecordPosition(Bone(BoneName::left_ankle).Place().Position(), seconds);
    rightFootVelocityCalculator.RecordPosition(Bone(BoneName::right_ankle).Place().Position(), seconds);
}

rt::Vec3 PlayerBoneHolder::Forward() const {
    // Taking the rest rotation out leaves the turn made since, applied to the -z he faced at rest.
    // Unturned, the result is (0, 0, -1). The rest pose must have been read already.
    return Bone(BoneName::body).Place().Rotation() * Inverse(TposRotations[1]) * rt::Vec3{0, 0, -1};
}

void PlayerBoneHolder::SetLocalRotation(BoneName bone, rt::Quat rotation) {
    ReadRestPose();
    const auto& local = localBody.at(static_cast<size_t>(bone));
    (local ? local->Place() : Bone(bone).Place()).SetLocalRotation(rotation);
}

void PlayerBoneHolder::SetLocalRootYaw(bool local) {
    // Must come before the root turns, or the half turn would end up in the rest rotations.
    ReadRestPose();
    const bool wasLocal = std::exchange(localProtocolActive, local);
    Place().SetLocalRotation(local ? HalfTurn() : rt::Quat{});
    // Only the change from on to off restores the bones; switching off again resets the root
    // alone.
    for (size_t slot = 0; wasLocal && !local && slot < localBody.size(); ++slot)
        if (localBody[slot]) localBody[slot]->Place().SetLocalRotation(localBindRotations[slot]);
}

void PlayerBoneHolder::TransferBodyRotationToPlayer(bool revise) {
    // The direction has to be taken before the body's own rotation is cleared below. If he faces
    // almost straight up or down, too little is left on the level and the root keeps its rotation.
    const rt::Vec3 level{Forward().x, 0, Forward().z};
    if (localProtocolActive && Dot(level, level) > 0.000001f)
        Place().SetRotation(rt::Quat::LookRotation(rt::Normalized(level)) *
                            (revise ? rt::Quat{} : HalfTurn()));
    // Relative to the present rotation, so a second call with `revise` turns him back.
    if (!localProtocolActive && revise) Place().SetLocalRotation(Place().LocalRotation() * HalfTurn());
    Bone(BoneName::body).Place().SetLocalRotation({});
}

void PlayerBoneHolder::EnsureOnTheGround() {
    // Starting at 0 means he is lifted but never lowered: a lowest bone at -0.2 raises him by 0.2.
    // The root itself is not measured.
    float lowest = 0;
    for (size_t slot = 1; slot < body.size(); ++slot)
        lowest = std::min(lowest, body[slot]->Place().Position().y);
    if (lowest < 0) Place().SetPosition(Place().Position() - rt::Vec3{0, lowest, 0});
}

std::vector<PlayerBoneHolder::BonePose> PlayerBoneHolder::CloneBoneTransform(const rt::Object& root,
                                                                             bool revise) {
    std::vector<BonePose> pose;
    pose.reserve(128);
    pose.push_back(
        {root.Place().Position(), (revise ? Inverse(HalfTurn()) : rt::Quat{}) * root.Place().Rotation()});
    const auto add = [&](const auto& self, const rt::Object& node) -> void {
        // Leaving here drops the whole branch, so the order of entries does not depend on hair or
        // cards.
        if (IsPoseAttachment(node, root)) return;
        pose.push_back({node.Place().LocalPosition(), node.Place().LocalRotation()});
        for (const rt::Object* child : node.Children()) self(self, *child);
    };
    // Without this rig the pose holds the root alone.
    if (const rt::Object* rig = root.Find("Bip01")) add(add, *rig);
    return pose;
}

bool PlayerBoneHolder::IsPoseAttachment(const rt::Object& node, const rt::Object& skeletonRoot) {
    // Looks at the ancestors too, so a node deep inside a hair piece counts. The skeleton root's
    // own name is not tested.
    for (const rt::Object* above = &node; above && above != &skeletonRoot; above = above->Parent())
        if (above->Name().starts_with("hair_") || above->Name().starts_with("card_")) return true;
    return false;
}

rt::Object* PlayerBoneHolder::GetSkinBoneNode(const std::string& name, std::span<const std::string> names) {
    // Filled once: later calls ignore `names`, and a name left out of the first list gives null.
    if (skinBoneNodes.empty())
        for (const std::string& wanted : names)
            skinBoneNodes[wanted] = Name() == wanted ? &Owner() : Owner().FindBelow(wanted);
    const auto found = skinBoneNodes.find(name);
    return found == skinBoneNodes.end() ? nullptr : found->second.Get();
}

}   // namespace Common
