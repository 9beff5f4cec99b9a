#pragma once

#include <span>
#include <utility>

#include "runtime/draw/Mesh.h"

namespace content {

/// Puts plain forms together into one mesh with normals, texture coordinates and vertex colours.
/// Faces are seen from where their corners run clockwise.
class MeshBuilder {
public:
    rt::Color8 color;   // of what is added next
    rt::Matrix move;    // the same

    void Triangle(rt::Vec3 a, rt::Vec3 b, rt::Vec3 c);
    /// Bottom left, top left, top right, bottom right.
    void Quad(rt::Vec3 a, rt::Vec3 b, rt::Vec3 c, rt::Vec3 d, const rt::Rect& uv = {0, 0, 1, 1});
    /// Flat and convex.
    void Polygon(std::span<const rt::Vec3> corners);
    void Box(rt::Vec3 center, rt::Vec3 size);
    /// Round sides, flat ends.
    void Tube(rt::Vec3 from, rt::Vec3 to, float fromRadius, float toRadius, int sides = 8,
              bool hasEnds = true);
    void Ball(rt::Vec3 center, rt::Vec3 radii, int sides = 12);
    /// With an inner radius it is a ring.
    void Disc(rt::Vec3 center, rt::Vec3 normal, float radius, int sides = 20, float innerRadius = 0);

    int Triangles() const { return static_cast<int>(mesh.indexes.size() / 3); }
    /// Leaves the builder empty.
    rt::MeshData Finish() { return std::exchange(mesh, {}); }

private:
    uint32_t Corner(rt::Vec3 position, rt::Vec3 normal, rt::Vec2 uv);
    /// Between rows of corners that were added one after another.
    void Grid(uint32_t first, int rows, int columns);

    rt::MeshData mesh;
};

}   // namespace content
