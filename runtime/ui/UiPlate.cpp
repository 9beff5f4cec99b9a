/*
 * Computes a slanted four-cornered plate from its box and paints it as a soft-edged polygon, with
 * a shadow beneath, or as a bare line. Outline gives the corners counter-clockwise; painting and
 * hit test both build on it, and IsHit depends on that order.
 */
#include "runtime/ui/UiPlate.h"

#include <algorithm>

#include "runtime/scene/Fields.h"

namespace rt {

void UiPlate::Describe(Fields<UiPlate>& saved) {
    saved.Inherit<UiGraphic>();
    saved("lean", &UiPlate::lean);
    saved("riseTop", &UiPlate::riseTop);
    saved("riseBottom", &UiPlate::riseBottom);
    saved("drop", &UiPlate::drop);
    saved("shadow", &UiPlate::shadow);
    saved("line", &UiPlate::line);
    saved("goesOn", &UiPlate::goesOn);
}

/// Lower left, lower right, upper right, upper left.
std::array<Vec2, 4> UiPlate::Outline() const {
    const Rect box = Box().Area();
    // In a box of 700 x 70 a lean of 1/7 takes 10 off the lower right and the upper left.
    const float over = lean * box.height, top = riseTop * box.width, bottom = riseBottom * box.width;
    return {Vec2{box.x, box.y + std::max(-bottom, 0.f)},
            Vec2{box.Right() - over, box.y + std::max(bottom, 0.f)},
            Vec2{box.Right(), box.Top() - std::max(-top, 0.f)},
            Vec2{box.x + over, box.Top() - std::max(top, 0.f)}};
}

void UiPlate::FillMesh(UiMesh& mesh, float pixelsPerUnit) {
    if (Box().Area().width == 0) return;   // the fill of an empty bar: its lean alone would show
    const float feather = 1 / pixelsPerUnit;
    const Color8 ink(color);
    const auto corners = Outline();
    if (line > 0) return mesh.Outline(corners, line, ink, feather);
    if (drop > 0) {
        const Vec2 step{drop, -drop};
        // Joins the plate's lower left and upper right with the shifted copy; the edge between
        // those two lies hidden below the plate, which is painted later.
        const Vec2 under[] = {corners[0], corners[0] + step, corners[1] + step, corners[2] + step,
                              corners[2]};
        rt::Color shade = shadow;
        shade.a *= color.a;
        mesh.Polygon(under, Color8(shade), feather);
    }
    mesh.Polygon(corners, ink, feather);
}

/// Its shadow belongs to it, and as much on the other sides.
bool UiPlate::IsHit(Vec2 local) const {
    const auto corners = Outline();
    for (size_t i = 0; i < 4; ++i) {
        const Vec2 edge = corners[(i + 1) % 4] - corners[i], to = local - corners[i];
        // The cross product is the distance times the edge's length, negative outside.
        if (edge.x * to.y - edge.y * to.x < -drop * Length(edge)) return false;
    }
    return true;
}

}   // namespace rt
