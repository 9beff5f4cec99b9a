/*
 * Gives a player a separate shadow renderer, using the saved one or a copy of the target renderer,
 * and one material that handles all the lights. `Start` builds it, then sets the direction and the
 * root bone through the same methods that matches and cutscenes call later. Those methods do
 * nothing to a shadow that does not exist yet, but the choice of root bone is remembered for
 * `Start`.
 */
#include "game/avatar/light/CastPlaneShadowFixed.h"

#include <algorithm>

#include "game/avatar/model/PlayerRenderers.h"
#include "game/foundation/Layers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "runtime/core/Format.h"

void CastPlaneShadowFixed::Describe(rt::Fields<CastPlaneShadowFixed>& saved) {
    saved("targetRenderer", &CastPlaneShadowFixed::targetRenderer);
    saved("shadowLayer", &CastPlaneShadowFixed::shadowLayer);
    saved("shadow", &CastPlaneShadowFixed::shadow);
    saved.Method("SetupShadowDirectionForCelebration",
                 &CastPlaneShadowFixed::SetupShadowDirectionForCelebration);
    saved.Method("SetupShadowDirectionForMatch", &CastPlaneShadowFixed::SetupShadowDirectionForMatch);
}

void CastPlaneShadowFixed::Start() {
    const ShadowInfo& info = GetShadowInfoFromStadium();
    lightDirs = info.lightDirs;
    // The number of lights picks the file: three lights at night load plane_shadow_3.mat, a single
    // light loads plane_shadow_1.mat.
    const auto material = Common::ResourcesManager::Instance().Load<rt::Material>(
        rt::Format("Assets/Models/player/Materials/plane_shadow_{0}.mat", lightDirs.size()));
    if (!targetRenderer || !material) return;
    if (!shadow) shadow = targetRenderer->Owner().Copy(Owner()).Get<rt::SkinnedMeshRenderer>();
    rt::Object& made = shadow->Owner();
    made.SetName("shadow");
    // Cutscenes move a man's renderers to a layer of their own; the walk-in does so before he has started.
    if (made.Layer() != Common::Layers::Number(Common::Layers::HighPolyPlayer))
        made.SetLayer(std::max(Common::Layers::Number(shadowLayer), 0));
    // Joins the model's list, so that whatever goes through all its renderers reaches the shadow
    // too.
    if (auto* model = Get<PlayerRenderers>()) model->AllRenders.emplace_back(shadow.Get());
    made.Place().SetLocalPosition({});
    // At night the match may have chosen a round shadow instead, before there was this one to hide.
    const rt::Object* round = Owner().Find("shadowNight");
    made.SetActive(!round || !round->IsActive());
    shadow->SetEnabled(true);
    // Replaces the materials that came with the copy, or the body would be drawn a second time as
    // itself.
    shadow->materials = {material};
    // The values go into this renderer's own block, not into the loaded material, so each player
    // can have his own light directions.
    SetShadowValues(shadow->block, info);
    SetupShadowDirectionForMatch();
    // A cutscene may have asked for its root bone before there was a shadow; the remembered choice
    // is carried out here.
    isInTimeline ? SetupShadowRootBoneForTimeline() : SetupShadowRootBoneForMatch();
}

void CastPlaneShadowFixed::SetupShadowRootBoneForTimeline() {
    isInTimeline = true;
    if (shadow && targetRenderer) shadow->rootBone = targetRenderer->rootBone;
}

void CastPlaneShadowFixed::SetupShadowRootBoneForMatch() {
    isInTimeline = false;
    if (shadow) shadow->rootBone = shadow->Owner();
}

void CastPlaneShadowFixed::SetLights(float side) {
    for (size_t light = 0; shadow && light < lightDirs.size(); ++light) {
        // A side of -1 turns the light half round the upright axis and keeps its height: (-1, 1.8,
        // -1.8) becomes (1, 1.8, 1.8). The shader's names count from 1.
        const auto [x, y, z, w] = lightDirs[light];
        shadow->block.SetVector(rt::Format("_LightDir{0}", light + 1), {x * side, y, z * side, w});
    }
}
