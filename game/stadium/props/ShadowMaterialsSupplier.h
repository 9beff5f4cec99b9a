#pragma once

#include <memory>
#include <vector>

#include "runtime/scene/Component.h"

namespace rt {
class Material;
}

/// Base of components that give a `MeshBaker` other shadows than those of the ground's light.
class ShadowMaterialsSupplier : public rt::Component {
public:
    using Materials = std::vector<std::shared_ptr<rt::Material>>;
    struct ShadowInfo {
        float shadowAlpha = 0;
        std::vector<rt::Vec4> lightDirs;   // towards each light
        float HFallOff = 0, VFallOff = 0;
    };

    virtual Materials ShareMaterials() = 0;

    /// One for each light.
    static Materials CreateMaterialStatic(const ShadowInfo& info);
    Materials CreateMaterial(const ShadowInfo& info) const { return CreateMaterialStatic(info); }
};
