#pragma once

#include <memory>

#include "game/stadium/props/ShadowMaterialsSupplier.h"
#include "runtime/draw/Renderer.h"

/// The shadow of something that moves: copies its pose every frame into the renderer on this object, which
/// draws it flat on the grass. For few objects only.
class MeshBaker : public rt::Component {
public:
    static void Describe(rt::Fields<MeshBaker>& saved);

private:
    void Created() override;
    void Enabled() override;
    void Update() override;

    rt::Ref<rt::SkinnedMeshRenderer> bakeSource;
    rt::Ref<ShadowMaterialsSupplier> materialsSupplier;   // none = the shadows of the players
    rt::Ref<rt::MeshRenderer> _meshRenderer;
    std::shared_ptr<rt::Mesh> _mesh;
};
