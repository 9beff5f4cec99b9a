#pragma once

#include <algorithm>
#include <span>

#include "runtime/ui/UiImage.h"

/// Points and rectangles as shares of each other.
namespace ui {

inline rt::Vec2 ShareIn(const rt::Rect& area, rt::Vec2 point) {
    return {(point.x - area.x) / area.width, (point.y - area.y) / area.height};
}

inline rt::Vec2 PointIn(const rt::Rect& area, rt::Vec2 share) {
    return {area.x + area.width * share.x, area.y + area.height * share.y};
}

inline rt::Vec2 Clamped01(rt::Vec2 share) {
    return {rt::Clamp01(share.x), rt::Clamp01(share.y)};
}

inline rt::Rect BoundsOf(std::span<const rt::Vec2> points) {
    if (points.empty()) return {};
    const auto [left, right] = std::ranges::minmax(points, {}, &rt::Vec2::x);
    const auto [bottom, top] = std::ranges::minmax(points, {}, &rt::Vec2::y);
    return {left.x, bottom.y, right.x - left.x, top.y - bottom.y};
}

/// The box of an image; one that keeps its sprite's shape covers only the middle of it.
inline rt::Rect DrawnArea(const rt::UiImage& image) {
    const rt::Rect area = image.Box().Area();
    const rt::Vec2 native = image.keepsAspect && image.Sprite() ? image.Sprite()->Size() : rt::Vec2{};
    if (native.x <= 0 || native.y <= 0) return area;
    const rt::Vec2 size = native * std::min(area.width / native.x, area.height / native.y);
    return {area.Center().x - size.x / 2, area.Center().y - size.y / 2, size.x, size.y};
}

}   // namespace ui
