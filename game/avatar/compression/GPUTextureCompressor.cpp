/*
 * Compresses pictures to ASTC on the graphics card. Each level is drawn into a target of whole
 * numbers in which one pixel is one block; the blocks are then copied straight into the texture,
 * or gathered by a compute shader in a buffer and read back. A single shared encoder, made by
 * Initialize for one picture size, does the work, and without it the compress calls do nothing.
 * ValidateOutput tries the whole path on a small known picture and releases the encoder
 * afterwards, so it belongs before the Initialize meant to last.
 */
#include "game/avatar/compression/GPUTextureCompressor.h"

#include <algorithm>
#include <cstring>

#include "game/avatar/compression/AstcTables.h"
#include "game/avatar/dressing/GraphicsUtils.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/gpu/Gpu.h"

namespace ASTCEncoder {

// A block covers 6 by 6 pixels and takes 128 bits, which is four words of 32. The group size has
// to agree with the one that the kernel CopyBlocks declares.
static constexpr int AstcBlockSize = 6, WordsInBlock = 4, ReadbackGroupSize = 8;
static rt::Static<std::unique_ptr<GPUTextureCompressor>> instance;

// Division rounded up: 24 pixels need 4 blocks of 6, and 25 need 5.
static int StepsToCover(int length, int step) {
    return (length + step - 1) / step;
}

// Only stores and sets the tables; Prepare makes the targets. The one triangle reaches to 3 so
// that it covers the whole view without an inner edge. The source size is kept apart because
// Prepare may round `width` and `height` up.
GPUTextureCompressor::GPUTextureCompressor(const std::shared_ptr<rt::Shader>& shader, int sourceWidth,
                                           int sourceHeight, bool gpuCopy)
    : material(shader),
      mesh(rt::MeshData{.positions = {{-1, -1, 0}, {-1, 3, 0}, {3, -1, 0}}, .indexes = {0, 1, 2}}),
      width(sourceWidth),
      height(sourceHeight),
      sourceWidth(sourceWidth),
      sourceHeight(sourceHeight),
      gpuCopy(gpuCopy) {
    SetAstcTables(material.values);
}

bool GPUTextureCompressor::Initialize(const std::shared_ptr<rt::Shader>& shader,
                                      const std::shared_ptr<rt::ComputeShader>& readback, int width,
                                      int height, int mipCount, bool useDirectCopy) {
    *instance = std::make_unique<GPUTextureCompressor>(shader, width, height, useDirectCopy);
    // The encoder stays in place even when this fails, so a false return should be followed by
    // ReleaseResources.
    return (*instance)->Prepare(readback, mipCount);
}

bool GPUTextureCompressor::Prepare(const std::shared_ptr<rt::ComputeShader>& readback, int mipCount) {
    // A direct copy needs whole blocks at every level. With two levels the step is 12: a width of
    // 100 becomes 108, and level 1 is 54, or 9 blocks, where 50 would not divide by 6.
    if (const int step = AstcBlockSize << (mipCount - 1); gpuCopy) {
        width = StepsToCover(width, step) * step;
        height = StepsToCover(height, step) * step;
    }
    for (int level = 0; level < mipCount; ++level) {
        const auto side = [level](int whole) { return std::max(whole >> level, 1); };
        // The offset is the sum of the words before this level. For 24 by 24 with two levels,
        // level 0 has 16 blocks or 64 words at 0, and level 1 has 4 blocks at 64, 80 words in all.
        MipLayout& layout = layouts.emplace_back(MipLayout{
            StepsToCover(side(width), AstcBlockSize), StepsToCover(side(height), AstcBlockSize), totalWords});
        const rt::Vec2 size{float(side(width)), float(side(height))};
        const rt::Vec2 halfTexel{0.5f / float(side(sourceWidth)), 0.5f / float(side(sourceHeight))};
        // The last two numbers are the step in the source for one target pixel. With 100 rounded
        // up to 108 it is 108 / (100 * 108) = 0.01 at level 0, one texel, so the added pixels lie
        // past the edge and the picture is not stretched.
        layout.Properties.SetVector("_DestRect",
                                    {size.x, size.y, float(width) / (float(sourceWidth) * size.x),
                                     float(height) / (float(sourceHeight) * size.y)});
        // Half a texel inside the edges is as far as filtering can go without reaching for texels
        // beyond them.
        layout.Properties.SetVector("_SourceUVBounds",
                                    {halfTexel.x, halfTexel.y, 1 - halfTexel.x, 1 - halfTexel.y});
        layout.Properties.SetNumber("_CompressSourceTexture_MipLevel", float(level));
        layout.Target = std::make_unique<rt::RenderTarget>(
            layout.Columns, layout.Rows,
            rt::RenderTargetOptions{.depth = false, .format = rt::TargetFormat::Wholes32});
        layout.Target->Picture()->SetName("GPU ASTC Blocks");
        if (!layout.Target->TryCreate()) return false;
        totalWords += layout.Columns * layout.Rows * WordsInBlock;
    }
    // A direct copy needs neither the compute shader nor the buffer, so `readback` may be null in
    // that case.
    if (gpuCopy) return true;
    if (!readback) return false;
    reader = readback;
    kernel = reader->FindKernel("CopyBlocks");
    // One buffer holds all levels at their offsets, so Encode has to read it only once.
    readbackBuffer = std::make_shared<rt::ComputeBuffer>(totalWords, sizeof(uint32_t));
    return true;
}

// Gives null when there is no encoder or the encoding fails. As on the processor path, data kept
// in memory is not uploaded here.
GPUTextureCompressor::Result GPUTextureCompressor::CompressASTC(const Picture& source, bool keepCpuData) {
    Result output;
    if (*instance) (*instance)->Encode(source, output, !keepCpuData, keepCpuData);
    return output;
}

void GPUTextureCompressor::CompressASTCInto(const Picture& source, Result& output, bool uploadToGpu) {
    if (*instance) (*instance)->Encode(source, output, uploadToGpu, true);
}

void GPUTextureCompressor::Encode(const Picture& source, Result& output, bool uploadToGpu, bool keepCpuData) {
    // Too large for the device: `output` is left as it came, unlike after a failed encoding, which
    // empties it.
    if (std::max(width, height) > rt::GpuAbilities::Current().largestTexture) return;
    if (!output)
        output = std::make_shared<rt::CompressedTexture>(rt::Storage::Astc6x6, width, height,
                                                         static_cast<int>(layouts.size()));
    // In a direct copy the levels that the texture skips are not drawn at all. The readback path
    // encodes all of them, since its blocks in memory cover each level.
    if (!EncodeMips(source, *output, gpuCopy ? output->SkippedLevels() : 0)) return output.reset();
    // The copy has already put the blocks on the graphics card, so the two flags matter only for
    // the readback path.
    if (gpuCopy) return;

    const std::vector<std::byte> words = readbackBuffer->Read();
    for (int level = 0; level < output->Levels(); ++level) {
        const auto blocks = output->Blocks(level);
        // Offsets count words and the buffer is read as bytes, hence the factor of 4.
        std::memcpy(blocks.data(), &words[layouts[level].Offset * sizeof(uint32_t)], blocks.size());
    }
    if (uploadToGpu) output->Apply(keepCpuData);
}

bool GPUTextureCompressor::EncodeMips(const Picture& source, rt::CompressedTexture& output, int mipLimit) {
    const auto encoded = std::span(layouts).subspan(mipLimit);
    material.values.SetTexture("_CompressSourceTexture", source);
    for (const MipLayout& layout : encoded) {
        const rt::RenderTarget::Use use(*layout.Target);
        rt::DrawMesh(mesh, 0, material, {}, &layout.Properties);
    }
    material.values.Remove("_CompressSourceTexture");
    // Only now: the driver draws the later levels while it waits for the first.
    for (int level = 0; level < std::ssize(encoded); ++level) {
        if (gpuCopy)
            rt::CopyTexture(*encoded[level].Target->Picture(), output, 0, 0, level);
        else if (!ReadBack(encoded[level]))
            return false;
    }
    return true;
}

bool GPUTextureCompressor::ReadBack(const MipLayout& layout) {
    reader->SetBuffer(0, readbackBuffer);
    reader->values.SetTexture("_Encoded", layout.Target->Picture());
    reader->values.SetNumber("_Width", float(layout.Columns));
    reader->values.SetNumber("_Height", float(layout.Rows));
    reader->values.SetNumber("_WordOffset", float(layout.Offset));
    const int GroupsX = StepsToCover(layout.Columns, ReadbackGroupSize),
              GroupsY = StepsToCover(layout.Rows, ReadbackGroupSize);
    // Groups are rounded up, so 9 columns take 2 groups of 8. The result is kept until the end so
    // that the bindings are cleared after a failed run too.
    const bool hasRun = reader->Dispatch(kernel, GroupsX, GroupsY);
    reader->values.Clear();   // the kernel outlives this encoder
    reader->SetBuffer(0, nullptr);
    return hasRun;
}

void GPUTextureCompressor::ReleaseResources() {
    instance->reset();
}

bool GPUTextureCompressor::ValidateOutput(const std::shared_ptr<rt::Shader>& shader,
                                          const std::shared_ptr<rt::ComputeShader>& readback,
                                          bool useDirectCopy) {
    bool isRight = false;
    try {
        isRight = Probe(shader, readback, useDirectCopy);
    } catch (const rt::Error& error) {
        rt::Log::Warning("[GPUTextureCompressor] ASTC probe failed: {0}", error.what());
    }
    // Runs whatever the outcome, and would also drop an encoder that was in use before the call.
    ReleaseResources();
    return isRight;
}

bool GPUTextureCompressor::Probe(const std::shared_ptr<rt::Shader>& shader,
                                 const std::shared_ptr<rt::ComputeShader>& readback, bool useDirectCopy) {
    // 24 pixels make 4 blocks a side, so each quarter of 12 is exactly 2 by 2 blocks and no block
    // mixes two colors. Level 1 still has 2 blocks a side.
    constexpr int side = 24, tolerance = 20;
    // Three of the colors have unequal channels, so swapped channels would show, and the alphas
    // cover full, half and none.
    constexpr uint8_t colors[4][4] = {
        {192, 32, 0, 255}, {24, 192, 80, 128}, {0, 0, 0, 0}, {32, 64, 208, 255}};
    rt::Image known(2, 2);
    std::memcpy(known.pixels.data(), colors, sizeof colors);
    rt::RenderTarget picture(side, side, {.depth = false, .filter = rt::Filter::Nearest, .mips = true});
    rt::RenderTarget decoded(side, side, {.depth = false});
    if (!picture.TryCreate() || !decoded.TryCreate()) return false;
    const auto fill = [](rt::RenderTarget& target, const Picture& with) {
        const GraphicsUtils::Into into(target);
        GraphicsUtils::DrawTexture({0, 0, side, side}, with);
    };
    fill(picture, std::make_shared<rt::Texture>(
                      known, rt::TextureOptions{.filter = rt::Filter::Nearest, .isData = true}));
    // The encoder is about to read level 1 too, so the levels must be made after the picture is
    // drawn.
    picture.UpdateMips();

    if (!Initialize(shader, readback, side, side, 2, useDirectCopy)) return false;
    // Not keeping the data in memory makes the readback path upload the blocks, which drawing them
    // needs.
    const Result encoded = CompressASTC(picture.Picture(), false);
    if (!encoded) return false;
    encoded->SampleLike({.filter = rt::Filter::Nearest});
    fill(decoded, encoded);
    rt::Image seen(side, side);
    decoded.ReadUnchanged(seen);
    for (int quarter = 0; quarter < 4; ++quarter)
        for (int channel = 0; channel < 4; ++channel)
            if (std::abs(seen.At(6 + 12 * (quarter % 2), 6 + 12 * (quarter / 2))[channel] -
                         colors[quarter][channel]) > tolerance)
                return false;
    return true;
}

}   // namespace ASTCEncoder
