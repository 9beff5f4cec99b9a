/*
 * Takes a match's two hair atlases through their life. `Open` makes them, `Begin` and `Complete`
 * enclose the dressing of each level, and `Release` drops them. Without an open atlas, `Complete`
 * does nothing and `Begin` only clears the shared cache. A text about the LOD0 textures is kept
 * along the way for `DescribeTextures`.
 */
#include "game/avatar/hair/MatchHair.h"

#include "game/avatar/compression/MatchAvatarCompressionControls.h"
#include "game/avatar/dressing/HairTextureAtlas.h"
#include "game/avatar/hair/MatchHairAtlas.h"
#include "game/avatar/hair/MatchHairLod1Atlas.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "runtime/core/Format.h"

namespace PZ {

using RuntimeTextureCompression::MatchAvatarCompression;

// Defined here, where the atlas types are complete, as the `unique_ptr` members need that to
// destroy them.
MatchHair::MatchHair() = default;
MatchHair::~MatchHair() = default;

void MatchHair::Open() {
    // The atlases of an earlier match go before new ones are made.
    Release();
    HairLod1Atlas = std::make_unique<MatchHairLod1Atlas>();
    MatchAvatarCompression::BeginBatch();
    HairAtlas = HairTextureAtlas::Instance().CreateMatchAtlas();
}

void MatchHair::Begin(bool isReplay) {
    HairTextureAtlas::Instance().ClearCache();
    if (!HairAtlas) return;
    const bool compresses = MatchAvatarCompression::IsCompressionEnabled();
    compresses ? HairAtlas->BeginBuild(isReplay) : HairAtlas->Dispose();
    // Only a compressed replay keeps the old text; `Complete` may then have no new sample to
    // describe.
    if (!compresses || !isReplay) hairAtlasDebugInfo.clear();
    HairLod1Atlas->BeginMatchBuild();
}

void MatchHair::Complete() {
    if (!HairAtlas) return;
    const auto describe = RuntimeTextureCompression::MatchAvatarCompressionControls::DescribeTexture;
    MatchAvatarCompression::ReleaseWorkResources();
    // Held across `CompleteBuild`, so that the source can still be described after it.
    const auto sample = HairAtlas->SampleSource;
    HairAtlas->CompleteBuild(MatchAvatarCompression::IsCompressionEnabled()
                                 ? MatchAvatarCompression::CurrentMode()
                                 : MatchAvatarCompression::Mode::Original);
    if (sample) {
        HairTextureAtlas::Instance().ReleaseMatchDrawSource();
        hairAtlasDebugInfo = describe("Hair LOD0 atlas", HairAtlas->AtlasTexture.get()) + "\n\n" +
                             describe("Hair LOD0 source (sample, at build)", sample.get());
    } else if (!HairAtlas->AtlasTexture) {
        // With neither sample nor atlas the text would describe nothing. With an atlas but no
        // sample, the earlier text stays.
        hairAtlasDebugInfo.clear();
    }
    HairLod1Atlas->CompleteMatchBuild();
    if (MatchAvatarCompression::IsCompressionEnabled())
        HairTextureAtlas::Instance().ReleaseUnusedLegacyAtlas();
}

void MatchHair::Release() {
    HairLod1Atlas = nullptr;
    HairAtlas = nullptr;
    hairAtlasDebugInfo.clear();
}

std::string MatchHair::DescribeTextures() const {
    MatchHairLod1Atlas::Textures bound;
    for (const PlayerRenderers* man : Owner().AllBelow<PlayerRenderers>()) {
        const auto& fine = man->hairs_lod1;
        // Fine hair also counts while its object is inactive, provided the man's other hair is
        // active.
        const bool isShown =
            fine && (fine->Owner().IsActive() || (man->hairs && man->hairs->Owner().IsActive()));
        if (isShown && !fine->materials.empty() && fine->materials[0])
            MatchHairLod1Atlas::CollectBoundTextures(*fine->materials[0], bound);
    }
    const int pages = HairLod1Atlas ? HairLod1Atlas->CountBoundPages(bound) : 0;
    return rt::Format("{0}\n\nHair LOD1: {1} atlas pages, {2} loose textures",
                      hairAtlasDebugInfo.empty() ? "Hair LOD0 atlas/source: unavailable" : hairAtlasDebugInfo,
                      pages, std::ssize(bound) - pages);
}

}   // namespace PZ
