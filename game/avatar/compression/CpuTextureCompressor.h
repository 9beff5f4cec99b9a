#pragma once

#include <memory>
#include <span>
#include <vector>

#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/blocks/CompressedTexture.h"
#include "runtime/draw/shading/Material.h"

namespace ETC2Encoder {

/// The bridge to `RuntimeEtc2`.
class NativeEtc2Encoder {
public:
    static bool IsAvailable();
    /// True when it has filled all of `output`.
    [[nodiscard]] static bool Encode(std::span<const uint8_t> rgba, int width, int height, bool alpha,
                                     std::span<uint8_t> output);
};

/// Brings the levels of pictures of one size back from the driver, padded to whole blocks.
class Etc2CompressionWorkspace {
public:
    struct MipData {
        rt::Vec4 ReadbackScale;   // its size over the source level's, then half a texel of that
        rt::Image Readback;
        std::unique_ptr<rt::RenderTarget> Target;
    };

    [[nodiscard]] bool Initialize(const std::shared_ptr<rt::Shader>& shader, int width, int height,
                                  int mipCount);
    void Capture(const std::shared_ptr<const rt::Texture>& source, bool forceRgba, bool flipY);

    std::vector<MipData> Mips;
    int Width = 0, Height = 0;   // of the compressed texture
    bool Alpha = false;          // the last capture needs that channel

private:
    std::unique_ptr<rt::Material> material;
};

/// Encodes to ETC2 on the processor, within the call.
class CpuTextureCompressor {
public:
    using Picture = std::shared_ptr<const rt::Texture>;
    using Result = std::shared_ptr<rt::CompressedTexture>;

    static bool Supports();
    /// Opaque pictures take half the bytes. None when it fails.
    static Result CompressETC2(const Picture& source, Etc2CompressionWorkspace& work, bool keepCpuData,
                               bool forceRgba, bool flipY);
    /// Always with alpha. Makes `output` when there is none; it keeps its blocks in memory.
    [[nodiscard]] static bool CompressETC2Into(const Picture& source, Etc2CompressionWorkspace& work,
                                               Result& output, bool uploadToGpu, bool flipY);

private:
    static bool EncodeMips(const Etc2CompressionWorkspace& work, Result& output);
};

}   // namespace ETC2Encoder
