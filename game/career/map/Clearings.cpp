/*
 * Finds room on the pitch by trying a grid of places on both sides and keeping the cheapest one
 * that overlaps nothing taken.
 */
#include "game/career/map/Clearings.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float outermost = 425;   // the entries begin there
constexpr float lowest = -1400, highest = 1340, step = 20;

}   // namespace

bool Clearings::IsFree(const rt::Rect& place) const {
    // Places that merely touch at an edge don't overlap, so they may stand side by side.
    return std::ranges::none_of(taken, [&](const rt::Rect& other) {
        return other.x < place.Right() && place.x < other.Right() && other.y < place.Top() &&
               place.y < other.Top();
    });
}

std::optional<rt::Vec2> Clearings::Near(rt::Vec2 wished, rt::Vec2 size) const {
    constexpr float acrossTheRoad = 60, inwards = 3;   // as bad as so many steps up or down
    std::optional<rt::Vec2> best;
    float least = 1e9f;
    // The outer side of the place ends at 425: a width of 200 puts its middle at 325 at most. From
    // a width of 850 on, no place is tried.
    const float edge = outermost - size.x / 2;
    for (const float side : {wished.x < 0 ? -1.f : 1.f, wished.x < 0 ? 1.f : -1.f})
        for (float in = 0; in < edge; in += 2 * step)
            for (float y = lowest; y < highest; y += step) {
                const float cost =
                    std::abs(y - wished.y) + inwards * in + (side * wished.x < 0 ? acrossTheRoad : 0);
                const rt::Vec2 middle{side * (edge - in), y};
                // An equal cost doesn't replace the best, so the wished side, tried first, wins a
                // tie. Moving 40 inwards costs 120, twice as much as crossing the road.
                if (cost >= least || !IsFree({middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}))
                    continue;
                least = cost;
                best = middle;
            }
    return best;
}
