#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "runtime/draw/Renderer.h"

/// A figure that never moves: its pose is baked once, and all with the same tag draw that one mesh. Without
/// a tag it has a mesh of its own, which `Bake` renews.
class SharedMeshBaker : public rt::Component {
public:
    static void Describe(rt::Fields<SharedMeshBaker>& saved);

    /// By tag. They outlast their grounds.
    static std::map<std::string, std::shared_ptr<rt::Mesh>>& SharedMesh();

    const std::string& SharedTag() const { return sharedTag; }
    void Bake();
    void SetMaterialProperty(const rt::ShaderValues& props);

private:
    void Created() override;
    void Enabled() override;

    rt::Ref<rt::SkinnedMeshRenderer> bakeSource;   // never drawn itself
    std::string sharedTag;
    std::vector<std::shared_ptr<rt::Material>> material;
    rt::Ref<rt::MeshRenderer> _meshRenderer;
    bool isSupplier = false;
};
