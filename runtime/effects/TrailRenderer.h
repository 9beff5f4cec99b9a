#pragma once

#include <deque>

#include "runtime/effects/LineRenderer.h"

namespace rt {

/// The way that its object has come lately, as a stroke of two inks: the end colour all along, and a shorter
/// tongue of the start colour on it. Nothing fades: alpha makes an ink's band thinner.
///
/// Switching it off forgets the way.
class TrailRenderer : public Renderer {
public:
    static void Describe(Fields<TrailRenderer>& saved);

    float time = 0.4f;         // game seconds that a point stays
    float leastStep = 0.1f;    // m between two points
    float startWidth = 0.2f;   // m, at the object
    float endWidth = 0;
    Color startColor, endColor;
    bool isEmitting = true;

    void Clear() { points.clear(); }
    int PointCount() const { return static_cast<int>(points.size()); }

    Bounds WorldBounds() const override;
    void DrawPart(int part, const Material& material) const override;

private:
    struct Point {
        Vec3 place;
        double born;
    };

    void Created() override;
    void Disabled() override;
    void LateUpdate() override;
    void AddBand(MeshData& form, Vec3 eye, Color ink, float widthShare, float lengthShare) const;

    std::deque<Point> points;   // newest first
    mutable std::vector<RibbonPoint> ribbon;
    mutable FreshMesh mesh;
};

}   // namespace rt
