/*
 * Paints looks of hair into an atlas of 8 by 8 equal tiles and hands it to one shared material. A
 * build runs from BeginBuild through TryReserveSlot, which queues a draw callback with its key, to
 * CompleteBuild, which runs the callbacks through a tile encoder or straight into one large
 * target. The two lists grow in step, so one index names a look, its callback and its tile. The
 * callbacks go when the build ends; the keys stay, so that TryGetSlot still answers.
 */
#include "game/avatar/hair/MatchHairAtlas.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "game/avatar/dressing/GraphicsUtils.h"
#include "runtime/core/Format.h"
#include "runtime/core/Log.h"
#include "runtime/draw/blocks/CompressedTexture.h"

namespace RuntimeTextureCompression {
namespace {

/// Adds the milliseconds of its life to a sum.
struct HairStopwatch {
    double& sum;
    const double start = MatchHairAtlas::Now();
    ~HairStopwatch() { sum += MatchHairAtlas::Now() - start; }
};

rt::Rect ShareOfSlot(size_t slot) {
    // Rows count from the far end of the second axis: slot 0 lies at (0, 0.875), slot 9 at (0.125,
    // 0.75). CopyAtlasTile gets the same order, while the draw rectangles of BuildOriginal count
    // rows the other way.
    return {0.125f * float(slot % 8), 0.125f * float(7 - slot / 8), 0.125f, 0.125f};
}

}   // namespace

double MatchHairAtlas::Now() {
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now().time_since_epoch())
        .count();
}

void MatchHairAtlas::BeginBuild(bool reuseExisting) {
    if (!model) return;
    IsCollecting = true;
    // Leaving rebuild false makes TryReserveSlot refuse new looks and CompleteBuild keep the
    // finished atlas. Without a material there is nothing to reuse, so a full build follows.
    if (AtlasMaterial && reuseExisting) return;
    if (!AtlasMaterial) AtlasMaterial = std::make_shared<rt::Material>(*model);
    AtlasMaterial->name = "MatchHair_Material";
    AtlasMaterial->values.Remove("_MainTex");
    rebuild = true;
    capacityReported = false;
    draws.clear();
    slots.clear();
    SampleSource = nullptr;
    // A compressed atlas survives only where tiles can be copied on the GPU; WriteCompressedTiles
    // then refills it if the storage still matches.
    if (AtlasTexture && (AtlasTexture->IsTarget() || !MatchAvatarCompression::CanCopyAtlasOnGpu()))
        AtlasTexture = nullptr;
}

std::optional<rt::Rect> MatchHairAtlas::TryGetSlot(const Look& key) const {
    const auto found = std::ranges::find(slots, key);
    return found == slots.end() ? std::nullopt : std::optional(ShareOfSlot(found - slots.begin()));
}

std::optional<rt::Rect> MatchHairAtlas::TryReserveSlot(Look key, Picture source, Draw draw) {
    // Duplicates are not looked for: a key reserved twice takes two tiles, and TryGetSlot finds
    // the first. Callers ask there before they reserve.
    if (!rebuild) return std::nullopt;
    if (draws.size() >= Columns * Columns) {
        if (!std::exchange(capacityReported, true))
            rt::Log::Warning("[MatchHairAtlas] All 64 atlas slots are used.");
        return std::nullopt;
    }
    if (draws.empty()) SampleSource = std::move(source);
    draws.push_back(std::move(draw));
    slots.push_back(std::move(key));
    return ShareOfSlot(slots.size() - 1);
}

void MatchHairAtlas::CompleteBuild(MatchAvatarCompressionMode mode) {
    IsCollecting = false;
    if (!std::exchange(rebuild, false)) return;
    if (draws.empty()) return AtlasTexture.reset();
    drawTime = encodeTime = copyTime = 0;
    // A failed encoding may come after some callbacks have run, and BuildOriginal runs them all
    // again, so a callback must bear being called twice.
    if (mode == MatchAvatarCompressionMode::Original || !BuildCompressed(mode)) BuildOriginal();
    draws.clear();
    SampleSource = nullptr;
    AtlasMaterial->values.SetTexture("_MainTex", AtlasTexture);
}

bool MatchHairAtlas::BuildCompressed(MatchAvatarCompressionMode mode) {
    // A tile must be made of whole blocks to be copied: 252 is 42 blocks of 6, whereas 256 is no
    // multiple of 6.
    const int edge = mode == MatchAvatarCompressionMode::Astc ? AstcTileSize : TileSize;
    rt::RenderTarget tile(edge, edge, {.depth = false});
    tile.Picture()->SetName("MatchHair_Atlas_Tile");
    if (!tile.TryCreate()) return false;
    const bool isWritten = WriteCompressedTiles(mode, tile, MatchAvatarCompression::CanCopyAtlasOnGpu());
    MatchAvatarCompression::ReleaseEncoders();
    return isWritten;
}

bool MatchHairAtlas::WriteCompressedTiles(MatchAvatarCompressionMode mode, rt::RenderTarget& tile,
                                          bool gpuCopy) {
    const int edge = tile.Width();
    const auto storage =
        mode == MatchAvatarCompressionMode::Astc ? rt::Storage::Astc6x6 : rt::Storage::Etc2Rgba;
    auto atlas = std::dynamic_pointer_cast<rt::CompressedTexture>(AtlasTexture);
    if (!atlas || atlas->StoredAs() != storage) {
        AtlasTexture = atlas =
            std::make_shared<rt::CompressedTexture>(storage, Columns * edge, Columns * edge);
        atlas->SetName(rt::Format("MatchHair_{0}_Atlas", MatchAvatarCompression::ModeName(mode)));
    }
    std::shared_ptr<rt::CompressedTexture> encoded;
    for (int slot = 0; slot < Columns * Columns; ++slot) {
        // With 3 draws, slots 0 to 2 are painted, slot 3 is encoded empty, and slots 4 to 63 copy
        // that same encoded tile. The clear matters because one target serves every tile.
        if (slot <= std::ssize(draws)) {   // the first empty tile serves all that follow
            {
                // Declared before the target is bound, so it stops last and counts the unbinding
                // too.
                const HairStopwatch watch{drawTime};
                const GraphicsUtils::Into into(tile);
                tile.Clear({0, 0, 0, 0});
                if (slot < std::ssize(draws)) draws[slot]({0, 0, float(edge), float(edge)});
            }
            const HairStopwatch watch{encodeTime};
            if (!MatchAvatarCompression::TryCompressAtlasTile(tile.Picture(), encoded, gpuCopy)) return false;
        }
        const HairStopwatch watch{copyTime};
        MatchAvatarCompression::CopyAtlasTile(*encoded, *atlas, edge * (slot % Columns),
                                              edge * (Columns - 1 - slot / Columns), gpuCopy);
    }
    if (!gpuCopy) atlas->Apply(false);
    return true;
}

void MatchHairAtlas::BuildOriginal() {
    AtlasTexture = nullptr;
    rt::RenderTarget atlas(Columns * TileSize, Columns * TileSize, {.depth = false});
    // AtlasTexture is still null here, which makes LogBuild stay silent.
    if (!atlas.TryCreate()) return;
    AtlasTexture = atlas.Picture();
    AtlasTexture->SetName("MatchHair_Original_Atlas");
    const HairStopwatch watch{drawTime};
    const GraphicsUtils::Into into(atlas);
    for (size_t slot = 0; slot < draws.size(); ++slot)
        draws[slot]({float(slot % Columns * TileSize), float(slot / Columns * TileSize), TileSize, TileSize});
}

void MatchHairAtlas::LogBuild(double start) const {
    // After a reusing build the three partial times are still those of the build that made the
    // atlas.
    if (!AtlasTexture) return;
    rt::Log::Info(
        "[MatchHairAtlas] {0} {1}x{2}, slots={3}, draw={4:F1}ms encode={5:F1}ms copy={6:F1}ms total={7:F1}ms",
        rt::StorageFacts::Of(AtlasTexture->StoredAs()).driverName, AtlasTexture->Width(),
        AtlasTexture->Height(), slots.size(), drawTime, encodeTime, copyTime, Now() - start);
}

}   // namespace RuntimeTextureCompression
