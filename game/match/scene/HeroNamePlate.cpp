#include "game/match/scene/HeroNamePlate.h"

#include <algorithm>

#include "game/avatar/PlayerBoneHolder.h"
#include "game/level/Court.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "game/protocol/game.pb.h"
#include "runtime/draw/Camera.h"

namespace {

/// Whom the player should pass to now.
const Common::PlayerBoneHolder* HintedMate(const PZ::Match& match) {
    const PZ::BallDestInput* input = match.ballDestInput.Get();
    if (!input->CurrentInput) return nullptr;
    const Common::PlayerBoneHolder* mate = match.GetPlayerById(input->CurrentInput->targetid());
    return match.heroBoneHolder == mate ? nullptr : mate;
}

/// `half` is the plate's own, as a share of the screen.
bool Covers(const rt::Camera& camera, rt::Vec3 plate, rt::Vec2 half, rt::Vec3 man) {
    constexpr rt::Vec3 head{0, 2, 0};
    const rt::Vec3 feet = camera.WorldToViewport(man), top = camera.WorldToViewport(man + head);
    const rt::Vec2 screen = camera.PictureSize();
    const float halfMan = (top.y - feet.y) * screen.y / screen.x / 5;
    return feet.z > 0 && std::abs(plate.x - feet.x) < half.x + halfMan && plate.y - half.y < top.y &&
           plate.y + half.y > feet.y;
}

/// Another's head lies between the pointer and the plate: one would take him for the hero.
bool PointsAtTwo(const PZ::Match& match, const rt::Camera& camera, rt::Vec3 plate, float halfHeight) {
    constexpr float halfPointer = 0.01f;
    for (int slot = 0; slot < PZ::Match::teamPlayerCount; ++slot) {
        const Common::PlayerBoneHolder* man = match.GetPlayer(0, slot);
        if (man && match.heroBoneHolder != man &&
            Covers(camera, plate, {halfPointer, halfHeight}, man->Place().Position()))
            return true;
    }
    return false;
}

bool CoversGoal(const rt::Camera& camera, rt::Vec3 plate, rt::Vec2 half) {
    rt::Vec2 least{2, 2}, most{-1, -1};
    for (const rt::Vec3 post : Court::GoalPosts)
        for (const float height : {0.f, Court::goalHeight}) {
            const rt::Vec3 end = camera.WorldToViewport({post.x, height, post.z});
            if (end.z <= 0) return false;
            least = {std::min(least.x, end.x), std::min(least.y, end.y)};
            most = {std::max(most.x, end.x), std::max(most.y, end.y)};
        }
    return plate.x + half.x > least.x && plate.x - half.x < most.x && plate.y + half.y > least.y &&
           plate.y - half.y < most.y;
}

}   // namespace

void HeroNamePlate::LateUpdate() {
    constexpr float largestMetre = 0.13f, nearestMetre = 0.17f,
                    margin = 0.02f;   // shares of the screen's width
    constexpr float readable = 0.6f;
    const PZ::Match* match = PZ::Match::GetMatch();
    const rt::Camera* camera = match ? match->PlayCamera() : nullptr;
    if (!camera) return;
    const rt::Quat facing = camera->Place().Rotation();
    Place().SetRotation(facing);

    const rt::Vec3 seen = camera->WorldToViewport(Place().Position());
    const float metre = camera->WorldToViewport(Place().Position() + facing * rt::Vec3{1, 0, 0}).x - seen.x;
    if (seen.z <= 0 || metre <= 0) return;
    // From near he is plain to see, and it would cover the goal.
    float scale = std::clamp((nearestMetre - metre) / (nearestMetre - largestMetre), 0.f, 1.f);
    if (scale < readable) scale = 0;
    Place().SetLocalScale({scale, scale, scale});
    if (scale == 0) return;

    // The pointer stays over his head, and the plate over the pointer: it leaves the screen when he does.
    const float unit = metre * scale;
    const float half = Owner().Find("plate")->Place().LocalScale().x / 2;
    const float inside = std::clamp(seen.x, margin + half * unit, 1 - margin - half * unit);
    const float shift = std::clamp((inside - seen.x) / unit, -half, half);
    for (rt::Object* part : Owner().Children()) {
        const rt::Vec3 place = part->Place().LocalPosition();
        if (part->Name() != "pointer") part->Place().SetLocalPosition({shift, place.y, place.z});
    }

    const rt::Transform& plate = Owner().Find("plate")->Place();
    const rt::Vec2 screen = camera->PictureSize();
    const rt::Vec2 size{half * unit, plate.LocalScale().y / 2 * unit * screen.x / screen.y};
    const rt::Vec3 middle = camera->WorldToViewport(plate.Position());
    const PZ::BallDestInput* input = match->ballDestInput.Get();
    if (!input || !input->IsHeroTime()) return;
    const Common::PlayerBoneHolder* mate = HintedMate(*match);
    if (CoversGoal(*camera, middle, size) ||
        (mate && Covers(*camera, middle, size, mate->Place().Position())) ||
        PointsAtTwo(*match, *camera, middle, size.y))
        Place().SetLocalScale({0, 0, 0});
}
