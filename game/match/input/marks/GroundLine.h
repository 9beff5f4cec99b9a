#pragma once

#include <vector>

#include "runtime/draw/Renderer.h"

/// A line of paint on the grass, through points of its object. It never gets thinner than a pixel, and ends
/// at the boards.
class GroundLine : public rt::MeshRenderer {
public:
    static void Describe(rt::Fields<GroundLine>& saved);

    void SetPoints(const std::vector<rt::Vec3>& points);
    void SetColor(rt::Color ink) { block.SetColor("_Color", ink); }
    /// Factor on its width.
    void SetBoldness(float factor) { block.SetNumber("_Width", width * factor); }

private:
    void Created() override;

    float width = 0.1f;   // m
    rt::Color color;
    bool isDotted = false;
    float ringRadius = 0;   // above 0 it begins as a circle about its object
};
