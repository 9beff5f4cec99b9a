// Composing the players' textures, and the caches that keep them. Places are pixels from the top left; the
// meshes that contentc builds are laid out on them.

#include <algorithm>
#include <array>
#include <filesystem>
#include <map>
#include <tuple>
#include <utility>

#include "game/avatar/compression/MatchAvatarCompression.h"
#include "game/avatar/dressing/GraphicsUtils.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/dressing/StillSheets.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/kits/TexturePool.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/Inks.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/PixelDrawing.h"
#include "runtime/scene/Template.h"
#include "runtime/ui/Sprite.h"

namespace {

using Picture = PlayerAppearanceTool::Picture;
using rt::Rect;
using RuntimeTextureCompression::MatchAvatarCompression;

// Shader of the material that multiplies a tint into a picture. Where that material cannot be
// made, `Composer::Draw` prints the picture in its own colours.
constexpr const char* tintShader = "Particles/Alpha Blended";
// The limit is inclusive: a device with exactly 3072 MB still counts as weak and gets the smaller
// sheets.
constexpr int mostMemoryOfWeakDevices = 3072;   // MB

// State shared by all the functions below. Finished textures are found in `TexCache`; `garments`
// and `skins` are half-finished layers that `Compose` copies from, so dropping them costs a redraw
// but leaves finished textures as they are.
struct ComposedTextures {
    struct Combined {
        // Empty where the texture was composed without that record. `FindCombined` relies on this
        // to tell a half-dressed sheet from a full one.
        std::optional<int32_t> kit, appearance;   // their hashes
        Picture texture;
    };

    const int SystemMemory = rt::Profile::Current().memoryMB;
    rt::Ref<RenderTextToTexture> renderTextToTexture;
    // Searched from the front, since a request may know one of the two hashes and accept whatever
    // stands for the other.
    std::vector<Combined> TexCache;
    /// What many men have in common is drawn once and copied: by shape, and garments or skin.
    std::map<std::tuple<rt::TargetShape, int32_t, int32_t, int32_t>, std::unique_ptr<rt::RenderTarget>>
        garments;
    // The second part of the key is the skin's path, or an empty string for a man without an
    // appearance.
    std::map<std::pair<rt::TargetShape, std::string>, std::unique_ptr<rt::RenderTarget>> skins;
    std::map<std::pair<std::string, bool>, Picture> NameTexCache;   // light or dark
    // By avatar, hero's name and banner type.
    std::map<std::tuple<int, std::string, int>, Picture> NameNumberTexCache;
    std::map<std::array<float, 4>, Picture> VestTexCache;
    StillSheets* still = nullptr;   // while it collects
};
rt::Static<ComposedTextures> composed;

// The texture must be there; callers test it first.
rt::Vec2 SizeOf(const Picture& texture) {
    return {static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
}

Rect Centred(rt::Vec2 center, rt::Vec2 size) {
    return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
}

bool PathHas(const std::string& path, std::string_view part) {
    return path.find(part) != std::string::npos;
}

/// Shirts that already carry their colours.
bool IsPresetJersey(const std::string& path) {
    // Numbers 36 to 42 are looked for anywhere in the path, so folder and file ending do not
    // matter.
    for (int pattern = 36; pattern <= 42; ++pattern)
        if (PathHas(path, rt::Format("jersey_up_white{0}", pattern))) return true;
    return false;
}

/// All have one format, so that one is copied into another as plain memory.
rt::TargetShape SheetShape(int width, int height) {
    // The shape is also part of the key in `garments` and `skins`. Changing an option here or at a
    // caller therefore leads to layers of their own instead of a copy between unlike targets.
    return {width,
            height,
            {.depth = false,
             .mips = true,
             .format = PlayerAppearanceTool::BestRenderTextureFormat(),
             .blendsMips = false}};
}

std::unique_ptr<rt::RenderTarget> NewSheet(int width, int height) {
    return std::make_unique<rt::RenderTarget>(SheetShape(width, height));
}

/// Light letters stand beside light digits.
bool AreLight(const std::vector<std::string>& digits) {
    // The first digit speaks for the whole number. Without digits the answer is dark.
    return !digits.empty() && PathHas(digits[0], "white");
}

/// How name and number are printed on a garment.
struct Lettering {
    bool isLight = false;
    bool isEdged = false;             // in the other tone
    std::optional<rt::Color> field;   // plain cloth behind them
};

/// The wanted tone, if it can be read on every ink that lies behind the letters, else the other one. Where a
/// pattern leaves neither, they stand on a plain field of its first ink.
Lettering ReadableLettering(const Cloth& cloth, bool wantsLight) {
    // The ratio is that of the two luminances, each raised by 0.05 so that black does not divide
    // by zero. Letters of luminance 1 on an ink of 0.5 give 1.05 / 0.55, about 1.9, and fail;
    // letters of luminance 0 give 0.55 / 0.05 = 11 and pass.
    constexpr float readable = 3;   // so many times lighter or darker
    // Without a first ink there is nothing to measure against, so the wanted tone stands.
    if (!cloth.MainColor) return {wantsLight};
    const auto contrast = [](bool isLight, rt::Color ink) {
        const float letters = inks::Luminance((isLight ? inks::Chalk : inks::Night).color) + 0.05f,
                    behind = inks::Luminance(ink) + 0.05f;
        // Larger over smaller, so the ratio is at least 1 whichever of the two is lighter.
        return std::max(letters, behind) / std::min(letters, behind);
    };
    // The second ink of hems, cuffs and sleeves is not on the back.
    const bool isPattern = cloth.AuxilColor && *cloth.AuxilColor != *cloth.MainColor &&
                           PathHas(cloth.ClothPath, "jersey_up_white") &&
                           !PathHas(cloth.ClothPath, "jersey_up_white.") &&
                           !PathHas(cloth.ClothPath, "jersey_up_white10.");
    // On a cloth without a pattern both names hold the same ink, and the test below reduces to one
    // contrast.
    const rt::Color first = *cloth.MainColor, second = isPattern ? *cloth.AuxilColor : first;
    // The wanted tone is tried first and wins even if the other would stand out more. The worse of
    // the two inks decides, because letters on a pattern cross both. A pattern also brings the
    // edge in the other tone.
    for (const bool isLight : {wantsLight, !wantsLight})
        if (std::min(contrast(isLight, first), contrast(isLight, second)) >= readable)
            return {isLight, isPattern};
    // Neither tone passed. The field hides the pattern, so the first ink alone decides the tone
    // and no edge is needed.
    return {contrast(true, first) > contrast(false, first), false, first};
}

/// The same digits in another tone: "white2/7.png" from "black_outline2/7.png".
std::vector<std::string> InTone(std::vector<std::string> digits, const Lettering& lettering) {
    constexpr std::string_view folder = TeamAvatarHelper::coatNumberFolder;
    for (std::string& path : digits) {
        // Numbers from another folder do not follow this naming and keep their path.
        if (!path.starts_with(folder)) continue;
        // Skips the tone and its underscores up to the first other character, usually the style's
        // number. From "white2/7.png" the rest is "2/7.png", and dark, edged lettering makes it
        // "black_outline2/7.png". If nothing follows, the position is past the end, and the `min`
        // below turns that into an empty rest.
        const size_t style = path.find_first_not_of("abcdefghijklmnopqrstuvwxyz_", folder.size());
        path = rt::Format("{0}{1}{2}{3}", folder, lettering.isLight ? "white" : "black",
                          lettering.isEdged ? "_outline" : "", path.substr(std::min(style, path.size())));
    }
    return digits;
}

// The outline takes the opposite tone of the letters. Before `Init` the result is null.
Picture RenderName(const std::string& name, bool isLight, int fontSize) {
    const rt::Color white{1, 1, 1}, black{0, 0, 0};
    return PlayerAppearanceTool::RenderTextToTexture(name, {.TextColor = isLight ? white : black,
                                                            .fontSize = fontSize,
                                                            .OutlineColor = isLight ? black : white});
}

/// Draws the layers into the active target. What does not load is left out; the loader has told.
class Composer {
public:
    // An empty loader falls back to the shared pool, so callers may pass none. The test reads the
    // parameter, which hides the member of the same name.
    explicit Composer(const PlayerAppearanceTool::TextureLoader& loader)
        : loader(loader ? loader : TexturePool::Loader) {}
    // Gives back the composing materials on each way out, so a Composer has to live until its last
    // draw is done.
    ~Composer() { MatchAvatarCompression::ReleaseCompositionMaterials(); }

    /// The lowest layers: a whole sheet with the skin, and a left half with shirt, socks and shorts. Where a
    /// picture is missing they show a man in grey.
    const rt::RenderTarget& SkinSheet(const PlayerAppearancePathInfo* look, rt::TargetShape shape);
    const rt::RenderTarget& GarmentSheet(const PlayerKitPathInfo& kit, rt::TargetShape shape);
    /// What lies on them.
    void CombinekitTexture(const PlayerKitPathInfo& kit);   // sic
    void CombineSkinShoe(const PlayerAppearancePathInfo& look);

    // An empty path means that the man has no such layer, and gives null without asking the
    // loader. The pictures are asked for without `keep`, as they are needed just while composing.
    Picture Load(const std::string& path) const { return path.empty() ? nullptr : loader(path, false); }
    void Draw(const Rect& place, const Picture& texture, std::optional<rt::Color> color = {},
              const Rect& source = {0, 0, 1, 1});
    /// One or two digits round `centerX`. False when there are none, or more than two.
    bool DrawDigits(const std::vector<std::string>& digits, float centerX, float top, rt::Vec2 size,
                    std::optional<rt::Color> color);
    void DrawName(const Picture& name, const Rect& place);

private:
    void RenderColor1Color2(const Cloth& cloth, const Picture& mask, const std::string& basePath,
                            const Rect& place);
    void DrawNumbers(const PlayerKitPathInfo& kit, const Lettering& lettering);
    void DrawLogos(const PlayerKitPathInfo& kit);
    void DrawLogo(rt::Vec2 center, const std::string& path, float scale, std::optional<rt::Color> color = {},
                  bool isTurned = false);
    void DrawBackName(const PlayerKitPathInfo& kit, const Lettering& lettering);

    const PlayerAppearanceTool::TextureLoader loader;
    const std::shared_ptr<rt::Material> tint = MatchAvatarCompression::CreateCompositionMaterial(tintShader);
};

void Composer::Draw(const Rect& place, const Picture& texture, std::optional<rt::Color> color,
                    const Rect& source) {
    if (!texture) return;
    // The one tint material serves all tinted draws, so its colour is set anew before each; a draw
    // without a colour does not use it.
    if (color && tint) tint->values.SetColor("_TintColor", *color);
    GraphicsUtils::DrawTexture(place, texture, source, color ? tint.get() : nullptr);
}

void Composer::RenderColor1Color2(const Cloth& cloth, const Picture& mask, const std::string& basePath,
                                  const Rect& place) {
    // Shirts with colours of their own, and cloth without any ink, are printed as they are.
    // Otherwise the loaded picture is just a mask that tells the shader where the inks go.
    if (IsPresetJersey(cloth.ClothPath) || (!cloth.MainColor && !cloth.AuxilColor)) return Draw(place, mask);
    const auto material = MatchAvatarCompression::CreateCompositionMaterial("Pz/ApplyColor1Color2");
    const Picture base = Load(basePath);
    // Without the shader the mask is not drawn in place of the cloth; the sheet keeps its plain
    // ground there.
    if (!material) return;
    // A missing ink is passed as fully transparent black, so the shader gets both values even when
    // the cloth has one.
    material->values.SetColor("_Color1", cloth.MainColor.value_or(rt::Color{0, 0, 0, 0}));
    material->values.SetColor("_Color2", cloth.AuxilColor.value_or(rt::Color{0, 0, 0, 0}));
    material->values.SetTexture("_AlphaTex", mask);
    // Plain white stands in for a base cloth that did not load, so the inks still show.
    GraphicsUtils::DrawTexture(place, base ? base : rt::Texture::White(), material.get());
}

const rt::RenderTarget& Composer::SkinSheet(const PlayerAppearancePathInfo* look, rt::TargetShape shape) {
    // The reference is to the slot in the map, so filling it below also stores the sheet. A skin
    // that fails to load leaves the plain sheet in the cache, and it is not tried again until the
    // cache is emptied.
    auto& sheet = composed->skins[{shape, look ? look->SkinPath : ""}];
    if (sheet) return *sheet;
    sheet = std::make_unique<rt::RenderTarget>(shape);
    sheet->Clear(inks::Skins[1].color);
    if (!look) return *sheet;
    const Picture skin = Load(look->SkinPath);
    if (!skin) rt::Log::Error("cant load skin at path:{0}", look->SkinPath);
    const GraphicsUtils::Into into(*sheet);
    // Puts x = 0 in the middle of the sheet: a place at {0, 0, 512, 512} fills the right half,
    // whatever the target's real size in pixels.
    GraphicsUtils::LoadPixelMatrix(-512, 512, 512, 0);
    Draw({0, 0, 512, 512}, skin);
    return *sheet;
}

const rt::RenderTarget& Composer::GarmentSheet(const PlayerKitPathInfo& kit, rt::TargetShape shape) {
    // Garments fill just the left half. For a target of 1024 x 512 the sheet is 512 x 512, and its
    // halved shape goes into the key.
    shape.width /= 2;
    auto& sheet =
        composed->garments[{shape, kit.Coat.GetHashCode(), kit.Sock.GetHashCode(), kit.Shorts.GetHashCode()}];
    if (sheet) return *sheet;
    sheet = std::make_unique<rt::RenderTarget>(shape);
    // The ground is laid first, so garments that do not load leave plain cloth instead of
    // undefined pixels.
    sheet->Clear(inks::Stone.color);
    const GraphicsUtils::Into into(*sheet);
    GraphicsUtils::LoadPixelMatrix(0, 512, 512, 0);
    // The socks are placed by the shirt's width, flush with its right edge: a shirt 512 wide and
    // socks 128 wide put them at x = 384. Without a shirt they are therefore not drawn either.
    if (const Picture shirt = Load(kit.Coat.ClothPath)) {
        RenderColor1Color2(kit.Coat, shirt, PlayerKitPathInfo::CoatBasePath(), {0, 0, 512, 512});
        if (const Picture sock = Load(kit.Sock.ClothPath))
            RenderColor1Color2(kit.Sock, sock, PlayerKitPathInfo::SockBasePath(),
                               {SizeOf(shirt).x - SizeOf(sock).x, 29, SizeOf(sock).x, SizeOf(sock).y});
    }
    // Drawn after shirt and socks, so the shorts cover what they overlap.
    if (const Picture shorts = Load(kit.Shorts.ClothPath))
        RenderColor1Color2(kit.Shorts, shorts, PlayerKitPathInfo::ShortsBasePath(),
                           {0, 203, SizeOf(shorts).x, SizeOf(shorts).y});
    return *sheet;
}

// Prints from the bottom up: field, numbers, logos, name. The tone is chosen once from the shirt,
// so that number and name on the back match.
void Composer::CombinekitTexture(const PlayerKitPathInfo& kit) {
    const Lettering lettering = ReadableLettering(kit.Coat, AreLight(kit.CoatNumberPath));
    // The field is needed only if something will stand on it. Both shapes end at y = 142; with a
    // name the field starts at 34 instead of 58, because the name reaches up to about 35.
    if (lettering.field && !(kit.CoatNumberPath.empty() && kit.PlayerName.empty()))
        Draw(kit.PlayerName.empty() ? Rect{43, 58, 90, 84} : Rect{43, 34, 90, 108}, rt::Texture::White(),
             lettering.field);
    DrawNumbers(kit, lettering);
    DrawLogos(kit);
    DrawBackName(kit, lettering);
}

bool Composer::DrawDigits(const std::vector<std::string>& digits, float centerX, float top, rt::Vec2 size,
                          std::optional<rt::Color> color) {
    if (digits.size() > 2) {
        std::string paths;
        for (const std::string& path : digits) paths += path + "\r\n";
        rt::Log::Error("coat number format dont support:{0}", paths);
    }
    // Callers use this answer as proof that there is a first digit.
    if (digits.empty() || digits.size() > 2) return false;
    const auto draw = [&](int digit, float left) {
        Draw({left, top, size.x, size.y}, Load(digits[digit]), color);
    };
    if (digits.size() == 1) {
        draw(0, centerX - size.x / 2);
        return true;
    }
    // The 1 stands at the left edge of its picture and takes little more than half of it.
    const auto advance = [&](int digit) {
        // Only the spacing shrinks; the picture is still drawn at full width, and the next digit
        // is laid over its empty part.
        return digits[digit].ends_with("/1.png") ? size.x * 9 / 16 : size.x;
    };
    // Centres what the eye sees, not the pictures. For 17 at x = 88 and width 40 the advances are
    // 22.5 and 40, so the split is at 79.25; the 1 starts at 56.75 and the 7 ends at 119.25, each
    // 31.25 from the centre.
    const float split = centerX + (advance(0) - advance(1)) / 2;
    draw(0, split - advance(0));
    draw(1, split);
    return true;
}

/// On the back and, small, on the left leg.
void Composer::DrawNumbers(const PlayerKitPathInfo& kit, const Lettering& lettering) {
    // A kit with a number colour of its own has its digits tinted and their paths left alone.
    // Without one, the tone is changed by picking other pictures.
    const auto onBack = kit.CoatNumberColor ? kit.CoatNumberPath : InTone(kit.CoatNumberPath, lettering);
    // Without a valid number on the back there is none on the leg.
    if (!DrawDigits(onBack, 88, 65, {40, 90}, kit.CoatNumberColor)) return;
    // The shorts' own digits count only if there are as many as on the shirt; otherwise the
    // shirt's digits and colour are used for the leg too.
    const bool hasOwn = kit.ShortsNumberPath.size() == kit.CoatNumberPath.size();
    auto digits = hasOwn ? kit.ShortsNumberPath : kit.CoatNumberPath;
    // The tone is judged again, against the shorts, since they may be dark under a light shirt.
    // Only tone and edge are taken from the result; no field is drawn here.
    if (!(hasOwn ? kit.ShortsNumberColor : kit.CoatNumberColor))
        digits = InTone(digits, ReadableLettering(kit.Shorts, AreLight(digits)));
    if (const Picture first = Load(digits[0])) {
        // The first digit's picture sets the size for both: 100 x 200 pixels become 28 x 56.
        const rt::Vec2 size = SizeOf(first) * 0.28f;
        DrawDigits(digits, 307, 305, size, hasOwn ? kit.ShortsNumberColor : kit.CoatNumberColor);
    }
}

void Composer::DrawLogo(rt::Vec2 center, const std::string& path, float scale, std::optional<rt::Color> color,
                        bool isTurned) {
    // A path is read as atlas, slash, sprite name, split at the first slash. An empty path has no
    // slash, so kits without a logo end here.
    const size_t slash = path.find('/');
    if (slash == std::string::npos) return;
    const std::string atlas = path.substr(0, slash), name = path.substr(slash + 1);
    const auto sprite = TexturePool::Instance().LoadSprite(atlas, name);
    if (!sprite || !sprite->IsThere()) return;
    const rt::Vec2 whole{sprite->Area().width, sprite->Area().height};
    // A pivot in the middle, 0.5, cancels the 2, so the sprite is drawn at `scale` times its size:
    // 100 x 100 at 0.8 becomes 80 x 80. National flags are then halved to 40, and other national
    // icons divided by 7.
    rt::Vec2 size = whole * sprite->pivot * (2 * scale);
    if (atlas == "NationIcons") size = size / (name.starts_with("flag_") ? 2.f : 7.f);
    // The plain case draws straight out of the atlas, with the sprite's part of it as source.
    // National icons take this way even where a turn is asked for.
    if (!isTurned || atlas == "NationIcons")
        return Draw(Centred(center, size), sprite->Picture(), color, sprite->Uv());

    // The turning material is given a whole texture, so the sprite is first copied out of its
    // atlas; otherwise its neighbours would be turned along with it.
    rt::RenderTarget alone(static_cast<int>(whole.x), static_cast<int>(whole.y), {.depth = false});
    rt::PixelDrawing(alone).Add(*sprite->Picture(), {0, 0, whole.x, whole.y}, sprite->Uv());
    const auto turn =
        MatchAvatarCompression::CreateCompositionMaterial("Assets/Models/player/Shader/RotateTexture.shader");
    if (turn) turn->values.SetNumber("_RAngle", 270);
    // A quarter turn swaps width and height, so the place is swapped as well. Without the shader
    // the sprite is drawn upright in its normal proportions.
    GraphicsUtils::DrawTexture(Centred(center, turn ? rt::Vec2{size.y, size.x} : size), alone.Picture(),
                               turn.get());
}

void Composer::DrawLogos(const PlayerKitPathInfo& kit) {
    // The places belong to the garment half and to its 512 x 512 layout, so they hold for each
    // target size.
    DrawLogo({292, 70}, kit.FlagPath, 0.8f);
    DrawLogo({209, 331}, kit.FlagPath, 0.8f);
    DrawLogo({88, 170}, kit.KitFrontBackLogoPath, 0.5f);
    // Variant 2 shows a fixed sponsor, other positive variants the kit's own logo. In either case
    // a kit without a logo of its own gets none on the front.
    if (const int front = PZ::ABTest::JerseyFrontLogo(); front > 0 && !kit.KitFrontBackLogoPath.empty())
        DrawLogo({265, 105}, front == 2 ? "AdLogo/sponsor_front" : kit.KitFrontBackLogoPath, 0.5f);
    if (PZ::ABTest::JerseySleevesLogo() == 1) {
        // The two sleeves lie differently on the sheet, so one of the logos has to be turned.
        DrawLogo({50, 435}, kit.ShoulderLogoPath, 0.25f, {}, true);
        DrawLogo({430, 335}, kit.ShoulderLogoPath, 0.25f);
    }
    DrawLogo({417, 85}, kit.SockLogoPath, 0.28f, kit.SockLogoColor);
    DrawLogo({455, 85}, kit.SockLogoPath, 0.28f, kit.SockLogoColor);
    DrawLogo({233, 70}, kit.ChestLogoPath, 0.36f, kit.ChestLogoColor);
}

void Composer::DrawName(const Picture& name, const Rect& place) {
    rt::Log::Info("name rect: ({0}, {1}, {2}, {3})", place.x, place.y, place.width, place.height);
    Draw(place, name);
}

void Composer::DrawBackName(const PlayerKitPathInfo& kit, const Lettering& lettering) {
    // Tested before the name, so a missing `Init` is reported for nameless kits too.
    if (!composed->renderTextToTexture) return rt::Log::Error("you need call init when game start");
    if (kit.PlayerName.empty()) return;
    // The reference fills the cache slot directly. The tone is part of the key, as the same name
    // may be needed light on one shirt and dark on another.
    Picture& name = composed->NameTexCache[{kit.PlayerName, lettering.isLight}];
    if (!name) name = RenderName(kit.PlayerName, lettering.isLight, 25);
    const float between = lettering.field ? 80 : 100;   // the field's edges, or the shoulders
    const rt::Vec2 size = SizeOf(name);
    // The tighter of width and height decides, and proportions are kept. A picture of 200 x 50
    // between the shoulders is scaled by min(0.5, 0.6) to 100 x 25; on a field, by min(0.4, 0.6)
    // to 80 x 20. Small names are enlarged by the same rule.
    DrawName(name, Centred({85, 50}, size * std::min(between / size.x, 30 / size.y)));
}

void Composer::CombineSkinShoe(const PlayerAppearancePathInfo& look) {
    constexpr std::array<rt::Color, 3> bandageColors{{{1, 1, 1}, {1, 0, 0}, {0, 0, 1}}};
    // Picked anew for each composition. The finished texture keeps its colour, but the same look
    // composed again may get another.
    const rt::Color bandage = rt::Random::ForLooks().Pick(bandageColors);
    if (const Picture shoe = Load(look.ShoePath)) {
        // Shoes flagged `UV2` are stretched to a fixed area; others keep the size of their
        // picture.
        const rt::Vec2 size = look.UV2 ? rt::Vec2{128, 220} : SizeOf(shoe);
        Draw({0, 128, size.x, size.y}, shoe,
             PathHas(look.ShoePath, "bengdai_mask") ? std::optional(bandage) : std::nullopt);
    }
    if (const Picture glove = Load(look.GlovePath)) {
        const rt::Vec2 size = SizeOf(glove);
        // A glove picture of full size is laid out like the whole skin half and covers it; a
        // smaller one holds just the glove and goes to its own place. Being drawn before the
        // faces, it cannot hide them.
        Draw(size == rt::Vec2{512, 512} ? Rect{0, 0, 512, 512} : Rect{128, 128, size.x, size.y}, glove);
    }
    for (const std::string& path : look.FaceTexturePaths) {
        // Compares the bare file name, without folder and ending. A beard that exists as a mesh
        // must not be painted on the skin as well.
        if (PlayerRenderers::HasMeshBeards(std::filesystem::path(path).stem().native()))
            continue;   // hangs on him
        // A picture 256 wide starts at x = 256 and so ends at the right edge. Only beards are
        // tinted, with the colour of the look.
        if (const Picture face = Load(path))
            Draw({512 - SizeOf(face).x, 0, 256, 328}, face,
                 PathHas(path, "beard") ? std::optional(look.BeardColor) : std::nullopt);
    }
}

/// Covers all of the target.
void Compose(rt::RenderTarget& target, const PlayerKitPathInfo* kit,
             const PlayerAppearancePathInfo* appearance, const PlayerAppearanceTool::TextureLoader& loader) {
    Composer composer(loader);
    // The order matters: the skin sheet covers the whole target, then the garments replace its
    // left half. Both are drawn in targets of their own, so this happens before `target` is made
    // active.
    composer.SkinSheet(appearance, target.Shape()).CopyTo(target);
    // Without a kit an empty one stands in, which yields the plain left half.
    composer.GarmentSheet(kit ? *kit : PlayerKitPathInfo(), target.Shape()).CopyTo(target);
    const GraphicsUtils::Into into(target);
    GraphicsUtils::LoadPixelMatrix(0, 1024, 512, 0);
    if (kit) composer.CombinekitTexture(*kit);
    // Moves the origin to the middle of the sheet, so that skin places count from the left edge of
    // the right half: x = 128 here is x = 640 on the sheet.
    GraphicsUtils::LoadPixelMatrix(-512, 512, 512, 0);
    if (appearance) composer.CombineSkinShoe(*appearance);
    // Has to come after the last layer, or the smaller levels would show an unfinished man.
    target.UpdateMips();
}

Picture FindCombined(std::optional<int32_t> kit, std::optional<int32_t> appearance) {
    // An exact match goes first, with absent records compared as well, so a texture made for just
    // this request is preferred.
    for (const auto& entry : composed->TexCache)
        if (entry.kit == kit && entry.appearance == appearance) return entry.texture;
    // With both records given, a half match would show a wrong kit or face, so nothing is found.
    // With one, the other half is of no interest: kit 5 alone accepts an entry of kit 5 and
    // appearance 9.
    if (kit.has_value() == appearance.has_value()) return nullptr;
    for (const auto& entry : composed->TexCache)
        if (kit ? entry.kit == kit : entry.appearance == appearance) return entry.texture;
    return nullptr;
}

}   // namespace

// While `dress` runs, `GetUniformSkinTex` hands out unpainted sheets and queues the painting here.
// The former collector comes back at the end, even after an exception, so calls may be nested.
void StillSheets::Collect(const std::function<void()>& dress) {
    struct Turn {
        StillSheets* before;
        ~Turn() { composed->still = before; }
    } const turn{std::exchange(composed->still, this)};
    dress();
}

bool StillSheets::PaintNext() {
    // A count of 1 means that only the sheet itself still holds its picture. Nobody shows it any
    // more, so painting it would be wasted.
    std::erase_if(blanks, [](const Blank& blank) { return blank.sheet->Picture().use_count() == 1; });
    if (blanks.empty()) return false;
    // Taken out of the queue before painting, so the queue is in order whatever `paint` does. One
    // sheet per call lets the caller spread the work; false tells that nothing is left.
    const Blank blank = std::move(blanks.front());
    blanks.pop_front();
    blank.paint(*blank.sheet);
    return true;
}

void PlayerAppearanceTool::Init() {
    if (composed->renderTextToTexture) return;
    const auto tree =
        Common::ResourcesManager::Instance().LoadPrefab("Assets/GameData/GameItem/GenerateTextTexture");
    // Nothing is stored on failure, so a later call tries again.
    if (!tree) return;
    rt::Object& made = tree->Copy();
    made.Persist();
    composed->renderTextToTexture = made.GetBelow<::RenderTextToTexture>();
}

Picture PlayerAppearanceTool::RenderTextToTexture(std::string_view text,
                                                  ::RenderTextToTexture::Parameter parameter) {
    // Set on the copy, so the caller's own choice is overruled without changing his record.
    parameter.EnableOutLine = true;
    return composed->renderTextToTexture ? composed->renderTextToTexture->GetATexture(text, &parameter)
                                         : nullptr;
}

Picture PlayerAppearanceTool::GetUniformSkinTex(const PlayerKitPathInfo* kit,
                                                const PlayerAppearancePathInfo* appearance, bool HD,
                                                const TextureLoader& loader, bool useMatchCompression) {
    if (!kit && !appearance) rt::Log::Error("GetUniformSkinTex all parameter is null");
    const auto kitKey = kit ? std::optional(kit->GetHashCode()) : std::nullopt;
    const auto appearanceKey = appearance ? std::optional(appearance->GetHashCode()) : std::nullopt;
    // Neither `HD` nor compression is part of the key: a texture already composed serves requests
    // of either kind until it is forgotten.
    if (Picture known = FindCombined(kitKey, appearanceKey)) return known;

    // Needs both records; a request with one is composed at once even while collecting.
    if (StillSheets* still = composed->still; still && kit && appearance) {
        rt::TargetShape shape = still->areSmall ? SheetShape(512, 256) : SheetShape(1024, 512);
        // Besides saving memory, this gives still pictures skin layers of their own, which
        // `ReleaseCompositionSources` recognises by the missing mips.
        shape.options.mips = false;
        const auto sheet = std::make_shared<rt::RenderTarget>(shape);
        // Kit, look and loader are copied into the task, because it runs after this call, when the
        // caller's records may be gone. The sheet does not enter `TexCache`, as it is still blank.
        still->blanks.push_back({sheet, [kit = *kit, look = *appearance, loader](rt::RenderTarget& blank) {
                                     Compose(blank, &kit, &look, loader);
                                 }});
        return sheet->Picture();
    }

    const bool isWeak = composed->SystemMemory <= mostMemoryOfWeakDevices;
    const bool hasCloseUps = kit && !kit->PlayerName.empty();   // the hero: his crest stays sharp
    // Half the width of the sheet. A weak device gets 512 x 256, or 1024 x 512 with `HD`, named
    // kit or not; a stronger one gets 1024 x 512, or 2048 x 1024 for a kit with a name.
    const int height = isWeak ? (HD ? 512 : 256) : hasCloseUps ? 1024 : 512;
    const bool compress = useMatchCompression && MatchAvatarCompression::IsCompressionEnabled();
    // Compression works from a borrowed sheet of fixed size, whatever height was chosen above.
    const auto target = compress ? MatchAvatarCompression::AcquireCompositionTarget(SheetShape(1024, 512))
                                 : NewSheet(2 * height, height);
    Compose(*target, kit, appearance, loader);
    const Picture result = compress ? MatchAvatarCompression::Compress(target->Picture()) : target->Picture();
    MatchAvatarCompression::FinishComposition(*target, result);
    // The compressor gave back its input. On a weak device without `HD` that sheet is 512 high
    // where 256 is wanted, so the man is composed again without compression. That second call
    // makes its target exactly `height` high and so cannot come here again.
    if (result == target->Picture() && target->Height() > height)   // too large for this device as it is
        return GetUniformSkinTex(kit, appearance, HD, loader, false);
    composed->TexCache.push_back({kitKey, appearanceKey, result});
    return result;
}

Picture PlayerAppearanceTool::CombineNameNumberTexture(int avatarId, int type, const TextureLoader& loader) {
    const std::string name = HeroAvatarConfig::PlayingHeroName();
    Picture& known = composed->NameNumberTexCache[{avatarId, name, type}];
    if (known) return known;

    struct Layout {
        int width, height;
        rt::Vec2 digitSize;
        float numberX, numberTop;
        rt::Vec2 nameCenter, nameBox;
    };
    // Each layout keeps its parts inside the picture. In the wide banner the digits reach from y =
    // 10 to 118 of 128, and the name's box from x = 130 to 510 of 512.
    const Layout layout = type == 1   ? Layout{512, 128, {48, 108}, 70, 10, {320, 64}, {380, 120}}
                          : type == 3 ? Layout{128, 256, {57, 129}, 64, 100, {64, 50}, {120, 60}}
                                      : Layout{256, 256, {48, 108}, 128, 100, {128, 50}, {170, 60}};
    const auto digits = TeamAvatarHelper::NumberPaths(
        TeamAvatarHelper::GetApproximateNumberColor(avatarId).first,
        std::max(PZ::GameDataEffective::Now().GetMyCoatNumber(), 1));   // -1: none chosen yet
    // With alpha on every device: it is laid over the banner's cloth.
    rt::RenderTarget target(layout.width, layout.height, {.depth = false});
    const GraphicsUtils::Into into(target);
    Composer composer(loader);
    composer.DrawDigits(digits, layout.numberX, layout.numberTop, layout.digitSize, {});
    // Before `Init` there are no letters, and the banner shows the number alone. The tone follows
    // the digits, so both read as one print.
    if (const Picture letters = RenderName(name, AreLight(digits), 66)) {
        const rt::Vec2 size = SizeOf(letters);
        // A name too wide is fitted by width, others by height, and none is enlarged. In the wide
        // banner 500 x 100 is scaled by 0.76 to 380 x 76, and 300 x 150 by 0.8 to 240 x 120.
        const float scale =
            size.x > layout.nameBox.x ? layout.nameBox.x / size.x : std::min(layout.nameBox.y / size.y, 1.f);
        composer.DrawName(letters, Centred(layout.nameCenter, size * scale));
    }
    return known = target.Picture();
}

Picture PlayerAppearanceTool::VestTexture(rt::Color color) {
    Picture& known = composed->VestTexCache[{color.r, color.g, color.b, color.a}];
    if (known) return known;
    const auto target = NewSheet(512, 512);
    // The ground already has the vest's colour, so a cloth picture that does not load still leaves
    // a usable plain vest.
    target->Clear(color);
    const GraphicsUtils::Into into(*target);
    Composer composer({});
    composer.Draw({0, 0, 512, 512}, composer.Load("Assets/Models/player/Textures/vest/Substitute_cloth.png"),
                  color);
    target->UpdateMips();
    return known = target->Picture();
}

rt::TargetFormat PlayerAppearanceTool::BestRenderTextureFormat() {
    // Men are printed in few inks, so half the bits give the same picture.
    return PathHas(rt::Profile::Current().gpuName, "GE8322") ? rt::TargetFormat::Rgba8
                                                             : rt::TargetFormat::Rgb565;
}

void PlayerAppearanceTool::ClearTexCache() {
    composed->TexCache.clear();
}

// Compares addresses, so the texture is not touched. Its users keep it; the next request for the
// same man composes a new one.
void PlayerAppearanceTool::ForgetTexture(const rt::Texture* texture) {
    std::erase_if(composed->TexCache,
                  [texture](const auto& entry) { return entry.texture.get() == texture; });
}

// Frees the layers that finished textures were copied from. Later compositions work as before but
// have to draw their layers again.
void PlayerAppearanceTool::ReleaseCompositionSources() {
    composed->NameTexCache.clear();
    composed->garments.clear();
    // Still pictures come in rows, and there are few skins: theirs stay.
    std::erase_if(composed->skins, [](const auto& skin) { return skin.first.first.options.mips; });
}

// Empties `skins` completely, including the still pictures' skins that the call below would keep.
// The text renderer stays, so `Init` is not needed again.
void PlayerAppearanceTool::ClearAssets() {
    ClearTexCache();
    composed->NameNumberTexCache.clear();
    composed->VestTexCache.clear();
    composed->skins.clear();
    ReleaseCompositionSources();
}
