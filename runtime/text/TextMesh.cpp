/*
 * Lays out a text once at a fixed size and draws it as a flat label in the scene. The setters only
 * mark the layout as stale; whoever needs it next, for size, bounds or drawing, gets it through
 * LaidOut, which makes it anew then or after the fonts changed. What is measured on it is in
 * layout units and becomes metres by the factor size / LayoutSize.
 */
#include "runtime/text/TextMesh.h"

#include <cmath>

namespace rt {

static constexpr float LayoutSize = 100;   // units; advances are whole ones

void TextMesh::Describe(Fields<TextMesh>& saved) {
    saved.Inherit<Renderer>();
    saved("text", &TextMesh::text);
    saved("font", &TextMesh::font);
    saved("size", &TextMesh::size);
    saved("color", &TextMesh::color);
    saved("align", &TextMesh::align);
    saved("anchor", &TextMesh::anchor);
    saved("isOneSided", &TextMesh::isOneSided);
}

/// Cameras sort by material: letters are drawn with what one can look through.
void TextMesh::Created() {
    if (!materials.empty()) return;
    materials = {std::make_shared<Material>(Shader::TwoTone(), "text")};
    materials[0]->queue = 3000;
}

void TextMesh::SetText(std::string_view value) {
    text = value;
    laidOutFor = -1;
}

void TextMesh::SetFont(std::string_view name) {
    font = name;
    laidOutFor = -1;
}

const TextLayout& TextMesh::LaidOut() const {
    if (laidOutFor != Fonts::Version()) {
        // `size` stays out of the layout, so a new one needs no new layout.
        laidOutFor = Fonts::Version();
        layout = TextLayout(text, {.font = font, .size = LayoutSize, .align = align, .wrap = false});
    }
    return layout;
}

Vec2 TextMesh::Size() const {
    return LaidOut().Size() * (size / LayoutSize);
}

// The lower left corner as seen from the anchor: a centred, middle label of 300 by 100 units gives
// (-150, -50).
Vec2 TextMesh::Corner() const {
    const Vec2 whole = LaidOut().Size();
    const float left = align == TextAlign::Left ? 0 : align == TextAlign::Center ? 0.5f : 1;
    const float below = anchor == TextAnchor::Bottom ? 0 : anchor == TextAnchor::Middle ? 0.5f : 1;
    return {-left * whole.x, -below * whole.y};
}

Bounds TextMesh::WorldBounds() const {
    if (text.empty()) return {};
    const Vec2 corner = Corner() * (size / LayoutSize), whole = Size();
    const Bounds own{{corner.x, corner.y, 0}, {corner.x + whole.x, corner.y + whole.y, 0}};
    return own.Moved(Place().LocalToWorld());
}

void TextMesh::DrawPart(int, const Material&) const {
    const Vec4 eye = SceneValues().Vector("eye");
    if (isOneSided && Dot(Vec3{eye.x, eye.y, eye.z} - Place().Position(), Place().Forward()) > 0) return;
    const Matrix toClip = SceneValues().GetMatrix("worldToClip") * Place().LocalToWorld();
    const Vec4 foot = toClip * Vec4{0, 0, 0, 1}, head = toClip * Vec4{0, size, 0, 1};
    // At or behind the eye the division by w gives no usable point, so such a label is left out.
    if (foot.w <= 0 || head.w <= 0) return;
    const Vec4 picture = SceneValues().Vector("pictureSize");
    // Clip space is two units wide, hence the half: this is the height of `size` in pixels. 40 of
    // them become 64 below, and the clamp leaves steps from 16 to 256.
    const float tall = std::hypot((head.x / head.w - foot.x / foot.w) * picture.x,
                                  (head.y / head.w - foot.y / foot.w) * picture.y) /
                       2;
    // A few sizes are enough: a label that comes nearer would else fill the cache of letters.
    const float pixels = std::exp2(std::ceil(std::log2(Clamp(tall, 12, 256))));
    const float metres = size / LayoutSize;
    DrawText(batch, LaidOut(), TextPlace::At(Corner() * metres, metres), {.color = color}, pixels / size);
    batch.DrawHere(toClip, true);
}

}   // namespace rt
