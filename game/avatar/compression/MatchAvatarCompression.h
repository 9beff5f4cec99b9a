#pragma once

#include <memory>
#include <string_view>

#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/shading/Material.h"

namespace rt {
class CompressedTexture;
}

namespace RuntimeTextureCompression {

enum class MatchAvatarCompressionMode { Auto = -1, Original, Astc, Etc2 };

/// Compresses what a match composes for its players: their one texture each, and the tiles of the hair atlas.
///
/// The first batch decides the mode for the whole run, stepping down from ASTC over ETC2 to none until the
/// driver can do it. A picture that fails is never lost: it stays as it was composed.
class MatchAvatarCompression {
public:
    using Mode = MatchAvatarCompressionMode;
    using Picture = std::shared_ptr<rt::Texture>;

    /// When a match is created: forgets the composed textures.
    static void BeginBatch();
    static void EndBatch();
    static bool IsBatchActive();
    static bool IsCompressionEnabled();
    /// `Auto` until it is decided.
    static Mode CurrentMode();
    static const char* ModeName(Mode mode);   // "Astc"
    static bool CanCopyAtlasOnGpu();
    /// Pictures that failed, in the whole run. The fourth ends ETC2.
    static int FallbackImages();
    /// After all players are dressed.
    static void ReleaseWorkResources();
    static void ReleaseEncoders();

    // Composing. While it compresses, all men are composed in one target.
    static std::shared_ptr<rt::RenderTarget> AcquireCompositionTarget(const rt::TargetShape& descriptor);
    static bool IsCompositionTarget(const rt::RenderTarget& target);
    static void ReleaseCompositionTarget();
    /// Lent until `ReleaseCompositionMaterials`. None when the shader is missing.
    static std::shared_ptr<rt::Material> CreateCompositionMaterial(std::string_view shader);
    static void ReleaseCompositionMaterials();

    /// `source` itself when compression is off or fails. The result may be larger, with the picture in its
    /// lower left part: see `UVScale`.
    static Picture Compress(const Picture& source);
    static rt::Vec2 UVScale(const std::shared_ptr<const rt::Texture>& texture);
    /// When the result is the shared target's own picture, the next man gets another target.
    static void FinishComposition(const rt::RenderTarget& source, const Picture& result);
    /// Every composed texture reaches its material through this.
    static void SetMainTexture(rt::Material& material, std::shared_ptr<const rt::Texture> texture);

    /// Makes `destination` at the first tile.
    [[nodiscard]] static bool TryCompressAtlasTile(const Picture& source,
                                                   std::shared_ptr<rt::CompressedTexture>& destination,
                                                   bool uploadToGpu);
    /// Pixels from the bottom left. Without `gpuCopy` the caller applies the atlas afterwards.
    static void CopyAtlasTile(rt::CompressedTexture& tile, rt::CompressedTexture& atlas, int x, int y,
                              bool gpuCopy);
};

}   // namespace RuntimeTextureCompression
