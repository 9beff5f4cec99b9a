#pragma once

#include <optional>
#include <vector>

#include "runtime/math/Vec.h"

/// The room that a pitch has left beside its road. Places count from its middle.
class Clearings {
public:
    void Take(const rt::Rect& place) { taken.push_back(place); }
    void TakeAround(rt::Vec2 middle, rt::Vec2 size) {
        Take({middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y});
    }
    bool IsFree(const rt::Rect& place) const;
    /// The middle of a free place of that size: near the wished height, and far out, but never where the
    /// map's entries stand. None when all is full.
    std::optional<rt::Vec2> Near(rt::Vec2 wished, rt::Vec2 size) const;

private:
    std::vector<rt::Rect> taken;
};
