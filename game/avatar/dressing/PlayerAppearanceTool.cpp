/*
 * Dresses a player model from kit and appearance data. ApplyAllInfo gets one composed texture for
 * body and clothes, puts it on the renderers of each group, and then decides which of them are
 * visible. The choice rests on parts of renderer names, such as "longsleeve", "lod3" or "female",
 * so renaming a mesh can change what is shown. Several steps switch the same renderers on and off
 * and the last one wins, so their order matters. The smaller methods change a single aspect, like
 * vest, head shape or flags, and fetch the model through GetPlayerRenders or work on what they are
 * given.
 */
#include "game/avatar/dressing/PlayerAppearanceTool.h"

#include <algorithm>
#include <array>

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/compression/MatchAvatarCompression.h"
#include "game/avatar/dressing/HairTextureAtlas.h"
#include "game/avatar/hair/MatchHair.h"
#include "game/avatar/hair/MatchHairLod1Atlas.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/kits/TexturePool.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/level/CurrentStadium.h"
#include "runtime/core/Log.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"

namespace {

using Picture = PlayerAppearanceTool::Picture;
using RuntimeTextureCompression::MatchAvatarCompression;
using RendererList = PlayerRenderers::List;

constexpr std::string_view textureTGA[] = {"hair_eurocup"};

bool IsAmong(std::string_view name, std::span<const std::string_view> names) {
    return std::ranges::find(names, name) != names.end();
}

bool IsHeadwear(std::string_view hair) {
    const HairInfo* cut = AvatarManager::Instance().GetHairByName(hair);
    return cut && cut->IsHeadwear;
}

bool Mentions(std::string_view text, std::string_view part) {
    return text.find(part) != std::string_view::npos;
}

bool RendererContainName(const rt::Ref<rt::Renderer>& renderer, std::string_view part) {
    return renderer && Mentions(renderer->Name(), part);
}

/// The file's name without folder and ending; the path itself when it has neither.
std::string BareName(const std::string& path) {
    // Dots become slashes, so "a/b/cap.png" splits into a, b, cap and png, and the last but one is
    // the name.
    const auto parts = rt::Split(rt::Replace(path, ".", "/"), '/');
    return parts.size() < 2 ? path : parts[parts.size() - 2];
}

/// Renderer and object: whoever later switches on all of one kind still shows only what was chosen here.
void EnableRenderer(const rt::Ref<rt::Renderer>& renderer, bool able) {
    if (!renderer) return;
    renderer->SetEnabled(able);
    renderer->Owner().SetActive(able);
}

void ShowObjectOf(const rt::Ref<rt::Renderer>& renderer, bool shown) {
    if (renderer) renderer->Owner().SetActive(shown);
}

/// Hair and beard pictures; the caller tells when one is missing.
Picture LoadHeadTexture(const std::string& path) {
    return TeamAvatarHelper::Ships(path) ? TexturePool::Instance().LoadTexture2D(path, false) : nullptr;
}

// onlyFirst stops after material 0. A renderer with one part and two materials keeps its second as
// it is, while one without parts still gets the first.
void PutTexture(const RendererList& renderers, const Picture& texture, bool onlyFirst, bool secondUv) {
    for (const auto& renderer : renderers) {
        if (!renderer) {
            rt::Log::Error("render is null");
            continue;
        }
        for (int place = 0; place < std::ssize(renderer->materials) && (place == 0 || !onlyFirst); ++place) {
            // Appended plane shadows are shared, so that one call can lift them all.
            if (!renderer->materials[place] || place >= std::max(renderer->Parts(), 1)) continue;
            rt::Material& material = renderer->OwnMaterial(place);
            MatchAvatarCompression::SetMainTexture(material, texture);
            material.SetKeyword("USE_UV2", secondUv);
        }
    }
}

// Does nothing for a null or unskinned renderer, a missing mesh or a shape the mesh lacks, so
// callers needn't check.
void SetShapeOf(rt::Renderer* renderer, size_t shape, float weight) {
    auto* skinned = dynamic_cast<rt::SkinnedMeshRenderer*>(renderer);
    if (skinned && skinned->mesh && shape < skinned->mesh->Data().shapes.size())
        skinned->SetShapeWeight(static_cast<int>(shape), weight);
}

void ShapeHead(rt::Renderer* head, const HeadMeshParam& shape) {
    for (size_t i = 0; i < shape.param.size(); ++i) SetShapeOf(head, i, shape.param[i]);
}

void ShapeBody(const RendererList& renderers, BodyType body) {
    // Both weights are written each time, so a model that was strong before loses that shape when
    // it becomes thin.
    const auto [strong, thin] = PlayerAppearanceTool::BodyMorphParameter::CreateFromBody(body);
    for (const auto& renderer : renderers) {
        if (RendererContainName(renderer, "lod2")) continue;
        SetShapeOf(renderer.Get(), 0, static_cast<float>(strong));
        SetShapeOf(renderer.Get(), 1, static_cast<float>(thin));
    }
}

void ChangeCaptainFlag(rt::Renderer* armband, BodyType body) {
    SetShapeOf(armband, body == BodyType::Thin ? 1 : 0, 100);
}

void UpdateSleeveRenderers(const PlayerRenderers& model, SleeveType sleeves, bool highHeel, bool useLeg) {
    const auto ofName = [](const rt::Ref<rt::Renderer>& renderer) {
        return RendererContainName(renderer, "sleeve") ? SleeveType::ShowSleeve : SleeveType::NoneSleeve;
    };
    // Hand skins are left as they are. A leg skin goes with long sleeves; the rest follow their
    // names: "sleeve" for ShowSleeve, no such part for NoneSleeve.
    for (const auto& skin : model.skins)
        if (!RendererContainName(skin, "hand"))
            EnableRenderer(skin, sleeves == (RendererContainName(skin, "leg") ? SleeveType::ShowLongSleeve
                                                                              : ofName(skin)));

    const bool hasSkins = !model.skins.empty();   // else the uniforms are whole bodies
    for (const auto& uniform : model.uniforms) {
        if (!uniform) continue;
        // High heels count only for the lod3 mesh of a whole-body model; otherwise uniforms ending
        // in "highheel" stay hidden.
        const bool heel = highHeel && RendererContainName(uniform, "lod3") && !hasSkins;
        // A man's model with separate skins uses the same uniform for ShowSleeve and NoneSleeve,
        // as the skins make the difference there. "longsleeve" must be tested first, because it
        // contains "sleeve" as well.
        const bool fits = RendererContainName(uniform, "longsleeve") ? sleeves == SleeveType::ShowLongSleeve
                          : hasSkins && !model.female                ? sleeves != SleeveType::ShowLongSleeve
                                                                     : sleeves == ofName(uniform);
        const bool isLeg = RendererContainName(uniform, "leg");
        // With useLeg a whole-body model shows only its leg mesh, whatever the sleeves; in other
        // cases that mesh is hidden.
        EnableRenderer(uniform, useLeg && !hasSkins
                                    ? isLeg
                                    : fits && uniform->Name().ends_with("highheel") == heel && !isLeg);
    }
}

void ChangeShoes(const RendererList& shoes, bool highHeel) {
    for (const auto& shoe : shoes) EnableRenderer(shoe, RendererContainName(shoe, "highheel") == highHeel);
}

void ChangeBandages(const RendererList& bandages, bool useLeg) {
    // Three of the six entries show no bandage, two show one side and one shows all. The numbers
    // are drawn even without useLeg, so ForLooks gets the same calls either way.
    rt::Random& chance = rt::Random::ForLooks();
    const int count = chance.Pick(std::array{0, 0, 0, 1, 1, 2});
    const char* side = chance.Int(0, 2) == 0 ? "_R_" : "_L_";
    for (const auto& bandage : bandages)
        EnableRenderer(bandage, useLeg && (count == 2 || (count == 1 && RendererContainName(bandage, side))));
}

void ChangeHeads(const RendererList& heads, bool female, const Picture& texture, const HeadMeshParam& shape) {
    const auto first = [&](std::string_view level) -> rt::Ref<rt::Renderer> {
        const auto found = std::ranges::find_if(heads, [&](const auto& head) {
            return RendererContainName(head, level) && RendererContainName(head, "female") == female;
        });
        return found == heads.end() ? nullptr : *found;
    };
    const auto middle = first("lod0"), fine = first("lod03");
    PutTexture(heads, texture, true, false);
    ShapeHead(middle.Get(), shape);
    ShapeHead(fine.Get(), shape);
    // "lod03" does not contain "lod3", so this leaves the fine head alone.
    EnableRenderer(first("lod3"), false);
    // Without a lod03 head the lod0 one takes its place; ShowBodyOfGender later switches on the
    // model's other fitting heads, except lod3.
    EnableRenderer(fine ? fine : middle, true);
}

/// The two numbers that cut a hair's or beard's picture, where its name has any.
void SetCutOffs(rt::Renderer& renderer) {
    rt::ShaderValues& values = renderer.OwnMaterial().values;
    if (const auto cutoff = PlayerRenderers::HairConfig(renderer.Name()))
        values.SetNumber("_AlphaCutoff", *cutoff);
    if (const auto offset = PlayerRenderers::HairAlphaOffsetConfig(renderer.Name()))
        values.SetNumber("_VertexAlphaOffset", *offset);
}

/// False when the atlas has no cell left.
bool MoveHairIntoAtlas(rt::Renderer& hair, PlayerRenderers& model, const PlayerAppearancePathInfo& look,
                       const Picture& picture, const Picture& secondary, const PZ::MatchHair* match) {
    // Needs a picture and a HairColor, which ChangeHair has checked. While the match's atlas is
    // collecting, the hair reserves a slot there that is drawn later; otherwise it takes a cell
    // that is drawn at once. The material changes only after a place was found, so on false the
    // hair keeps its own.
    HairTextureAtlas& atlas = HairTextureAtlas::Instance();
    if (!atlas.HairMaterial) return false;
    const float cutoff = PlayerRenderers::HairConfig(hair.Name()).value_or(0);
    if (match && match->HairAtlas && match->HairAtlas->IsCollecting) {
        const auto slot =
            atlas.TryAllocateMatchTexture(*match->HairAtlas, *look.HairColor, look.HairDarkColor,
                                          look.HairSpecColor, cutoff, picture, secondary);
        if (!slot) return false;
        hair.materials[0] = match->HairAtlas->AtlasMaterial;
        model.UpdateHairUV(hair, {slot->width, slot->height}, {slot->x, slot->y});
        return true;
    }
    const auto cell = atlas.AllocTexture(*look.HairColor, look.HairDarkColor, look.HairSpecColor, cutoff,
                                         picture, secondary);
    if (!cell.IsCell()) return false;
    hair.materials[0] = atlas.HairMaterial;
    model.UpdateHairUV(hair, cell.scale, cell.offset);
    return true;
}

// Colours and textures one hair renderer. The atlas is tried first where allowed and ends the work
// when it succeeds; otherwise the hair's own material gets the colours, cutoffs and pictures. A
// renderer that does not carry the wanted name, a look without HairColor and headwear keep the
// colours and pictures they have.
void ChangeHair(rt::Renderer* hair, PlayerRenderers& model, const PlayerAppearancePathInfo& look,
                bool useAtlas, bool split) {
    if (!hair || hair->materials.empty() || !hair->materials[0]) return;
    // "hair_a|2" means mesh and picture hair_a, with the overlay hair_a_2.png when it goes into an
    // atlas.
    const auto parts = rt::Split(look.HairMeshName, '|');
    const bool isFine = Mentions(hair->Name(), "_lod1") && hair->Name() != "hair_beachcap_lod1";
    const std::string name = parts[0] + (isFine ? "_lod1" : "");
    if (isFine) hair->OwnMaterial().SetKeyword("_NORMALMAP", true);
    if (!Mentions(hair->Name(), name) || !look.HairColor || IsHeadwear(name)) return;
    // Has to come before MoveHairIntoAtlas replaces material 0, so that there is something for
    // RestoreHairMaterial to bring back.
    model.RememberHairMaterial(*hair);

    const std::string folder =
        std::string(TeamAvatarHelper::faceFolder) + (split && isFine ? "hair_split/" : "hair/");
    const std::string path = name == "hair_balls_big"
                                 ? folder + "hair_horsetail.tga"
                                 : folder + name + (IsAmong(name, textureTGA) ? ".tga" : ".png");
    const auto* match = model.Owner().GetAbove<PZ::MatchHair>();
    PZ::MatchHairLod1Atlas* pages =
        match && model.hairs_lod1 == hair && !useAtlas ? match->HairLod1Atlas.get() : nullptr;
    const Picture picture = pages ? nullptr : LoadHeadTexture(path);   // pages load only what they lack
    if (!picture && !pages) rt::Log::Warning("Missing texture {0}.png", name);
    if (picture && (useAtlas || name == "hair_eurocup")) {
        const Picture secondary =
            parts.size() > 1 ? LoadHeadTexture(rt::Format(
                                   "Assets/Models/player/Textures/parts/hair/{0}_{1}.png", name, parts[1]))
                             : nullptr;
        const bool isInAtlas = MoveHairIntoAtlas(*hair, model, look, picture, secondary, match);
        // Without useAtlas only hair_eurocup gets here. Resetting the count lets the next
        // AllocTexture clear the picture and begin at cell 0 again.
        if (isInAtlas && !useAtlas) HairTextureAtlas::Instance().ClearCache();
        if (isInAtlas) return;
    }

    // An earlier dressing may have left the atlas material and its uv on this renderer. Both are
    // undone here, since the hair's own picture needs the full uv range.
    if (model.hairs == hair) {
        model.RestoreHairMaterial(*hair);
        model.UpdateHairUV(*hair, {1, 1}, {0, 0});
    }
    SetCutOffs(*hair);
    rt::ShaderValues& values = hair->OwnMaterial().values;
    values.SetColor("_Color", *look.HairColor);
    if (look.HairDarkColor) values.SetColor("_DarkColor", *look.HairDarkColor);
    if (look.HairSpecColor) values.SetColor("_SpecColor", *look.HairSpecColor);
    const std::string bumpPath = isFine ? folder + name + "_n.png" : "";
    if (pages && !pages->TryBind(*hair, hair->OwnMaterial(), path, bumpPath))
        rt::Log::Warning("Missing texture {0}", path);
    if (!pages) PZ::MatchHairLod1Atlas::ClearKeyword(hair->OwnMaterial());
    // Pages have had their chance to bind pictures already. A missing picture leaves the old
    // texture, though the colours and cutoffs above are set.
    if (!picture) return;
    values.SetTexture("_MainTex", picture);
    if (const Picture bumps = isFine ? LoadHeadTexture(bumpPath) : nullptr)
        values.SetTexture("_BumpMap", bumps);
}

void ChangeBeard(const rt::Ref<rt::Renderer>& beard, const std::string& name,
                 const PlayerAppearancePathInfo& look) {
    if (!beard) return;
    // Compared as a whole name, not a part: "beard_a(Clone)" matches beard_a but not beard_a2.
    const bool isWorn = rt::Trim(rt::Replace(beard->Name(), "(Clone)", "")) == name;
    EnableRenderer(beard, isWorn);
    if (!isWorn || beard->materials.empty()) return;
    beard->OwnMaterial().values.SetColor("_Color", look.BeardColor);
    const bool isChristmas = name == "beard_christmas" || name == "beard_2026";
    const Picture picture =
        LoadHeadTexture(std::string(TeamAvatarHelper::beardFolder) +
                        (isChristmas ? "christmas_beard.png" : rt::ToLower(name) + "_texture.tga"));
    if (!picture) rt::Log::Warning("Missing texture {0}.png", name);
    for (int place = 0; picture && place < std::min<int>(beard->Parts(), beard->materials.size()); ++place) {
        rt::ShaderValues& values = beard->OwnMaterial(place).values;
        values.SetTexture("_MainTex", picture);
        // Material 0 keeps BeardColor from above; parts 1 and 2 take their own colour only if the
        // look has one.
        if (place == 1 && look.BeardColor1) values.SetColor("_Color", *look.BeardColor1);
        if (place == 2 && look.BeardColor2) values.SetColor("_Color", *look.BeardColor2);
    }
    SetCutOffs(*beard);
}

void ChangeGlasses(rt::Renderer* glasses, const std::string& path,
                   const PlayerAppearanceTool::TextureLoader& load) {
    EnableRenderer(glasses, !path.empty());
    if (glasses && !path.empty() && !glasses->materials.empty() && glasses->materials[0])
        glasses->OwnMaterial().values.SetTexture("_MainTex", load(path, true));
}

/// In a match a glove is only painted on the hand.
void ChangeGlove(const PlayerRenderers& model, const std::string& path, const Picture& texture,
                 bool inMatch) {
    // Hands stay visible in a match, without a glove, and with a "wrist_band" path.
    const bool showsHands = inMatch || path.empty() || Mentions(path, "wrist_band");
    const bool isChristmas = Mentions(path, "christmas2023");
    for (const auto& hand : model.hands) EnableRenderer(hand, showsHands);
    // The christmas2023 glove follows its own path alone; the others appear only where the hands
    // are hidden and that path isn't chosen.
    for (const auto& glove : model.gloves)
        EnableRenderer(
            glove, RendererContainName(glove, "christmas2023") ? isChristmas : !showsHands && !isChristmas);
    PutTexture(model.hands, texture, true, false);
    PutTexture(model.gloves, texture, true, false);
}

// Has to run after ChangeShoes and ChangeGlove, which would switch the hidden parts on again.
// Without the set only its own parts are hidden, and the choices made before stand.
void ShowChristmasSet(PlayerRenderers& model, bool show) {
    for (const auto& part : model.christmasParts) ShowObjectOf(part, show);
    if (!show) return;
    model.HideHair();
    for (const RendererList* list : {&model.hands, &model.gloves, &model.shoes})
        for (const auto& renderer : *list) EnableRenderer(renderer, false);
}

/// A woman's uniform is her whole body.
void ShowBodyOfGender(const PlayerRenderers& model) {
    // hideBody switches every skin on and, further down, every uniform off. Otherwise a woman's
    // skins go, and a man's keep what UpdateSleeveRenderers chose.
    for (const auto& skin : model.skins)
        if (model.hideBody || model.female) EnableRenderer(skin, model.hideBody);
    for (const RendererList* list : {&model.gloves, &model.shoes})
        for (const auto& renderer : *list)
            if (model.female) EnableRenderer(renderer, false);
    for (const auto& head : model.heads) {
        const bool fits = RendererContainName(head, "female") == model.female;
        // Heads of the other gender go. A fitting lod3 head is skipped, so it stays hidden where
        // ChangeHeads has hidden it.
        if (!fits || !RendererContainName(head, "lod3")) EnableRenderer(head, fits);
    }
    for (const auto& uniform : model.uniforms)
        if (model.hideBody || RendererContainName(uniform, "female") != model.female)
            EnableRenderer(uniform, false);
}

RendererList WithAnyName(std::span<rt::Renderer* const> renderers, std::span<const std::string> names) {
    RendererList found;
    // No names means all renderers, including null ones, which PutTexture then reports.
    for (rt::Renderer* renderer : renderers)
        if (names.empty() ||
            std::ranges::any_of(names, [&](const auto& name) { return RendererContainName(renderer, name); }))
            found.emplace_back(renderer);
    return found;
}

}   // namespace

PlayerAppearanceTool::BodyMorphParameter PlayerAppearanceTool::BodyMorphParameter::CreateFromBody(
    BodyType body) {
    // Strong gives 100 and 0, Normal 0 and 0; whatever else comes is treated as thin, 0 and 100.
    if (body == BodyType::Normal) return {0, 0};
    return body == BodyType::Strong ? BodyMorphParameter{100, 0} : BodyMorphParameter{0, 100};
}

PlayerRenderers& PlayerAppearanceTool::GetPlayerRenders(rt::Object& player) {
    // An active model is preferred to a hidden one, and one is added if neither exists. An empty
    // AllRenders marks a model not yet set up, so Init is not repeated once it has found
    // renderers.
    PlayerRenderers* found = player.GetBelow<PlayerRenderers>();
    if (!found) found = player.GetBelow<PlayerRenderers>(true);   // substitutes are dressed while hidden
    PlayerRenderers& model = found ? *found : player.Add<PlayerRenderers>();
    if (model.AllRenders.empty()) model.Init();
    return model;
}

void PlayerAppearanceTool::ApplyAllInfo(rt::Object& player, const PlayerKitPathInfo& kit,
                                        const PlayerAppearancePathInfo& appearance, bool inMatch,
                                        const TextureLoader& loader, bool withGlove,
                                        bool useMatchCompression) {
    ApplyAllInfo(nullptr, player, kit, appearance, inMatch, loader, withGlove, useMatchCompression);
}

// Takes the look by value, because glove and shoe paths are replaced for this dressing and the
// caller's data must not change. Those edits have to precede GetUniformSkinTex, which is given the
// same copy.
void PlayerAppearanceTool::ApplyAllInfo(rt::Object* head, rt::Object& player, const PlayerKitPathInfo& kit,
                                        PlayerAppearancePathInfo look, bool inMatch,
                                        const TextureLoader& loader, bool withGlove,
                                        bool useMatchCompression) {
    const TextureLoader load = loader ? loader : TexturePool::Loader;
    PlayerRenderers& model = GetPlayerRenders(player);

    // The second face texture is the beard, and its bare file name selects the mesh too; with
    // fewer than two there is none.
    const std::string beard = look.FaceTexturePaths.size() > 1 ? BareName(look.FaceTexturePaths[1]) : "";
    if (!withGlove) look.GlovePath.clear();
    const bool useLeg = CurrentStadium().isBarefoot && inMatch && !Mentions(kit.Coat.ClothPath, "referee");
    if (useLeg) look.ShoePath = std::string(TeamAvatarHelper::shoeFolder) + "bengdai_mask.tga";
    const Picture texture = GetUniformSkinTex(&kit, &look, !inMatch, load, useMatchCompression);

    PutTexture(model.uniforms, texture, true, look.UV2);
    UpdateSleeveRenderers(model, kit.SleeveType, look.HighHeel, useLeg);
    PutTexture(model.skins, texture, false, false);
    PutTexture(model.shoes, texture, true, look.UV2);
    PutTexture(model.bandages, texture, true, false);
    ChangeShoes(model.shoes, look.HighHeel);
    ChangeBandages(model.bandages, useLeg);
    ChangeHeads(head ? GetPlayerRenders(*head).heads : model.heads, model.female, texture, look.HeadMeshInfo);

    // Cuts off the overlay part: "hair_a|2" gives hair_a, and a name without the bar stays whole,
    // as find returns npos.
    const std::string cut = look.HairMeshName.substr(0, look.HairMeshName.find('|'));
    const bool split = !model.HasFineHair(cut) && !IsHeadwear(cut);
    model.checkHair(cut, split);
    if (!look.HairMeshName.empty()) {
        // The renderers are read after checkHair, so any change it makes to them counts. Only the
        // first may use the shared atlas because of inMatch; hairs_lod1 passes false.
        ChangeHair(model.hairs.Get(), model, look, inMatch, split);
        ChangeHair(model.hairs_lod1.Get(), model, look, false, split);
    }
    model.CheckBeard(beard);
    ChangeBeard(model.beards, beard, look);   // also without a name: the beard of the man before must go

    if (look.BodyType) {
        ShapeBody(model.uniforms, *look.BodyType);
        ShapeBody(model.skins, *look.BodyType);
        ShapeBody(model.vests, *look.BodyType);
        if (model.female) ChangeCaptainFlag(model.captainFlag.Get(), *look.BodyType);
    }
    // A height of 180 is scale 1, 189 gives 1.05, and values below 1 count as not given.
    const float scale = look.HeroHeight < 1 ? 1 : static_cast<float>(look.HeroHeight) / 180;
    player.Place().SetLocalScale({scale, scale, 1});

    ChangeGlasses(model.CheckGlasses(BareName(look.GlassesPath)), look.GlassesPath, load);
    ChangeGlove(model, look.GlovePath, texture, inMatch);
    DisableCaptainFlag(player);
    // These two come last because they overrule the visibility set by the steps above, shoes and
    // gloves included.
    ShowChristmasSet(model, look.ChristmasSet);
    ShowBodyOfGender(model);
    // Raised when everything is set, so listeners see the finished model.
    model.Dressed.Raise();
}

void PlayerAppearanceTool::ChangeBody(std::span<rt::Renderer* const> renderers,
                                      std::optional<BodyType> body) {
    // Vests are left out, unlike in ApplyAllInfo; an absent body type changes nothing.
    const std::string names[] = {"uniform", "skin"};
    if (body) ShapeBody(WithAnyName(renderers, names), *body);
}

void PlayerAppearanceTool::ChangeHead(rt::Object* head, const HeadMeshParam& shape) {
    if (head) ShapeHead(head->Get<rt::SkinnedMeshRenderer>(), shape);
}

void PlayerAppearanceTool::ChangePlayerTexture(rt::Object* player, const Picture& texture,
                                               std::span<const std::string> names) {
    if (player) ChangePlayerTexture(player->AllBelow<rt::Renderer>(true), texture, names);
}

void PlayerAppearanceTool::ChangePlayerTexture(std::span<rt::Renderer* const> renderers,
                                               const Picture& texture, std::span<const std::string> names) {
    // A null texture keeps the old one rather than blanking the renderers; only material 0 of each
    // is changed.
    if (texture) PutTexture(WithAnyName(renderers, names), texture, true, false);
}

void PlayerAppearanceTool::ShowVest(rt::Object& player, rt::Color color) {
    const PlayerRenderers& model = GetPlayerRenders(player);
    const Picture texture = VestTexture(color);
    // Vests of the other gender are hidden, and only the fitting ones are textured. A null vest is
    // kept from PutTexture, which would log an error.
    for (const auto& vest : model.vests) {
        const bool fits = RendererContainName(vest, "female") == model.female;
        ShowObjectOf(vest, fits);
        if (vest && fits) PutTexture({vest}, texture, true, false);
    }
}

void PlayerAppearanceTool::DisableVest(rt::Object& player) {
    for (const auto& vest : GetPlayerRenders(player).vests) ShowObjectOf(vest, false);
}

void PlayerAppearanceTool::ShowCaptainFlag(rt::Object& player) {
    ShowObjectOf(GetPlayerRenders(player).captainFlag, true);
}

void PlayerAppearanceTool::DisableCaptainFlag(rt::Object& player) {
    ShowObjectOf(GetPlayerRenders(player).captainFlag, false);
}

void PlayerAppearanceTool::ShowRefereeFlag(rt::Object& player, bool closed) {
    const PlayerRenderers& model = GetPlayerRenders(player);
    // Both are set, so the open and the closed flag are not shown together after this call.
    ShowObjectOf(model.refereeFlag, !closed);
    ShowObjectOf(model.refereeFlagClosed, closed);
}

void PlayerAppearanceTool::DisableRefereeFlag(rt::Object& player) {
    const PlayerRenderers& model = GetPlayerRenders(player);
    ShowObjectOf(model.refereeFlag, false);
    ShowObjectOf(model.refereeFlagClosed, false);
}
