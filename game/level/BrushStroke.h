#pragma once

#include <span>

#include "runtime/draw/Batch.h"

/// One dry stroke of a broad brush along the points, thinner towards its end, on its hard shadow. `width` in
/// pixels at the start.
void AddBrushStroke(rt::Batch& batch, std::span<const rt::Vec2> points, float width);

/// Where the swipe ends: a ring and a dot on their hard shadow. `radius` in pixels.
void AddAimRing(rt::Batch& batch, rt::Vec2 center, float radius);
