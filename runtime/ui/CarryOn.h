#pragma once

#include <span>

#include "runtime/math/Vec.h"

namespace rt {

struct ScreenPlace;
class UiGraphic;

/// Corners of a shape in the picture's pixels. One that covers the screen from edge to edge goes on to the
/// edges of the picture, also while it slides in or away; a slanted side keeps its slope.
/// `graphic`: whose they are. Part of a slice that `GoesOn` is drawn out to the side on which it lies, along
/// the slant; the slice cuts it.
void CarryOn(std::span<Vec2> corners, const ScreenPlace& screen, const UiGraphic* graphic = nullptr);

}   // namespace rt
