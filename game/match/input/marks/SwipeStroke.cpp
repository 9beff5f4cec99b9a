/*
 * Turns the pixels of a swipe into corners in the range of the picture. SetPoints smooths them
 * with Rounded, lets a StrokeBuilder append ribbon and ring to spare, each after its shadow, and
 * swaps the result into the mesh. Created must have run by then, as it makes that mesh. Colour,
 * opacity and the place that may cover the stroke go through the block, so they can change without
 * new points.
 */
#include "game/match/input/marks/SwipeStroke.h"

#include <vector>

#include "game/ui/Inks.h"

namespace {

/// What a corner belongs to; the shader reads it.
enum class StrokePart { Shadow, Paint, RingShadow, Ring };

/// A quick hand leaves few points: their corners are cut off twice.
std::vector<rt::Vec2> Rounded(std::span<const rt::Vec2> given) {
    std::vector<rt::Vec2> points;
    // Points within 2 pixels of the last one kept are dropped. So no stretch has length zero, and
    // Ribbon can divide by the whole length.
    for (const rt::Vec2 point : given)
        if (points.empty() || Length(point - points.back()) > 2) points.push_back(point);
    for (int round = 0; round < 2 && points.size() > 2; ++round) {
        std::vector<rt::Vec2> cut{points.front()};
        // Each stretch gives its points at one and three quarters, and both ends stay: (0, 0),
        // (100, 0), (100, 100) becomes (0, 0), (25, 0), (75, 0), (100, 25), (100, 75), (100, 100).
        for (size_t end = 1; end < points.size(); ++end)
            for (const float share : {0.25f, 0.75f}) cut.push_back(Lerp(points[end - 1], points[end], share));
        cut.push_back(points.back());
        points = std::move(cut);
    }
    return points;
}

/// Corners in the picture's own range, -1 to 1.
struct StrokeBuilder {
    rt::MeshData& mesh;
    const rt::View& view;
    float tip;

    void Corner(rt::Vec2 pixel, rt::Vec2 uv, StrokePart part) {
        mesh.positions.push_back({(pixel.x - view.left) / view.size.x * 2 - 1, pixel.y / view.size.y * 2 - 1,
                                  static_cast<float>(part)});
        mesh.uv.push_back(uv);
    }
    /// Of the last four corners.
    void Quad() {
        const auto end = static_cast<uint32_t>(mesh.positions.size());
        // Expects two pairs: both sides of one end, then both sides of the other. Ribbon and Ring
        // append their corners in that order.
        mesh.indexes.insert(mesh.indexes.end(), {end - 4, end - 3, end - 1, end - 4, end - 1, end - 2});
    }
    void Ribbon(std::span<const rt::Vec2> points, float width, rt::Vec2 moved, StrokePart part) {
        float whole = 0, passed = 0;
        for (size_t end = 1; end < points.size(); ++end) whole += Length(points[end] - points[end - 1]);
        for (size_t place = 0; place < points.size(); ++place) {
            const rt::Vec2 before = points[place ? place - 1 : 0],
                           next = points[std::min(place + 1, points.size() - 1)];
            passed += Length(points[place] - before);
            // The power makes it thin sooner: with a tip of 0.28 the ribbon has 59% of its width
            // halfway and 28% at the end.
            const float way = passed / whole, half = width / 2 * rt::Lerp(1.f, tip, std::pow(way, 0.8f));
            // Where a swipe turns straight back, the points before and after may coincide; the
            // lower limit keeps this from dividing by zero.
            const rt::Vec2 along = (next - before) / std::max(Length(next - before), 1e-3f);
            for (const float side : {-1.f, 1.f})
                Corner(points[place] + moved + rt::Vec2{-along.y, along.x} * (half * side), {way, side},
                       part);
            if (place) Quad();
        }
    }
    void Ring(rt::Vec2 center, float radius, StrokePart part) {
        for (const rt::Vec2 corner : {rt::Vec2{-1, -1}, {-1, 1}, {1, -1}, {1, 1}})
            Corner(center + corner * radius, corner, part);
        Quad();
    }
};

}   // namespace

void SwipeStroke::Describe(rt::Fields<SwipeStroke>& saved) {
    saved("color", &SwipeStroke::color);
    saved("width", &SwipeStroke::width);
}

void SwipeStroke::Created() {
    if (const auto shader = rt::Shader::Find("Aim/Stroke"))
        materials = {std::make_shared<rt::Material>(shader)};
    mesh = std::make_shared<rt::Mesh>(rt::MeshData{});
    SetAlpha(1);
    SetBehind(std::nullopt);
}

void SwipeStroke::SetAlpha(float to) {
    alpha = to;
    Ink();
}

void SwipeStroke::SetOff(bool off) {
    isOff = off;
    Ink();
}

void SwipeStroke::Ink() {
    rt::Color ink = isOff ? inks::Chalk.shade : color;
    // Replaces the alpha of either ink, so a change of ink in the middle of a fade keeps the
    // opacity.
    ink.a = alpha;
    block.SetColor("_Color", ink);
}

void SwipeStroke::SetBehind(std::optional<rt::Vec3> place) {
    // The 1 tells a place at the origin from none.
    block.SetVector("_Behind", place ? rt::Vec4{place->x, place->y, place->z, 1} : rt::Vec4{});
}

void SwipeStroke::SetPoints(std::span<const rt::Vec2> given, const rt::View& view, bool hasRing) {
    const std::vector<rt::Vec2> points = Rounded(given);
    // A tap shrinks to one point in Rounded and hides the stroke; the next real swipe shows it
    // again.
    SetEnabled(points.size() >= 2);
    if (points.size() < 2) return;
    // The builder only appends and spare outlives the call, so old corners would otherwise be
    // drawn again.
    spare.positions.clear();
    spare.uv.clear();
    spare.indexes.clear();
    StrokeBuilder stroke{spare, view, tip};
    const float pixels = width * view.ScreenWidth();
    const rt::Vec2 shadow = rt::Vec2{0.13f, -0.13f} * pixels;
    stroke.Ribbon(points, pixels, shadow, StrokePart::Shadow);
    stroke.Ribbon(points, pixels, {}, StrokePart::Paint);
    if (hasRing) {
        stroke.Ring(points.back() + shadow * 0.8f, pixels * 0.75f, StrokePart::RingShadow);
        stroke.Ring(points.back(), pixels * 0.75f, StrokePart::Ring);
    }
    mesh->Swap(spare);
}
