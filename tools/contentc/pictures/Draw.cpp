/*
 * Draws SVG text into images with librsvg and Cairo, and lays finished images out on one sheet.
 * DrawSvg takes its size from ViewSize, renders on a Cairo surface and has FromCairo turn that
 * into an image with the lowest row first. PackAtlas chooses a width, places the pictures on
 * shelves, and copies them once the height is known.
 */
#include "tools/contentc/pictures/Draw.h"

#include <cairo.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <memory>
#include <numeric>

#include "runtime/core/Error.h"
#include "tools/contentc/pictures/Marks.h"

namespace content {
namespace {

// A unique_ptr does not call its deleter on null, so these need no check of their own.
struct Release {
    void operator()(RsvgHandle* handle) const { g_object_unref(handle); }
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
    void operator()(cairo_t* context) const { cairo_destroy(context); }
    void operator()(GError* error) const { g_error_free(error); }
};
template <class T>
using Owned = std::unique_ptr<T, Release>;

// Takes over the error and frees it after the message is copied; null gives the fixed text.
std::string Reason(GError* error) {
    const Owned<GError> owned(error);
    return owned ? owned->message : "unknown reason";
}

rt::Vec2 ViewSize(const std::string& svg) {
    const Element root = FindElement(svg, "svg");
    // A viewBox wins over width and height and must hold four numbers parted by blanks. Its origin
    // is read but plays no part in the size.
    const std::string box = root.Text("viewBox");
    float x = 0, y = 0, width = root.Number("width", 0), height = root.Number("height", 0);
    if (!box.empty() && std::sscanf(box.c_str(), "%f %f %f %f", &x, &y, &width, &height) != 4)
        throw rt::Error("bad viewBox: " + box);
    if (width <= 0 || height <= 0) throw rt::Error("the picture has no size");
    return {width, height};
}

/// Cairo keeps colours multiplied by alpha and the first row on top.
rt::Image FromCairo(cairo_surface_t* surface, int width, int height) {
    // Cairo may hold drawing back; the bytes are complete only after a flush.
    cairo_surface_flush(surface);
    rt::Image image(width, height);
    const unsigned char* rows = cairo_image_surface_get_data(surface);
    const int stride = cairo_image_surface_get_stride(surface);
    for (int y = 0; y < height; ++y) {
        const auto* row =
            reinterpret_cast<const uint32_t*>(rows + static_cast<ptrdiff_t>(height - 1 - y) * stride);
        for (int x = 0; x < width; ++x) {
            const uint32_t pixel = row[x], alpha = pixel >> 24;
            // Divides by alpha with rounding: 64 stored at alpha 128 gives (64 * 255 + 64) / 128 =
            // 128. Full transparency gives 0, which avoids a division by zero.
            const auto part = [&](int shift) {
                return static_cast<uint8_t>(
                    alpha ? std::min(255u, ((pixel >> shift & 255) * 255 + alpha / 2) / alpha) : 0);
            };
            image.SetPixel(x, y, {part(16), part(8), part(0), static_cast<uint8_t>(alpha)});
        }
    }
    return image;
}

}   // namespace

rt::Image DrawSvg(const std::string& svg, float scale) {
    const rt::Vec2 size = ViewSize(svg) * scale;
    // The 0.01 keeps rounding noise from adding a pixel: 100.004 becomes 100, while 100.5 still
    // becomes 101.
    const int width = static_cast<int>(std::ceil(size.x - 0.01f)),
              height = static_cast<int>(std::ceil(size.y - 0.01f));
    GError* error = nullptr;
    const Owned<RsvgHandle> handle(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
    if (!handle) throw rt::Error(Reason(error));

    const Owned<cairo_surface_t> surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
    const Owned<cairo_t> context(cairo_create(surface.get()));
    // The size before rounding up, so that the picture keeps its exact scale.
    const RsvgRectangle view{0, 0, size.x, size.y};
    if (!rsvg_handle_render_document(handle.get(), context.get(), &view, &error))
        throw rt::Error(Reason(error));
    return FromCairo(surface.get(), width, height);
}

AtlasDrawing PackAtlas(const std::vector<SpriteDrawing>& sprites) {
    constexpr int gap = 4;
    size_t area = 0;
    int widest = 1;
    for (const SpriteDrawing& sprite : sprites) {
        area += size_t(sprite.image.width + gap) * size_t(sprite.image.height + gap);
        // With a gap on both sides even the widest picture fits on a shelf of its own, so moving
        // to a new shelf is enough below.
        widest = std::max(widest, sprite.image.width + 2 * gap);
    }
    // Ten pictures of 60 x 60 count as 64 x 64 each, 40960 in all; a tenth more gives a side of
    // 212 and a width of 256.
    const auto side = static_cast<unsigned>(std::sqrt(static_cast<double>(area) * 1.1));
    const int width = static_cast<int>(std::bit_ceil(std::max(side, static_cast<unsigned>(widest))));

    // Sorts indexes and not sprites, so that places can keep the order of the sprites. The stable
    // sort leaves equal heights as they came.
    std::vector<size_t> order(sprites.size());
    std::iota(order.begin(), order.end(), 0);
    std::ranges::stable_sort(
        order, [&](size_t a, size_t b) { return sprites[a].image.height > sprites[b].image.height; });

    AtlasDrawing atlas;
    atlas.places.resize(sprites.size());
    int x = gap, y = gap, shelf = 0;
    for (const size_t place : order) {   // shelves, highest pictures first
        const rt::Image& image = sprites[place].image;
        if (x + image.width + gap > width) {
            x = gap;
            y += shelf + gap;
            shelf = 0;
        }
        atlas.places[place] = {float(x), float(y), float(image.width), float(image.height)};
        x += image.width + gap;
        shelf = std::max(shelf, image.height);
    }
    // The height goes up to the next multiple of 4, so 257 becomes 260.
    atlas.image = rt::Image(width, (y + shelf + gap + 3) / 4 * 4);
    for (size_t i = 0; i < sprites.size(); ++i) {
        const rt::Image& image = sprites[i].image;
        const int left = int(atlas.places[i].x), bottom = int(atlas.places[i].y);
        for (int row = 0; row < image.height; ++row)
            std::copy_n(image.At(0, row), size_t(image.width) * 4, atlas.image.At(left, bottom + row));
    }
    return atlas;
}

}   // namespace content
