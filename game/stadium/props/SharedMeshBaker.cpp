/*
 * Bakes a skinned figure into a plain mesh when created and hides the source. Meshes with a tag
 * live in a static map, where the first figure of a tag puts its pose and later ones take it over
 * without baking.
 */
#include "game/stadium/props/SharedMeshBaker.h"

#include "runtime/core/Statics.h"

static rt::Static<std::map<std::string, std::shared_ptr<rt::Mesh>>> sharedMeshes;

void SharedMeshBaker::Describe(rt::Fields<SharedMeshBaker>& saved) {
    saved("bakeSource", &SharedMeshBaker::bakeSource);
    saved("sharedTag", &SharedMeshBaker::sharedTag);
    saved("material", &SharedMeshBaker::material);
}

std::map<std::string, std::shared_ptr<rt::Mesh>>& SharedMeshBaker::SharedMesh() {
    return *sharedMeshes;
}

/// The renderer keeps its mesh while nobody sees it: unseen it costs nothing, and its bounds come from it.
void SharedMeshBaker::Created() {
    _meshRenderer = &Owner().GetOrAdd<rt::MeshRenderer>();
    if (!bakeSource || !bakeSource->mesh) return;
    bakeSource->Owner().SetActive(false);
    // Set only once a source with a mesh is certain, so `Bake` can rely on the renderer having a
    // mesh.
    isSupplier = sharedTag.empty();
    // A reference, so that a new mesh is stored straight in the map under its tag.
    auto& mesh = isSupplier ? _meshRenderer->mesh : SharedMesh()[sharedTag];
    if (isSupplier || !mesh) mesh = std::make_shared<rt::Mesh>(bakeSource->Bake());
    _meshRenderer->mesh = mesh;
}

void SharedMeshBaker::Enabled() {
    _meshRenderer->materials = material;
}

void SharedMeshBaker::Bake() {
    // Tagged figures are left alone, since a new pose would change all who draw that mesh.
    if (isSupplier && bakeSource) _meshRenderer->mesh->Set(bakeSource->Bake());
}

void SharedMeshBaker::SetMaterialProperty(const rt::ShaderValues& props) {
    if (_meshRenderer) _meshRenderer->block = props;
}
