/*
 * Cuts a square SVG picture into pieces by writing a small SVG for each and having DrawSvg render
 * it. CutJigsaw walks the pieces row by row. OutlineOfPiece joins four CutAlong curves into one
 * closed path, which clips the picture, is stroked as the border and gives the white slot its
 * shape.
 */
#include "tools/contentc/pictures/Jigsaw.h"

#include "runtime/core/Format.h"
#include "runtime/core/Text.h"
#include "tools/contentc/pictures/Marks.h"

namespace content {

namespace {

constexpr float knobRoom = 96.f / 348;   // around a piece, in lengths of its side

/// One side of a piece, clockwise. `knob`: 1 outwards, -1 inwards, 0 at the picture's edge.
std::string CutAlong(rt::Vec2 from, rt::Vec2 to, int knob) {
    // In SVG y runs down, so for a clockwise side this points out of the piece: (1, 0) gives (0,
    // -1), upwards. Knob 0 flattens the curves onto the straight side.
    const rt::Vec2 along = to - from, out = rt::Vec2{along.y, -along.x} * static_cast<float>(knob);
    constexpr rt::Vec2 curves[4][3] = {{{0.2f, 0}, {0.49f, -0.04f}, {0.43f, 0.05f}},
                                       {{0.36f, 0.14f}, {0.43f, 0.19f}, {0.5f, 0.19f}},
                                       {{0.57f, 0.19f}, {0.64f, 0.14f}, {0.57f, 0.05f}},
                                       {{0.51f, -0.04f}, {0.8f, 0}, {1, 0}}};
    std::string path;
    // Read backwards the curve is its own mirror image. The neighbour runs along the same side the
    // other way with the opposite knob and so gets the same cut; changing one half of the table
    // alone would break the fit.
    for (const auto& curve : curves) {
        path += 'C';
        for (const rt::Vec2 point : curve) {
            const rt::Vec2 at = from + along * point.x + out * point.y;
            path += rt::Format("{0:F1} {1:F1} ", at.x, at.y);
        }
    }
    return path;
}

/// As on a chessboard, pieces take turns: knobs above and below, or left and right.
std::string OutlineOfPiece(int column, int row, int count, rt::Vec2 corner, float side) {
    // Piece 0 0 has 1, so its right side goes inwards; its neighbour has -1 and sends a knob
    // there.
    const int upright = (column + row) % 2 ? -1 : 1;
    const rt::Vec2 right = corner + rt::Vec2{side, 0}, far = corner + rt::Vec2{side, side},
                   below = corner + rt::Vec2{0, side};
    return rt::Format("M{0:F1} {1:F1}", corner.x, corner.y) + CutAlong(corner, right, row > 0 ? upright : 0) +
           CutAlong(right, far, column < count - 1 ? -upright : 0) +
           CutAlong(far, below, row < count - 1 ? upright : 0) +
           CutAlong(below, corner, column > 0 ? -upright : 0) + "z";
}

}   // namespace

std::vector<SpriteDrawing> CutJigsaw(const std::string& svg, int count, const std::string& ending) {
    const Element picture = FindElement(svg, "svg");
    // A whole number of units: a width of 1044 cut by 3 gives 348. The viewBox needs at least
    // three fields, and the picture is taken to begin at 0 0.
    const float side = static_cast<float>(rt::ToInt(rt::Split(picture.Text("viewBox"), ' ').at(2)) / count);
    std::vector<SpriteDrawing> sprites;
    for (int piece = 0; piece < count * count; ++piece) {
        const int column = piece % count, row = piece / count;
        const rt::Vec2 corner = rt::Vec2{static_cast<float>(column), static_cast<float>(row)} * side;
        const std::string outline = OutlineOfPiece(column, row, count, corner, side);
        // The view reaches knobRoom beyond the piece on all sides: at a side of 348 it begins 96
        // before the corner and is 540 wide, so the piece sits in the middle whatever its knobs.
        // The scale is also the sprite's pixels per unit, so piece and slot measure the same in
        // units.
        const auto add = [&](const char* kind, const std::string& inside, float scale) {
            const std::string cut = rt::Format(
                R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="{0:F0} {1:F0} {2:F0} {2:F0}">)"
                R"svg(<clipPath id="cut"><path d="{3}"/></clipPath><g clip-path="url(#cut)">{4}</g>)svg"
                R"(<path d="{3}" fill="none" stroke="#1B1A3A" stroke-width="6"/></svg>)",
                corner.x - side * knobRoom, corner.y - side * knobRoom, side * (1 + 2 * knobRoom), outline,
                inside);
            sprites.push_back({rt::Format("{0}{1}{2}", kind, piece + 1, ending),
                               DrawSvg(cut, scale),
                               {},
                               {0.5f, 0.5f},
                               scale});
        };
        add("piece", picture.inside, 1);   // at another scale the grain shows a grid
        add("slot", rt::Format(R"(<path d="{0}" fill="#fff"/>)", outline), 0.6f);
    }
    return sprites;
}

}   // namespace content
