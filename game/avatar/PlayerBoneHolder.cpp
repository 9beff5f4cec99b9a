#include "game/avatar/PlayerBoneHolder.h"

#include <algorithm>

#include "game/level/RunningMatch.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Camera.h"

namespace Common {

void PlayerBoneHolder::Describe(rt::Fields<PlayerBoneHolder>& saved) {
    saved("body", &PlayerBoneHolder::body);
}

void PlayerBoneHolder::Created() {
    const std::pair<rt::Ref<rt::Object>&, const char*> marks[] = {
        {selectedMark, "selected"},          {selectedMark2, "selected2"},
        {buffStrengthen, "buff/strengthen"}, {effectStrengthen, "buff/strengthen/effect"},
        {buffAutoShoot, "autoshoot"},        {effectAutoShoot, "autoshoot/effect"},
        {heroHaloYellow, "halo_yellow"},     {heroHaloPurple, "halo_purple"},
    };
    for (const auto& [mark, path] : marks)
        if ((mark = Owner().Find(path))) mark->SetActive(false);

    for (int slot = 0; slot < BoneSlots; ++slot) {
        const rt::Transform& bone = body[slot]->Place();
        TposRotations[slot] = bone.Rotation();
        TposInverselocalRotations[slot] = Inverse(bone.Rotation() * Inverse(bone.LocalRotation()));
    }
}

void PlayerBoneHolder::ApplyRotationOffset(BoneName bone, rt::Quat offset) {
    const int slot = static_cast<int>(bone);
    body[slot]->Place().SetLocalRotation(TposInverselocalRotations[slot] * offset * TposRotations[slot]);
}

void PlayerBoneHolder::ApplyPositionOffset(rt::Vec3 previous, rt::Vec3 current, float t) {
    Place().SetLocalPosition(rt::Lerp(previous, current, rt::Clamp01(t)));
}

void PlayerBoneHolder::ApplyPositionOffset(rt::Vec3 position, float t) {
    ApplyPositionOffset(Place().LocalPosition(), position, t);
}

void PlayerBoneHolder::UpdateFootVelocity(float timeStep) {
    leftFootVelocityCalculator.RecordPosition(Bone(BoneName::left_ankle).Place().Position(), timeStep);
    rightFootVelocityCalculator.RecordPosition(Bone(BoneName::right_ankle).Place().Position(), timeStep);
}

rt::Vec3 PlayerBoneHolder::Forward() const {
    const rt::Quat atRest = TposRotations[static_cast<int>(BoneName::body)];
    return Bone(BoneName::body).Place().Rotation() * Inverse(atRest) * rt::Vec3{0, 0, -1};
}

void PlayerBoneHolder::LateUpdate() {
    for (const auto& mark : {selectedMark, selectedMark2})
        if (mark && mark->IsActive()) mark->Place().Rotate({0, 360 * rt::Clock::DeltaTime(), 0});
    PlaceGroundMarks();
    TurnName();
    if (!buffStrengthen || !buffAutoShoot) return;
    const float apart = buffStrengthen->IsActive() == buffAutoShoot->IsActive() ? 0.5f : 0;
    buffStrengthen->Place().SetLocalPosition({-apart, 0, 0});
    buffAutoShoot->Place().SetLocalPosition({apart, 0, 0});
}

void PlayerBoneHolder::PlaceGroundMarks() {
    const auto putAtFeet = [&](const rt::Ref<rt::Object>& mark, float height) {
        if (!mark || !mark->IsActive()) return;
        const rt::Vec3 feet = rt::Lerp(Bone(BoneName::left_ankle).Place().Position(),
                                       Bone(BoneName::right_ankle).Place().Position(), 0.5f);
        mark->Place().SetPositionAndRotation({feet.x, height, feet.z}, {});
    };
    putAtFeet(heroMark, 0.01f);
    putAtFeet(offsideMark, 0.011f);
    putAtFeet(shadowNight, 0.011f);
}

/// While the hero aims, his name keeps its size on the screen. The newer label looks after itself.
void PlayerBoneHolder::TurnName() {
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    const rt::Camera* camera = heroName && match ? match->PlayCamera() : nullptr;
    if (!camera || heroName->Name().find("New") != std::string::npos) return;
    rt::Transform& label = heroName->Place();
    label.SetRotation(camera->Place().Rotation());
    const float size = camera->IsEnabled() && match->IsHeroAiming()
                           ? 0.6f * (match->PlayCameraHeight() + 1.16f)
                           : rt::Lerp(label.LocalScale().x, 1, std::min(6 * rt::Clock::DeltaTime(), 1.f));
    label.SetLocalScale({size, size, size});
}

}   // namespace Common
