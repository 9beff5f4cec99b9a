/*
 * Bakes the present pose of a skinned mesh into an object of its own at each interval, then fades
 * that object out and destroys it. `LateUpdate` drives this: it makes ghosts only while
 * `openGhostTrail` is set, but goes on ageing those already left after it is cleared. The ghosts
 * share one material, and their texture and colour lie in each renderer's property block.
 */
#include "game/level/effects/AboutVFXGhostTrail.h"

#include "game/avatar/compression/MatchAvatarCompression.h"
#include "game/foundation/Layers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "runtime/core/Clock.h"

void AboutVFXGhostTrail::Describe(rt::Fields<AboutVFXGhostTrail>& saved) {
    saved("openGhostTrail", &AboutVFXGhostTrail::openGhostTrail);
    saved("intervalTime", &AboutVFXGhostTrail::intervalTime);
    saved("lifeTime", &AboutVFXGhostTrail::lifeTime);
    saved("fadeTime", &AboutVFXGhostTrail::fadeTime);
}

void AboutVFXGhostTrail::Start() {
    ghostMaterial = Common::ResourcesManager::Instance().Load<rt::Material>(
        "Assets/GameData/Effects/ArtResources/Effects/Materials/AboutVFXGhostTrail.mat");
    skinnedMesh = Get<rt::SkinnedMeshRenderer>();
}

void AboutVFXGhostTrail::LeaveGhost() {
    if (!ghostMaterial || !skinnedMesh || !skinnedMesh->mesh || skinnedMesh->materials.empty()) return;
    const rt::ShaderValues& worn = skinnedMesh->materials[0]->values;
    // One colour serves the whole trail: the fade in `LateUpdate` reads it again for each ghost.
    // White or not, it is the default colour that stands in when the material has none.
    orignColor = worn.Has("_Color") ? worn.GetColor("_Color") : rt::Color{};

    rt::Object& ghost = rt::Object::Create("Ghost");
    ghost.SetLayer(Common::Layers::Number(Common::Layers::GameWidget));   // no cutscene shows it
    auto& shown = ghost.Add<rt::MeshRenderer>();
    rt::MeshData form;
    // The vertices pass through the model's world matrix here, so the after-image keeps its place
    // when the model moves on.
    form.Append(skinnedMesh->Bake(), Place().LocalToWorld());
    shown.mesh = std::make_shared<rt::Mesh>(std::move(form));
    shown.materials = {ghostMaterial};
    shown.block.SetTexture("_MainTex", worn.GetTexture("_MainTex"));
    shown.block.SetTiling(
        "_MainTex", RuntimeTextureCompression::MatchAvatarCompression::UVScale(worn.GetTexture("_MainTex")));
    shown.block.SetColor("_Color", orignColor);
    ghostList.push_back({shown});
}

void AboutVFXGhostTrail::LateUpdate() {
    const float seconds = rt::Clock::DeltaTime();
    // Time adds up only while the trail is open, since `&&` skips the sum otherwise. What runs
    // over the interval is dropped, so there is at most one ghost in a frame.
    if (openGhostTrail && (updateTime += seconds) >= intervalTime) {
        updateTime = 0;
        LeaveGhost();
    }
    for (AboutVFXGhostItem& ghost : ghostList) {
        if (ghost.shown && ghost.Age > lifeTime) {
            // With a `fadeTime` of 0.3, a frame of 0.03 s adds 0.1, and the first faded frame
            // shows an alpha of 0.8 * 0.9 = 0.72.
            ghost.FadeLerp += seconds / fadeTime;
            ghost.shown->block.SetColor(
                "_Color", {orignColor.r, orignColor.g, orignColor.b, 0.8f * (1 - ghost.FadeLerp)});
            if (ghost.FadeLerp > 1) ghost.shown->Owner().DestroyNow();
        }
        ghost.Age += seconds;
    }
    // Drops the entries whose renderer is gone, whether it faded out above or was destroyed
    // elsewhere.
    std::erase_if(ghostList, [](const AboutVFXGhostItem& ghost) { return !ghost.shown; });
}

void AboutVFXGhostTrail::Disabled() {
    // The list is emptied before the objects go, so a component that is enabled again starts
    // without ghosts.
    for (const AboutVFXGhostItem& ghost : std::exchange(ghostList, {}))
        if (ghost.shown) ghost.shown->Owner().Destroy();
}
