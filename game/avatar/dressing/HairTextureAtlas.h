#pragma once

#include <memory>
#include <optional>

#include "game/avatar/hair/MatchHairAtlas.h"
#include "game/foundation/Singleton.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/shading/Material.h"

/// Tints the hair of a match into the 64 cells of one picture, so that all heads share one material.
/// Cells are never freed one by one: the match clears it just before it dresses everybody anew.
class HairTextureAtlas : public Common::Singleton<HairTextureAtlas> {
public:
    using Picture = std::shared_ptr<const rt::Texture>;
    using Tint = std::optional<rt::Color>;

    /// One cell: a hair's own uv becomes offset + scale x uv.
    struct HairAtlas {
        Picture texture;
        rt::Vec2 scale{1, 1}, offset;

        /// False when the atlas was full and nothing was drawn.
        bool IsCell() const { return scale.x < 1; }
    };

    HairTextureAtlas();

    /// A dark or specular colour that is absent stays as it was for the hair before. `secondary` is laid over
    /// it untinted.
    HairAtlas AllocTexture(rt::Color color, Tint darkColor, Tint specColor, float cutoff, const Picture& hair,
                           const Picture& secondary);

    std::unique_ptr<RuntimeTextureCompression::MatchHairAtlas> CreateMatchAtlas() const;
    /// Finds or reserves the slot of this look in a match's atlas, which draws it later.
    std::optional<rt::Rect> TryAllocateMatchTexture(RuntimeTextureCompression::MatchHairAtlas& atlas,
                                                    rt::Color color, Tint darkColor, Tint specColor,
                                                    float cutoff, const Picture& hair,
                                                    const Picture& secondary);
    /// One hair into the active target, for an atlas that draws its slots later. Absent colours are white.
    void DrawMatchTexture(Tint darkColor, Tint specColor, const Picture& hair, const Picture& secondary,
                          const rt::Rect& place, rt::Color color, float cutoff);
    void ReleaseMatchDrawSource();

    void EnsureLegacyAtlas();
    bool UsesLegacyAtlas(const rt::Material* material) const;
    /// Frees the picture unless a renderer, shown or not, or another material still reads it.
    void ReleaseUnusedLegacyAtlas();
    void ClearCache() { _allocCount = 0; }

    std::shared_ptr<rt::Material> HairMaterial;

private:
    void DrawTinted(const rt::Rect& place, rt::Color color, Tint darkColor, Tint specColor, float cutoff,
                    const Picture& hair, const Picture& secondary);

    static constexpr int _maxSize = 64, _cellSize = 256, cellsInRow = 8;
    std::unique_ptr<rt::RenderTarget> _hairAtlas;
    int _allocCount = 0;
    std::shared_ptr<rt::Material> mApplyHairColor;
};
