/*
 * Draws the map's lines as triangle meshes with soft edges: the route, the markings of the pitch
 * and a slanted shadow. Most of it comes down to AddRibbon, which turns a row of points into a
 * strip whose rim fades over about one pixel. UI_Route samples its curves in Draw and keeps the
 * finished mesh until the scale changes, while UI_PitchMarkings builds its mesh at each FillMesh.
 * Parts added later to a mesh lie over the earlier ones, so the order of the calls matters.
 */
#include "game/career/map/Strokes.h"

#include <cmath>
#include <functional>
#include <numbers>

#include "game/ui/Inks.h"
#include "runtime/core/Random.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiPlate.h"

namespace {

constexpr float halfTurn = std::numbers::pi_v<float>;

/// A ribbon along the points, `aside` to their left. `widthAt` takes the share of the way.
void AddRibbon(rt::UiMesh& mesh, std::span<const rt::Vec2> points, float aside,
               const std::function<float(float)>& widthAt, rt::Color8 ink, float feather) {
    // A single point has no direction, and the share of the way below would divide by zero.
    if (points.size() < 2) return;
    // The rim keeps the ink's colour and loses only its alpha, so it doesn't darken as it fades.
    const rt::Color8 clear{ink.r, ink.g, ink.b, 0};
    for (size_t at = 0; at < points.size(); ++at) {
        // The direction runs from the point before to the point after, which smooths the bends. At
        // either end the point itself stands in for the missing neighbour.
        const rt::Vec2 along = points[std::min(at + 1, points.size() - 1)] - points[at ? at - 1 : 0];
        // The lower limit keeps two coinciding neighbours from dividing by zero.
        const rt::Vec2 left = rt::Vec2{-along.y, along.x} / std::max(Length(along), 1e-3f);
        const float half = widthAt(static_cast<float>(at) / static_cast<float>(points.size() - 1)) / 2;
        // The fade lies half inside and half outside the edge: a half width of 6 with a feather of
        // 1 is solid to 5.5 and clear at 6.5. A line thinner than the feather has no solid part.
        const float solid = std::max(0.f, half - feather / 2), soft = half + feather / 2;
        const auto first = static_cast<uint32_t>(mesh.vertices.size());
        for (const auto& [out, color] : {std::pair{-soft, clear}, {-solid, ink}, {solid, ink}, {soft, clear}})
            mesh.vertices.push_back({points[at] + left * (aside + out), {0.5f, 0.5f}, color});
        // Each point adds four vertices, so now - 4 is the same vertex of the point before. Three
        // quads of two triangles join the two rows; the first point has no row to join.
        for (uint32_t now = first; at > 0 && now < first + 3; ++now)
            mesh.indexes.insert(mesh.indexes.end(), {now - 4, now - 3, now + 1, now - 4, now + 1, now});
    }
}

void AddLine(rt::UiMesh& mesh, std::span<const rt::Vec2> points, float width, rt::Color8 ink, float feather) {
    AddRibbon(
        mesh, points, 0, [width](float) { return width; }, ink, feather);
}

/// The same way with points at even distances.
std::vector<rt::Vec2> EvenlySpaced(std::span<const rt::Vec2> points, float step) {
    std::vector<rt::Vec2> spaced;
    // Carries the distance left over into the next stretch, so the spacing doesn't restart at a
    // bend. With steps of 10 and stretches of 25, points fall at 0, 10 and 20, then 5 into the
    // second stretch. A stretch of no length is skipped before it could divide by zero.
    float next = 0;
    for (size_t at = 1; at < points.size(); ++at) {
        const float length = Length(points[at] - points[at - 1]);
        for (; next < length; next += step) spaced.push_back(Lerp(points[at - 1], points[at], next / length));
        next -= length;
    }
    return spaced;
}

}   // namespace

void UI_Route::Describe(rt::Fields<UI_Route>& saved) {
    saved.Inherit<rt::UiGraphic>();
    saved("width", &UI_Route::width);
}

void UI_Route::Draw(std::vector<rt::Vec2> chain, Look newLook, int segmentsPerCurve) {
    look = newLook;
    // No real scale matches 0, so the next FillMesh builds anew.
    builtFor = 0;
    samples.clear();
    // The chain is a row of cubic curves that share their end points: 4 points make one curve, 7
    // make two, and an incomplete rest is ignored. Later curves skip segment 0, which would double
    // the last sample; 8 segments give 9 samples, then 8 more.
    for (size_t at = 0; at + 3 < chain.size(); at += 3)
        for (int segment = at ? 1 : 0; segment <= segmentsPerCurve; ++segment) {
            const float t = static_cast<float>(segment) / static_cast<float>(segmentsPerCurve), s = 1 - t;
            samples.push_back(chain[at] * (s * s * s) + chain[at + 1] * (3 * s * s * t) +
                              chain[at + 2] * (3 * s * t * t) + chain[at + 3] * (t * t * t));
        }
}

void UI_Route::Build(float feather) {
    built.Clear();
    if (look == Look::Plain) return AddLine(built, samples, width, color, feather);
    if (look == Look::Dashes) {
        const std::vector<rt::Vec2> spaced = EvenlySpaced(samples, 11.2f);
        // Of five points the first four are drawn, which gives dashes of 33.6 and gaps of 22.4. A
        // last dash with fewer than four points is left out.
        for (size_t at = 0; at + 4 <= spaced.size(); at += 5)
            AddLine(built, std::span(spaced).subspan(at, 4), width, color, feather);
        return;
    }
    std::vector<rt::Vec2> shadow = samples;
    for (size_t at = 0; at < shadow.size(); ++at)   // its ends meet those of the neighbours
        shadow[at] += {4, at == 0 || at + 1 == shadow.size() ? 0.f : -4.f};
    // Shadow first, then the way, then its streaks, each over the one before.
    AddLine(built, shadow, width + 8, inks::Night.color, feather);
    AddLine(built, samples, width, color, feather);

    rt::Random dry(1);   // the streaks stay where they are while the way grows
    for (size_t at = 0; at + 2 < samples.size(); at += 3) {
        // The length is drawn before it is cut to the samples left, so each streak uses up the
        // same draws however long the way is. At least three samples remain, enough for a ribbon.
        const size_t length = std::min<size_t>(dry.Int(9, 24), samples.size() - at);
        const float aside = width * dry.Float(-0.38f, 0.38f), thickest = width * dry.Float(0.05f, 0.1f);
        AddRibbon(
            built, std::span(samples).subspan(at, length), aside,
            [thickest](float share) { return thickest * std::sin(share * halfTurn); }, inks::Night.color,
            feather);
    }
}

void UI_Route::FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) {
    // Rebuilds after a Draw or a change of scale and otherwise hands out the kept mesh. The
    // feather is one pixel in the route's units: 0.5 at two pixels per unit.
    if (std::abs(builtFor - pixelsPerUnit) > 0.01f) Build(1 / (builtFor = pixelsPerUnit));
    mesh = built;
}

void UI_PitchMarkings::Describe(rt::Fields<UI_PitchMarkings>& saved) {
    saved.Inherit<rt::UiGraphic>();
    saved("grassColor", &UI_PitchMarkings::grassColor);
    saved("bandColor", &UI_PitchMarkings::bandColor);
    saved("hasLines", &UI_PitchMarkings::hasLines);
    saved("band", &UI_PitchMarkings::band);
    saved("circle", &UI_PitchMarkings::circle);
    saved("penaltyBox", &UI_PitchMarkings::penaltyBox);
    saved("penaltyArc", &UI_PitchMarkings::penaltyArc);
    saved("cornerArc", &UI_PitchMarkings::cornerArc);
}

void UI_PitchMarkings::FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) {
    constexpr float slope = rt::UiPlate::Slope, chalk = 12;
    const float feather = 1 / pixelsPerUnit;
    const rt::Rect area = Box().Area();
    // A hard court replaces the grass colour and also switches off the bands below.
    mesh.Quad(area, {0, 0, 1, 1}, hardCourt.value_or(grassColor));
    const float rise = area.width / 2 * slope;
    // Starts far enough down that the slanted bands leave no bare corner, and by whole pairs so
    // that the pattern stays in step with the lower edge. With a rise of 100 and bands of 50 that
    // is 200, and the first band's top ends 50 below the area at its right side.
    const float below = std::ceil(rise / band / 2 + 1) * 2 * band;
    for (float y = area.y - below; !hardCourt && band > 0 && y < area.Top() + rise; y += 2 * band) {
        const rt::Vec2 corners[] = {{area.x - 2, y - rise},
                                    {area.Right() + 2, y + rise},
                                    {area.Right() + 2, y + rise + band},
                                    {area.x - 2, y - rise + band}};
        mesh.Polygon(corners, bandColor, feather);
    }

    if (!hasLines) return;
    // Each axis leans by the same slope: a point 100 to the right of the middle also moves up by
    // 100 times the slope, so the lines run with the bands.
    const auto leaning = [&](rt::Vec2 at) { return area.Center() + at + rt::Vec2{at.y, at.x} * slope; };
    const auto line = [&](rt::Vec2 from, rt::Vec2 to) {
        // The two ends must differ, as their distance is the divisor.
        const rt::Vec2 over = (to - from) * (chalk / 2 / Length(to - from));   // closes the corners
        const rt::Vec2 ends[] = {leaning(from - over), leaning(to + over)};
        AddLine(mesh, ends, chalk, color, feather);
    };
    const auto arc = [&](rt::Vec2 middle, float radius, float from, float to) {   // in half turns
        std::vector<rt::Vec2> points;
        // A radius of 0 yields no points, and AddRibbon then draws nothing.
        for (int step = 0; radius > 0 && step <= 64; ++step) {
            const float angle = rt::Lerp(from, to, static_cast<float>(step) / 64) * halfTurn;
            points.push_back(leaning(middle + rt::Vec2{std::cos(angle), std::sin(angle)} * radius));
        }
        AddLine(mesh, points, chalk, color, feather);
    };
    const rt::Vec2 half{561, area.height / 2 - 155};
    line({-half.x, 0}, {half.x, 0});
    // A little more than the 2 half turns of a full circle, so that the ends overlap and leave no
    // seam.
    arc({}, circle, 0, 2.04f);
    for (const float end : {-1.f, 1.f}) {
        // The sign of `end` mirrors everything: with half.y at 800 and a box 200 deep, the goal
        // lines lie at -800 and 800 and the box edges at -600 and 600.
        const float goal = half.y * end, edge = (half.y - penaltyBox.y) * end, side = penaltyBox.x / 2;
        line({half.x * end, -half.y}, {half.x * end, half.y});
        line({-half.x, goal}, {half.x, goal});
        line({-side, goal}, {-side, edge});
        line({side, goal}, {side, edge});
        line({-side, edge}, {side, edge});
        // The arcs turn towards the field. At the lower end -end is 1, which runs over the top of
        // the circle; at the upper end it is -1 and runs below. The corner arcs take a quarter in
        // the same way.
        arc({0, edge}, penaltyArc, 0, -end);
        arc({-half.x, goal}, cornerArc, 0, -end / 2);
        arc({half.x, goal}, cornerArc, 1, 1 + end / 2);
    }
}

// Lays the finished mesh down as its own shadow, measured from the lower edge of the box. A vertex
// 100 above that edge moves 120 to the right and ends 42 above it, while those on the edge stay
// put, so the shadow remains joined to the foot.
void UI_LongShadow::EditMesh(rt::UiMesh& mesh, const rt::UiBox& box) {
    const float foot = box.Area().y;
    for (rt::BatchVertex& vertex : mesh.vertices) {
        const float height = vertex.position.y - foot;
        vertex.position = {vertex.position.x + 1.2f * height, foot + 0.42f * height};
    }
}
