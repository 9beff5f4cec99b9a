/*
 * Draws a burst or an endless stream of small plates from one age and one seed. Play and Update
 * move the age, where -1 means not playing; FillMesh works out the plates anew from a random
 * sequence that restarts in each call. The number and order of the draws must therefore stay the
 * same from frame to frame, or the plates would jump.
 */
#include "game/ui/images/UI_Confetti.h"

#include <cmath>
#include <numbers>

#include "game/ui/Inks.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Random.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Ease.h"

void UI_Confetti::Describe(rt::Fields<UI_Confetti>& saved) {
    saved.Inherit<rt::UiGraphic>();
    saved("count", &UI_Confetti::count);
    saved("life", &UI_Confetti::life);
    saved("reach", &UI_Confetti::reach);
    saved("fall", &UI_Confetti::fall);
    saved("size", &UI_Confetti::size);
    saved("cone", &UI_Confetti::cone);
    saved("loops", &UI_Confetti::loops);
    saved("inks", &UI_Confetti::inks);
    saved("sprite", &UI_Confetti::sprite);
}

void UI_Confetti::Enabled() {
    if (loops) age = 0;
}

void UI_Confetti::Play() {
    Owner().SetActive(true);
    // Under a hidden parent the object is still not active here, so it does not start. The new
    // round changes the seed and with it the throw.
    age = IsActiveAndEnabled() ? 0 : -1;
    ++round;
}

void UI_Confetti::Update() {
    if (!IsPlaying()) return;
    age += rt::Clock::DeltaTime();
    if (age >= life) age = loops ? std::fmod(age, life) : -1;
}

/// Nothing is stored for a plate: the same seed throws it the same way in every frame.
void UI_Confetti::FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) {
    if (!IsPlaying() || (sprite && !sprite->IsThere())) return;
    rt::Random chance(round * 977 + static_cast<uint64_t>(Owner().Id()));
    const rt::Rect area = Box().Area();
    for (int plate = 0; plate < count; ++plate) {
        // A looping plate has its own phase: at age 0.3 of life 0.6 with a draw of 0.7, 1.2 wraps
        // to 0.2. In a single burst all plates share one time.
        const float time = std::fmod(age / life + (loops ? chance.Float() : 0), 1.f);
        const float heading = chance.Float(-cone, cone) * std::numbers::pi_v<float> / 180;
        const float way = reach * chance.Float(0.35f, 1) * rt::Eased(rt::Ease::OutCubic, time);
        const rt::Vec2 born{chance.Float(area.x, area.Right()), chance.Float(area.y, area.Top())};
        const rt::Vec2 at =
            born + rt::Vec2{std::sin(heading) * way, std::cos(heading) * way - fall * time * time};
        // A plate keeps its size until time 0.75 and then shrinks to nothing: at 0.9 it has 0.4 of
        // it.
        const float half = size / 2 * chance.Float(0.6f, 1) * rt::Clamp01((1 - time) * 4);
        const float turn = chance.Float(0, 6) + time * chance.Float(-7, 7);
        const rt::Color ink = inks.empty() ? color : inks[static_cast<size_t>(plate) % inks.size()];
        if (sprite) {
            // The shadow goes in first, so that the picture covers it.
            AddPicture(mesh, at + rt::Vec2{0.12f, -0.12f} * half, half, turn / 7, ::inks::Night.color);
            AddPicture(mesh, at, half, turn / 7, ink);
            continue;
        }
        const rt::Vec2 along = rt::Vec2{std::cos(turn), std::sin(turn)} * half;
        // The width swings between 0.2 and 0.7 of the length, which looks like a plate turning
        // over.
        const rt::Vec2 across = rt::Vec2{-along.y, along.x} * (0.45f + 0.25f * std::sin(turn * 2));
        const rt::Vec2 corners[] = {at - along - across, at + along - across, at + along + across,
                                    at - along + across};
        mesh.Polygon(corners, ink, 1 / pixelsPerUnit);
    }
}

/// However far it flies, it is no sheet that goes on beside the screen.
void UI_Confetti::PaintWhole(rt::UiPaint& paint) {
    const rt::ScreenPlace alone{paint.screen.zoom, 0, paint.screen.whole, paint.screen.whole};
    rt::UiPaint own{paint.batch, paint.fromWorld, paint.pixelsPerUnit, paint.tint, alone};
    UiGraphic::PaintWhole(own);
}

void UI_Confetti::AddPicture(rt::UiMesh& mesh, rt::Vec2 at, float half, float turn, rt::Color ink) const {
    // The mesh may already hold other plates, so only the corners added here are turned about the
    // origin and then moved.
    const size_t first = mesh.vertices.size();
    mesh.Quad({-half, -half, 2 * half, 2 * half}, sprite->Uv(), ink);
    for (size_t corner = first; corner < mesh.vertices.size(); ++corner) {
        const rt::Vec2 flat = mesh.vertices[corner].position;
        mesh.vertices[corner].position = at + rt::Vec2{flat.x * std::cos(turn) - flat.y * std::sin(turn),
                                                       flat.x * std::sin(turn) + flat.y * std::cos(turn)};
    }
}
