/*
 * Supplies what effects draw with: shared materials that paint corners in their own colours, the
 * view taken from the scene's values, and a mesh that is refilled for each draw. `Lens::Drawing`
 * needs the scene's values to be set first. A `FreshMesh` is emptied by `Begin`, filled by the
 * caller and then shown by `Draw`.
 */
#include "runtime/effects/Lens.h"

#include "runtime/core/Statics.h"
#include "runtime/effects/LineRenderer.h"
#include "runtime/effects/ParticleSystem.h"
#include "runtime/effects/TrailRenderer.h"
#include "runtime/effects/UiParticles.h"

namespace rt {
namespace {

// `toClip` is pasted into the shader as text: "worldToClip * " takes positions in the world, an
// empty one takes them as clip coordinates. The colour is multiplied by alpha here because
// `ApplyState` blends the source in full.
std::shared_ptr<Material> MakeCornerInks(const char* name, const char* toClip, SurfaceState state,
                                         int queue) {
    state.sides = SurfaceState::Sides::Both;
    const std::string vertex = std::string(R"(
        uniform mat4 worldToClip;
        layout(location = 0) in vec3 position;
        layout(location = 3) in vec4 color;
        out vec4 ink;
        void main() {
            ink = vec4(color.rgb * color.a, color.a);
            gl_Position = )") + toClip +
                               "vec4(position, 1); }";
    auto material = std::make_shared<Material>(
        std::make_shared<Shader>(name, vertex, "in vec4 ink; out vec4 color; void main() { color = ink; }",
                                 state),
        name);
    material->queue = queue;
    return material;
}

// By their queues the solid inks come first, then the transparent ones, then those on the screen.
// Each material is shared, so a value written to one shows for all its users.
struct CornerInkMaterials {
    std::shared_ptr<Material> solid = MakeCornerInks("corner inks", "worldToClip * ", {}, 2100);
    std::shared_ptr<Material> transparent =
        MakeCornerInks("transparent corner inks", "worldToClip * ",
                       {.mix = SurfaceState::Mix::Transparent, .writesDepth = false}, 3000);
    std::shared_ptr<Material> onScreen =
        MakeCornerInks("corner inks on the screen", "", {.testsDepth = false, .writesDepth = false}, 4000);
};
Static<CornerInkMaterials> cornerInkMaterials;

}   // namespace

Lens Lens::Drawing() {
    const ShaderValues& values = SceneValues();
    const Vec4 eye = values.Vector("eye"), size = values.Vector("pictureSize");
    const Matrix toClip = values.GetMatrix("worldToClip");
    // These are columns, so taking the x of the first three gives the matrix's first row and their
    // y the second. Normalizing removes the scale of the projection.
    const auto& [x, y, z, w] = toClip.columns;
    return {{eye.x, eye.y, eye.z},
            Normalized(Vec3{x.x, y.x, z.x}),
            Normalized(Vec3{x.y, y.y, z.y}),
            {size.x, size.y}};
}

std::shared_ptr<Material> CornerInks::Solid() {
    return cornerInkMaterials->solid;
}
std::shared_ptr<Material> CornerInks::Transparent() {
    return cornerInkMaterials->transparent;
}
std::shared_ptr<Material> CornerInks::OnScreen() {
    return cornerInkMaterials->onScreen;
}

MeshData& FreshMesh::Begin() {
    data.positions.clear();
    data.colors.clear();
    data.uv.clear();
    data.indexes.clear();
    return data;
}

void FreshMesh::Draw(const Material& material, const ShaderValues& block) {
    // An empty mesh is skipped, so `mesh` is made only at the first draw that has something to
    // show.
    if (data.indexes.empty()) return;
    if (!mesh) mesh = std::make_unique<Mesh>(MeshData{});
    // `data` is handed over to be exchanged, so do not count on its contents afterwards; call
    // `Begin` before filling it again.
    mesh->Swap(data);
    DrawMesh(*mesh, 0, material, {}, &block);
}

void RegisterEffects() {
    Register<UiParticles>("UiParticles");
    Register<ParticleSystem>("ParticleSystem");
    Register<TrailRenderer>("TrailRenderer");
    Register<LineRenderer>("LineRenderer");
}

}   // namespace rt
