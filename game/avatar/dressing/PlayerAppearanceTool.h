#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "game/avatar/dressing/RenderTextToTexture.h"
#include "game/gamedata/looks/PlayerAppearancePathInfo.h"
#include "game/gamedata/looks/PlayerKitPathInfo.h"
#include "runtime/draw/Renderer.h"

class PlayerRenderers;

/// Dresses a player model from a kit and an appearance: composes his one texture, swaps hair, beard and
/// glasses, shapes body and head and decides which of his renderers are seen. `player` is always the object
/// that carries his `PlayerRenderers`, or one above it.
class PlayerAppearanceTool {
public:
    using Picture = std::shared_ptr<rt::Texture>;
    /// Path, and whether to keep it beyond the loading of a match. None = `TexturePool`.
    using TextureLoader = std::function<Picture(const std::string& path, bool keep)>;

    /// Weights of the body's blend shapes 0 and 1.
    struct BodyMorphParameter {
        int strong = 0, thin = 0;
        static BodyMorphParameter CreateFromBody(BodyType body);
    };

    /// Makes the shared text renderer, once.
    static void Init();
    /// Adds one where there is none.
    static PlayerRenderers& GetPlayerRenders(rt::Object& player);

    // Dressing. Set `PlayerRenderers::female` first.

    /// `inMatch`: plain hair in the shared atlas, gloves only painted, a smaller texture on weak devices.
    static void ApplyAllInfo(rt::Object& player, const PlayerKitPathInfo& kit,
                             const PlayerAppearancePathInfo& appearance, bool inMatch,
                             const TextureLoader& loader, bool withGlove, bool useMatchCompression);
    /// The same for a model whose head is an object of its own.
    static void ApplyAllInfo(rt::Object* head, rt::Object& player, const PlayerKitPathInfo& kit,
                             PlayerAppearancePathInfo appearance, bool inMatch, const TextureLoader& loader,
                             bool withGlove, bool useMatchCompression);
    /// Of those whose name contains "uniform" or "skin".
    static void ChangeBody(std::span<rt::Renderer* const> renderers, std::optional<BodyType> body);
    static void ChangeHead(rt::Object* head, const HeadMeshParam& shape);
    /// Of the renderers whose name contains one of the names; of all without names.
    static void ChangePlayerTexture(rt::Object* player, const Picture& texture,
                                    std::span<const std::string> names = {});
    static void ChangePlayerTexture(std::span<rt::Renderer* const> renderers, const Picture& texture,
                                    std::span<const std::string> names = {});

    static void ShowVest(rt::Object& player, rt::Color color);
    static void DisableVest(rt::Object& player);
    static void ShowCaptainFlag(rt::Object& player);
    static void DisableCaptainFlag(rt::Object& player);
    static void ShowRefereeFlag(rt::Object& player, bool closed);
    static void DisableRefereeFlag(rt::Object& player);

    // Composed textures. They are counted handles: the caches forget them, their last user frees them.

    /// The kit on the left half, skin, boots, gloves and face on the right. With one record alone, any
    /// texture that already holds that half will do.
    static Picture GetUniformSkinTex(const PlayerKitPathInfo* kit, const PlayerAppearancePathInfo* appearance,
                                     bool HD, const TextureLoader& loader = {},
                                     bool useMatchCompression = false);
    /// The hero's name and number in that team's colours. Type 1: wide banner, 3: flag, else square banner.
    static Picture CombineNameNumberTexture(int avatarId, int type, const TextureLoader& loader = {});
    /// With the outline on. None before `Init`.
    static Picture RenderTextToTexture(std::string_view text, ::RenderTextToTexture::Parameter parameter);

    static rt::TargetFormat BestRenderTextureFormat();
    static void ClearTexCache();
    static void ForgetTexture(const rt::Texture* texture);
    static void ReleaseCompositionSources();
    static void ClearAssets();

private:
    static Picture VestTexture(rt::Color color);
};
