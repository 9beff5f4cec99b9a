/*
 * Tells how far a point is from a tool's surface and which way leads out, with distances negative
 * inside. The public `SurfaceOf` turns a world point into the tool's axes, the inner one turns it
 * into a shape's own axes, and there the routine for boxes, round shapes or hulls measures it. The
 * normal is turned back on the way out. A mesh needs `FindHull` beforehand, because `HullSurface`
 * only reads the planes in `shape.hull`.
 */
#include "football/world/ToolShapes.h"

namespace football {
namespace {

// `FindHull` tries each triple of corners, so its work grows steeply with this number: 40 corners
// already make 9880 triples.
constexpr std::size_t MostVertices = 40;

// `over` is how far the point lies beyond the faces on each axis, negative between them. With half
// sizes of 1, the point (1.5, 0, 0) gives 0.5 and the normal +x. Inside, the axis with the least
// depth wins: (0.9, 0, 0) gives -0.1, again with +x.
Surface BoxSurface(const ToolShape& shape, Vec3 p, Vec3 scale) {
    const Vec3 half = Scaled({shape.Number(0), shape.Number(1), shape.Number(2)}, scale) * 0.5f;
    const Vec3 over{std::fabs(p.x) - half.x, std::fabs(p.y) - half.y, std::fabs(p.z) - half.z};
    const Vec3 sign{p.x < 0 ? -1.f : 1.f, p.y < 0 ? -1.f : 1.f, p.z < 0 ? -1.f : 1.f};
    const Vec3 outside{std::max(over.x, 0.f), std::max(over.y, 0.f), std::max(over.z, 0.f)};
    const float distance = Length(outside);
    if (distance > 0) return {distance, Scaled(outside / distance, sign)};
    if (over.x >= over.y && over.x >= over.z) return {over.x, {sign.x, 0, 0}};
    if (over.y >= over.z) return {over.y, {0, sign.y, 0}};
    return {over.z, {0, 0, sign.z}};
}

Surface RoundSurface(const ToolShape& shape, Vec3 p, Vec3 scale) {
    const float widest = std::max({scale.x, scale.y, scale.z});
    const float radius = shape.Number(0) * widest;
    Vec3 middle;
    if (shape.kind == ToolShape::Capsule) {
        const int axis = static_cast<int>(shape.Number(2));
        // The length includes both round ends: radius 0.5 and length 2 leave a middle line from
        // -0.5 to 0.5. A length below the diameter would swap the bounds of `std::clamp`, which it
        // doesn't allow; the 0 makes a sphere of it instead.
        const float half = std::max(shape.Number(1) * widest / 2 - radius, 0.0f);
        (axis == 0   ? middle.x
         : axis == 1 ? middle.y
                     : middle.z) = std::clamp(axis == 0   ? p.x
                                              : axis == 1 ? p.y
                                                          : p.z,
                                              -half, half);
    }
    const Vec3 out = p - middle;
    return {Length(out) - radius, Unit(out, {0, 0, 1})};
}

// The plane with the greatest distance counts. Inside, that is the nearest side. Outside an edge
// it falls short: beside a cube with half sizes of 1, the point (2, 2, 0) gets 1 instead of 1.41.
Surface HullSurface(const ToolShape& shape, Vec3 p, Vec3 scale) {
    Surface surface{-1e9f, {0, 0, 1}};
    for (const Plane& plane : shape.hull) {   // as if the scale were even, which it nearly always is
        const float distance =
            (Dot(plane.normal, {p.x / scale.x, p.y / scale.y, p.z / scale.z}) - plane.distance) * scale.x;
        if (distance > surface.distance) surface = {distance, plane.normal};
    }
    // With no planes the start value would mean "deep inside" for every point. The default
    // `Surface` is 1e9 away, so such a shape isn't hit.
    return shape.hull.empty() ? Surface{} : surface;
}

/// Nearest surface of a shape to a point, both in the tool's axes.
Surface SurfaceOf(const ToolShape& shape, Vec3 point, Vec3 scale) {
    const Quat turned = AsQuat(shape.rotation);
    const Vec3 local = turned.Inverse() * (point - Scaled(shape.position, scale));
    Surface surface = shape.kind == ToolShape::Box    ? BoxSurface(shape, local, scale)
                      : shape.kind == ToolShape::Mesh ? HullSurface(shape, local, scale)
                                                      : RoundSurface(shape, local, scale);
    surface.normal = turned * surface.normal;
    return surface;
}

std::vector<Vec3> Corners(const ToolShape& shape) {
    std::vector<Vec3> corners;
    for (std::size_t i = 0; i + 2 < shape.numbers.size(); i += 3) {
        const Vec3 corner{shape.numbers[i], shape.numbers[i + 1], shape.numbers[i + 2]};
        const auto known = [&](const Vec3& other) { return Distance(other, corner) < 1e-3f; };
        if (std::none_of(corners.begin(), corners.end(), known)) corners.push_back(corner);
    }
    // Of a fine mesh the outermost points in all directions are enough.
    if (corners.size() <= MostVertices) return corners;
    std::vector<Vec3> outer;
    for (std::size_t i = 0; i < MostVertices; ++i) {
        // Directions spread over a sphere: z falls evenly from 0.975 to -0.975 while the angle
        // moves on by 2.39996 radians each time.
        const float z = 1 - 2 * (static_cast<float>(i) + 0.5f) / MostVertices,
                    around = 2.39996f * static_cast<float>(i);
        const Vec3 direction = Raise(Vec2{std::cos(around), std::sin(around)} * std::sqrt(1 - z * z), z);
        const auto further = [&](const Vec3& a, const Vec3& b) {
            return Dot(a, direction) < Dot(b, direction);
        };
        const Vec3 corner = *std::max_element(corners.begin(), corners.end(), further);
        // One corner can be outermost in several directions. The candidates are copies of the same
        // values, so an exact comparison finds it again.
        if (std::find(outer.begin(), outer.end(), corner) == outer.end()) outer.push_back(corner);
    }
    return outer;
}

}   // namespace

Surface SurfaceOf(const std::vector<ToolShape>& shapes, const Tool& tool, const ToolSetup& setup,
                  Vec3 point) {
    const Vec3 local = tool.rotation.Inverse() * (point - tool.position);
    // Stays 1e9 away if there are no shapes, so a tool without goals never has the ball inside.
    Surface nearest;
    for (const ToolShape& shape : shapes) {
        const Surface surface = SurfaceOf(shape, local, setup.scale);
        if (surface.distance < nearest.distance) nearest = surface;
    }
    nearest.normal = tool.rotation * nearest.normal;
    return nearest;
}

void FindHull(ToolShape& shape) {
    shape.hull.clear();
    const std::vector<Vec3> corners = Corners(shape);
    // A plane is a side of the hull if no corner lies beyond it. The four corners of a cube's face
    // make four triples with the same plane; the comparison of normals keeps one of them.
    const auto keep = [&](const Plane& side) {
        for (const Vec3& corner : corners)
            if (Dot(side.normal, corner) > side.distance + 1e-4f) return;
        for (const Plane& known : shape.hull)
            if (Dot(known.normal, side.normal) > 0.9999f) return;
        shape.hull.push_back(side);
    };
    for (std::size_t a = 0; a < corners.size(); ++a)
        for (std::size_t b = a + 1; b < corners.size(); ++b)
            for (std::size_t c = b + 1; c < corners.size(); ++c) {
                const Vec3 across = Cross(corners[b] - corners[a], corners[c] - corners[a]);
                if (Length(across) < 1e-6f) continue;
                const Vec3 normal = Unit(across);
                const float distance = Dot(normal, corners[a]);
                keep({normal, distance});
                // The order of the three corners doesn't tell which side is outside, so both
                // directions are offered and `keep` decides.
                keep({-normal, -distance});
            }
}

}   // namespace football
