#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "runtime/draw/Texture.h"

namespace rt {

/// A picture in blocks that the graphics card reads directly: a sixth to a quarter of the memory. Kept here
/// as well, since what the driver holds cannot be read back. Row 0 is the bottom row, like everywhere.
struct CompressedImage {
    enum class Format : uint8_t { Astc6x6, Etc2 };   // both 16 bytes a block

    Format format = Format::Astc6x6;
    int width = 0, height = 0;   // pixels; the last blocks may reach beyond
    std::vector<uint8_t> blocks;

    CompressedImage(Format format, int width, int height);   // all bytes 0
    static bool IsSupported(Format format);

    int BlockSize() const { return format == Format::Astc6x6 ? 6 : 4; }   // pixels a side
    int Columns() const { return (width + BlockSize() - 1) / BlockSize(); }
    int Rows() const { return (height + BlockSize() - 1) / BlockSize(); }

    /// Copies whole blocks; all places count in blocks. Both must have the same format, the part must fit.
    void CopyPart(const CompressedImage& from, int column, int row, int columns, int rows, int toColumn,
                  int toRow);

    /// None where the driver does not know the format.
    /// `mips` follow it, each half the size of the one before.
    std::shared_ptr<Texture> MakeTexture(std::span<const CompressedImage> mips = {}) const;
};

}   // namespace rt
