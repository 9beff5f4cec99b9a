#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/draw/Texture.h"

namespace rt {

/// A texture of blocks that the graphics card reads directly: an eighth to a quarter of the memory. Blocks
/// lie row by row from the bottom, and hold colours with alpha multiplied in.
///
/// Fill `Blocks` and `Apply` them, or `CopyTexture` into it. The driver gets no level above `SkippedLevels`.
class CompressedTexture : public Texture {
public:
    CompressedTexture(Storage storage, int width, int height, int levels = 1, TextureOptions options = {});

    int Levels() const override { return static_cast<int>(levels.size()); }
    Storage StoredAs() const override { return storage; }
    size_t DriverBytes() const override;
    /// By `Quality::TextureLimit` as it was when this was made.
    int SkippedLevels() const { return skipped; }

    /// The copy in memory; all zero when there was none.
    std::span<uint8_t> Blocks(int level);
    /// Level 0 of `tile` into level 0 of this one, in memory. Pixels from the bottom left, on whole blocks.
    void CopyBlocks(CompressedTexture& tile, int x, int y);
    /// Hands the copy in memory to the driver. Levels without one stay as they are there.
    void Apply(bool keepBlocks);

    // As a file: one level of ETC2 behind the 16 bytes of a PKM head.
    static std::string Encode(const Image& opaque);
    static bool IsFile(std::string_view bytes) { return bytes.starts_with("PKM 20"); }
    /// Throws `rt::DataError`.
    static std::shared_ptr<CompressedTexture> Decode(std::string_view bytes, const std::string& file,
                                                     TextureOptions options = {});

private:
    void Upload() const override;
    void SendBlocks() const;
    size_t LevelBytes(int level) const;

    Storage storage;
    int skipped;
    std::vector<std::vector<uint8_t>> levels;
};

/// Copies the top level of `from` within the driver, bit for bit: between textures of one storage, or from
/// `Wholes32`, whose pixels become blocks of 16 bytes. Ask `GpuAbilities::copies` first. `level` counts as
/// the driver does.
void CopyTexture(const Texture& from, Texture& to, int x, int y, int level = 0);

}   // namespace rt
