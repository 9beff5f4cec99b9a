#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "game/avatar/compression/MatchAvatarCompression.h"

namespace RuntimeTextureCompression {

/// The plain hair of a match that compresses its textures: one slot for each look, at most 64. Looks are
/// collected while the men are dressed and drawn at the end, tile by tile, so that no uncompressed atlas is
/// needed. Until then their material has no picture.
class MatchHairAtlas {
public:
    using Picture = std::shared_ptr<const rt::Texture>;
    /// Into the active target of `GraphicsUtils`.
    using Draw = std::function<void(const rt::Rect& pixels)>;
    struct Look {
        std::string hair, secondary;   // paths of their pictures
        rt::Color color;
        std::optional<rt::Color> darkColor, specColor;
        float cutoff = 0;

        bool operator==(const Look&) const = default;
    };

    explicit MatchHairAtlas(std::shared_ptr<const rt::Material> model) : model(std::move(model)) {}

    /// `reuseExisting`, for a replay: known looks find their slots, new ones get none.
    void BeginBuild(bool reuseExisting);
    // The slot's share of the atlas.
    std::optional<rt::Rect> TryGetSlot(const Look& key) const;
    std::optional<rt::Rect> TryReserveSlot(Look key, Picture source, Draw draw);
    /// Uncompressed also when that mode fails.
    void CompleteBuild(MatchAvatarCompressionMode mode);
    /// It may begin again afterwards.
    void Dispose() { *this = MatchHairAtlas(model); }
    /// `start`: milliseconds of `Now` before the build.
    void LogBuild(double start) const;
    static double Now();

    std::shared_ptr<rt::Material> AtlasMaterial;
    std::shared_ptr<rt::Texture> AtlasTexture;
    Picture SampleSource;   // of slot 0, while it collects
    bool IsCollecting = false;

private:
    bool BuildCompressed(MatchAvatarCompressionMode mode);
    bool WriteCompressedTiles(MatchAvatarCompressionMode mode, rt::RenderTarget& tile, bool gpuCopy);
    void BuildOriginal();

    static constexpr int Columns = 8, TileSize = 256, AstcTileSize = 252;
    std::shared_ptr<const rt::Material> model;
    std::vector<Draw> draws;
    std::vector<Look> slots;
    bool rebuild = false, capacityReported = false;
    double drawTime = 0, encodeTime = 0, copyTime = 0;   // ms
};

}   // namespace RuntimeTextureCompression
