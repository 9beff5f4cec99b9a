#include "runtime/ui/CarryOn.h"

#include <algorithm>

#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiPlate.h"

namespace rt {
namespace {

/// Between the outermost corners of both halves.
struct Side {
    Vec2 left, right;

    float Slope() const { return right.x > left.x ? (right.y - left.y) / (right.x - left.x) : 0; }
    float At(float x) const { return left.y + (x - left.x) * Slope(); }
};

/// Left and right, in pixels of the screen.
std::pair<float, float> Ends(const UiBox& box) {
    const auto corners = box.WorldCorners();
    const auto [left, right] = std::ranges::minmax(corners, {}, &Vec3::x);
    return {left.x, right.x};
}

/// Where it lies in a slice as wide as the screen: -1 left, 1 right; 0 in none.
int SideOf(const UiGraphic& part) {
    const UiBox* slice = part.GoesOn() ? part.Box().ParentBox() : nullptr;
    if (!slice) return 0;
    const auto [from, to] = Ends(part.Box());
    const auto [first, last] = Ends(*slice);
    const float aside = last - first < Canvas::ScreenSize().x ? 0 : from + to - first - last;
    return aside < 0 ? -1 : aside > 0 ? 1 : 0;
}

/// From its inner end on it has the slope of its slice: no gap opens above it, nor below.
void DrawOut(std::span<Vec2> corners, const ScreenPlace& screen, int side) {
    const auto [first, last] = std::ranges::minmax(corners, {}, &Vec2::x);
    const auto [lowest, highest] = std::ranges::minmax(corners, {}, &Vec2::y);
    const Vec2 middle{(first.x + last.x) / 2, (lowest.y + highest.y) / 2};
    const float inner = side < 0 ? last.x : first.x;
    for (Vec2& corner : corners) {
        if (float(side) * (corner.x - middle.x) <= 0) continue;
        corner.x = side < 0 ? std::min(corner.x, -1.f) : std::max(corner.x, screen.whole + 1);
        if ((corner.y > middle.y) == (side > 0)) corner.y += (corner.x - inner) * UiPlate::Slope;
    }
}

}   // namespace

void CarryOn(std::span<Vec2> corners, const ScreenPlace& screen, const UiGraphic* graphic) {
    if (corners.empty() || screen.whole <= screen.width) return;
    const auto [first, last] = std::ranges::minmax(corners, {}, &Vec2::x);
    if (!screen.Carries(first.x, last.x)) {
        if (graphic) DrawOut(corners, screen, SideOf(*graphic));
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
