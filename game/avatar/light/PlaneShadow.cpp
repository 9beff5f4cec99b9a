/*
 * Places a player's shadow once in `Init`, and any other shadow anew in each `LateUpdate`, from
 * the parent's position and the light.
 */
#include "game/avatar/light/PlaneShadow.h"

#include "runtime/draw/Renderer.h"

void PlaneShadow::Describe(rt::Fields<PlaneShadow>& saved) {
    saved("lightDir", &PlaneShadow::lightDir);
    saved("bPlayer", &PlaneShadow::bPlayer);
}

void PlaneShadow::Init(rt::Vec3 light, bool isPlayer) {
    lightDir = light;
    bPlayer = isPlayer;
    const rt::Vec3 away{-light.x, 0, -light.z};
    // A light straight overhead gives no direction to turn to. The shift and turn below add to the
    // present placement, so a second call would move the shadow again.
    if (!isPlayer || away == rt::Vec3{}) return;
    Place().SetLocalPosition(Place().LocalPosition() + away);
    Place().SetLocalRotation(rt::Quat::FromTo({-1, 0, 0}, away) * Place().LocalRotation());
}

void PlaneShadow::LateUpdate() {
    if (auto* renderer = Get<rt::Renderer>()) renderer->SetEnabled(lightDir.y > 0);
    if (bPlayer || lightDir.y <= 0 || !Owner().Parent()) return;
    const rt::Vec3 above = Owner().Parent()->Place().Position();
    // Follows the light down to height 0: a parent at height 2 with light (1, 2, 0) gets its
    // shadow 1 back along x.
    if (above.y > 0) Place().SetPosition(above - lightDir * (above.y / lightDir.y));
}
