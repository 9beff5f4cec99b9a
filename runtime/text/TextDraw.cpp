/*
 * Turns a finished label layout into textured triangles in a batch. A label is painted in coats
 * from back to front, and each coat walks the same glyphs with its own offset, stroke and colour.
 * For a glyph the pen goes from label units to pixels, `GlyphCache` supplies the picture for that
 * size, and the picture goes back to batch units as four corners. The corners gather in static
 * vectors shared by the drawers, so a coat has to be flushed before another one begins.
 */
#include "runtime/text/TextDraw.h"

#include <algorithm>
#include <cmath>

#include "runtime/text/GlyphCache.h"

namespace rt {

namespace {

/// One coat of a label: its shadow, its outline or the letters.
struct Coat {
    Vec2 offset;     // label units
    float outline;   // label units
    Color color;
    bool usesTags;
};

class LabelDrawer {
public:
    LabelDrawer(Batch& batch, const TextLayout& text, const TextPlace& place, float pixelsPerUnit,
                const GlyphEdit* edit)
        : batch(batch), text(text), place(place), pixels(pixelsPerUnit), edit(edit) {
        // Pixels per label unit; upright labels without a turn can snap to the screen's pixels.
        scale = Length(place.up) * pixels;
        // Both axes must also point forwards: a mirrored label keeps its exact pen, like a turned
        // one.
        isUpright = place.right.y == 0 && place.up.x == 0 && place.right.x > 0 && place.up.y > 0;
    }

    void Draw(const Coat& coat) {
        page = nullptr;
        for (const TextLayout::Glyph& glyph : text.Glyphs()) Add(glyph, coat);
        Flush();
    }

private:
    void Add(const TextLayout::Glyph& glyph, const Coat& coat);
    void Flush();

    Batch& batch;
    const TextLayout& text;
    const TextPlace& place;
    const float pixels;
    const GlyphEdit* edit;
    float scale = 1;
    bool isUpright = true;

    const Texture* page = nullptr;
    static std::vector<BatchVertex> corners;   // keep their memory
    static std::vector<uint32_t> indexes;
};

std::vector<BatchVertex> LabelDrawer::corners;
std::vector<uint32_t> LabelDrawer::indexes;

void LabelDrawer::Add(const TextLayout::Glyph& glyph, const Coat& coat) {
    constexpr float smallText = 48;   // below, a quarter of a pixel between letters shows
    constexpr float largest = 1024;
    const float size = std::min(glyph.size * scale, largest);
    // Size and stroke are rounded to eighths, so 20.3 pixels becomes 162 and shares its picture
    // with 20.25.
    GlyphCache::Key key{glyph.id, glyph.face, static_cast<uint16_t>(std::lround(size * 8)),
                        static_cast<uint16_t>(std::lround(coat.outline * scale * 8))};
    // Under a sixteenth of a pixel the size rounds to 0. Leaving here also keeps a zero size out
    // of the division for `stretch`.
    if (!key.size) return;

    const Vec2 at = glyph.pen + coat.offset;
    Vec2 pen = (place.origin + place.right * at.x + place.up * at.y) * pixels;
    if (isUpright) {
        // `floor` holds the shift within 0 to 3, left of zero as well: a pen at 10.3 gives 41
        // quarters, so pixel 10 and shift 1; a pen at -0.3 gives -1 quarter, so pixel -1 and shift
        // 3.
        const float quarters = std::floor(pen.x * 4 + 0.5f);
        const float whole = size < smallText ? std::floor(quarters / 4) : std::round(pen.x);
        if (size < smallText) key.shift = static_cast<uint8_t>(quarters - whole * 4);
        pen = {whole, std::round(pen.y)};
    }
    const GlyphCache::Picture& picture = GlyphCache::Shared().Find(key);
    if (!picture.page) return;
    // A call to the batch takes one texture, so the corners gathered for the old page must leave
    // before `page` changes.
    if (picture.page != page) Flush();
    page = picture.page;

    // Of one pixel of the picture, in batch units. Letters beyond the largest size are stretched.
    const float stretch = glyph.size / size;
    // With 2 pixels to a unit, a glyph of size 20 is drawn at 40, and each pixel of its picture
    // covers 0.5 units.
    const Vec2 right = place.right * stretch, up = place.up * stretch, origin = pen / pixels;
    Color color = coat.color;
    if (coat.usesTags && glyph.hasColor) {
        const auto part = [](uint8_t channel) { return static_cast<float>(channel) / 255; };
        color = {part(glyph.color.r), part(glyph.color.g), part(glyph.color.b),
                 part(glyph.color.a) * color.a};
    }
    const auto first = static_cast<uint32_t>(corners.size());
    const auto corner = [&](float x, float y, float u, float v) {
        corners.push_back({origin + right * x + up * y, {u, v}, color});
    };
    const Rect &ink = picture.place, &uv = picture.uv;
    corner(ink.x, ink.y, uv.x, uv.y);
    corner(ink.Right(), ink.y, uv.Right(), uv.y);
    corner(ink.Right(), ink.Top(), uv.Right(), uv.Top());
    corner(ink.x, ink.Top(), uv.x, uv.Top());
    indexes.insert(indexes.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    // Runs in each coat, so an edit can meet the same letter up to three times; blanks have
    // returned before this. It changes the corners in place.
    if (edit) (*edit)(std::span(corners).last(4), glyph.character);
}

void LabelDrawer::Flush() {
    if (page) batch.Triangles(page, corners, indexes);
    corners.clear();
    indexes.clear();
}

void Draw(Batch& batch, const TextLayout& text, const TextPlace& place, const TextInk& ink,
          float pixelsPerUnit, const GlyphEdit* edit) {
    LabelDrawer drawer(batch, text, place, pixelsPerUnit, edit);
    // The shadow gets the outline's width too, so that it matches the outlined letter and not the
    // bare one.
    if (ink.shadow != Vec2{}) drawer.Draw({ink.shadow, ink.outline, ink.shadowColor, false});
    if (ink.outline > 0) drawer.Draw({{}, ink.outline, ink.outlineColor, false});
    drawer.Draw({{}, 0, ink.color, true});
}

}   // namespace

void DrawText(Batch& batch, const TextLayout& text, const TextPlace& place, const TextInk& ink,
              float pixelsPerUnit) {
    Draw(batch, text, place, ink, pixelsPerUnit, nullptr);
}

void DrawText(Batch& batch, const TextLayout& text, const TextPlace& place, const TextInk& ink,
              float pixelsPerUnit, const GlyphEdit& edit) {
    Draw(batch, text, place, ink, pixelsPerUnit, &edit);
}

}   // namespace rt
