#include "game/match/windows/UI_KitPortrait.h"

#include <algorithm>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/hero/HeroAvatarConfig.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/model/PlayerLODController.h"
#include "game/avatar/model/PlayerLODMatch.h"
#include "game/avatar/poster/PosterCamera.h"
#include "game/avatar/poster/SmoothEdges.h"
#include "game/foundation/Layers.h"
#include "game/foundation/ResourcesManager.h"
#include "runtime/core/Random.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Gpu.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/UiImage.h"

namespace {

using Common::BoneName;

/// Where the parts of the left arm point while he looks along -z; the right one is its mirror.
struct ArmPose {
    rt::Vec3 upperArm, forearm, hand;
};
constexpr ArmPose handOnHip{{0.62f, -0.76f, 0.16f}, {-0.56f, -0.74f, -0.36f}, {-0.6f, -0.5f, -0.6f}};
constexpr ArmPose foldedOver{{0.1f, -0.84f, -0.54f}, {-0.95f, 0.24f, -0.2f}, {-0.85f, 0.2f, 0.48f}};
constexpr ArmPose foldedUnder{{0.1f, -0.92f, -0.38f}, {-0.96f, 0.04f, -0.28f}, {-0.85f, 0.1f, 0.5f}};

/// At rest his arms are stretched out along x.
void PoseArm(const Common::PlayerBoneHolder& man, BoneName shoulder, const ArmPose& pose) {
    const float side = shoulder == BoneName::left_shoulder ? 1 : -1;
    rt::Vec3 before{side, 0, 0};
    int bone = static_cast<int>(shoulder);
    for (const rt::Vec3& left : {pose.upperArm, pose.forearm, pose.hand}) {
        const rt::Vec3 wanted = rt::Normalized(rt::Vec3{side * left.x, left.y, left.z});
        rt::Transform& joint = man.Bone(static_cast<BoneName>(bone++)).Place();
        joint.SetRotation(rt::Quat::FromTo(before, wanted) * joint.Rotation());
        before = wanted;
    }
}

void DressSitter(rt::Object& man, const UI_KitPortrait::Sitter& sitter) {
    // Each team sends another of its outfield players.
    std::vector<rt::Object*> squad(static_cast<size_t>(2 + std::abs(sitter.kitId) % 10));
    squad.back() = &man;
    if (sitter.isHero)
        HeroAvatarConfig::ApplyToHero(man, true, sitter.kitId, -1, false, false);
    else
        TeamAvatarHelper::Apply(squad, sitter.kitId, {}, false, {}, -1, false);
    if (sitter.vest) PlayerAppearanceTool::ShowVest(man, *sitter.vest);
    if (auto* detail = man.Get<PlayerLODMatch>()) detail->setCurrentLevel(PlayerLODController::Highest);
}

}   // namespace

void UI_KitPortrait::Describe(rt::Fields<UI_KitPortrait>& saved) {
    saved("foldsArms", &UI_KitPortrait::foldsArms);
    saved("turn", &UI_KitPortrait::turn);
}

void UI_KitPortrait::Strike(rt::Object& man) const {
    const auto& bones = *man.Get<Common::PlayerBoneHolder>();
    PoseArm(bones, BoneName::left_shoulder, foldsArms ? foldedOver : handOnHip);
    PoseArm(bones, BoneName::right_shoulder, foldsArms ? foldedUnder : handOnHip);
    rt::Transform& neck = bones.Bone(BoneName::neck).Place();
    neck.SetRotation(rt::Quat::Euler(0, -0.7f * turn, 0) * neck.Rotation());   // his eyes stay on the viewer
    man.Place().Rotate({0, turn, 0});
}

void UI_KitPortrait::Show(const Sitter& sitter) {
    auto& image = *Get<rt::UiRawImage>();
    const auto origin = rt::Gpu::Current()
                            ? Common::ResourcesManager::Instance().LoadPrefab("Assets/GameData/Player/skin")
                            : nullptr;
    image.SetEnabled(origin != nullptr);
    if (!origin) return;

    rt::Object& studio = rt::Object::Create("KitPortrait");
    rt::Object& man = origin->Copy(studio);
    const rt::Random before = rt::Random::Shared();   // a seed gives the same play, drawn or not
    DressSitter(man, sitter);
    rt::Random::Shared() = before;
    Strike(man);
    constexpr int layer = Common::Layers::Number("ProfilePicModel");
    man.SetLayerBelow(layer);
    for (auto* edges : man.AllBelow<SmoothEdges>(true)) edges->DestroyNow();   // they would be opaque

    // Twice the pixels that are shown: shrinking them smooths his outline.
    const float share = static_cast<float>(rt::Gpu::Current()->Screen().Width()) / 1242;
    const rt::Vec2 size = image.Box().Size();
    const int height = std::clamp(static_cast<int>(2 * share * size.y), 64, 1600);
    rt::Object& tripod = rt::Object::Create("Camera", studio);
    auto& camera = tripod.Add<rt::Camera>();
    camera.SetEnabled(false);
    camera.target = std::make_shared<rt::RenderTarget>(static_cast<int>(height * size.x / size.y), height);
    camera.layers = 1 << layer;
    camera.background = {0, 0, 0, 0};
    camera.fieldOfView = 17.5f;
    const float eyes = man.Get<Common::PlayerBoneHolder>()->Bone(BoneName::neck).Place().Position().y;
    tripod.Place().SetPosition({0, eyes - 0.25f, -3});
    tripod.Place().LookAt({0, eyes - 0.11f, 0});
    tripod.Add<PosterCamera>().grain = 0;
    camera.Render();

    camera.target->DropDepth();
    image.SetTexture(camera.target->Picture());
    studio.DestroyNow();
}
