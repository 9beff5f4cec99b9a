/*
 * Appends the shared shadow materials behind a prop's own whenever it is enabled.
 */
#include "game/stadium/props/GroundShadow.h"

#include "game/avatar/light/CastPlaneShadow.h"
#include "runtime/draw/Renderer.h"

void GroundShadow::Enabled() {
    auto* renderer = Get<rt::MeshRenderer>();
    if (!renderer || !renderer->mesh) return;
    const auto& shadows = CastPlaneShadow::shareMaterials();
    // Cuts off the shadows added last time, which would otherwise pile up.
    renderer->materials.resize(renderer->Parts());
    renderer->materials.insert(renderer->materials.end(), shadows.begin(), shadows.end());
}
