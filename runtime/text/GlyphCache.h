#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "runtime/draw/Texture.h"
#include "runtime/math/Vec.h"

namespace rt {

/// Letters drawn once for each size on the screen, side by side on shared textures. For `DrawText` only.
class GlyphCache {
public:
    struct Key {
        uint32_t glyph = 0;
        uint16_t face = 0;
        uint16_t size = 0;      // eighths of a pixel
        uint16_t outline = 0;   // eighths of a pixel; 0 = the letter itself
        uint8_t shift = 0;      // quarters of a pixel to the right
        bool operator==(const Key&) const = default;
    };
    struct Picture {
        const Texture* page = nullptr;   // none for blanks
        Rect uv;
        Rect place;   // pixels from the pen
    };

    static GlyphCache& Shared();
    const Picture& Find(const Key& key);
    int Pages() const { return static_cast<int>(pages.size()); }

private:
    static constexpr int PageSize = 2048;
    static constexpr int MostPages = 2;   // 4 MB each; a frame may need more, the next one starts afresh

    struct Page {
        std::shared_ptr<Texture> texture;
        int x = 0, y = 0, rowHeight = 0;
        bool Fit(int width, int height);   // moves (x, y) to where it goes
    };
    struct Hash {
        size_t operator()(const Key& key) const;
    };
    struct Letter {
        Image image;   // with a clear rim
        Rect place;    // as in `Picture`
    };

    static std::optional<Letter> Draw(const Key& key);   // none for blanks
    Picture Add(const Key& key);
    Page& PageFor(int width, int height);

    std::vector<Page> pages;
    std::unordered_map<Key, Picture, Hash> pictures;
    int64_t frame = -1;
};

}   // namespace rt
