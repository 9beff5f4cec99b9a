/*
 * Turns flat outlines into painted polygons of a mesh. Box, Bar and Round only work out corners
 * and hand them to Shape. Shape moves the sheet a step towards the viewer, places the corners in
 * the world and lets AddFace wind and paint them.
 */
#include "tools/contentc/grounds/Flat.h"

#include <algorithm>
#include <cmath>
#include <numbers>

using rt::Vec2;
using rt::Vec3;

namespace content {

void AddFace(MeshBuilder& mesh, std::vector<Vec3> corners, Vec3 towards, rt::Color8 paint) {
    Vec3 normal;
    // Summing over the whole fan gives a normal even where the first three corners lie on one
    // line.
    for (size_t i = 1; i + 1 < corners.size(); ++i)
        normal += Cross(corners[i] - corners[0], corners[i + 1] - corners[0]);
    // The first corner keeps its place, because the fan starts there.
    if (Dot(normal, towards) < 0) std::reverse(corners.begin() + 1, corners.end());
    mesh.color = paint;
    mesh.Polygon(corners);
}

Flat::Flat(MeshBuilder& mesh, Vec3 origin, Vec3 back, float scale)
    : mesh(mesh), origin(origin), back(Normalized(back)), right(Cross({0, 1, 0}, this->back)), scale(scale) {}

void Flat::Shape(rt::Color8 paint, const std::vector<Vec2>& corners) {
    origin -= back * 0.02f;
    std::vector<Vec3> placed;
    for (const Vec2 corner : corners)
        placed.push_back(origin + (right * corner.x + Vec3{0, corner.y, 0}) * scale);
    AddFace(mesh, std::move(placed), -back, paint);
}

void Flat::Box(rt::Color8 paint, float left, float bottom, float width, float height) {
    Shape(paint,
          {{left, bottom}, {left, bottom + height}, {left + width, bottom + height}, {left + width, bottom}});
}

void Flat::Bar(rt::Color8 paint, Vec2 from, Vec2 to, float fromWidth, float toWidth) {
    if (toWidth < 0) toWidth = fromWidth;
    // Half a unit long, so that widths are full widths: from {0, 0} to {0, 19} it is {-0.5, 0}.
    // The ends must differ, or this divides by zero.
    const Vec2 way = to - from, aside = Vec2{-way.y, way.x} / (2 * Length(way));
    Shape(paint,
          {from - aside * fromWidth, from + aside * fromWidth, to + aside * toWidth, to - aside * toWidth});
}

void Flat::Round(rt::Color8 paint, Vec2 middle, Vec2 radii, int corners, float from, float to) {
    // A full turn leaves out the corner that would repeat the first: 12 corners lie 30 degrees
    // apart. An open arc keeps both ends: 8 corners over 180 degrees make 7 steps.
    const auto steps = static_cast<float>(to - from < 360 ? corners - 1 : corners);
    std::vector<Vec2> outline;
    for (int corner = 0; corner < corners; ++corner) {
        const float angle =
            rt::Lerp(from, to, static_cast<float>(corner) / steps) * std::numbers::pi_v<float> / 180;
        outline.push_back(middle + Vec2{std::cos(angle), std::sin(angle)} * radii);
    }
    Shape(paint, outline);
}

}   // namespace content
