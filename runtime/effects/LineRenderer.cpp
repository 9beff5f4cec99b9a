/*
 * Turns points into a band of triangles. For each picture, DrawPart moves the points into the
 * world, sets width and colour by their share of the way, and AddRibbon writes two corners a point
 * and joins neighbours with two triangles. The ribbon list and mesh are scratch memory, refilled
 * on each draw. The share goes by the count of points, not by distance.
 */
#include "runtime/effects/LineRenderer.h"

#include <algorithm>

namespace rt {

void AddRibbon(MeshData& mesh, std::span<const RibbonPoint> points, Vec3 eye, bool isFlat) {
    if (points.size() < 2) return;
    // Kept from point to point: where the band runs straight at the eye or its neighbours
    // coincide, side is zero and the last usable direction serves.
    Vec3 across;
    for (size_t place = 0; place < points.size(); ++place) {
        const RibbonPoint& point = points[place];
        const Vec3 along = Normalized(points[std::min(place + 1, points.size() - 1)].place -
                                      points[place ? place - 1 : 0].place);
        const Vec3 side = Normalized(Cross(along, isFlat ? Vec3{0, 1, 0} : Normalized(eye - point.place)));
        if (side != Vec3{}) across = Dot(side, across) < 0 ? -side : side;   // seen end on it would twist
        const float way = float(place) / float(points.size() - 1);
        for (const float edge : {0.f, 1.f}) {
            mesh.positions.push_back(point.place + across * (point.width * (edge - 0.5f)));
            mesh.colors.emplace_back(point.color);
            mesh.uv.push_back({way, edge});
        }
        // This point's two corners are counted already, so the quad reaches back four: at the
        // second point of an empty mesh it is 0, 1, 3 and 0, 3, 2.
        const auto end = static_cast<uint32_t>(mesh.positions.size());
        if (place)
            mesh.indexes.insert(mesh.indexes.end(), {end - 4, end - 3, end - 1, end - 4, end - 1, end - 2});
    }
}

void LineRenderer::Describe(Fields<LineRenderer>& saved) {
    saved.Inherit<Renderer>();
    saved("points", &LineRenderer::points);
    saved("isInWorld", &LineRenderer::isInWorld);
    saved("isClosed", &LineRenderer::isClosed);
    saved("isFlat", &LineRenderer::isFlat);
    saved("startWidth", &LineRenderer::startWidth);
    saved("endWidth", &LineRenderer::endWidth);
    saved("startColor", &LineRenderer::startColor);
    saved("endColor", &LineRenderer::endColor);
}

void LineRenderer::Created() {
    if (materials.empty()) materials = {CornerInks::Transparent()};
}

Bounds LineRenderer::WorldBounds() const {
    const float half = std::max(startWidth, endWidth) / 2;
    Bounds bounds;
    for (const Vec3 point : points) {
        bounds.Add(InWorld(point) - Vec3{half, half, half});
        bounds.Add(InWorld(point) + Vec3{half, half, half});
    }
    return bounds;
}

void LineRenderer::DrawPart(int, const Material& material) const {
    if (points.size() < 2) return;
    // Closing adds a step back to the first point: three points give last = 3, and place 3 wraps
    // to point 0 with the end width and colour.
    const size_t last = isClosed ? points.size() : points.size() - 1;
    ribbon.clear();
    for (size_t place = 0; place <= last; ++place) {
        const float way = float(place) / float(last);
        ribbon.push_back({InWorld(points[place % points.size()]), Lerp(startWidth, endWidth, way),
                          Lerp(startColor, endColor, way)});
    }
    AddRibbon(mesh.Begin(), ribbon, Lens::Drawing().eye, isFlat);
    mesh.Draw(material, block);
}

}   // namespace rt
