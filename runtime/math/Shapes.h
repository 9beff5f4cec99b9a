#pragma once

#include <algorithm>

#include "runtime/math/Matrix.h"

namespace rt {

struct Ray {
    Vec3 origin, direction;   // direction has length 1
    constexpr Vec3 At(float distance) const { return origin + direction * distance; }
};

/// A box along the axes. The default one holds nothing.
struct Bounds {
    Vec3 least{1e30f, 1e30f, 1e30f};
    Vec3 most{-1e30f, -1e30f, -1e30f};

    constexpr bool IsEmpty() const { return least.x > most.x; }
    constexpr Vec3 Center() const { return (least + most) / 2; }
    constexpr Vec3 Size() const { return IsEmpty() ? Vec3{} : most - least; }
    constexpr void Add(Vec3 p) {
        least = {std::min(least.x, p.x), std::min(least.y, p.y), std::min(least.z, p.z)};
        most = {std::max(most.x, p.x), std::max(most.y, p.y), std::max(most.z, p.z)};
    }
    /// The box around this one after the matrix has moved it.
    Bounds Moved(const Matrix& matrix) const;
};

inline Bounds Bounds::Moved(const Matrix& matrix) const {
    Bounds moved;
    if (IsEmpty()) return moved;
    for (int corner = 0; corner < 8; ++corner)
        moved.Add(TransformPoint(matrix, {corner & 1 ? most.x : least.x, corner & 2 ? most.y : least.y,
                                          corner & 4 ? most.z : least.z}));
    return moved;
}

}   // namespace rt
