#pragma once

#include "runtime/draw/Mesh.h"
#include "runtime/ui/UiGraphic.h"

namespace rt {

/// Paints the particle systems of the objects below it at its own place in a canvas's order, so that later
/// siblings cover them and clips cut them. They must be of `Space::Screen`; their middle is its pivot.
class UiParticles : public UiGraphic {
public:
    static void Describe(Fields<UiParticles>& saved);

    bool IsHit(Vec2) const override { return false; }
    void FillMesh(UiMesh& mesh, float pixelsPerUnit) override;

private:
    MeshData form;
};

}   // namespace rt
