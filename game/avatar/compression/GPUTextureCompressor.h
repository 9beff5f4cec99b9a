#pragma once

#include <memory>
#include <vector>

#include "runtime/draw/Mesh.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/blocks/CompressedTexture.h"
#include "runtime/draw/gpu/Compute.h"
#include "runtime/draw/shading/Material.h"

namespace ASTCEncoder {

/// Encodes pictures of one size to ASTC 6x6. A shader draws one block into each pixel of a target of whole
/// numbers; from there the driver copies them into the texture, or a kernel brings them back to be uploaded.
class GPUTextureCompressor {
public:
    using Picture = std::shared_ptr<const rt::Texture>;
    using Result = std::shared_ptr<rt::CompressedTexture>;

    /// Prepares the one encoder for sources of this size. `readback` is not needed with `useDirectCopy`,
    /// which makes the results larger than their source, until each level is whole blocks.
    [[nodiscard]] static bool Initialize(const std::shared_ptr<rt::Shader>& shader,
                                         const std::shared_ptr<rt::ComputeShader>& readback, int width,
                                         int height, int mipCount, bool useDirectCopy);
    /// None when it fails. With `keepCpuData` the driver gets it at its first use.
    static Result CompressASTC(const Picture& source, bool keepCpuData);
    /// Makes `output` when there is none. It keeps its blocks in memory.
    static void CompressASTCInto(const Picture& source, Result& output, bool uploadToGpu);
    static void ReleaseResources();

    /// Whether four known colours come back from this driver. Leaves no encoder behind.
    static bool ValidateOutput(const std::shared_ptr<rt::Shader>& shader,
                               const std::shared_ptr<rt::ComputeShader>& readback, bool useDirectCopy);

    GPUTextureCompressor(const std::shared_ptr<rt::Shader>& shader, int sourceWidth, int sourceHeight,
                         bool gpuCopy);

private:
    struct MipLayout {
        int Columns, Rows;   // blocks
        int Offset;          // of its first word among those of all levels
        rt::ShaderValues Properties;
        std::unique_ptr<rt::RenderTarget> Target;
    };

    bool Prepare(const std::shared_ptr<rt::ComputeShader>& readback, int mipCount);
    void Encode(const Picture& source, Result& output, bool uploadToGpu, bool keepCpuData);
    bool EncodeMips(const Picture& source, rt::CompressedTexture& output, int mipLimit);
    bool ReadBack(const MipLayout& layout);
    static bool Probe(const std::shared_ptr<rt::Shader>& shader,
                      const std::shared_ptr<rt::ComputeShader>& readback, bool useDirectCopy);

    rt::Material material;
    rt::Mesh mesh;   // one triangle over all of a target
    std::shared_ptr<rt::ComputeShader> reader;
    std::shared_ptr<rt::ComputeBuffer> readbackBuffer;
    int kernel = 0;
    int width, height, sourceWidth, sourceHeight;
    int totalWords = 0;
    bool gpuCopy;
    std::vector<MipLayout> layouts;
};

}   // namespace ASTCEncoder
