/*
 * Builds the mesh of a sprite as one quad, nine pieces, tiles or a partly filled shape. Shown
 * first finds the rectangle the picture covers, and both FillMesh and IsHit start from it, so
 * touches and paint agree on the place. Where a picture is cut, positions and texture coordinates
 * are cut by the same shares, so it does not stretch. The base class then tints, places and draws
 * the mesh. UiRawImage puts a part of a bare texture on a single quad.
 */
#include "runtime/ui/UiImage.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "runtime/draw/Texture.h"
#include "runtime/scene/Fields.h"

namespace rt {

void UiImage::Describe(Fields<UiImage>& saved) {
    saved.Inherit<UiGraphic>();
    saved("sprite", &UiImage::sprite);
    saved("mode", &UiImage::mode);
    saved("keepsAspect", &UiImage::keepsAspect);
    saved("fill", &UiImage::fill);
    saved("fillAmount", &UiImage::fillAmount);
    saved("goesOn", &UiImage::goesOn);
}

void UiImage::SetNativeSize() {
    if (!sprite) return;
    // The anchors must meet first: while they lie apart the size delta is only added to their
    // distance.
    Box().SetAnchors(Box().AnchorMin(), Box().AnchorMin());
    Box().SetSizeDelta(sprite->Size());
}

LayoutSize UiImage::PreferredSize(int axis) const {
    if (!sprite) return {};
    const float size = axis ? sprite->Size().y : sprite->Size().x;
    const float edges =
        axis ? sprite->border.bottom + sprite->border.top : sprite->border.left + sprite->border.right;
    // Borders are in pixels: 20 + 30 at 2 pixels per unit ask for 25 units, the least that leaves
    // the corners their full size.
    return {0, mode == Mode::Sliced || mode == Mode::Tiled ? edges / sprite->pixelsPerUnit : size, -1};
}

/// The part of the box that the picture covers.
Rect UiImage::Shown() const {
    Rect area = Box().Area();
    if (!sprite || !keepsAspect || sprite->Area().height <= 0 || area.height <= 0) return area;
    const float ratio = sprite->Area().width / sprite->Area().height;
    const Vec2 pivot = Box().Pivot();
    // The picture is wider in shape than the box, so the width decides. A 200 x 100 sprite in a
    // 100 x 100 box becomes 50 high, and a pivot of 0.5 leaves 25 free below.
    if (ratio > area.width / area.height) {
        const float height = area.width / ratio;
        return {area.x, area.y + (area.height - height) * pivot.y, area.width, height};
    }
    const float width = area.height * ratio;
    return {area.x + (area.width - width) * pivot.x, area.y, width, area.height};
}

namespace {

Rect Part(const Rect& whole, const Rect& share) {
    return {whole.x + whole.width * share.x, whole.y + whole.height * share.y, whole.width * share.width,
            whole.height * share.height};
}

/// Nine pieces; the corners keep their size, or shrink together when the box is too small for them.
void FillSliced(UiMesh& mesh, const Rect& area, const Sprite& sprite, Color8 ink) {
    const SpriteBorder& border = sprite.border;
    const Rect uv = sprite.Uv();
    const auto cuts = [&](float from, float size, float low, float high, float pixels, float uvFrom,
                          float uvSize, float(&at)[4], float(&coordinate)[4]) {
        // Borders of 30 + 30 at one pixel per unit in a box of 40 shrink by 2/3 to 20 each. The
        // limit of 1e-4 prevents a division by zero when there are no borders.
        const float shrink = std::min(1.f, size / std::max((low + high) / sprite.pixelsPerUnit, 1e-4f));
        const float values[] = {0, low / sprite.pixelsPerUnit * shrink,
                                size - high / sprite.pixelsPerUnit * shrink, size};
        // Shares of the sprite, not shrunk: a corner shows its whole part however small it is
        // painted.
        const float shares[] = {0, low / pixels, 1 - high / pixels, 1};
        for (int i = 0; i < 4; ++i) {
            at[i] = from + values[i];
            coordinate[i] = uvFrom + uvSize * shares[i];
        }
    };
    float x[4], y[4], u[4], v[4];
    cuts(area.x, area.width, border.left, border.right, sprite.Area().width, uv.x, uv.width, x, u);
    cuts(area.y, area.height, border.bottom, border.top, sprite.Area().height, uv.y, uv.height, y, v);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            const Rect place{x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
            if (place.width <= 0 || place.height <= 0) continue;
            mesh.Quad(place, {u[column], v[row], u[column + 1] - u[column], v[row + 1] - v[row]}, ink);
        }
}

void FillTiled(UiMesh& mesh, const Rect& area, const Sprite& sprite, Color8 ink) {
    const Vec2 tile = sprite.Size();
    if (tile.x <= 0 || tile.y <= 0) return;
    constexpr int most = 64;   // a side; a wrong size must not fill the memory
    const Rect uv = sprite.Uv();
    for (int row = 0; row < most && static_cast<float>(row) * tile.y < area.height; ++row)
        for (int column = 0; column < most && static_cast<float>(column) * tile.x < area.width; ++column) {
            const float x = static_cast<float>(column) * tile.x, y = static_cast<float>(row) * tile.y;
            // The last tile is cut: with tiles of 50 in a width of 120 the third keeps 20 / 50 =
            // 0.4 of its width and of its uv.
            const float wide = std::min(1.f, (area.width - x) / tile.x),
                        high = std::min(1.f, (area.height - y) / tile.y);
            mesh.Quad({area.x + x, area.y + y, tile.x * wide, tile.y * high},
                      {uv.x, uv.y, uv.width * wide, uv.height * high}, ink);
        }
}

/// A fan from the middle, beginning at the top.
void FillTurn(UiMesh& mesh, const Rect& area, const Rect& uv, Color8 ink, float amount, bool clockwise) {
    const auto edge = [](float turn) {   // on the unit square's rim
        const float angle = turn * 2 * std::numbers::pi_v<float>;
        const float x = std::sin(angle), y = std::cos(angle);
        // Dividing by the longer of the two carries the point from the circle to the square: a
        // turn of 0.125 gives 1, 1, the upper right corner.
        const float reach = std::max(std::abs(x), std::abs(y));
        return Vec2{0.5f + x / reach / 2, 0.5f + y / reach / 2};
    };
    const auto add = [&](Vec2 share) {
        // Mirrors the place and the uv together, so the sweep turns round but the picture does
        // not.
        if (!clockwise) share.x = 1 - share.x;
        mesh.vertices.push_back({{area.x + area.width * share.x, area.y + area.height * share.y},
                                 {uv.x + uv.width * share.x, uv.y + uv.height * share.y},
                                 ink});
    };
    const auto first = static_cast<uint32_t>(mesh.vertices.size());
    add({0.5f, 0.5f});
    add(edge(0));
    // The rim's corners already passed, else the fan would cut across them. An amount of 0.5 gives
    // the middle, the top, two corners and the end: three triangles.
    for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f})
        if (corner < amount) add(edge(corner));
    add(edge(amount));
    for (uint32_t i = first + 2; i < mesh.vertices.size(); ++i)
        mesh.indexes.insert(mesh.indexes.end(), {first, i - 1, i});
}

}   // namespace

void UiImage::FillMesh(UiMesh& mesh, float) {
    // Leaves the mesh empty, whereas no sprite at all gives a plain rectangle.
    if (sprite && !sprite->IsThere()) return;
    const Color8 ink(color);
    const Rect area = Shown();
    if (sprite && mode == Mode::Sliced) return FillSliced(mesh, area, *sprite, ink);
    if (sprite && mode == Mode::Tiled) return FillTiled(mesh, area, *sprite, ink);
    const Rect uv = sprite ? sprite->Uv() : Rect{0, 0, 1, 1};
    const float amount = Clamp01(fillAmount);
    if (mode != Mode::Filled || amount >= 1) return mesh.Quad(area, uv, ink);
    if (amount <= 0) return;
    switch (fill) {
        case FillDirection::Clockwise:
            return FillTurn(mesh, area, uv, ink, amount, true);
        case FillDirection::CounterClockwise:
            return FillTurn(mesh, area, uv, ink, amount, false);
        default:
            break;
    }
    // RightToLeft at 0.3 gives 0.7, 0, 0.3, 1: the right end of the box with the right end of the
    // picture.
    const Rect share = fill == FillDirection::LeftToRight   ? Rect{0, 0, amount, 1}
                       : fill == FillDirection::RightToLeft ? Rect{1 - amount, 0, amount, 1}
                       : fill == FillDirection::Upwards     ? Rect{0, 0, 1, amount}
                                                            : Rect{0, 1 - amount, 1, amount};
    mesh.Quad(Part(area, share), Part(uv, share), ink);
}

bool UiImage::IsHit(Vec2 local) const {
    const Rect area = Shown();
    if (!area.Contains(local)) return false;
    if (!sprite || sprite->outline.size() < 3) return true;
    const Vec2 at{(local.x - area.x) / area.width, (local.y - area.y) / area.height};
    const auto& outline = sprite->outline;
    bool isInside = false;
    for (size_t i = 0, j = outline.size() - 1; i < outline.size(); j = i++) {
        const Vec2 a = outline[i], b = outline[j];
        // Counts the edges to the right of the point; an odd number means inside. The first test
        // leaves out level edges, so the division never meets 0, and it gives a corner shared by
        // two edges to one side only.
        if ((a.y > at.y) != (b.y > at.y) && at.x < (b.x - a.x) * (at.y - a.y) / (b.y - a.y) + a.x)
            isInside = !isInside;
    }
    return isInside;
}

void UiRawImage::Describe(Fields<UiRawImage>& saved) {
    saved.Inherit<UiGraphic>();
    saved("uv", &UiRawImage::uv);
}

void UiRawImage::FillMesh(UiMesh& mesh, float) {
    mesh.Quad(Box().Area(), uv, Color8(color));
}

}   // namespace rt
