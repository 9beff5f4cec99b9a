#pragma once

#include <vector>

#include "runtime/draw/GpuObject.h"
#include "runtime/draw/Image.h"

namespace rt {

/// Rows of numbers for shaders (`sampler2D` with texelFetch): bones, paths. Written anew each frame.
class NumberTable {
public:
    NumberTable(int width, int height);

    Vec4* Row(int row) { return &numbers[static_cast<size_t>(row) * width]; }
    /// Sends the first rows to the driver.
    void Upload(int rows);
    unsigned GlName() const;

private:
    int width, height;
    std::vector<Vec4> numbers;
    mutable GpuObject name;
};

/// Pictures of one size and one byte a pixel, read as whole numbers (`usampler2DArray`).
class ByteLayers {
public:
    ByteLayers(int width, int height, int layers);

    void SetLayer(int layer, Image image);
    unsigned GlName() const;

private:
    int width, height;
    mutable std::vector<Image> layers;   // kept, so that they survive a new context
    mutable std::vector<bool> isStale;
    mutable GpuObject name;
};

}   // namespace rt
