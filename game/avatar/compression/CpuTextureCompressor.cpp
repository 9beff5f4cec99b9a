/*
 * Compresses pictures to ETC2 on the processor. A workspace draws each level into a target padded
 * to whole blocks and reads it back, and EncodeMips passes the pixels to the native library level
 * by level. Initialize must succeed before the workspace is used, and it then serves pictures of
 * that one size. Both compress calls run Capture first, because EncodeMips relies on the pixels
 * and the Alpha flag it leaves behind.
 */
#include "game/avatar/compression/CpuTextureCompressor.h"

#include <algorithm>

#include "runtime/core/Format.h"
#include "runtime/core/Log.h"
#include "runtime/draw/PixelDrawing.h"
#include "runtime/draw/blocks/RuntimeEtc2.h"
#include "runtime/draw/gpu/Gpu.h"

namespace ETC2Encoder {

// ETC2 blocks are 4 by 4 pixels, so 5 becomes 8 and 8 stays. Sizes below 1 count as 1 and give one
// block.
static int UpToEtc2Blocks(int pixels) {
    return (std::max(pixels, 1) + 3) / 4 * 4;
}

// Expects four bytes to a pixel; with any other length the pointer would step past `end` without
// meeting it.
static bool HasAlpha(const rt::Image& image) {
    const uint8_t* end = image.pixels.data() + image.pixels.size();
    for (const uint8_t* pixel = image.pixels.data(); pixel != end; pixel += 4)
        if (pixel[3] != 255) return true;
    return false;
}

// Encode does not check the version itself, so this has to be asked beforehand.
bool NativeEtc2Encoder::IsAvailable() {
    const bool fits = RuntimeEtc2Version() == 2;
    if (!fits) rt::Log::Warning("[MatchAvatarCompression] Native ETC2 ABI mismatch.");
    return fits;
}

bool NativeEtc2Encoder::Encode(std::span<const uint8_t> rgba, int width, int height, bool alpha,
                               std::span<uint8_t> output) {
    constexpr int workers = 1, colorMode = 2;
    const auto capacity = static_cast<int32_t>(output.size());
    // Only an exact match is success, so `output` must have just the size of the level's blocks,
    // not merely enough room.
    return RuntimeEtc2EncodeV3(rgba.data(), static_cast<int32_t>(rgba.size()), width, height, alpha, workers,
                               colorMode, output.data(), capacity) == capacity;
}

// Adds to Mips without emptying it, so it is meant for one call per workspace. After a false
// return only the levels before the failed one are there.
bool Etc2CompressionWorkspace::Initialize(const std::shared_ptr<rt::Shader>& shader, int width, int height,
                                          int mipCount) {
    Width = UpToEtc2Blocks(width);
    Height = UpToEtc2Blocks(height);
    material = std::make_unique<rt::Material>(shader, "ETC2_Readback_Work");
    for (int level = 0; level < mipCount; ++level) {
        // A 10 by 6 picture gets a Width of 12 and a Height of 8. Its level 1 is 5 by 3, the
        // target 8 by 4, and the scale 8 / 5 = 1.6 across: what goes beyond 1 is padding, not
        // picture.
        const int across = UpToEtc2Blocks(Width >> level), up = UpToEtc2Blocks(Height >> level);
        const rt::Vec2 source{float(std::max(width >> level, 1)), float(std::max(height >> level, 1))};
        // With random writes red comes first, as it is read.
        auto target = std::make_unique<rt::RenderTarget>(
            across, up,
            rt::RenderTargetOptions{.depth = false, .filter = rt::Filter::Nearest, .randomWrite = true});
        target->Picture()->SetName(rt::Format("ETC2_Readback_Target_{0}", level));
        if (!target->TryCreate()) return false;
        Mips.push_back({{float(across) / source.x, float(up) / source.y, 0.5f / source.x, 0.5f / source.y},
                        rt::Image(across, up),
                        std::move(target)});
    }
    return true;
}

void Etc2CompressionWorkspace::Capture(const std::shared_ptr<const rt::Texture>& source, bool forceRgba,
                                       bool flipY) {
    material->values.SetTexture("_MainTex", source);
    material->values.SetNumber("_FlipY", flipY);
    for (size_t level = 0; level < Mips.size(); ++level) {
        material->values.SetNumber("_SourceMip", float(level));
        material->values.SetVector("_ReadbackScale", Mips[level].ReadbackScale);
        rt::PixelDrawing(*Mips[level].Target, {0, 0, 1, 1}).Add(*material, {0, 0, 1, 1});
    }
    // The workspace lives on between captures and should not hold on to the caller's picture.
    material->values.Remove("_MainTex");
    // Set afresh at each capture, so a transparent picture does not affect the next. Once it is
    // true the pixels are no longer searched, but the remaining levels are still read back.
    Alpha = forceRgba;
    // A loop of its own, after all drawing: reading back waits for the driver, which can go on
    // with the later levels meanwhile.
    for (MipData& mip : Mips) {
        mip.Target->ReadUnchanged(mip.Readback);
        Alpha = Alpha || HasAlpha(mip.Readback);
    }
}

// Tells only whether the device can show ETC2. Whether the encoder can be used is for IsAvailable
// to say.
bool CpuTextureCompressor::Supports() {
    return rt::GpuAbilities::Current().readsEtc2;
}

bool CpuTextureCompressor::EncodeMips(const Etc2CompressionWorkspace& work, Result& output) {
    // A texture that is passed in keeps its format and size, so it must come from a workspace of
    // the same size, level count and alpha.
    if (!output)
        output = std::make_shared<rt::CompressedTexture>(
            work.Alpha ? rt::Storage::Etc2Rgba : rt::Storage::Etc2Rgb, work.Width, work.Height,
            static_cast<int>(work.Mips.size()));
    for (int level = 0; level < std::ssize(work.Mips); ++level) {
        const rt::Image& image = work.Mips[level].Readback;
        if (!NativeEtc2Encoder::Encode(image.pixels, image.width, image.height, work.Alpha,
                                       output->Blocks(level)))
            return false;
    }
    return true;
}

CpuTextureCompressor::Result CpuTextureCompressor::CompressETC2(const Picture& source,
                                                                Etc2CompressionWorkspace& work,
                                                                bool keepCpuData, bool forceRgba,
                                                                bool flipY) {
    work.Capture(source, forceRgba, flipY);
    Result output;
    if (!EncodeMips(work, output)) return nullptr;
    // Uploads and gives up the copy in memory. With `keepCpuData` nothing is uploaded here, and
    // that is left to the caller.
    if (!keepCpuData) output->Apply(false);
    return output;
}

bool CpuTextureCompressor::CompressETC2Into(const Picture& source, Etc2CompressionWorkspace& work,
                                            Result& output, bool uploadToGpu, bool flipY) {
    // Alpha is forced because `output` is used again: its format is fixed when it is made, whereas
    // a search for alpha could differ from picture to picture.
    work.Capture(source, true, flipY);
    // After a failure some levels of `output` may already hold the new picture.
    if (!EncodeMips(work, output)) return false;
    if (uploadToGpu) output->Apply(true);
    return true;
}

}   // namespace ETC2Encoder
