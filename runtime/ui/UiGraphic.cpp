/*
 * Turns a graphic into triangles and hands them to the batch. Paint merges the tints and drops
 * what is fully transparent, then PaintWhole has the subclass fill a shared scratch mesh in box
 * coordinates, lets the object's mesh editors change it and moves it into batch coordinates. Only
 * then, in the pixels that ScreenPlace measures in, are shapes carried on or pictures repeated
 * beside the screen. UiMesh builds soft-edged shapes from rings of vertices, one ring for each
 * distance from the outline.
 */
#include "runtime/ui/UiGraphic.h"

#include <algorithm>

#include "runtime/core/Statics.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/CarryOn.h"

namespace rt {

void UiMesh::Clear() {
    vertices.clear();
    indexes.clear();
}

void UiMesh::Quad(const Rect& place, const Rect& uv, Color8 ink) {
    const auto first = static_cast<uint32_t>(vertices.size());
    vertices.push_back({{place.x, place.y}, {uv.x, uv.y}, ink});
    vertices.push_back({{place.x, place.Top()}, {uv.x, uv.Top()}, ink});
    vertices.push_back({{place.Right(), place.Top()}, {uv.Right(), uv.Top()}, ink});
    vertices.push_back({{place.Right(), place.y}, {uv.Right(), uv.y}, ink});
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indexes.push_back(first + corner);
}

namespace {

/// Where the edges beside corner `b` meet after both have moved outwards by `distance`.
Vec2 MoveCorner(Vec2 a, Vec2 b, Vec2 c, float distance, float turn) {
    const auto outwards = [turn](Vec2 from, Vec2 to) {
        const Vec2 along = to - from;
        // Two equal corners give a zero normal instead of a division by zero.
        const float length = std::max(Length(along), 1e-6f);
        return Vec2{along.y / length, -along.x / length} * turn;
    };
    const Vec2 first = outwards(a, b), second = outwards(b, c);
    // The sum of two unit normals divided by 1 + their dot product ends where the moved edges
    // cross: at a right angle the corner shifts by `distance` along both. The lower limit of 0.2
    // keeps a needle-sharp corner from shooting far out.
    const float spread = 1 + Dot(first, second);
    return b + (first + second) * (distance / std::max(spread, 0.2f));
}

/// The outline moved outwards by `distance` as a closed row of vertices.
uint32_t AddRing(UiMesh& mesh, std::span<const Vec2> corners, float distance, Color8 ink) {
    const size_t count = corners.size();
    float area = 0;
    for (size_t i = 0; i < count; ++i) {
        const Vec2 a = corners[i], b = corners[(i + 1) % count];
        // Twice the signed area: above 0 the corners run counter-clockwise. The sign turns the
        // normals outwards for either direction.
        area += a.x * b.y - b.x * a.y;
    }
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    for (size_t i = 0; i < count; ++i) {
        const Vec2 before = corners[(i + count - 1) % count], after = corners[(i + 1) % count];
        const Vec2 at = MoveCorner(before, corners[i], after, distance, area > 0 ? 1.f : -1.f);
        mesh.vertices.push_back({at, {0.5f, 0.5f}, ink});
    }
    return first;
}

// Both rings need the same count and order of corners; the last joins the first again.
void JoinRings(UiMesh& mesh, uint32_t inner, uint32_t outer, size_t count) {
    const auto size = static_cast<uint32_t>(count);
    for (uint32_t i = 0; i < size; ++i) {
        const uint32_t next = (i + 1) % size;
        mesh.indexes.insert(mesh.indexes.end(),
                            {inner + i, inner + next, outer + next, inner + i, outer + next, outer + i});
    }
}

Color8 Faded(Color8 ink) {
    ink.a = 0;
    return ink;
}

}   // namespace

void UiMesh::Polygon(std::span<const Vec2> corners, Color8 ink, float feather) {
    if (corners.size() < 3) return;
    // With a feather of 1 the fan is solid up to 0.5 inside the outline and fades out 0.5 beyond
    // it, so the shape keeps its apparent size. The fan starts at one corner, which needs a convex
    // shape.
    const uint32_t solid = AddRing(*this, corners, -feather / 2, ink);
    const auto size = static_cast<uint32_t>(corners.size());
    for (uint32_t i = 2; i < size; ++i) indexes.insert(indexes.end(), {solid, solid + i - 1, solid + i});
    if (feather > 0) JoinRings(*this, solid, AddRing(*this, corners, feather / 2, Faded(ink)), size);
}

void UiMesh::Outline(std::span<const Vec2> corners, float width, Color8 ink, float feather) {
    const float edge = feather / 2;
    // From the inside out: a width of 4 with a feather of 1 gives rings at -4.5, -3.5, -0.5 and
    // 0.5.
    const uint32_t rings[] = {AddRing(*this, corners, -width - edge, Faded(ink)),
                              AddRing(*this, corners, -width + edge, ink),
                              AddRing(*this, corners, -edge, ink), AddRing(*this, corners, edge, Faded(ink))};
    for (int i = 0; i < 3; ++i) JoinRings(*this, rings[i], rings[i + 1], corners.size());
}

void UiGraphic::Describe(Fields<UiGraphic>& saved) {
    saved("color", &UiGraphic::color);
    saved("takesRays", &UiGraphic::takesRays);
    saved("isGrey", &UiGraphic::isGrey);
}

std::array<Vec2, 4> UiGraphic::Outline() const {
    const Rect area = Box().Area();
    return {Vec2{area.x, area.y}, Vec2{area.Right(), area.y}, Vec2{area.Right(), area.Top()},
            Vec2{area.x, area.Top()}};
}

namespace {

Static<UiMesh> scratch;   // empty between two graphics

Color8 Tinted(Color8 ink, const Color& tint) {
    const auto part = [](uint8_t value, float share) {
        // Rounds to nearest: 255 at a share of 0.5 becomes 128. Clamping keeps the product within
        // a byte.
        return static_cast<uint8_t>(static_cast<float>(value) * Clamp01(share) + 0.5f);
    };
    return {part(ink.r, tint.r), part(ink.g, tint.g), part(ink.b, tint.b), part(ink.a, tint.a)};
}

}   // namespace

bool ScreenPlace::Carries(float from, float to) const {
    constexpr float rounded = 1;   // pixels
    return whole > width && to - from > width - rounded;
}

/// Also while it slides in or away. The soft edge of a plate lies beyond the picture.
float ScreenPlace::Carried(float x) const {
    constexpr float soft = 1;   // pixels
    // With left 200, width 1000 and whole 1400, x = 201 lands on -1 and x = 1199 on 1401.
    return (x - left - soft) * (whole + 2 * soft) / (width - 2 * soft) - soft;
}

static void GoOnBeside(std::vector<BatchVertex>& vertices, const ScreenPlace& screen,
                       const UiGraphic& graphic) {
    if (screen.whole <= screen.width) return;
    std::vector<Vec2> corners(vertices.size());
    std::ranges::transform(vertices, corners.begin(), &BatchVertex::position);
    CarryOn(corners, screen, &graphic);
    for (size_t i = 0; i < corners.size(); ++i) vertices[i].position = corners[i];
}

/// In copies of which every other one is mirrored, so that no seam shows.
static void Repeat(UiMesh& mesh, const ScreenPlace& screen) {
    const auto [first, last] =
        std::ranges::minmax(mesh.vertices, {}, [](const BatchVertex& corner) { return corner.position.x; });
    const float left = first.position.x, right = last.position.x, width = right - left;
    const size_t corners = mesh.vertices.size(), indexes = mesh.indexes.size();
    const auto add = [&](int place) {
        const auto start = static_cast<uint32_t>(mesh.vertices.size());
        for (size_t corner = 0; corner < corners; ++corner) {
            BatchVertex copy = mesh.vertices[corner];
            if (place % 2 != 0) copy.position.x = left + right - copy.position.x;
            copy.position.x += width * static_cast<float>(place);
            mesh.vertices.push_back(copy);
        }
        for (size_t index = 0; index < indexes; ++index) mesh.indexes.push_back(start + mesh.indexes[index]);
    };
    // A picture no wider than the screen needs no copies, and with a width of 0 the loops below
    // would never end.
    if (screen.whole < screen.zoom * Canvas::ScreenSize().x + 1 || width < 1) return;
    // Each test looks at the outer edge of the copy before. A picture from 300 to 500 in a whole
    // of 1000 gets two copies to the left and three to the right.
    for (int place = 1; left - width * static_cast<float>(place - 1) > 0; ++place) add(-place);
    for (int place = 1; right + width * static_cast<float>(place - 1) < screen.whole; ++place) add(place);
}

void UiGraphic::Paint(UiPaint& paint) {
    const rt::Color together = paint.tint * tint;
    if (color.a * together.a <= 0) return;
    // A paint of its own: the caller's tint must stay as it is for the graphics that follow.
    UiPaint own{paint.batch, paint.fromWorld, paint.pixelsPerUnit, together, paint.screen};
    PaintWhole(own);
}

void UiGraphic::PaintWhole(UiPaint& paint) {
    UiMesh& mesh = *scratch;
    // The scratch mesh is shared, so FillMesh and the editors must not paint another graphic
    // meanwhile.
    mesh.Clear();
    FillMesh(mesh, paint.pixelsPerUnit);
    for (Component* component : Owner().Components())
        if (auto* editor = dynamic_cast<UiMeshEditor*>(component); editor && component->IsEnabled())
            editor->EditMesh(mesh, Box());

    const bool isPlain = paint.tint == rt::Color{};
    const Matrix toBatch = paint.fromWorld * Place().LocalToWorld();
    for (BatchVertex& vertex : mesh.vertices) {
        const Vec3 at = TransformPoint(toBatch, {vertex.position.x, vertex.position.y, 0});
        vertex.position = {at.x, at.y};
        if (!isPlain) vertex.color = Tinted(vertex.color, paint.tint);
    }
    // A shape without a picture can be stretched; a picture would be distorted and is repeated
    // instead. Repeat needs at least one vertex for its bounds.
    if (!Picture())
        GoOnBeside(mesh.vertices, paint.screen, *this);
    else if (GoesOn() && !mesh.vertices.empty())
        Repeat(mesh, paint.screen);
    paint.batch.Triangles(Picture(), mesh.vertices, mesh.indexes, isGrey ? Blend::Grey : Blend::Normal);
}

}   // namespace rt
