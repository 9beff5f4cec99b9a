/*
 * Builds flat coloured meshes that lie on the pitch: a band with a bright edge for offside, dashes
 * for a run, a stripe for the line crossed. Each function works out corners in groups of four and
 * hands them to Print, which makes one child of `marks` for each call. Later children are drawn
 * over earlier ones, so the order of calls decides what lies on top.
 */
#include "game/match/windows/rewind/GrassMarks.h"

#include <algorithm>

#include "game/foundation/Extentions.h"
#include "game/foundation/Layers.h"
#include "game/level/Court.h"
#include "runtime/draw/Renderer.h"

namespace {

constexpr rt::Vec3 corner = Court::CornerPos;

const rt::Color flare = rt::Color::Hex(0xEE3F24), claret = rt::Color::Hex(0x7A1730);

// `corners` holds four for each area, in order round its edge, and each four become the triangles
// 0 1 2 and 0 2 3. A count that is no multiple of four would give indexes past the end.
void Print(rt::Object& marks, std::vector<rt::Vec3> corners, rt::Color ink) {
    rt::MeshData areas{.positions = std::move(corners)};
    for (uint32_t first = 0; first < areas.positions.size(); first += 4)
        for (const uint32_t place : {0, 1, 2, 0, 2, 3}) areas.indexes.push_back(first + place);
    rt::Object& mark = rt::Object::Create("Mark", marks);
    mark.SetLayer(Common::Layers::Number(Common::Layers::GameWidget));
    auto& look = mark.Add<rt::MeshRenderer>();
    look.mesh = std::make_shared<rt::Mesh>(std::move(areas));
    look.materials = {std::make_shared<rt::Material>(rt::Shader::Find("Cutscene/Red Grass"))};
    look.materials[0]->queue += static_cast<int>(marks.Children().size());   // on those before it
    look.block.SetColor("_Color", ink);
}

void PrintBand(rt::Object& marks, float from, float to, rt::Color ink) {
    Print(marks, {{from, 0, -corner.z}, {to, 0, -corner.z}, {to, 0, corner.z}, {from, 0, corner.z}}, ink);
}

/// Half the width of a stripe, from its middle to one side: lying flat before the eye it would be a hair.
rt::Vec3 HalfOf(rt::Vec3 along, rt::Vec3 place, const rt::View& view) {
    constexpr float half = 0.12f, least = 0.004f;   // m; share of the picture's height
    const rt::Vec3 side = Normalized(Cross({0, 1, 0}, along)) * half, seen = view.ToPixels(place),
                   beside = view.ToPixels(place + side);
    const float pixels = std::hypot(beside.x - seen.x, beside.y - seen.y);
    // In a picture 1000 pixels high the least is 4: a half that shows as 1 pixel is made four
    // times as wide, one of 10 keeps its 0.12 m. The floor of 0.3 limits the factor and prevents a
    // division by zero.
    return side * std::max(1.f, least * view.size.y / std::max(pixels, 0.3f));
}

}   // namespace

void GrassMarks::AddOffside(rt::Object& marks, float line, rt::Vec3 man) {
    constexpr float edge = 0.3f, inside = 0.6f;   // m: its own width; so far in he stands at least
    // With the line at 30 and the man at 30.2 it moves back to 29.6, so that he is seen to stand
    // in the band.
    line = std::min(line, man.x - inside);
    PrintBand(marks, line, corner.x, claret);
    PrintBand(marks, line, line + edge, flare);
}

void GrassMarks::AddRun(rt::Object& marks, rt::Vec3 from, rt::Vec3 to, const rt::View& view) {
    constexpr float dash = 0.9f, gap = 0.6f;   // m
    const rt::Vec3 way = to - from, ahead = Normalized(way);
    std::vector<rt::Vec3> corners;
    // Begins one gap away from the start and leaves out a dash that would reach the end: a way of
    // 4 m has dashes at 0.6 and 2.1 only.
    for (float at = gap; at + dash < Length(way); at += dash + gap) {
        const rt::Vec3 start = from + ahead * at, end = start + ahead * dash, side = HalfOf(way, start, view);
        corners.insert(corners.end(), {start - side, start + side, end + side, end - side});
    }
    Print(marks, std::move(corners), flare);
}

void GrassMarks::AddLine(rt::Object& marks, rt::Vec3 out, const rt::View& view) {
    rt::Vec3 from = -corner, to = corner;
    // With z between the corners the ball has crossed a line of constant x, else one of constant
    // z. The sign of `out` picks which of the two, and the stripe runs its whole length.
    std::abs(out.z) < corner.z ? from.x = to.x = std::copysign(corner.x, out.x)
                               : from.z = to.z = std::copysign(corner.z, out.z);
    const rt::Vec3 side = HalfOf(to - from, Common::Extentions::ToXZVector(out), view);
    Print(marks, {from - side, from + side, to + side, to - side}, flare);
}
