/*
 * Settles once per run how the textures composed for players are compressed, then takes each
 * picture through an encoder kept for one picture shape at a time. BeginBatch fixes the mode.
 * Compress and TryCompressAtlasTile then ask the session for a fitting encoder, and a failed step
 * is counted and leaves the caller with the uncompressed picture. The session holds mode, failure
 * count and encoder, and its mode and count outlast a batch. The composition holds the shared
 * target, the pooled materials and the scales of enlarged textures. Outside a batch pictures pass
 * through unchanged.
 */
#include "game/avatar/compression/MatchAvatarCompression.h"

#include <algorithm>
#include <map>
#include <optional>

#include "game/avatar/compression/CpuTextureCompressor.h"
#include "game/avatar/compression/GPUTextureCompressor.h"
#include "game/avatar/compression/MatchAvatarCompressionSettings.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/foundation/log/EventLog.h"
#include "game/ui/graphics/AutoGraphicQuality.h"
#include "runtime/core/Format.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/gpu/Gpu.h"

namespace RuntimeTextureCompression {
namespace {

using ASTCEncoder::GPUTextureCompressor;
using ETC2Encoder::CpuTextureCompressor;
using Mode = MatchAvatarCompressionMode;

constexpr int RequiredAstcCopySupport =
    rt::GpuAbilities::Basic | rt::GpuAbilities::DifferentTypes | rt::GpuAbilities::TargetToTexture;
// The event goes out on equality and the stop needs more than this, so failure 3 is reported and
// failure 4 switches ETC2 off.
constexpr int Etc2FallbackThreshold = 3;
// Counts only for Auto: Android version 25 gets ETC2, 26 gets ASTC.
constexpr int lastSystemWithoutAstc = 25;
/// They read "_MainTexUVScale" under the keyword "SIMPLE_STYLE".
constexpr std::string_view playerShaders[] = {"Pz/Player/Player Lighting LOD 1",
                                              "Pz/Player/Player Lighting LOD 3", "Custom/MobilePBR",
                                              "Custom/player_BRDF"};

/// The mode of this run, and the encoder that is prepared for it.
struct CompressionSession {
    Mode CurrentMode = Mode::Auto;
    int FallbackImages = 0;
    bool sessionInitialized = false;
    // Both stay false when the requested mode is Original, because the driver is then not asked.
    bool CanCopyAtlasOnGpu = false, astcDirectCopySupported = false;
    std::string graphicsDeviceName;
    std::shared_ptr<rt::Shader> encoderShader;
    // Null in ETC2 mode, and in ASTC mode when the direct copy works.
    std::shared_ptr<rt::ComputeShader> astcReadbackShader;

    // A difference in any of the three numbers means a new encoder.
    struct SourceShape {
        int width, height, mipCount;
        bool operator==(const SourceShape&) const = default;
    };
    std::optional<SourceShape> encoderDescriptor;   // none = no encoder is prepared
    // Null in ASTC mode, whose encoder is held by GPUTextureCompressor instead.
    std::unique_ptr<ETC2Encoder::Etc2CompressionWorkspace> etc2Workspace;

    void InitializeSession();
    void ReadSessionCapabilities();
    bool CheckEncoderSupport();
    bool LoadEncoderShader(std::string_view path, const char* whenMissing);
    bool ValidateAstcOutput() const;
    int GetMipCount(const rt::Texture& source) const;
    bool EnsureEncoder(const rt::Texture& source);
    bool PrepareEncoder(SourceShape shape);
    void ReleaseEncoders();
    void ReportFailure();
};
rt::Static<CompressionSession> session;

struct CompositionBatch {
    struct MaterialPool {
        std::vector<std::shared_ptr<rt::Material>> Items;
        // The first `Used` items are lent out; those behind them have been reset and wait for the
        // next borrower.
        size_t Used = 0;
    };
    using WeakPicture = std::weak_ptr<const rt::Texture>;

    bool batchActive = false;
    std::shared_ptr<rt::RenderTarget> compositionTarget;
    std::map<std::shared_ptr<rt::Shader>, MaterialPool> materialPools;
    // Weak, so that the list does not keep a texture alive that no one wears any more.
    std::vector<WeakPicture> astcTextures;
    // Ordered by owner and not by address, so a key keeps its place after its texture has died and
    // EndBatch can still sweep it out.
    std::map<WeakPicture, rt::Vec2, std::owner_less<>> textureUVs;
};
rt::Static<CompositionBatch> composition;

void CompressionSession::InitializeSession() {
    // The flag is raised before the work, so later batches keep the first decision, even one that
    // ended at Original.
    if (std::exchange(sessionInitialized, true)) return;
    CurrentMode = MatchAvatarCompressionSettings::RequestedMode();
    if (CurrentMode == Mode::Original) return;
    ReadSessionCapabilities();
    if (CurrentMode == Mode::Auto)
        CurrentMode =
            Common::AutoGraphicQuality::AndroidVersion() > lastSystemWithoutAstc ? Mode::Astc : Mode::Etc2;
    // Each turn tests one mode and steps down when it fails. A driver that cannot read ASTC goes
    // to ETC2 and is tested again; if that fails too, Original ends the loop. Only ASTC must also
    // pass a trial encoding.
    while (CurrentMode != Mode::Original &&
           !(CheckEncoderSupport() && (CurrentMode != Mode::Astc || ValidateAstcOutput()))) {
        // Both belong to the rejected mode. Without this the ASTC readback shader would stay
        // loaded through an ETC2 run.
        encoderShader = nullptr;
        astcReadbackShader = nullptr;
        CurrentMode = CurrentMode == Mode::Astc ? Mode::Etc2 : Mode::Original;
    }
}

void CompressionSession::ReadSessionCapabilities() {
    const int copies = rt::GpuAbilities::Current().copies;
    CanCopyAtlasOnGpu = copies & rt::GpuAbilities::Basic;
    // Compared with the whole mask, since a test for non-zero would accept a driver that has just
    // one of the three abilities.
    astcDirectCopySupported = (copies & RequiredAstcCopySupport) == RequiredAstcCopySupport;
    if (const rt::Gpu* gpu = rt::Gpu::Current()) graphicsDeviceName = gpu->DriverName();
}

// False also when the shader is there but cannot be used; only a missing one is logged.
bool CompressionSession::LoadEncoderShader(std::string_view path, const char* whenMissing) {
    encoderShader = rt::Shader::Exists(path) ? rt::Shader::Find(path) : nullptr;
    if (!encoderShader) rt::Log::Error("[MatchAvatarCompression] {0}", whenMissing);
    return encoderShader && encoderShader->WithKeywords(0).Use();
}

bool CompressionSession::CheckEncoderSupport() {
    if (CurrentMode == Mode::Etc2)
        return CpuTextureCompressor::Supports() && ETC2Encoder::NativeEtc2Encoder::IsAvailable() &&
               LoadEncoderShader("Assets/Scripts/TextureCompression/Etc2/Resources/Etc2Readback.shader",
                                 "ETC2 readback shader is missing.");

    const auto driver = rt::GpuAbilities::Current();
    const std::string folder = "Assets/Scripts/TextureCompression/Astc/Resources/RuntimeAstc/";
    // The driver is asked first, so that no shader is loaded where ASTC cannot be read or drawn.
    if (!driver.readsAstc || !driver.drawsWholes ||
        !LoadEncoderShader(folder + "GPUTextureCompress.shader", "ASTC shader is missing."))
        return false;
    // Blocks that the driver copies straight into the texture need no kernel, so compute support
    // is asked for only after this.
    if (astcDirectCopySupported) return true;
    if (!driver.runsCompute) return false;
    astcReadbackShader = rt::ComputeShader::Load(folder + "AstcBlockReadback.compute");
    if (!astcReadbackShader) rt::Log::Error("[MatchAvatarCompression] ASTC readback shader is unavailable.");
    return astcReadbackShader != nullptr;
}

// The ability flags only say what the driver claims, so a real encoding has to confirm it before
// the mode is kept.
bool CompressionSession::ValidateAstcOutput() const {
    if (GPUTextureCompressor::ValidateOutput(encoderShader, astcReadbackShader, astcDirectCopySupported))
        return true;
    EventLog::LogEvent("avatar_astc_compress_failed", "gpu", graphicsDeviceName);
    return false;
}

/// The levels that still hold a whole block.
int CompressionSession::GetMipCount(const rt::Texture& source) const {
    const int block = CurrentMode == Mode::Astc ? 6 : 4;
    // The shorter side decides. For 1024x512 with all its levels, ASTC counts 7, as 512 >> 6 is 8
    // and 512 >> 7 is 4, below 6. ETC2 still takes that 4 and counts 8.
    int levels = 0;
    while (levels < source.Levels() && std::min(source.Width(), source.Height()) >> levels >= block) ++levels;
    return levels;
}

bool CompressionSession::EnsureEncoder(const rt::Texture& source) {
    const SourceShape shape{source.Width(), source.Height(), GetMipCount(source)};
    // The shorter side is less than one block, or the source has no levels. The encoder prepared
    // for another shape is left as it is.
    if (shape.mipCount == 0) return false;
    if (encoderDescriptor == shape || PrepareEncoder(shape)) return true;
    // PrepareEncoder notes the shape before it knows the outcome. Left in place, that note would
    // make the next picture of this shape use an encoder that was never ready.
    ReleaseEncoders();
    return false;
}

bool CompressionSession::PrepareEncoder(SourceShape shape) {
    ReleaseEncoders();
    // Has to follow the release, which clears it.
    encoderDescriptor = shape;
    if (CurrentMode == Mode::Astc)
        return GPUTextureCompressor::Initialize(encoderShader, astcReadbackShader, shape.width, shape.height,
                                                shape.mipCount, astcDirectCopySupported);
    etc2Workspace = std::make_unique<ETC2Encoder::Etc2CompressionWorkspace>();
    return etc2Workspace->Initialize(encoderShader, shape.width, shape.height, shape.mipCount);
}

// Clears both kinds whatever the mode. With no shape noted, the next EnsureEncoder builds a new
// encoder.
void CompressionSession::ReleaseEncoders() {
    encoderDescriptor.reset();
    GPUTextureCompressor::ReleaseResources();
    etc2Workspace.reset();
}

void CompressionSession::ReportFailure() {
    ++FallbackImages;
    // ASTC failures are counted but have no limit; each picture is tried anew.
    if (CurrentMode != Mode::Etc2) return;
    if (FallbackImages == Etc2FallbackThreshold)
        EventLog::LogEvent("avatar_etc2_compress_failed", "gpu", graphicsDeviceName);
    // IsCompressionEnabled is false from here on, so the encoder would only hold memory.
    if (FallbackImages > Etc2FallbackThreshold) ReleaseEncoders();
}

}   // namespace

// ---- The batch ----

void MatchAvatarCompression::BeginBatch() {
    // Closes a batch that was left open, so its target and materials do not leak into this one.
    EndBatch();
    PlayerAppearanceTool::ClearTexCache();
    // Must come before the batch is marked active: IsCompressionEnabled would take an undecided
    // Auto for a working mode.
    session->InitializeSession();
    composition->batchActive = true;
}

/// A man who still wears one of its textures keeps it, and its scale.
void MatchAvatarCompression::EndBatch() {
    ReleaseWorkResources();
    // The temporary from lock() keeps the texture alive until the call returns; one that is
    // already gone is passed as null.
    for (const auto& texture : std::exchange(composition->astcTextures, {}))
        PlayerAppearanceTool::ForgetTexture(texture.lock().get());
    // Scales of living textures stay, because SetMainTexture needs the old one to take it out of
    // the tiling again.
    std::erase_if(composition->textureUVs, [](const auto& entry) { return entry.first.expired(); });
    composition->batchActive = false;
}

bool MatchAvatarCompression::IsBatchActive() {
    return composition->batchActive;
}

bool MatchAvatarCompression::IsCompressionEnabled() {
    return IsBatchActive() && CurrentMode() != Mode::Original &&
           !(CurrentMode() == Mode::Etc2 && FallbackImages() > Etc2FallbackThreshold);
}

Mode MatchAvatarCompression::CurrentMode() {
    return session->CurrentMode;
}

const char* MatchAvatarCompression::ModeName(Mode mode) {
    constexpr const char* names[] = {"Auto", "Original", "Astc", "Etc2"};
    // Auto is -1, hence the shift: Auto reads entry 0 and Etc2, which is 2, reads entry 3. The
    // names must keep the order of the enum.
    return names[static_cast<int>(mode) + 1];
}

bool MatchAvatarCompression::CanCopyAtlasOnGpu() {
    return session->CanCopyAtlasOnGpu;
}

int MatchAvatarCompression::FallbackImages() {
    return session->FallbackImages;
}

// The batch stays active, so a later Compress simply prepares its encoder again. Failure count and
// scales are kept.
void MatchAvatarCompression::ReleaseWorkResources() {
    ReleaseEncoders();
    ReleaseCompositionTarget();
    composition->materialPools.clear();
    PlayerAppearanceTool::ReleaseCompositionSources();
}

void MatchAvatarCompression::ReleaseEncoders() {
    session->ReleaseEncoders();
}

// ---- Composing ----

std::shared_ptr<rt::RenderTarget> MatchAvatarCompression::AcquireCompositionTarget(
    const rt::TargetShape& descriptor) {
    // Without compression the composed picture is itself the result, so each caller needs a target
    // of its own.
    if (!IsCompressionEnabled()) return std::make_shared<rt::RenderTarget>(descriptor);
    auto& target = composition->compositionTarget;
    // Another shape replaces the shared target; whoever still holds the former one keeps it.
    if (!target || target->Shape() != descriptor) {
        target = std::make_shared<rt::RenderTarget>(descriptor);
        target->Picture()->SetName("MatchAvatar_Composition_Work");
    }
    return target;
}

bool MatchAvatarCompression::IsCompositionTarget(const rt::RenderTarget& target) {
    return &target == composition->compositionTarget.get();
}

void MatchAvatarCompression::ReleaseCompositionTarget() {
    composition->compositionTarget = nullptr;
}

std::shared_ptr<rt::Material> MatchAvatarCompression::CreateCompositionMaterial(std::string_view shader) {
    const auto found = rt::Shader::Find(shader);
    if (!found) return nullptr;
    auto& [Items, Used] = composition->materialPools[found];
    // The pool grows only when all its materials are lent, so it ends up as large as the most that
    // were out at once.
    if (Used == Items.size())
        Items.push_back(std::make_shared<rt::Material>(found, "MatchAvatar_Composition_Material"));
    return Items[Used++];
}

void MatchAvatarCompression::ReleaseCompositionMaterials() {
    // Takes back all lent materials at once and resets them to the shader's defaults, so the next
    // borrower finds no values of the last. Borrowers must be done with them by now.
    for (auto& [shader, pool] : composition->materialPools)
        for (const rt::Material Defaults(shader); pool.Used > 0;) pool.Items[--pool.Used]->CopyFrom(Defaults);
    if (!IsBatchActive()) composition->materialPools.clear();
}

MatchAvatarCompression::Picture MatchAvatarCompression::Compress(const Picture& source) {
    if (!IsCompressionEnabled()) return source;
    const bool isAstc = CurrentMode() == Mode::Astc;
    Picture result;
    // `source` must not be null here. For ETC2 this call also makes the workspace that is
    // dereferenced below.
    if (session->EnsureEncoder(*source))
        result =
            isAstc ? GPUTextureCompressor::CompressASTC(source, false)
                   : CpuTextureCompressor::CompressETC2(source, *session->etc2Workspace, false, false, false);
    if (!result) {
        session->ReportFailure();
        source->SetName(rt::Format("MatchAvatar_Original_FallbackFrom{0}", ModeName(CurrentMode())));
        return source;
    }
    // Noted so that EndBatch can make PlayerAppearanceTool forget it.
    if (isAstc) composition->astcTextures.push_back(result);
    result->SampleLike(source->Options());
    // The share of the result that the picture fills: 1024 pixels in a result 1536 wide give
    // 0.667. Equal sizes get no entry, and UVScale answers 1 for them.
    if (result->Width() != source->Width() || result->Height() != source->Height())
        composition->textureUVs[result] = {float(source->Width()) / float(result->Width()),
                                           float(source->Height()) / float(result->Height())};
    result->SetName(rt::Format("MatchAvatar_{0}{1}x{2}", isAstc ? "ASTC6x6_" : "ETC2_", result->Width(),
                               result->Height()));
    return result;
}

rt::Vec2 MatchAvatarCompression::UVScale(const std::shared_ptr<const rt::Texture>& texture) {
    const auto found = composition->textureUVs.find(texture);
    return found == composition->textureUVs.end() ? rt::Vec2{1, 1} : found->second;
}

void MatchAvatarCompression::FinishComposition(const rt::RenderTarget& source, const Picture& result) {
    // The next man would be drawn over this one's texture. A compressed result is separate, so the
    // target stays for reuse.
    if (IsCompositionTarget(source) && result == source.Picture()) ReleaseCompositionTarget();
}

void MatchAvatarCompression::SetMainTexture(rt::Material& material,
                                            std::shared_ptr<const rt::Texture> texture) {
    rt::ShaderValues& values = material.values;
    // The old scale must be read before the new texture takes the slot.
    const rt::Vec2 scale = UVScale(texture), before = UVScale(values.GetTexture("_MainTex"));
    values.SetTexture("_MainTex", std::move(texture));
    if (std::ranges::count(playerShaders, material.GetShader()->Name())) {
        // Set outright, with no regard to the old scale, so repeated calls do not add up.
        values.SetVector("_MainTexUVScale", {scale.x, scale.y, 0, 0});
        material.SetKeyword("SIMPLE_STYLE", scale != rt::Vec2{1, 1});
    } else if (scale != before) {
        const rt::Vec4 old =
            values.Has("_MainTexTiling") ? values.Vector("_MainTexTiling") : rt::Vec4{1, 1, 0, 0};
        // Swaps the old scale for the new one and keeps the material's own tiling. With a tiling
        // of 0.5 that came from a scale of 0.5, a new scale of 0.75 gives the factor 1.5 and the
        // tiling 0.75. Offsets shrink or grow alike.
        const rt::Vec2 factor{scale.x / before.x, scale.y / before.y};
        values.SetTiling("_MainTex", rt::Vec2{old.x, old.y} * factor, rt::Vec2{old.z, old.w} * factor);
    }
}

// ---- Tiles of the hair atlas ----

bool MatchAvatarCompression::TryCompressAtlasTile(const Picture& source,
                                                  std::shared_ptr<rt::CompressedTexture>& destination,
                                                  bool uploadToGpu) {
    if (!IsCompressionEnabled()) return false;
    bool isDone = session->EnsureEncoder(*source);
    if (isDone && CurrentMode() == Mode::Astc) {
        GPUTextureCompressor::CompressASTCInto(source, destination, uploadToGpu);
        isDone = destination != nullptr;
    } else if (isDone) {
        isDone = CpuTextureCompressor::CompressETC2Into(source, *session->etc2Workspace, destination,
                                                        uploadToGpu, false);
    }
    // Tiles share the count with the players' pictures, so failing tiles can end ETC2 for both. A
    // call while compression is off is not counted.
    if (!isDone) session->ReportFailure();
    return isDone;
}

void MatchAvatarCompression::CopyAtlasTile(rt::CompressedTexture& tile, rt::CompressedTexture& atlas, int x,
                                           int y, bool gpuCopy) {
    // Blocks cannot be split, so `x` and `y` have to be multiples of the block side, 6 for ASTC
    // and 4 for ETC2.
    gpuCopy ? rt::CopyTexture(tile, atlas, x, y) : atlas.CopyBlocks(tile, x, y);
}

}   // namespace RuntimeTextureCompression
