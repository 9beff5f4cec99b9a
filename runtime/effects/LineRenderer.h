#pragma once

#include <span>
#include <vector>

#include "runtime/draw/Renderer.h"
#include "runtime/effects/Lens.h"

namespace rt {

/// One place on a band that runs through the world.
struct RibbonPoint {
    Vec3 place;
    float width = 0;
    Color color;
};

/// Adds the band's triangles. It faces `eye`, or lies level when `isFlat`; u runs along it from 0 to 1.
void AddRibbon(MeshData& mesh, std::span<const RibbonPoint> points, Vec3 eye, bool isFlat = false);

/// A band through points. Without a material of its own it shows its colours, blended by their alpha.
class LineRenderer : public Renderer {
public:
    static void Describe(Fields<LineRenderer>& saved);

    std::vector<Vec3> points;
    bool isInWorld = true;   // else the points move with the object
    bool isClosed = false;
    bool isFlat = false;                        // lies level instead of facing the camera
    float startWidth = 0.1f, endWidth = 0.1f;   // m
    Color startColor, endColor;

    Bounds WorldBounds() const override;
    void DrawPart(int part, const Material& material) const override;

private:
    void Created() override;
    Vec3 InWorld(Vec3 point) const { return isInWorld ? point : Place().TransformPoint(point); }

    mutable std::vector<RibbonPoint> ribbon;
    mutable FreshMesh mesh;
};

}   // namespace rt
