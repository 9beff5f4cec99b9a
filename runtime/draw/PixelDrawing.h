#pragma once

#include <memory>

#include "runtime/draw/Batch.h"

namespace rt {

class Material;

/// Puts a picture together from parts, as one counts pixels on paper: x to the right, **y down from the
/// top**. Faces, kits and posters are composed this way. Draws when it ends, at the latest.
///
///     rt::PixelDrawing drawing(target);
///     drawing.Add(*shirt, {0, 0, 512, 512});
///     drawing.Add(*crest, {60, 100, 48, 48}, {0.5f, 0, 0.5f, 1});
class PixelDrawing {
public:
    explicit PixelDrawing(RenderTarget& target);
    /// `paper` is what the whole target stands for, whatever its size: left, top, width, height.
    PixelDrawing(RenderTarget& target, const Rect& paper) : target(target), paper(paper) {}
    ~PixelDrawing();

    /// `place`: left, top, width, height. `source`: part of the texture, counted from its bottom left.
    /// The picture stands upright.
    void Add(const Texture& texture, const Rect& place, const Rect& source = {0, 0, 1, 1}, Color8 color = {});
    /// The same as a flat mesh of any material.
    void Add(const Material& material, const Rect& place, const Rect& source = {0, 0, 1, 1});
    void Fill(const Rect& place, Color8 color);

private:
    Rect InPixels(const Rect& place) const;

    RenderTarget& target;
    Rect paper;
    Batch batch;
};

}   // namespace rt
