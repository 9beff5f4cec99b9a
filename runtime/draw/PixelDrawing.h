#pragma once

#include <memory>

#include "runtime/draw/Batch.h"

namespace rt {

/// Puts a picture together from parts, as one counts pixels on paper: x to the right, **y down from the
/// top**. Faces, kits and posters are composed this way. Draws when it ends.
///
///     rt::PixelDrawing drawing(target);
///     drawing.Add(*shirt, {0, 0, 512, 512});
///     drawing.Add(*crest, {60, 100, 48, 48}, {0.5f, 0, 0.5f, 1});
class PixelDrawing {
public:
    explicit PixelDrawing(RenderTarget& target) : target(target) {}
    ~PixelDrawing();

    /// `place`: left, top, width, height. `source`: part of the texture, counted from its bottom left.
    /// The picture stands upright.
    void Add(const Texture& texture, const Rect& place, const Rect& source = {0, 0, 1, 1}, Color8 color = {});
    void Fill(const Rect& place, Color8 color);

private:
    RenderTarget& target;
    Batch batch;
};

}   // namespace rt
