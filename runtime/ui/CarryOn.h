#pragma once

#include <span>

#include "runtime/math/Vec.h"

namespace rt {

struct ScreenPlace;

/// Corners of a shape in the picture's pixels. One that covers the screen from edge to edge goes on to the
/// edges of the picture, also while it slides in or away; a slanted side keeps its slope.
/// `goesOn`: so does a part of a slanted slice that leaves the screen on one side.
void CarryOn(std::span<Vec2> corners, const ScreenPlace& screen, bool goesOn = false);

}   // namespace rt
