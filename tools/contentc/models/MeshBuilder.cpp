/*
 * Turns plain forms into indexed triangles by appending to one mesh. Corner is the one place that
 * adds positions, normals, texture coordinates and colours, so the four lists stay equally long,
 * and it applies the move and color set at that moment. Round forms lay rows of corners and let
 * Grid join them; flat ones write their indexes themselves.
 */
#include "tools/contentc/models/MeshBuilder.h"

#include <cmath>
#include <numbers>

using rt::Vec3;

namespace content {

static float ShareOf(int step, int steps) {
    return static_cast<float>(step) / static_cast<float>(steps);
}

/// A direction across `axis`, that share of a turn round it.
static Vec3 RoundAxis(Vec3 axis, float turn) {
    // The helper direction must not be parallel to the axis, or the cross product is zero; an axis
    // close to y therefore takes z.
    const Vec3 side = rt::Normalized(Cross(axis, std::abs(axis.y) > 0.9f ? Vec3{0, 0, 1} : Vec3{0, 1, 0}));
    const float angle = 2 * std::numbers::pi_v<float> * turn;
    return side * std::cos(angle) + Cross(axis, side) * std::sin(angle);
}

uint32_t MeshBuilder::Corner(Vec3 position, Vec3 normal, rt::Vec2 uv) {
    mesh.positions.push_back(TransformPoint(move, position));
    mesh.normals.push_back(rt::Normalized(TransformDirection(move, normal)));
    mesh.uv.push_back(uv);
    mesh.colors.push_back(color);
    return static_cast<uint32_t>(mesh.positions.size() - 1);
}

void MeshBuilder::Grid(uint32_t first, int rows, int columns) {
    // Drops triangles without area, measured after move. A disc with inner radius 0 has its whole
    // inner row in one point, so 20 sides leave 20 triangles and not 40.
    const auto add = [this](uint32_t a, uint32_t b, uint32_t c) {
        const auto& at = mesh.positions;
        if (rt::Length(Cross(at[b] - at[a], at[c] - at[a])) > 1e-9f)
            mesh.indexes.insert(mesh.indexes.end(), {a, b, c});
    };
    for (int row = 0; row + 1 < rows; ++row)
        for (int column = 0; column + 1 < columns; ++column) {
            const uint32_t a = first + row * columns + column, b = a + columns;
            add(a, a + 1, b + 1);
            add(a, b + 1, b);
        }
}

void MeshBuilder::Triangle(Vec3 a, Vec3 b, Vec3 c) {
    const Vec3 corners[] = {a, b, c};
    Polygon(corners);
}

void MeshBuilder::Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, const rt::Rect& uv) {
    // The diagonals give a normal even where two neighbouring corners coincide. The factor
    // lengthens the tiny product of a small face and leaves its direction alone.
    const Vec3 normal = rt::Normalized(Cross(c - a, d - b) * 1e4f);
    const uint32_t first = Corner(a, normal, {uv.x, uv.y});
    Corner(b, normal, {uv.x, uv.Top()});
    Corner(c, normal, {uv.Right(), uv.Top()});
    Corner(d, normal, {uv.Right(), uv.y});
    mesh.indexes.insert(mesh.indexes.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void MeshBuilder::Polygon(std::span<const Vec3> corners) {
    // Needs at least three corners, the first three not in one line.
    const Vec3 normal = rt::Normalized(Cross(corners[1] - corners[0], corners[2] - corners[0]) * 1e4f);
    const auto first = static_cast<uint32_t>(mesh.positions.size());
    for (const Vec3 corner : corners) Corner(corner, normal, {});
    // Five corners give the fan 0 1 2, 0 2 3, 0 3 4, which covers the face only if it is convex.
    for (uint32_t i = 1; i + 1 < corners.size(); ++i)
        mesh.indexes.insert(mesh.indexes.end(), {first, first + i, first + i + 1});
}

void MeshBuilder::Box(Vec3 center, Vec3 size) {
    constexpr Vec3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1};
    for (const auto& [out, up] : {std::pair{x, y}, {-x, y}, {z, y}, {-z, y}, {y, z}, {-y, z}}) {
        const Vec3 right = Cross(out, up);
        const auto at = [&, out = out, up = up](float across, float along) {
            return center + (out + right * across + up * along) * size / 2;
        };
        Quad(at(-1, -1), at(-1, 1), at(1, 1), at(1, -1));
    }
}

void MeshBuilder::Tube(Vec3 from, Vec3 to, float fromRadius, float toRadius, int sides, bool hasEnds) {
    const Vec3 axis = rt::Normalized(to - from);
    // Leans the normals towards the thinner end: radii 2 and 1 over a length of 2 give 0.5 along
    // the axis for each 1 outwards. The two ends must not coincide, as their distance divides.
    const float slope = (fromRadius - toRadius) / rt::Length(to - from);
    const auto first = static_cast<uint32_t>(mesh.positions.size());
    for (const float along : {0.f, 1.f})
        for (int side = 0; side <= sides; ++side) {
            // The last side repeats the place of the first, so that u can reach 1 at the seam and
            // does not run back to 0.
            const Vec3 out = RoundAxis(axis, ShareOf(side, sides));
            Corner(rt::Lerp(from, to, along) + out * rt::Lerp(fromRadius, toRadius, along),
                   out + axis * slope, {ShareOf(side, sides), along});
        }
    Grid(first, 2, sides + 1);
    // The discs bring their own corners and normals, which keeps the rim hard; an end that is a
    // point needs none.
    if (hasEnds && fromRadius > 0) Disc(from, -axis, fromRadius, sides);
    if (hasEnds && toRadius > 0) Disc(to, axis, toRadius, sides);
}

void MeshBuilder::Ball(Vec3 center, Vec3 radii, int sides) {
    const int rows = std::max(2, sides * 2 / 3);
    const auto first = static_cast<uint32_t>(mesh.positions.size());
    for (int row = 0; row <= rows; ++row)
        for (int side = 0; side <= sides; ++side) {
            const float up = std::numbers::pi_v<float> * (ShareOf(row, rows) - 0.5f);
            const Vec3 out =
                RoundAxis({0, 1, 0}, ShareOf(side, sides)) * std::cos(up) + Vec3{0, std::sin(up), 0};
            // Dividing by the radii makes the normals stand upright on a stretched ball, so no
            // radius may be 0.
            Corner(center + out * radii, {out.x / radii.x, out.y / radii.y, out.z / radii.z},
                   {ShareOf(side, sides), ShareOf(row, rows)});
        }
    Grid(first, rows + 1, sides + 1);
}

void MeshBuilder::Disc(Vec3 center, Vec3 normal, float radius, int sides, float innerRadius) {
    const Vec3 axis = rt::Normalized(normal), right = RoundAxis(axis, 0), up = RoundAxis(axis, -0.25f);
    const auto first = static_cast<uint32_t>(mesh.positions.size());
    // Both rows measure uv by the outer radius: a ring half as wide inside leaves out the
    // picture's middle, from 0.25 to 0.75.
    for (const float reach : {radius, innerRadius})
        for (int side = 0; side <= sides; ++side) {
            const Vec3 out = RoundAxis(axis, ShareOf(side, sides)) * reach;
            Corner(center + out, axis,
                   {0.5f + Dot(out, right) / radius / 2, 0.5f + Dot(out, up) / radius / 2});
        }
    Grid(first, 2, sides + 1);
}

}   // namespace content
