/*
 * Draws tinted hair pictures into cells of a shared texture and tells the caller where each cell
 * lies. AllocTexture draws at once into an 8 by 8 grid of its own, filled in order by a counter;
 * TryAllocateMatchTexture hands a drawing callback to a match's atlas instead. Both ways lead to
 * DrawTinted and share its one tint material, whose values persist between draws. ClearCache only
 * resets the counter, and the old cells vanish with the next allocation.
 */
#include "game/avatar/dressing/HairTextureAtlas.h"

#include "game/avatar/dressing/GraphicsUtils.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "runtime/core/Log.h"

HairTextureAtlas::HairTextureAtlas()
    : mApplyHairColor(GraphicsUtils::NewMaterial("Assets/Models/player/Shader/hair_generate.shader")) {
    const auto shared = Common::ResourcesManager::Instance().Load<rt::Material>(
        "Assets/Models/player/Materials/hair_render.mat");
    // A copy, because the atlas picture is written into this material and the loaded asset has to
    // stay as it is.
    if (shared) HairMaterial = std::make_shared<rt::Material>(*shared);
}

void HairTextureAtlas::EnsureLegacyAtlas() {
    if (_hairAtlas) return;
    constexpr int size = cellsInRow * _cellSize;
    _hairAtlas = std::make_unique<rt::RenderTarget>(size, size, rt::RenderTargetOptions{.depth = false});
    if (HairMaterial) HairMaterial->values.SetTexture("_MainTex", _hairAtlas->Picture());
}

HairTextureAtlas::HairAtlas HairTextureAtlas::AllocTexture(rt::Color color, Tint darkColor, Tint specColor,
                                                           float cutoff, const Picture& hair,
                                                           const Picture& secondary) {
    EnsureLegacyAtlas();
    if (_allocCount >= _maxSize) {
        rt::Log::Error("hair size out of usage, forget to clear cache?");
        // The default scale of 1 makes IsCell false, which tells the caller to fall back.
        return {_hairAtlas->Picture()};
    }
    if (_allocCount == 0) _hairAtlas->Clear({0, 0, 0, 0});
    // With 10 cells taken, the next lies in column 2, row 1, and is drawn at 512, 256.
    const auto column = static_cast<float>(_allocCount % cellsInRow),
               row = static_cast<float>(_allocCount / cellsInRow);
    ++_allocCount;
    const GraphicsUtils::Into into(*_hairAtlas);
    DrawTinted({column * _cellSize, row * _cellSize, _cellSize, _cellSize}, color, darkColor, specColor,
               cutoff, hair, secondary);
    constexpr float share = 1.f / cellsInRow;
    // Rows count from the top but uv from the bottom, so column 2, row 1 gets scale 0.125 and
    // offset 0.25, 0.75.
    return {_hairAtlas->Picture(), {share, share}, {column * share, 1 - (row + 1) * share}};
}

std::unique_ptr<RuntimeTextureCompression::MatchHairAtlas> HairTextureAtlas::CreateMatchAtlas() const {
    return std::make_unique<RuntimeTextureCompression::MatchHairAtlas>(HairMaterial);
}

std::optional<rt::Rect> HairTextureAtlas::TryAllocateMatchTexture(
    RuntimeTextureCompression::MatchHairAtlas& atlas, rt::Color color, Tint darkColor, Tint specColor,
    float cutoff, const Picture& hair, const Picture& secondary) {
    // By their paths: a replay finds its slots after the pictures were unloaded.
    const RuntimeTextureCompression::MatchHairAtlas::Look look{
        hair->Name(), secondary ? secondary->Name() : "", color, darkColor, specColor, cutoff};
    if (const auto known = atlas.TryGetSlot(look)) return known;
    // The callback holds copies of both picture pointers, as it may run after this method has
    // returned.
    return atlas.TryReserveSlot(look, hair, [=, this](const rt::Rect& place) {
        DrawMatchTexture(darkColor, specColor, hair, secondary, place, color, cutoff);
    });
}

void HairTextureAtlas::DrawMatchTexture(Tint darkColor, Tint specColor, const Picture& hair,
                                        const Picture& secondary, const rt::Rect& place, rt::Color color,
                                        float cutoff) {
    // Absent colours are filled in here, because a slot drawn later would otherwise take over
    // those of whichever hair was drawn before it.
    DrawTinted(place, color, darkColor.value_or(rt::Color{}), specColor.value_or(rt::Color{}), cutoff, hair,
               secondary);
}

void HairTextureAtlas::DrawTinted(const rt::Rect& place, rt::Color color, Tint darkColor, Tint specColor,
                                  float cutoff, const Picture& hair, const Picture& secondary) {
    if (!mApplyHairColor) return;
    rt::ShaderValues& values = mApplyHairColor->values;
    values.SetColor("_Color", color);
    if (darkColor) values.SetColor("_DarkColor", *darkColor);
    if (specColor) values.SetColor("_SpecColor", *specColor);
    values.SetNumber("_AlphaCutoff", cutoff);
    GraphicsUtils::DrawTexture(place, hair, mApplyHairColor.get());
    if (secondary) GraphicsUtils::DrawTexture(place, secondary);
}

void HairTextureAtlas::ReleaseMatchDrawSource() {
    // DrawTexture leaves the texture in a material it was given, so the last hair stays referenced
    // until this call.
    if (mApplyHairColor) mApplyHairColor->values.Remove("_MainTex");
}

bool HairTextureAtlas::UsesLegacyAtlas(const rt::Material* material) const {
    return material && _hairAtlas && material->values.GetTexture("_MainTex") == _hairAtlas->Picture();
}

void HairTextureAtlas::ReleaseUnusedLegacyAtlas() {
    if (!_hairAtlas) return;
    // Renderers hold the material, other materials the picture; the target and `HairMaterial` are ours.
    if (HairMaterial.use_count() > 1 || _hairAtlas->Picture().use_count() > 2) return;
    if (HairMaterial) HairMaterial->values.Remove("_MainTex");
    _hairAtlas.reset();
    // The next AllocTexture builds a new target, and a count of 0 makes it clear that one before
    // drawing.
    ClearCache();
}
