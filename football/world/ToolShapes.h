#pragma once

#include "football/link/Setup.h"
#include "football/world/Tools.h"

/// Where a tool's surface is, and which of its points can stand on others.
namespace football {

/// The nearest point of a surface.
struct Surface {
    float distance = 1e9f;   // negative inside
    Vec3 normal{0, 0, 1};
};

inline Quat AsQuat(const std::array<float, 4>& q) {
    return {q[0], q[1], q[2], q[3]};
}
inline Vec3 Scaled(Vec3 v, Vec3 by) {
    return {v.x * by.x, v.y * by.y, v.z * by.z};
}

/// Nearest surface of a tool's shapes (or goals) to a point in the world.
Surface SurfaceOf(const std::vector<ToolShape>& shapes, const Tool& tool, const ToolSetup& setup, Vec3 point);

/// Corners in the shape's own axes, each with the radius of its round end. A box's edges are rounded by up to
/// `rounding`.
template <typename Each>
void ForEachCorner(const ToolShape& shape, float rounding, Each each) {
    const Vec3 size{shape.Number(0), shape.Number(1), shape.Number(2)};
    switch (shape.kind) {
        case ToolShape::Box: {
            const float round = std::min(rounding, 0.2f * std::min({size.x, size.y, size.z}));
            const Vec3 half = size * 0.5f - Vec3{round, round, round};
            for (int corner = 0; corner < 8; ++corner)
                each(Vec3{corner & 1 ? half.x : -half.x, corner & 2 ? half.y : -half.y,
                          corner & 4 ? half.z : -half.z},
                     round);
            break;
        }
        case ToolShape::Sphere:
            each(Vec3{}, size.x);
            break;
        case ToolShape::Capsule:
            for (const float end : {-1.f, 1.f}) {
                const float along = end * std::max(size.y / 2 - size.x, 0.0f);
                each(Vec3{size.z == 0 ? along : 0, size.z == 1 ? along : 0, size.z == 2 ? along : 0}, size.x);
            }
            break;
        case ToolShape::Mesh:
            for (std::size_t i = 0; i + 2 < shape.numbers.size(); i += 3)
                each(Vec3{shape.numbers[i], shape.numbers[i + 1], shape.numbers[i + 2]}, 0.0f);
            break;
    }
}

/// A point of a tool that can stand on something: a corner, or the middle of a round end.
struct ToolFoot {
    Vec3 offset;    // from the middle, world axes
    float radius;   // of the round end
};

template <typename Each>
void ForEachFoot(const Tool& tool, const ToolSetup& setup, float rounding, Each each) {
    for (const ToolShape& shape : setup.shapes) {
        const Quat turned = tool.rotation * AsQuat(shape.rotation);
        const Vec3 middle = tool.rotation * Scaled(shape.position, setup.scale);
        ForEachCorner(shape, rounding, [&](Vec3 corner, float radius) {
            each(ToolFoot{middle + turned * Scaled(corner, setup.scale), radius * setup.scale.x});
        });
    }
}

}   // namespace football
