#pragma once

#include <optional>

#include "runtime/draw/Renderer.h"

/// Darkens the grass in every direction in which the player may not aim. The sector is along its +x.
class SlideArea : public rt::MeshRenderer {
public:
    /// `angle`: half the sector's width, degrees.
    void UpdateMesh(float angle);
    float GetOpacity() const { return block.GetColor("_Color").a; }
    void SetOpacity(float a);

private:
    void Created() override;

    std::optional<float> slideAngle;
};
