#pragma once

#include <memory>

#include "runtime/draw/Material.h"

namespace RuntimeTextureCompression {

/// The batch within which a match composes its players' textures. No encoder exists, so they stay as they
/// were composed.
class MatchAvatarCompression {
public:
    /// When a match is created: forgets the composed textures.
    static void BeginBatch();
    static void EndBatch();
    static bool IsBatchActive();
    static bool IsCompressionEnabled() { return false; }
    /// After all players are dressed.
    static void ReleaseWorkResources();

    /// Every composed texture reaches its material through this.
    static void SetMainTexture(rt::Material& material, std::shared_ptr<const rt::Texture> texture);
};

}   // namespace RuntimeTextureCompression
