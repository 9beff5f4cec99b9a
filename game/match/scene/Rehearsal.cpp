/*
 * Gets shaders built before play needs them, by really drawing with them. Rehearse() puts the play
 * camera in front of the hero and renders twice, first into a picture and then to the window with
 * the aids of aiming added, and finally puts the camera back. The hero must have been cast before,
 * since he is found by HeroDatabaseId; without him, a camera or a Gpu nothing happens.
 */
#include "game/match/scene/Rehearsal.h"

#include <algorithm>

#include "game/avatar/PlayerInfo.h"
#include "game/match/input/PitchcraftCamera.h"
#include "game/match/scene/Match.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/Presenter.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/effects/Lens.h"

namespace PZ {
namespace {

/// His finer bodies too, what he wears only at times, and the shadows on himself.
void DrawAllOf(const rt::Object& man) {
    for (rt::Renderer* renderer : man.AllBelow<rt::Renderer>(true)) {
        const auto& materials = renderer->materials;
        // Both states of the keyword are drawn, as each may need a shader of its own. The loop
        // ends with it on, so it has to be switched off afterwards.
        for (const bool isNear : {false, true}) {
            renderer->SetKeyword("NEAR", isNear);
            // Parts beyond the list share the last material: with two materials, four parts use 0,
            // 1, 1 and 1.
            for (int part = 0; part < renderer->Parts() && !materials.empty(); ++part)
                if (const auto& material = materials[std::min<size_t>(part, materials.size() - 1)])
                    renderer->DrawPart(part, *material);
        }
        renderer->SetKeyword("NEAR", false);
    }
}

/// With the lists of the real ones: others would make it another shader.
void DrawMarks() {
    // All corners fall on one point, so the triangles cover nothing on the screen, yet the draw
    // calls are made.
    const std::vector<rt::Vec3> three(3);
    const std::vector<rt::Vec2> uv(3);
    const std::vector<rt::Color8> colors(3);
    const std::pair<const char*, rt::MeshData> marks[] = {
        {"Aim/Sector", {.positions = three, .indexes = {0, 1, 2}}},
        {"Aim/Line", {.positions = three, .normals = three, .uv = uv, .indexes = {0, 1, 2}}},
        {"Aim/Stroke", {.positions = three, .uv = uv, .indexes = {0, 1, 2}}},
    };
    for (const auto& [name, lists] : marks)
        if (const auto shader = rt::Shader::Find(name))
            rt::DrawMesh(rt::Mesh(lists), 0, rt::Material(shader), {});
    const rt::Mesh trail({.positions = three, .uv = uv, .colors = colors, .indexes = {0, 1, 2}});
    rt::DrawMesh(trail, 0, *rt::CornerInks::Solid(), {});
}

}   // namespace

void Rehearse(Match& match) {
    auto* camera = PitchcraftCamera::Instance()->Get<rt::Camera>();
    const PlayerInfo* hero = match.GetPlayerInfoByDatabaseId(match.HeroDatabaseId, 0);
    if (!camera || !hero || !rt::Gpu::Current()) return;
    rt::Transform& place = camera->Place();
    const rt::Vec3 position = place.Position(), chest = hero->Place().Position() + rt::Vec3{0, 1.2f, 0};
    const rt::Quat rotation = place.Rotation();
    place.SetPosition(chest + rt::Vec3{0, 0, -3});
    place.LookAt(chest);
    const rt::Delegate<rt::Camera&, const rt::View&> more(hero, [hero](rt::Camera&, const rt::View&) {
        DrawAllOf(hero->Owner());
        DrawMarks();
    });
    // For the pictures that effects work on, the rewind's for one, a driver builds other shaders than for a
    // window.
    camera->target = std::make_shared<rt::RenderTarget>(320, 320);
    camera->Render();
    camera->target = nullptr;
    camera->Drawing.Add(more);
    camera->Render();
    // Drawn only for the rehearsal; left in place, it would draw hero and marks again in each
    // later frame.
    camera->Drawing.Remove(more);
    place.SetPositionAndRotation(position, rotation);
    rt::Presenter::ShowAgain();
}

}   // namespace PZ
