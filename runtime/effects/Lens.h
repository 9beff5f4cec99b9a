#pragma once

#include <memory>

#include "runtime/draw/Mesh.h"
#include "runtime/draw/shading/Material.h"

namespace rt {

/// The camera that draws right now, for forms that turn to face it.
struct Lens {
    Vec3 eye;
    Vec3 right{1, 0, 0}, up{0, 1, 0};
    Vec2 pictureSize;   // pixels

    static Lens Drawing();
};

/// Materials that print the colours of a mesh's corners, from both sides.
struct CornerInks {
    static std::shared_ptr<Material> Solid();
    static std::shared_ptr<Material> Transparent();
    /// Over everything; positions run from -1 to 1 across the picture.
    static std::shared_ptr<Material> OnScreen();
};

/// A form in the world that is built anew for every picture. Its lists keep their memory.
class FreshMesh {
public:
    MeshData& Begin();
    void Draw(const Material& material, const ShaderValues& block);

private:
    MeshData data;
    std::unique_ptr<Mesh> mesh;
};

/// Makes particle systems, trails and lines known to templates.
void RegisterEffects();

}   // namespace rt
