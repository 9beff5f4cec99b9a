/*
 * Gathers the triangles of the screen particle systems below its object into one canvas mesh. Each
 * FillMesh empties form, lets every such system append to it, then copies the corners over without
 * their z.
 */
#include "runtime/effects/UiParticles.h"

#include "runtime/effects/ParticleSystem.h"
#include "runtime/scene/Fields.h"

namespace rt {

void UiParticles::Describe(Fields<UiParticles>& saved) {
    saved.Inherit<UiGraphic>();
}

void UiParticles::FillMesh(UiMesh& mesh, float) {
    form.positions.clear();
    form.colors.clear();
    form.indexes.clear();
    for (const ParticleSystem* system : Owner().AllBelow<ParticleSystem>())
        if (system->space == ParticleSystem::Space::Screen) system->AddTriangles(form, {});
    for (size_t corner = 0; corner < form.positions.size(); ++corner) {
        const Vec3 at = form.positions[corner];
        mesh.vertices.push_back({{at.x, at.y}, {0.5f, 0.5f}, form.colors[corner]});
    }
    // These count from 0, so mesh.vertices must be empty on entry.
    mesh.indexes.assign(form.indexes.begin(), form.indexes.end());
}

}   // namespace rt
