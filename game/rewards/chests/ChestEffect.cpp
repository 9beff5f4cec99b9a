/*
 * Draws a fan of light rays behind a bag, and passes colours and visibility on to the bag's three
 * lights. The rays depend only on an age that starts again at 0 when they are enabled, so showing
 * them anew replays the fanning out.
 */
#include "game/rewards/chests/ChestEffect.h"

#include <cmath>
#include <numbers>

#include "game/ui/controls/Optional.h"
#include "runtime/core/Clock.h"

void UI_Rays::Update() {
    age += rt::Clock::DeltaTime();
}

void UI_Rays::FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) {
    constexpr int rays = 16;
    constexpr float step = 2 * std::numbers::pi_v<float> / rays, reach = 3600;
    // The factor grows from 0.05 at age 0 to 1 at 0.171 s. Then a ray is step / 2 wide, 11.25 of
    // its 22.5 degrees, so light and gap are equal.
    const float halfWidth = step / 4 * std::min(age / 0.18f + 0.05f, 1.f);   // they fan out
    const auto tip = [](float angle) { return rt::Vec2{std::cos(angle), std::sin(angle)} * reach; };
    for (int ray = 0; ray < rays; ++ray) {
        const float angle = (ray + 0.5f) * step - age * 0.04f;
        const rt::Vec2 corners[] = {{}, tip(angle - halfWidth), tip(angle + halfWidth)};
        mesh.Polygon(corners, color, 1 / pixelsPerUnit);
    }
}

void ChestEffect::Describe(rt::Fields<ChestEffect>& saved) {
    saved("lightcolor1", &ChestEffect::lightcolor1);
    saved("lightcolor2", &ChestEffect::lightcolor2);
    saved("lightcolor3", &ChestEffect::lightcolor3);
    saved("light1", &ChestEffect::light1);
    saved("light2", &ChestEffect::light2);
    saved("light3", &ChestEffect::light3);
}

// The colours are kept as well as applied, because Start applies the kept ones again; a call made
// before Start is not lost.
void ChestEffect::SetLightColors(rt::Color first, rt::Color second, rt::Color third) {
    lightcolor1 = first, lightcolor2 = second, lightcolor3 = third;
    if (light1) light1->SetColor(first);
    if (light2) light2->SetColor(second);
    if (light3) light3->SetColor(third);
}

void ChestEffect::SetSparkling(bool isSparkling) {
    ui::Show(light2, isSparkling);
    ui::Show(light3, isSparkling);
}
