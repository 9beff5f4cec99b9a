#pragma once

#include <vector>

#include "runtime/math/Shapes.h"

namespace PZ {

/// Boxes round all that stands on the grass inside the boards, but for men, ball and stars: training gear,
/// mascots, photographers, flags. A camera that may choose its place has them beside it, or behind.
std::vector<rt::Bounds> ThingsOnGrass();

}   // namespace PZ
