#pragma once

#include "runtime/draw/Renderer.h"

/// The lighter grass of the aim, with arcs that show the distance. Its mesh is only numbers: the shader lays
/// it where a `SectorRadiusMaskController` says.
class SectorGrass : public rt::MeshRenderer {
public:
    rt::Bounds WorldBounds() const override;

private:
    void Created() override;
};
