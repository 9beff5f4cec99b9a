#include "runtime/draw/PixelDrawing.h"

#include "runtime/draw/RenderTarget.h"

namespace rt {

void PixelDrawing::Add(const Texture& texture, const Rect& place, const Rect& source, Color8 color) {
    const float top = static_cast<float>(target.Height()) - place.y;
    batch.Quad(&texture, {place.x, top - place.height, place.width, place.height}, color, source);
}

void PixelDrawing::Fill(const Rect& place, Color8 color) {
    const float top = static_cast<float>(target.Height()) - place.y;
    batch.Quad(nullptr, {place.x, top - place.height, place.width, place.height}, color);
}

PixelDrawing::~PixelDrawing() {
    batch.Draw(target);
}

}   // namespace rt
