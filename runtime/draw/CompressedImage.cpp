/*
 * Holds a picture as compressed blocks and hands them to OpenGL without unpacking. CopyPart puts
 * an image together from pieces of others by moving whole blocks, and MakeTexture uploads the
 * result with its smaller levels.
 */
#include "runtime/draw/CompressedImage.h"

#include <GLES3/gl31.h>

#include <algorithm>

#include "runtime/core/Error.h"
#include "runtime/draw/Gpu.h"

namespace rt {

// ETC2 with alpha and ASTC both use 128 bits for a block, whatever its size in pixels.
static constexpr size_t BlockBytes = 16;

CompressedImage::CompressedImage(Format format, int width, int height)
    : format(format), width(width), height(height) {
    blocks.resize(static_cast<size_t>(Columns()) * Rows() * BlockBytes);
}

// ETC2 is part of OpenGL ES 3.0 and needs no extension. Without a Gpu the answer is no for both
// formats.
bool CompressedImage::IsSupported(Format format) {
    const Gpu* gpu = Gpu::Current();
    return gpu && (format == Format::Etc2 || gpu->HasExtension("GL_KHR_texture_compression_astc_ldr"));
}

void CompressedImage::CopyPart(const CompressedImage& from, int column, int row, int columns, int rows,
                               int toColumn, int toRow) {
    RT_ASSERT(from.format == format && column >= 0 && row >= 0 && toColumn >= 0 && toRow >= 0 &&
              column + columns <= from.Columns() && row + rows <= from.Rows() &&
              toColumn + columns <= Columns() && toRow + rows <= Rows());
    for (int i = 0; i < rows; ++i) {
        // Counted in blocks, not pixels: with 10 columns, row 2 and column 3 start at (2 * 10 + 3)
        // * 16 = 368.
        const size_t source = (static_cast<size_t>(row + i) * from.Columns() + column) * BlockBytes;
        const size_t target = (static_cast<size_t>(toRow + i) * Columns() + toColumn) * BlockBytes;
        std::copy_n(&from.blocks[source], columns * BlockBytes, &blocks[target]);
    }
}

std::shared_ptr<Texture> CompressedImage::MakeTexture(std::span<const CompressedImage> mips) const {
    if (!IsSupported(format)) return nullptr;
    constexpr GLenum astc6x6 = 0x93B4;   // GL_COMPRESSED_RGBA_ASTC_6x6_KHR
    std::shared_ptr<Texture> texture(
        new Texture(Texture::TargetPicture{}, width, height, {.mips = !mips.empty()}));
    const TextureWork aside;
    texture->name = GpuObject::Create(GpuObject::Kind::Texture);
    glBindTexture(GL_TEXTURE_2D, texture->name.Name());
    for (size_t level = 0; level <= mips.size(); ++level) {
        const CompressedImage& image = level ? mips[level - 1] : *this;
        glCompressedTexImage2D(GL_TEXTURE_2D, static_cast<GLint>(level),
                               format == Format::Astc6x6 ? astc6x6 : GL_COMPRESSED_RGBA8_ETC2_EAC,
                               image.width, image.height, 0, static_cast<GLsizei>(image.blocks.size()),
                               image.blocks.data());
    }
    // The levels may stop before 1 by 1. Without this limit OpenGL would treat such a texture as
    // incomplete when it samples mips.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, static_cast<GLint>(mips.size()));
    texture->SetSampling();
    return texture;
}

}   // namespace rt
