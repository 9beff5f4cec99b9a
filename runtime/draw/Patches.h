#pragma once

#include <vector>

#include "runtime/math/Vec.h"

namespace rt {

/// A few rectangles around many small ones: each that is drawn or copied costs calls of its own.
class Patches {
public:
    void Add(const Rect& part);
    const std::vector<Rect>& All() const { return patches; }

private:
    std::vector<Rect> patches;
};

}   // namespace rt
