#include "runtime/draw/CompressedImage.h"

#include <GLES3/gl31.h>

#include <algorithm>

#include "runtime/core/Error.h"
#include "runtime/draw/Gpu.h"

namespace rt {

static constexpr size_t BlockBytes = 16;

CompressedImage::CompressedImage(Format format, int width, int height)
    : format(format), width(width), height(height) {
    blocks.resize(static_cast<size_t>(Columns()) * Rows() * BlockBytes);
}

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
        const size_t source = (static_cast<size_t>(row + i) * from.Columns() + column) * BlockBytes;
        const size_t target = (static_cast<size_t>(toRow + i) * Columns() + toColumn) * BlockBytes;
        std::copy_n(&from.blocks[source], columns * BlockBytes, &blocks[target]);
    }
}

std::shared_ptr<Texture> CompressedImage::MakeTexture() const {
    if (!IsSupported(format)) return nullptr;
    constexpr GLenum astc6x6 = 0x93B4;   // GL_COMPRESSED_RGBA_ASTC_6x6_KHR
    std::shared_ptr<Texture> texture(new Texture(Texture::TargetPicture{}, width, height, {}));
    const TextureWork aside;
    texture->name = GpuObject::Create(GpuObject::Kind::Texture);
    glBindTexture(GL_TEXTURE_2D, texture->name.Name());
    glCompressedTexImage2D(GL_TEXTURE_2D, 0,
                           format == Format::Astc6x6 ? astc6x6 : GL_COMPRESSED_RGBA8_ETC2_EAC, width, height,
                           0, static_cast<GLsizei>(blocks.size()), blocks.data());
    texture->SetSampling();
    return texture;
}

}   // namespace rt
