#pragma once

#include <string>
#include <vector>

#include "runtime/draw/Image.h"
#include "runtime/ui/Sprite.h"

namespace content {

/// Draws a text of SVG without our own marks. `scale`: pixels per unit of its view box.
rt::Image DrawSvg(const std::string& svg, float scale = 1);

/// One picture on its way into an atlas.
struct SpriteDrawing {
    std::string name;
    rt::Image image;
    rt::SpriteBorder border;
    rt::Vec2 pivot{0.5f, 0.5f};
    float pixelsPerUnit = 1;
};

struct AtlasDrawing {
    rt::Image image;
    std::vector<rt::Rect> places;   // in the order of the sprites
};

/// Puts all pictures on one sheet with room between them, so that smaller versions do not mix neighbours.
AtlasDrawing PackAtlas(const std::vector<SpriteDrawing>& sprites);

}   // namespace content
