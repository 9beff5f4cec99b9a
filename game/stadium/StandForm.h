#pragma once

#include "game/stadium/Pitch.h"

/// Measures that stands and crowd share.
namespace stand {

// Metres. Behind the boards the lower tier rises; the upper one hangs over it, its edge climbing 1 in 7.
constexpr float BehindLine = 5.2f, BoardHeight = 1.0f;
constexpr float SeatGap = 0.70f, RowRise = 0.55f;
constexpr int LowerRows = 7, UpperRows = 12;
constexpr float LowerStart = 1.05f, UpperStart = LowerStart + LowerRows * RowRise + 0.4f;
constexpr float EdgeHeight = 0.5f, Slope = 1.f / 7;

/// How far behind the boards things stand. Each side reaches as far beyond its ends, so that the corners
/// close.
constexpr float WallDepth = 3.4f, EdgeDepth = 2.9f, CrowdDepth = 2.6f;

/// The upper edge climbs where one sees it: behind the goal and the half-way line.
constexpr float ClimbingHalf = 18, MiddleTop = UpperStart + 4.0f;
constexpr float TopAt(float fromMiddle) {
    return MiddleTop + rt::Clamp(fromMiddle, -ClimbingHalf, ClimbingHalf) * Slope;
}

/// One side of the ground, seen from the pitch: it runs to the right of whoever looks at it.
struct Side {
    rt::Vec3 start, along, back;
    float length;
};

inline const Side (&Sides())[4] {
    constexpr float x = PitchHalfLength + BehindLine, z = PitchHalfWidth + BehindLine;
    static const Side sides[] = {{{x, 0, z}, {0, 0, -1}, {1, 0, 0}, 2 * z},
                                 {{x, 0, -z}, {-1, 0, 0}, {0, 0, -1}, 2 * x},
                                 {{-x, 0, -z}, {0, 0, 1}, {-1, 0, 0}, 2 * z},
                                 {{-x, 0, z}, {1, 0, 0}, {0, 0, 1}, 2 * x}};
    return sides;
}

}   // namespace stand
