/*
 * Marks the span in which a match dresses its players and drops texture resources at its borders.
 * BeginBatch and EndBatch share one static flag, and both release the composition sources.
 */
#include "game/avatar/dressing/MatchAvatarCompression.h"

#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/foundation/Later.h"
#include "runtime/core/Statics.h"

namespace RuntimeTextureCompression {

static rt::Static<bool> batchActive;

void MatchAvatarCompression::BeginBatch() {
    // Ends a batch that may still be open, so sources are released before the composed textures
    // are forgotten.
    EndBatch();
    PlayerAppearanceTool::ClearTexCache();
    Common::Later("MatchAvatarCompression::InitializeSession");
    *batchActive = true;
}

void MatchAvatarCompression::EndBatch() {
    ReleaseWorkResources();
    *batchActive = false;
}

bool MatchAvatarCompression::IsBatchActive() {
    return *batchActive;
}

void MatchAvatarCompression::ReleaseWorkResources() {
    Common::Later("MatchAvatarCompression::ReleaseEncoders");
    PlayerAppearanceTool::ReleaseCompositionSources();
}

void MatchAvatarCompression::SetMainTexture(rt::Material& material,
                                            std::shared_ptr<const rt::Texture> texture) {
    material.values.SetTexture("_MainTex", std::move(texture));
}

}   // namespace RuntimeTextureCompression
