#pragma once

#include <memory>
#include <vector>

#include "runtime/draw/Mesh.h"
#include "runtime/draw/RenderTarget.h"

namespace rt {

/// Last pass over a picture of flat inks: grain like that of a printed poster, and smooth edges.
///
/// Smoothing costs most, so it only happens where it was asked for, in squares of 16 pixels.
class PrintEffect {
public:
    /// Smooths the edges in this part of the picture, in pixels from the bottom left.
    void Smooth(const Rect& part);
    void SmoothAll() { Smooth({0, 0, 1e5f, 1e5f}); }

    /// Copies `source` to `target` and forgets the parts. Both have the same size, or are the same one: then
    /// only what smoothing reads is copied.
    void Apply(const RenderTarget& source, const RenderTarget& target, Color grain, float strength = 1);

private:
    std::vector<Rect> TakeStrips(int width, int height);

    std::vector<Rect> parts;
    std::unique_ptr<Mesh> points;
    int grainWidth = 0, grainHeight = 0;
};

}   // namespace rt
