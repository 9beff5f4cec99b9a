#pragma once

#include <cmath>

#include "runtime/draw/PixelDrawing.h"
#include "runtime/draw/RenderTarget.h"

/// The top level of a texture as the driver reads it; `share` of it from the bottom left.
inline rt::Image Decoded(const rt::Texture& texture, rt::Vec2 share = {1, 1}) {
    rt::RenderTarget copy(int(std::lround(float(texture.Width()) * share.x)),
                          int(std::lround(float(texture.Height()) * share.y)), {.depth = false});
    rt::PixelDrawing(copy, {0, 0, 1, 1}).Add(texture, {0, 0, 1, 1}, {0, 0, share.x, share.y});
    rt::Image image(copy.Width(), copy.Height());
    copy.ReadUnchanged(image);
    return image;
}

/// The peak ratio in dB over the first so many channels of two pictures of one size; 99 when they are equal.
inline double SignalToNoise(const rt::Image& a, const rt::Image& b, int channels = 3) {
    int64_t squares = 0;
    const uint8_t *first = a.pixels.data(), *second = b.pixels.data();
    for (size_t pixel = 0, end = a.pixels.size(); pixel < end; pixel += 4)
        for (size_t i = pixel; i < pixel + channels; ++i)
            squares += (first[i] - second[i]) * (first[i] - second[i]);
    return squares ? 10 * std::log10(255.0 * 255 * a.width * a.height * channels / double(squares)) : 99;
}
