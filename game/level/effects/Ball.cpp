/*
 * Switches, thins out and clears what the ball draws behind it: its own trail, the other trails
 * below it and its particles. `Init` gathers them with their colours, and the other trail methods
 * work on what it found, so it has to run before them and again when the objects below the ball
 * change. `ShowOverMen` stands apart from this and swaps the material of the ball itself.
 */
#include "game/level/effects/Ball.h"

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/level/effects/Effects.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/draw/Renderer.h"
#include "runtime/physics/RigidBody.h"

namespace {

/// Two trail items also flash at the kick.
EffectID KickEffectOfWornTrail() {
    const int worn = AvatarManager::Instance().GetMyBallTrailInfo(PZ::CurrentMode().InInstance).Id;
    // For any other item the result is `None`, for which `Effects::Play` makes nothing and returns
    // null.
    return worn == 23018 ? EffectID::kick_time : worn == 23019 ? EffectID::kick_time_23019 : EffectID::None;
}

// Covers half of what is left at each call: while hidden, an alpha of 1 goes to 0.5, 0.25, 0.125.
// Only the alpha heads for 0; the other channels still go to the wanted colour.
rt::Color HalfWayTo(rt::Color now, rt::Color wanted, bool isHidden) {
    if (isHidden) wanted.a = 0;
    return rt::Lerp(now, wanted, 0.5f);
}

}   // namespace

void Ball::Describe(rt::Fields<Ball>& saved) {
    saved("originTrail", &Ball::originTrail);
}

// The colours are remembered as they are at this moment. Run while `UpdateTrail` has thinned them
// out, it would take the thin ones for the full ones.
void Ball::Init(rt::Object* trail, EnableTrailRenderer type) {
    extraTrail = trail;
    enableTrailRendererType = type;
    selfTrail = Get<rt::TrailRenderer>();
    extraTrails.clear();
    particles.clear();
    // The ball's own trail is left out of the list, because `EnableTrail` switches it by another
    // rule and `UpdateTrail` does not thin it.
    for (rt::TrailRenderer* renderer : Owner().AllBelow<rt::TrailRenderer>(true))
        if (selfTrail != renderer)
            extraTrails.push_back({renderer, renderer->startColor, renderer->endColor});
    for (rt::ParticleSystem* system : Owner().AllBelow<rt::ParticleSystem>(true))
        particles.push_back({system, system->startColor});
}

void Ball::InitMainTrailColor(rt::Color start, rt::Color end) {
    if (!selfTrail) return;
    selfTrail->startColor = start;
    selfTrail->endColor = end;
    if (extraTrails.empty()) return;
    // Changes only the remembered colours. The renderer itself takes them on in `UpdateTrail` by
    // halves, or in `ResetTrail` at once.
    extraTrails[0].startColor = start;
    extraTrails[0].endColor = end;
}

void Ball::EnableTrail(bool enable, bool enableExtra) {
    // The order counts: the test can turn the worn trail on, and the competition below has the
    // last word and can turn it off again.
    if (PZ::ABTest::BallTrailAvatar() == 3) enableExtra = true;
    const auto* competition = PZ::GameDataEffective::Now().Competition;
    if (competition && competition->Id == "Comp_WomenWorldCup") enableExtra = false;

    if (originTrail) originTrail->SetActive(!enableExtra);
    if (extraTrail) extraTrail->SetActive(enableExtra);
    // The type matters only with the worn trail. `EnableAll` then shows the ball's own trail and
    // the extra ones, `DisableAll` neither, and any other value the extra ones alone. The
    // particles follow `enable` whatever the type.
    const auto shown = enableExtra ? enableTrailRendererType : EnableTrailRenderer::EnableAll;
    if (selfTrail) selfTrail->SetEnabled(enable && shown == EnableTrailRenderer::EnableAll);
    for (const ExtraTrail& trail : extraTrails)
        if (trail.renderer) trail.renderer->SetEnabled(enable && shown != EnableTrailRenderer::DisableAll);
    for (const Particles& some : particles)
        if (some.system) some.system->isEmitting = enable;
    if (enable && enableExtra) Effects::Instance().Play(KickEffectOfWornTrail(), Place().Position());
}

void Ball::ShowOverMen(bool over) {
    auto* look = Get<rt::MeshRenderer>();
    // `usualLook` is both the material put aside and the sign that the ball lies over the men. A
    // second call with the same value must stop here, or the special material would be put aside
    // as the usual one.
    if (over == IsOverMen() || !look || look->materials.empty()) return;
    if (!over) {
        look->materials[0] = std::exchange(usualLook, nullptr);
    } else if (const auto shader = rt::Shader::Find("Pz/BallOverMen")) {
        // A new material takes over the values, and the usual one stays as it was for the way
        // back. Without the shader nothing changes and `IsOverMen` stays false.
        const auto seen = std::make_shared<rt::Material>(shader);
        seen->values = look->materials[0]->values;
        usualLook = std::exchange(look->materials[0], seen);
    }
}

void Ball::UpdateTrail(bool waitInput) {
    for (const auto& [renderer, start, end] : extraTrails) {
        if (!renderer) continue;
        renderer->startColor = HalfWayTo(renderer->startColor, start, waitInput);
        renderer->endColor = HalfWayTo(renderer->endColor, end, waitInput);
    }
    for (const auto& [system, color] : particles)
        if (system) system->startColor = HalfWayTo(system->startColor, color, waitInput);
}

// Unlike `UpdateTrail` this sets the full colours in one step, and it clears the trails so that no
// thinned piece remains. The particles keep their present colour.
void Ball::ResetTrail() {
    for (const auto& [renderer, start, end] : extraTrails) {
        if (!renderer) continue;
        renderer->startColor = start;
        renderer->endColor = end;
        renderer->Clear();
    }
    if (selfTrail) selfTrail->Clear();
}

void Ball::ClearTrail() {
    for (const ExtraTrail& trail : extraTrails)
        if (trail.renderer) trail.renderer->Clear();
    for (const Particles& some : particles)
        if (some.system) some.system->Clear(false);
    if (selfTrail) selfTrail->Clear();
}

void Ball::BecameInvisible() {
    // A ball that flies free stops once nobody sees it. Its trail going out of sight tells nothing.
    const auto* look = Get<rt::MeshRenderer>();
    if (look && look->IsVisible()) return;
    if (auto* body = Get<rt::RigidBody>(); body && !body->IsKinematic()) body->SetKinematic(true);
}
