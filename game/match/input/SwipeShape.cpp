#include "game/match/input/SwipeShape.h"

#include "game/match/input/Yaw.h"

namespace SwipeShape {
namespace {

struct Apex {
    size_t place = 0;
    double distance = -1;   // from the chord
    float side = 1;
};

/// A swipe that ends where it began has no chord: every distance is NaN, and the first point stays the apex.
Apex ApexOf(std::span<const rt::Vec2> points) {
    const rt::Vec2 first = points.front(), last = points.back();
    const float a = last.y - first.y, b = first.x - last.x, c = first.y * last.x - first.x * last.y;
    const auto aside = [&](rt::Vec2 point) { return a * point.x + b * point.y + c; };
    Apex apex;
    for (size_t place = 1; place < points.size(); ++place) {
        const double distance = std::abs(aside(points[place])) / std::sqrt(double{a} * a + double{b} * b);
        if (distance > apex.distance) apex = {place, distance};
    }
    apex.side = aside(points[apex.place]) >= 0 ? -1 : 1;
    return apex;
}

}   // namespace

Bend BendOf(std::span<const rt::Vec2> points, ChipRule chip) {
    if (points.size() < 3) return {};
    const rt::Vec2 first = points.front(), last = points.back();
    const auto angleAt = [&](rt::Vec2 point) { return Yaw::Between(first - point, last - point); };
    const rt::Vec2 top = *std::ranges::max_element(points.subspan(1), {}, &rt::Vec2::y);
    const bool isChip = top.y > last.y && top.y > first.y && angleAt(top) < chip.angle &&
                        Length(top - last) > Length(first - last) * chip.length;

    constexpr float straight = 160;
    const float sharpest = isChip ? 0 : 125;
    const Apex apex = ApexOf(points);
    // Of a straight swipe the apex is any point, also one at its end, where a pixel makes a sharp angle.
    const bool isStraight = apex.distance < 0.02 * Length(last - first);
    const float angle = isStraight ? straight : rt::Clamp(angleAt(points[apex.place]), sharpest, straight);
    return {(straight - angle) / (straight - sharpest) * apex.side, isChip};
}

float BulgeOf(std::span<const rt::Vec2> points) {
    if (points.size() < 3) return 0;
    const Apex apex = ApexOf(points);
    return static_cast<float>(std::clamp(apex.distance, 0.0, 300.0) / 300) * apex.side;
}

}   // namespace SwipeShape
