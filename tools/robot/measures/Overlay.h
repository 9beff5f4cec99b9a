#pragma once

#include <string>
#include <vector>

#include "tools/common/Painted.h"

namespace PZ {
class Match;
}

namespace robot {

/// All that is drawn over the picture of a match now: its HUD, windows, the name over the hero's head.
class Overlay {
public:
    explicit Overlay(const PZ::Match& match);

    /// The uppermost part of the HUD, or the window, that hides that pixel; empty: one sees the picture.
    std::string Over(rt::Vec2 pixel) const;

private:
    std::vector<Painted> painted;
    rt::Rect heroName;   // stands in the world, so it lies below all else
};

}   // namespace robot
