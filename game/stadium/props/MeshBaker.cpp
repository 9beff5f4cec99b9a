/*
 * Creates one empty mesh, hands it to the renderer and refills it in place from the source's
 * current pose, so the renderer never needs a new mesh.
 */
#include "game/stadium/props/MeshBaker.h"

#include "game/avatar/light/CastPlaneShadow.h"

void MeshBaker::Describe(rt::Fields<MeshBaker>& saved) {
    saved("bakeSource", &MeshBaker::bakeSource);
    saved("materialsSupplier", &MeshBaker::materialsSupplier);   // on no template
}

void MeshBaker::Created() {
    _meshRenderer = &Owner().GetOrAdd<rt::MeshRenderer>();
    _meshRenderer->mesh = _mesh = std::make_shared<rt::Mesh>(rt::MeshData{});
}

void MeshBaker::Enabled() {
    // Bakes at once, so that the pose from before it was disabled is not shown.
    Update();
    // A supplier takes precedence; if the shared list is empty, the renderer keeps its materials.
    if (materialsSupplier)
        _meshRenderer->materials = materialsSupplier->ShareMaterials();
    else if (const auto& shared = CastPlaneShadow::shareMaterials(); !shared.empty())
        _meshRenderer->materials = shared;
}

void MeshBaker::Update() {
    if (bakeSource && bakeSource->mesh) _mesh->Set(bakeSource->Bake());
}
