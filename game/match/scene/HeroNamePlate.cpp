#include "game/match/scene/HeroNamePlate.h"

#include <algorithm>

#include "game/match/input/BallDestInput.h"
#include "game/match/scene/Match.h"
#include "runtime/draw/Camera.h"
#include "runtime/ui/Canvas.h"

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
    const float onScreen = metre * camera->PictureSize().x / rt::Canvas::ScreenSize().x;
    // From near he is plain to see, and while the player aims it would lie over what he aims at.
    float scale = std::clamp((nearestMetre - onScreen) / (nearestMetre - largestMetre), 0.f, 1.f);
    if (scale < readable || match->ballDestInput->IsHeroTime()) scale = 0;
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
}
