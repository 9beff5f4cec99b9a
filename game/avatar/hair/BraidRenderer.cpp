/*
 * Connects a braid's object to `BraidManager`. `Created` checks that a mesh and compute support
 * are there, and enabling or disabling enters or removes the braid. Each `Update` marks the frame
 * as new, and in `LateUpdate` the first visible braid steps them all.
 */
#include "game/avatar/hair/BraidRenderer.h"

#include "game/avatar/hair/BraidManager.h"
#include "runtime/core/Log.h"
#include "runtime/draw/gpu/Gpu.h"

rt::Vec4 BraidSphereCollider::Sphere() const {
    const rt::Vec3 middle = Place().Position();
    // Half the scale, as the ball is one unit wide: scale 0.3 gives radius 0.15. Only x is read.
    return {middle.x, middle.y, middle.z, Place().LossyScale().x / 2};
}

void BraidRenderer::Describe(rt::Fields<BraidRenderer>& saved) {
    saved("fixedHierarchyLevel", &BraidRenderer::fixedHierarchyLevel);
    saved("_rootBone", &BraidRenderer::_rootBone);
    saved("_bones", &BraidRenderer::_bones);
    saved("_colliders", &BraidRenderer::_colliders);
}

void BraidRenderer::Created() {
    shown = Get<rt::MeshRenderer>();
    if (shown && shown->mesh && rt::GpuAbilities::Current().runsCompute) {
        // `CollectBones` pairs these with `_bones` by index.
        _bindposes = shown->mesh->Data().bindPoses;
        return;
    }
    if (!shown || !shown->mesh)
        rt::Log::Warning("BraidRenderer cannot find a mesh and its renderer on {0}.", Name());
    else if (rt::Gpu::Current())   // else nothing is drawn at all
        rt::Log::Warning("BraidRenderer is disabled because compute shader is not supported.");
    BraidManager::DisableBraidRenderer(*this);
}

void BraidRenderer::Enabled() {
    BraidManager::Instance().RegisterBraid(*this);
}

void BraidRenderer::Disabled() {
    BraidManager::Instance().UnRegisterBraid(*this);
}

void BraidRenderer::Update() {
    BraidManager::Instance().Refresh();
}

void BraidRenderer::LateUpdate() {
    // When no braid is visible, no kernel runs.
    if (shown && shown->IsVisible()) BraidManager::Instance().Step();
}
