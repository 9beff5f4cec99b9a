#include "runtime/ui/CarryOn.h"

#include <algorithm>

#include "runtime/ui/UiPlate.h"

namespace rt {
namespace {

/// Between the outermost corners of both halves.
struct Side {
    Vec2 left, right;

    float Slope() const { return right.x > left.x ? (right.y - left.y) / (right.x - left.x) : 0; }
    float At(float x) const { return left.y + (x - left.x) * Slope(); }
};

void DrawOut(std::span<Vec2> corners, const ScreenPlace& screen) {
    for (Vec2& corner : corners) {
        const float x = corner.x < screen.left                  ? std::min(corner.x, -1.f)
                        : corner.x > screen.left + screen.width ? std::max(corner.x, screen.whole + 1)
                                                                : corner.x;
        corner = {x, corner.y + (x - corner.x) * UiPlate::Slope};
    }
}

}   // namespace

void CarryOn(std::span<Vec2> corners, const ScreenPlace& screen, bool goesOn) {
    if (corners.empty() || screen.whole <= screen.width) return;
    const auto [first, last] = std::ranges::minmax(corners, {}, &Vec2::x);
    if (!screen.Carries(first.x, last.x)) {
        if (goesOn) DrawOut(corners, screen);
        return;
    }
    const float middle = (first.x + last.x) / 2;
    Side top{{first.x, -1e9f}, {last.x, -1e9f}}, bottom{{first.x, 1e9f}, {last.x, 1e9f}};
    for (const Vec2 corner : corners) {
        Vec2 &high = corner.x < middle ? top.left : top.right,
             &low = corner.x < middle ? bottom.left : bottom.right;
        if (corner.y > high.y) high = corner;
        if (corner.y < low.y) low = corner;
    }
    for (Vec2& corner : corners) {
        const float middleHere = (top.At(corner.x) + bottom.At(corner.x)) / 2;
        const Side& side = corner.y > middleHere ? top : bottom;
        const float x = Clamp(screen.Carried(corner.x), -1, screen.whole + 1);   // beyond, slants might cross
        corner = {x, side.At(x) + corner.y - side.At(corner.x)};
    }
}

}   // namespace rt
