/*
 * Builds the swipe's brush stroke and the ring at its end as flat coloured triangles in a batch.
 * Each shape is added several times, from the shadow up to the bright ink, so the order of the
 * calls decides what covers what. All offsets scale with the width or radius, so the shapes look
 * alike at any size.
 */
#include "game/level/BrushStroke.h"

#include <cmath>
#include <vector>

#include "game/ui/Inks.h"

using rt::Vec2;

/// A ribbon between two parts of the brush's width, from `start` to `end` of the way; both ends taper.
static void AddRibbon(rt::Batch& batch, std::span<const Vec2> points, float width, Vec2 part, float start,
                      float end, Vec2 moved, rt::Color8 color, bool tapers) {
    std::vector<rt::BatchVertex> corners;
    std::vector<uint32_t> indexes;
    // Needs two points or more, or the division below is by zero; AddBrushStroke sees to that.
    const auto count = static_cast<float>(points.size() - 1);
    for (size_t i = 0; i < points.size(); ++i) {
        // Counted in points, not in pixels: the third of five points is at 0.5 however they are
        // spaced.
        const float way = static_cast<float>(i) / count;
        if (way < start || way > end) continue;
        const Vec2 along = points[std::min(i + 1, points.size() - 1)] - points[i ? i - 1 : 0];
        // Points that coincide would give length 0, so the division is kept from blowing up.
        const float length = std::max(rt::Length(along), 1e-3f);
        // The width falls to 0.24 of its start: 37 pixels end at about 9.
        const Vec2 across = Vec2{-along.y, along.x} / length * (width * (1 - 0.76f * std::pow(way, 0.8f)));
        const float middle = (part.x + part.y) / 2;
        // Runs from 0 over 1 back to 0, which draws both edges together at the ends of a streak.
        const float thin = tapers ? std::sin(3.14159f * (way - start) / (end - start)) : 1;
        for (const float edge : {part.x, part.y})
            corners.push_back(
                {points[i] + moved + across * (middle + (edge - middle) * thin - 0.5f), {}, color});
        const auto last = static_cast<uint32_t>(corners.size());
        // The first pair of corners has none before it to join. With four corners the triangles
        // are 0, 1, 3 and 0, 3, 2.
        if (last > 2)
            indexes.insert(indexes.end(), {last - 4, last - 3, last - 1, last - 4, last - 1, last - 2});
    }
    batch.Triangles(nullptr, corners, indexes);
}

void AddBrushStroke(rt::Batch& batch, std::span<const Vec2> points, float width) {
    if (points.size() < 2) return;
    const float unit = width / 37;
    const rt::Color8 night(inks::Night.color), sun(inks::Sun.color);
    AddRibbon(batch, points, width, {0, 1}, 0, 1, Vec2{5, -5} * unit, night, false);
    AddRibbon(batch, points, width, {0, 1}, 0, 1, Vec2{2, -2} * unit, night, false);
    AddRibbon(batch, points, width, {0, 1}, 0, 1, {}, sun, false);
    // Where the hairs ran dry.
    constexpr struct {
        float from, to, start, end;
    } streaks[] = {{.14f, .19f, .04f, .62f}, {.29f, .33f, .00f, .38f}, {.42f, .48f, .08f, .80f},
                   {.58f, .62f, .02f, .50f}, {.71f, .77f, .12f, .90f}, {.86f, .89f, .00f, .34f}};
    for (const auto& [from, to, start, end] : streaks)
        AddRibbon(batch, points, width, {from, to}, start, end, {}, night, true);
}

/// A ring between two radii; a disc when the inner one is 0.
static void AddRing(rt::Batch& batch, Vec2 center, float inner, float outer, rt::Color8 color) {
    constexpr int sides = 40;
    std::vector<rt::BatchVertex> corners;
    std::vector<uint32_t> indexes;
    // One step more than there are sides, so that the last pair lies on the first and closes the
    // ring.
    for (uint32_t i = 0; i <= sides; ++i) {
        const float turn = 6.28318531f * static_cast<float>(i) / sides;
        const Vec2 out{std::cos(turn), std::sin(turn)};
        corners.push_back({center + out * inner, {}, color});
        corners.push_back({center + out * outer, {}, color});
        if (i) indexes.insert(indexes.end(), {i * 2 - 2, i * 2 - 1, i * 2 + 1, i * 2 - 2, i * 2 + 1, i * 2});
    }
    batch.Triangles(nullptr, corners, indexes);
}

void AddAimRing(rt::Batch& batch, Vec2 center, float radius) {
    // For a radius of 24 the ring is 6.72 thick, the dot has a radius of 7.2 and the shadow is
    // moved by 3.5 each way.
    const float line = radius * 0.28f, unit = radius / 24;
    const Vec2 below = center + Vec2{3.5f, -3.5f} * unit;
    AddRing(batch, below, radius - line, radius, rt::Color8(inks::Night.color));
    AddRing(batch, center, radius - line, radius, rt::Color8(inks::Sun.color));
    AddRing(batch, center, 0, radius * 0.30f, rt::Color8(inks::Sun.color));
}
