#pragma once

#include <optional>
#include <span>
#include <vector>

#include "game/match/replay/Footage.h"
#include "runtime/draw/View.h"
#include "runtime/math/Shapes.h"

/// What the picture after a miss is about.
struct MissMotif {
    Figure man;                       // who has lost the ball
    std::vector<Figure> takers;       // who has turned it on its way or taken it
    Figure end;                       // who had it at last; a man's size where it was out
    bool isHeld = false;              // not out
    std::vector<Figure> others;       // who may stand before them
    std::vector<rt::Bounds> things;   // and what
    std::span<const rt::Vec3> way;    // of the ball, never empty
    std::vector<rt::Vec3> marks;      // two ends of what else is to be seen; or none
    float leans = 0;                  // on his own picture the ball went to the right (1) or left (-1)
    std::optional<rt::Vec3> mate;     // for whom it was meant to be: often the better choice
    float goalAt = 0;                 // the line of a goal that is to be seen, all of it; 0: none
    bool isConceded = false;          // he has kept that goal: it is seen from behind, as he saw it
};

/// The nearest eye that shows it. `shape`: width by height of the picture. `covered`: what a sheet hides from
/// below in the picture's middle, as a share of the height; its edge rises to the right by `slope`.
rt::View MissViewOf(const MissMotif& motif, float shape, float covered, float slope = 0);
