#pragma once

#include <span>

#include "runtime/math/Vec.h"

/// What the form of a swipe says, from its points on the screen. A bulge to the left is positive. Fewer than
/// three points are straight.
namespace SwipeShape {

/// Of a swipe that rises and falls again: how sharp its top may be, and how long its fall, in chords.
struct ChipRule {
    float angle = 0;
    float length = 0;
};

struct Bend {
    float share = 0;   // -1 to 1
    bool isChip = false;
};

/// By the angle at the point farthest from the chord: 160 degrees are straight, 125 the most.
Bend BendOf(std::span<const rt::Vec2> points, ChipRule chip);
/// By the distance of that point: 300 pixels are the most. -1 to 1.
float BulgeOf(std::span<const rt::Vec2> points);

}   // namespace SwipeShape
