/*
 * Keeps block-compressed levels in memory, sends them to the driver, and reads and writes them as
 * PKM files. `Blocks` makes room for a level, `Apply` sends what is there and may drop it, and
 * `Upload` creates the driver's texture on the way if there is none yet. An empty level means
 * "nothing to send", which lets `CopyTexture` fill it within the driver instead. Levels in memory
 * count from the full size, those of the driver from `skipped`.
 */
#include "runtime/draw/blocks/CompressedTexture.h"

#define EGL_NO_X11   // its macros break enumerators
#include <EGL/egl.h>
#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>
#include <GLES3/gl31.h>

#include <algorithm>

#include "runtime/core/Error.h"
#include "runtime/draw/Quality.h"
#include "runtime/draw/blocks/RuntimeEtc2.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/draw/gpu/TextureChanges.h"

namespace rt {

static constexpr size_t PkmHeadBytes = 16;
static constexpr int PkmEtc2Rgb = 1;

static GLenum BlockLayout(Storage storage) {
    return storage == Storage::Astc6x6   ? GL_COMPRESSED_RGBA_ASTC_6x6_KHR
           : storage == Storage::Etc2Rgb ? GL_COMPRESSED_RGB8_ETC2
                                         : GL_COMPRESSED_RGBA8_ETC2_EAC;
}

static int SideAt(int side, int level) {
    return std::max(side >> level, 1);
}

// Uses the base constructor that takes no pixels, and so clears `isTarget` afterwards. In the body
// `levels` and `options` are the parameters, hence `this->`.
CompressedTexture::CompressedTexture(Storage storage, int width, int height, int levels,
                                     TextureOptions options)
    : Texture(TargetPicture{}, width, height, options), storage(storage), levels(levels) {
    RT_ASSERT(StorageFacts::Of(storage).blockSize > 1 && levels > 0);
    // At least the smallest level is left for the driver, whatever the limit.
    skipped = std::clamp(Quality::TextureLimit(), 0, levels - 1);
    isTarget = false;
    this->options.mips = levels > 1;
    this->options.readable = false;
}

size_t CompressedTexture::LevelBytes(int level) const {
    return StorageFacts::Of(storage).Bytes(SideAt(width, level), SideAt(height, level));
}

size_t CompressedTexture::DriverBytes() const {
    size_t bytes = 0;
    for (int level = skipped; name && level < Levels(); ++level) bytes += LevelBytes(level);
    return bytes;
}

// New bytes are zero, existing ones stay. Asking for a level that was dropped makes it non-empty
// again, so the next `Apply` sends its zeros over what the driver holds. A wrong level throws.
std::span<uint8_t> CompressedTexture::Blocks(int level) {
    levels.at(level).resize(LevelBytes(level));
    return levels[level];
}

void CompressedTexture::CopyBlocks(CompressedTexture& tile, int x, int y) {
    const StorageFacts& facts = StorageFacts::Of(storage);
    RT_ASSERT(tile.storage == storage && x >= 0 && y >= 0 && x + tile.width <= width &&
              y + tile.height <= height);
    const size_t tileRow = facts.Bytes(tile.width, 1), ownRow = facts.Bytes(width, 1);
    const uint8_t* from = tile.Blocks(0).data();
    // With ETC2_RGB, 64 pixels wide, (8, 4) is one row of 16 * 8 bytes and two blocks of 8: byte
    // 144. The divisions round down, so x and y must be multiples of the block size.
    uint8_t* to = &Blocks(0)[y / facts.blockSize * ownRow + x / facts.blockSize * facts.blockBytes];
    for (int row = 0; row < facts.Blocks(tile.height); ++row)
        std::copy_n(from + row * tileRow, tileRow, to + row * ownRow);
}

void CompressedTexture::Apply(bool keepBlocks) {
    // Without a `Gpu` the blocks stay, even if `keepBlocks` is false, for a later upload.
    if (!Gpu::Current()) return;
    name ? SendBlocks() : Upload();
    // Fresh empty vectors free the memory but keep the number of levels, which `Levels` reads.
    if (!keepBlocks) levels = decltype(levels)(levels.size());
}

void CompressedTexture::Upload() const {
    {
        const TextureWork aside;
        name = GpuObject::Create(GpuObject::Kind::Texture);
        glBindTexture(GL_TEXTURE_2D, name.Name());
        // With one level skipped, a side of 1024 becomes 512 as the driver's level 0. The storage
        // has a fixed size, and levels that `SendBlocks` passes over have no defined content until
        // something is copied in.
        glTexStorage2D(GL_TEXTURE_2D, Levels() - skipped, BlockLayout(storage), SideAt(width, skipped),
                       SideAt(height, skipped));
        SetSampling();
    }
    SendBlocks();
}

void CompressedTexture::SendBlocks() const {
    const TextureWork aside;
    glBindTexture(GL_TEXTURE_2D, name.Name());
    for (int level = skipped; level < Levels(); ++level)
        if (!levels[level].empty())
            glCompressedTexSubImage2D(GL_TEXTURE_2D, level - skipped, 0, 0, SideAt(width, level),
                                      SideAt(height, level), BlockLayout(storage),
                                      static_cast<GLsizei>(levels[level].size()), levels[level].data());
}

std::string CompressedTexture::Encode(const Image& opaque) {
    RT_ASSERT(opaque.format == PixelFormat::Rgba && opaque.width % 4 == 0 && opaque.height % 4 == 0);
    std::string bytes = "PKM 20";
    // Six letters and five numbers of two bytes, high byte first, make the 16 bytes: 720 is stored
    // as 2, 208. The size comes twice, first rounded up to whole blocks, which is the same here.
    for (const int number : {PkmEtc2Rgb, opaque.width, opaque.height, opaque.width, opaque.height})
        bytes += {static_cast<char>(number >> 8), static_cast<char>(number)};
    const auto size = static_cast<int>(StorageFacts::Of(Storage::Etc2Rgb).Bytes(opaque.width, opaque.height));
    bytes.resize(PkmHeadBytes + size);
    RuntimeEtc2EncodeV3(opaque.pixels.data(), static_cast<int>(opaque.pixels.size()), opaque.width,
                        opaque.height, 0, 1, 2, reinterpret_cast<uint8_t*>(&bytes[PkmHeadBytes]), size);
    return bytes;
}

std::shared_ptr<CompressedTexture> CompressedTexture::Decode(std::string_view bytes, const std::string& file,
                                                             TextureOptions options) {
    if (bytes.size() < PkmHeadBytes) throw DataError(file, "the picture is cut short");
    // The cast keeps bytes above 127 from turning negative. The length check must come first, as
    // this reads up to byte 15.
    const auto number = [bytes](size_t at) { return uint8_t(bytes[at]) << 8 | uint8_t(bytes[at + 1]); };
    auto texture = std::make_shared<CompressedTexture>(Storage::Etc2Rgb, number(12), number(14), 1, options);
    const std::string_view blocks = bytes.substr(PkmHeadBytes);
    // The texture is made before this test so that its own `Bytes` gives the expected length: 64
    // by 64 pixels need exactly 2048 bytes after the head.
    if (number(6) != PkmEtc2Rgb || !number(12) || !number(14) || blocks.size() != texture->Bytes())
        throw DataError(file, "the blocks do not fit the picture's head");
    std::ranges::copy(blocks, texture->Blocks(0).begin());
    return texture;
}

void CopyTexture(const Texture& from, Texture& to, int x, int y, int level) {
    const Gpu* gpu = Gpu::Current();
    if (!gpu) return;
    RT_ASSERT(gpu->abilities.copies & GpuAbilities::Basic);
    const auto copy = reinterpret_cast<PFNGLCOPYIMAGESUBDATAEXTPROC>(eglGetProcAddress(
        gpu->HasExtension("GL_EXT_copy_image") ? "glCopyImageSubDataEXT" : "glCopyImageSubDataOES"));
    TextureChanges::NoteAny();
    // `GlName` uploads either texture if needed. The size counts pixels of `from`: 16 by 16 of
    // `Wholes32` fill 16 by 16 blocks, which are 64 by 64 pixels of `to` where a block has 4 a
    // side.
    copy(from.GlName(), GL_TEXTURE_2D, 0, 0, 0, 0, to.GlName(), GL_TEXTURE_2D, level, x, y, 0, from.Width(),
         from.Height(), 1);
}

}   // namespace rt
