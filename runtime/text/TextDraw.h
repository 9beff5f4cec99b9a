#pragma once

#include <functional>
#include <span>

#include "runtime/draw/Batch.h"
#include "runtime/text/TextLayout.h"

namespace rt {

/// Takes label coordinates to the batch's: origin + right * x + up * y.
struct TextPlace {
    Vec2 origin;
    Vec2 right{1, 0};
    Vec2 up{0, 1};

    static TextPlace At(Vec2 origin, float scale = 1) { return {origin, {scale, 0}, {0, scale}}; }
};

/// Inks of a label. Lengths are label units.
struct TextInk {
    Color color;
    float outline = 0;
    Color outlineColor;
    Vec2 shadow;   // offset; 0, 0 = none
    Color shadowColor;
};

/// Adds a label to the batch. Letters are drawn at the size they have on the screen, so they are crisp at any
/// scale; upright ones snap to its pixels. `pixelsPerUnit` is how many pixels one unit of the batch covers.
void DrawText(Batch& batch, const TextLayout& text, const TextPlace& place, const TextInk& ink = {},
              float pixelsPerUnit = 1);

/// The same, but every letter's four corners (bottom left, bottom right, top right, top left) pass through
/// `edit` first, with the index of its character: gradients, waves, letters that appear one by one.
using GlyphEdit = std::function<void(std::span<BatchVertex> corners, int character)>;
void DrawText(Batch& batch, const TextLayout& text, const TextPlace& place, const TextInk& ink,
              float pixelsPerUnit, const GlyphEdit& edit);

}   // namespace rt
