#include "runtime/text/GlyphCache.h"

#include <algorithm>
#include <utility>

#include "runtime/core/Clock.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/text/LoadedFonts.h"

#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H

namespace rt {

GlyphCache& GlyphCache::Shared() {
    static auto* cache = new GlyphCache;   // never freed: its textures outlive static objects
    return *cache;
}

size_t GlyphCache::Hash::operator()(const Key& key) const {
    const uint64_t low = key.glyph | uint64_t{key.face} << 32 | uint64_t{key.size} << 48;
    const uint64_t high = key.outline | uint64_t{key.shift} << 16;
    return static_cast<size_t>((low ^ high * 0x9E3779B97F4A7C15u) * 0xD1342543DE82EF95u >> 7);
}

const GlyphCache::Picture& GlyphCache::Find(const Key& key) {
    // Pictures of this frame may be waiting in a batch, so a full cache is emptied only between frames.
    const bool isFull = std::exchange(frame, Clock::Frame()) != Clock::Frame() && Pages() > MostPages;
    // Only the driver has the letters: they end with their `Gpu`.
    const bool areLost = Gpu::Current() && !pages.empty() && !pages.front().texture->DriverBytes();
    if (isFull || areLost) {
        pages.clear();
        pictures.clear();
    }
    if (const auto known = pictures.find(key); known != pictures.end()) return known->second;
    return pictures.emplace(key, Add(key)).first->second;
}

bool GlyphCache::Page::Fit(int width, int height) {
    if (x + width > PageSize) {
        x = 0;
        y += rowHeight;
        rowHeight = 0;
    }
    return x + width <= PageSize && y + height <= PageSize;
}

GlyphCache::Page& GlyphCache::PageFor(int width, int height) {
    if (pages.empty() || !pages.back().Fit(width, height)) {
        pages.push_back({std::make_shared<Texture>(PageSize, PageSize, PixelFormat::Single)});
        pages.back().texture->GlName();   // from now on letters go straight to the driver
    }
    return pages.back();
}

/// In place of the letter in its slot. False if it has no outline.
static bool RenderStroke(FT_GlyphSlot slot, int width) {
    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(slot, &glyph)) return false;
    FT_Stroker stroker = nullptr;
    FT_Stroker_New(slot->library, &stroker);
    FT_Stroker_Set(stroker, width, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_MITER_FIXED, 2 << 16);
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    FT_Stroker_Done(stroker);
    FT_Outline& stroke = reinterpret_cast<FT_OutlineGlyph>(glyph)->outline;
    std::swap(slot->outline, stroke);
    const bool isDrawn = !FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL);
    std::swap(slot->outline, stroke);
    FT_Done_Glyph(glyph);
    return isDrawn;
}

/// The letter at that size, or a stroke around it; none without an outline. It stays in the font's slot until
/// the next: `FT_Glyph_To_Bitmap` would be shorter, but version 2.14 of the library never frees its pictures.
static FT_GlyphSlot Render(const GlyphCache::Key& key, const LoadedFace& face) {
    FT_Set_Char_Size(face.drawer, 0, key.size * 8, 72, 72);   // 26.6 fixed point: 64 = 1 pixel
    if (FT_Load_Glyph(face.drawer, key.glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return nullptr;
    FT_GlyphSlot slot = face.drawer->glyph;
    if (slot->format != FT_GLYPH_FORMAT_OUTLINE) return nullptr;
    if (face.settings.embolden > 0) {
        const auto strength = static_cast<FT_Pos>(key.size * 8 * face.settings.embolden);
        FT_Outline_Embolden(&slot->outline, strength);
        FT_Outline_Translate(&slot->outline, -strength / 2, -strength / 2);
    }
    FT_Outline_Translate(&slot->outline, key.shift * 16, 0);
    const bool isDrawn =
        key.outline ? RenderStroke(slot, key.outline * 8) : !FT_Render_Glyph(slot, FT_RENDER_MODE_NORMAL);
    return isDrawn ? slot : nullptr;
}

std::optional<GlyphCache::Letter> GlyphCache::Draw(const Key& key) {
    const FT_GlyphSlot drawn = Render(key, LoadedFaceAt(key.face));
    if (!drawn) return std::nullopt;
    constexpr int rim = 1;   // smooth filtering reads the neighbours
    const int width = static_cast<int>(drawn->bitmap.width), height = static_cast<int>(drawn->bitmap.rows);
    if (width <= 0 || height <= 0 || width + 2 * rim > PageSize || height + 2 * rim > PageSize)
        return std::nullopt;
    Image image(width + 2 * rim, height + 2 * rim, PixelFormat::Single);
    for (int row = 0; row < height; ++row)
        std::copy_n(drawn->bitmap.buffer + row * drawn->bitmap.pitch, width,
                    image.At(rim, rim + height - 1 - row));
    const Rect place{static_cast<float>(drawn->bitmap_left - rim),
                     static_cast<float>(drawn->bitmap_top - height - rim), static_cast<float>(image.width),
                     static_cast<float>(image.height)};
    return Letter{std::move(image), place};
}

GlyphCache::Picture GlyphCache::Add(const Key& key) {
    const std::optional<Letter> letter = Draw(key);
    if (!letter) return {};
    const Image& image = letter->image;
    Page& page = PageFor(image.width, image.height);
    page.texture->SetPart(page.x, page.y, image);
    constexpr float size = PageSize;
    const Rect uv{page.x / size, page.y / size, image.width / size, image.height / size};
    page.x += image.width;
    page.rowHeight = std::max(page.rowHeight, image.height);
    return {page.texture.get(), uv, letter->place};
}

}   // namespace rt
