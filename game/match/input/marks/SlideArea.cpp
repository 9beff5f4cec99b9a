/*
 * Covers the ground around its object with a fan of four triangles that leaves the sector open.
 * UpdateMesh makes the shape, while the opacity lives only in the block, so either can change
 * without the other.
 */
#include "game/match/input/marks/SlideArea.h"

#include <utility>

#include "game/match/input/Yaw.h"
#include "game/ui/Inks.h"

void SlideArea::Created() {
    if (const auto shader = rt::Shader::Find("Aim/Outside"))
        materials = {std::make_shared<rt::Material>(shader)};
    SetOpacity(0.5f);
}

void SlideArea::SetOpacity(float a) {
    rt::Color ink = inks::Night.color;
    ink.a = a;
    block.SetColor("_Color", ink);
}

void SlideArea::UpdateMesh(float angle) {
    // slideAngle is empty at first, so the first call builds the fan whatever the angle; after
    // that the same angle costs nothing.
    if (std::exchange(slideAngle, angle) == angle) return;
    constexpr float radius = 200;
    rt::MeshData fan;
    fan.positions.emplace_back();
    // For 40 these are 40, 110, 180, -110 and -40, which leaves 80 degrees open. The straight
    // outer edges then come as near as 164 m.
    for (const float yaw : {angle, (angle + 180) / 2, 180.f, -(angle + 180) / 2, -angle})
        fan.positions.push_back(Yaw::Forward(Yaw::Turn(yaw)) * radius);
    fan.indexes = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5};
    mesh = std::make_shared<rt::Mesh>(std::move(fan));
}
