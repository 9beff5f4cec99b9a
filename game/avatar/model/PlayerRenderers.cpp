/*
 * Init walks the renderers below the figure, and Sort puts them into lists by name. The check
 * methods then copy hair, beard and glasses from their collections onto the head bone, which Init
 * must have found first; PutOnHead enters a copy in AllRenders and TakeOff takes it out again.
 * Hair comes as a plain and a fine piece, of which ShowFineHair shows one. The methods for hair
 * material and UV keep the originals, so that a move into an atlas can be undone.
 */
#include "game/avatar/model/PlayerRenderers.h"

#include <algorithm>

#include "game/avatar/hair/BraidManager.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "runtime/core/Log.h"

namespace {

constexpr std::pair<std::string_view, float> hairCutoffs[] = {{"hair_medium_permed_02", 0.39f},
                                                              {"hair_medium_straight_11", 0.09f},
                                                              {"hair_medium_straight_05", 0.99f},
                                                              {"hair_braid", 0.05f},
                                                              {"hair_horsetail_high", 0.59f},
                                                              {"hair_long_straight_female", 0.1f},
                                                              {"hair_beachcap", 0.9f},
                                                              {"hair_short_wavy_01_lod1", 0.96f},
                                                              {"hair_short_wavy_02_lod1", 0.23f},
                                                              {"hair_long_straight_06_lod1", 0.75f}};
constexpr std::pair<std::string_view, float> hairAlphaOffsets[] = {{"beard_viking", -0.08f}};

constexpr std::string_view meshBeards[] = {
    "Beard21",      "Beard22",    "beard_christmas",    "beard_StPatrick_01",
    "beard_Mexico", "beard_2026", "beard_piratehat_01", "beard_winter_01",
    "beard_viking"};

template <class Value, size_t Count>
std::optional<Value> LookUpName(const std::pair<std::string_view, Value> (&table)[Count],
                                std::string_view name) {
    // Names must match in full: "hair_braid" gives 0.05, while "hair_braid_lod1" gives no value.
    const auto found = std::ranges::find(table, name, &std::pair<std::string_view, Value>::first);
    return found == std::end(table) ? std::nullopt : std::optional(found->second);
}

void ShowPiece(const rt::Ref<rt::Renderer>& piece, bool shown) {
    if (piece) piece->Owner().SetActive(shown);
}

}   // namespace

std::optional<float> PlayerRenderers::HairConfig(std::string_view name) {
    return LookUpName(hairCutoffs, name);
}

std::optional<float> PlayerRenderers::HairAlphaOffsetConfig(std::string_view name) {
    return LookUpName(hairAlphaOffsets, name);
}

bool PlayerRenderers::HasMeshBeards(std::string_view name) {
    return std::ranges::count(meshBeards, name) > 0;
}

void PlayerRenderers::Describe(rt::Fields<PlayerRenderers>& saved) {
    saved("female", &PlayerRenderers::female);
    saved("hideBody", &PlayerRenderers::hideBody);
    saved("hairProto", &PlayerRenderers::hairProto);
    saved("beardProto", &PlayerRenderers::beardProto);
    saved("glassesProto", &PlayerRenderers::glassesProto);
    saved("hairBoneDeltaPos", &PlayerRenderers::hairBoneDeltaPos);
    saved("hairBoneDeltaRot", &PlayerRenderers::hairBoneDeltaRot);
    // So that the copy of a dressed man knows what he has on his head.
    saved("hairs", &PlayerRenderers::hairs);
    saved("hairs_lod1", &PlayerRenderers::hairs_lod1);
    saved("beards", &PlayerRenderers::beards);
    saved("Glasses", &PlayerRenderers::Glasses);
    saved("originalHairMesh", &PlayerRenderers::originalHairMesh);
    saved("_originalHairMaterial", &PlayerRenderers::_originalHairMaterial);
    saved("_hairUsesAtlas", &PlayerRenderers::_hairUsesAtlas);
    saved("hairIsHidden", &PlayerRenderers::hairIsHidden);
}

void PlayerRenderers::Created() {
    // AllRenders is not among the saved fields, so a copy sorts its own renderers; nothing is done
    // when Init was called earlier.
    if (AllRenders.empty()) Init();
}

bool PlayerRenderers::Init() {
    for (List* list : {&skins, &heads, &shoes, &bandages, &uniforms, &gloves, &hands, &vests, &christmasParts,
                       &AllRenders})
        list->clear();
    for (rt::Renderer* renderer : Owner().AllBelow<rt::Renderer>(true)) {
        AllRenders.emplace_back(renderer);
        Sort(*renderer);
    }
    ShowPiece(refereeFlag, false);
    ShowPiece(refereeFlagClosed, false);
    _boneHead = Owner().FindBelow("Bip01 Head");
    return false;
}

/// The first rule that fits takes it.
void PlayerRenderers::Sort(rt::Renderer& renderer) {
    // The new name has the "lod" and digit that LodDigitOf looks for. It is set before the name is
    // read for sorting.
    if (renderer.Name() == "player_female_head1") renderer.Owner().SetName("player_female_head_lod0");
    const std::string& name = renderer.Name();
    const auto has = [&name](std::string_view part) { return name.find(part) != std::string::npos; };
    if (name == "glasses_christmas") return;
    // Order matters where a name has several of the words: "hand_glove" belongs to gloves, since
    // that rule comes before the one for hands. A name with both "skin" and "hand" is passed on
    // and can end in hands. Renderers that fit no rule remain in AllRenders.
    if (has("christmas") && !has("2023")) return christmasParts.push_back(renderer);
    if (has("skin") && !has("hand")) return skins.push_back(renderer);
    if (has("head")) return heads.push_back(renderer);
    if (has("shoe")) return shoes.push_back(renderer);
    if (has("bendai")) return bandages.push_back(renderer);
    if (has("uniform") || name == "female_referee") return uniforms.push_back(renderer);
    if (has("glove")) return gloves.push_back(renderer);
    if (has("Substitute")) return vests.push_back(renderer);
    if (has("captain"))
        captainFlag = renderer;
    else if (name == "flag_stick")
        refereeFlag = renderer;
    else if (name == "flag_stick_closed")
        refereeFlagClosed = renderer;
    else if (has("hand") && !has("face_mask") && !has("teeth"))
        hands.push_back(renderer);
}

rt::Renderer* PlayerRenderers::PutOnHead(const rt::Object& piece) {
    if (!_boneHead) return nullptr;
    rt::Object& copy = piece.Copy(*_boneHead);
    // The checks for hair, beard and glasses compare this name to tell whether the wanted piece is
    // already on.
    copy.SetName(piece.Name());
    copy.SetLayer(heads.empty() || !heads[0] ? Owner().Layer() : heads[0]->Owner().Layer());
    ApplyHeadBoneDelta(copy.Place());
    auto* renderer = copy.Get<rt::Renderer>();
    if (renderer) AllRenders.emplace_back(renderer);
    return renderer;
}

void PlayerRenderers::ApplyHeadBoneDelta(rt::Transform& piece) const {
    piece.SetLocalPosition(piece.LocalPosition() + hairBoneDeltaPos);
    // The extra rotation stands on the left, so it turns about the axes of the head bone, after
    // the piece's own rotation.
    piece.SetLocalRotation(rt::Quat::Euler(hairBoneDeltaRot) * piece.LocalRotation());
}

void PlayerRenderers::TakeOff(rt::Ref<rt::Renderer>& piece) {
    if (!piece) return;
    std::erase(AllRenders, piece);
    piece->Owner().SetActive(false);
    piece->Owner().Destroy();
    piece = nullptr;
}

void PlayerRenderers::DestroyHair() {
    TakeOff(hairs);
    TakeOff(hairs_lod1);
    // UpdateHairUV and RememberHairMaterial store an original when none is held, so without this
    // the next hair would get the mesh and material of the last.
    originalHairMesh = originalHairMeshLod1 = nullptr;
    _originalHairMaterial = nullptr;
    _hairUsesAtlas = false;
}

void PlayerRenderers::PutOnHair(const rt::Template& collection, const std::string& name) {
    for (const rt::Object* piece : collection.Tree().Children()) {
        // For "hair_braid" the child of that name becomes hairs and "hair_braid_lod1" becomes
        // hairs_lod1. Where a collection has just one of them, the other role keeps its piece.
        if (piece->Name() != name && piece->Name() != name + "_lod1") continue;
        rt::Ref<rt::Renderer>& role = piece->Name() == name ? hairs : hairs_lod1;
        TakeOff(role);   // the fetched one takes the place of the shipped one
        role = PutOnHead(*piece);
        if (role) BraidManager::InitColliders(role->Owner(), Owner());
    }
}

bool PlayerRenderers::HasFineHair(const std::string& name) const {
    return !hairProto || hairProto->Tree().Find(name + "_lod1");
}

bool PlayerRenderers::checkHair(const std::string& name, bool split) {
    if (name == "hair_bald") {
        // The pieces stay on the head, so asking for the same hair afterwards shows them again
        // without a new copy.
        HideHair();
        return false;
    }
    hairIsHidden = false;
    const bool isNew = hairProto && !(hairs && hairs->Name() == name);
    if (isNew) {
        DestroyHair();
        PutOnHair(*hairProto, name);
        constexpr const char* fetched = "Assets/GameData/Player/PlayerHairSplit";
        auto& resources = Common::ResourcesManager::Instance();
        if (split && !name.empty() && resources.CheckAssetIsReady(fetched))
            if (const auto collection = resources.LoadPrefab(fetched)) PutOnHair(*collection, name);
        if (hairs) RememberHairMaterial(*hairs);
        if (!hairs && !name.empty()) rt::Log::Error("no hair is called {0}", name);
    }
    ShowFineHair(true);
    // Also false when the name was not found; the old hair is gone by then.
    return isNew && hairs;
}

void PlayerRenderers::HideHair() {
    hairIsHidden = true;
    ShowFineHair(false);
}

void PlayerRenderers::ShowFineHair(bool fine) {
    // With both pieces on, one shows; a lone piece shows whatever the level; hairIsHidden beats
    // both. The two conditions must stay complementary, or two cuts would show at once.
    ShowPiece(hairs, !hairIsHidden && !(fine && hairs_lod1));
    ShowPiece(hairs_lod1, !hairIsHidden && (fine || !hairs));
}

bool PlayerRenderers::CheckBeard(const std::string& name) {
    if (!HasMeshBeards(name) || (beards && beards->Name() == name)) return false;
    ShowPiece(beards, false);
    // Beards taken off stay in the cache, hidden, so going back to one needs no copy. A name not
    // found leaves an empty entry, and the next call tries again.
    rt::Ref<rt::Renderer>& cached = m_BeardCache[name];
    if (!cached && beardProto)
        if (const rt::Object* piece = beardProto->Tree().Find(name)) cached = PutOnHead(*piece);
    if (!cached) return false;
    std::erase(AllRenders, beards);
    beards = cached;
    // A new beard was already entered by PutOnHead; one from the cache was taken out when another
    // replaced it.
    if (std::ranges::count(AllRenders, beards) == 0) AllRenders.push_back(beards);
    ShowPiece(beards, true);
    return true;
}

rt::Renderer* PlayerRenderers::CheckGlasses(const std::string& textureName) {
    ShowPiece(Glasses, false);
    if (textureName.empty()) return nullptr;
    if (!glassesProto) return Glasses.Get();
    const rt::Object* form = nullptr;
    // The longest fitting form wins: of "round" and "round_big", the texture "round_big_red" takes
    // "round_big", in whatever order the children stand.
    for (const rt::Object* piece : glassesProto->Tree().Children())
        if (textureName.starts_with(piece->Name()) && (!form || piece->Name().size() > form->Name().size()))
            form = piece;
    if (form && Glasses && Glasses->Name() == form->Name()) return Glasses.Get();
    TakeOff(Glasses);
    if (form)
        Glasses = PutOnHead(*form);
    else
        rt::Log::Error("no glasses have the form of {0}", textureName);
    return Glasses.Get();
}

void PlayerRenderers::RememberHairMaterial(const rt::Renderer& hair) {
    // Kept from the first call until DestroyHair, so a later call with the atlas material in place
    // does not overwrite it.
    if (hairs == &hair && !_originalHairMaterial && !hair.materials.empty())
        _originalHairMaterial = hair.materials[0];
}

void PlayerRenderers::RestoreHairMaterial(rt::Renderer& hair) {
    // Must run before UpdateHairUV puts the UV back, as that clears _hairUsesAtlas and nothing
    // would be restored.
    if (hairs == &hair && _hairUsesAtlas && _originalHairMaterial) hair.materials[0] = _originalHairMaterial;
}

void PlayerRenderers::UpdateHairUV(rt::Renderer& hair, rt::Vec2 scale, rt::Vec2 offset) {
    auto* shown = dynamic_cast<rt::MeshRenderer*>(&hair);
    if (!shown || !shown->mesh) return;
    std::shared_ptr<rt::Mesh> ofOther;
    // For a renderer that is neither hair piece nothing is remembered: its present mesh is the
    // start.
    auto& original = hairs == &hair ? originalHairMesh : hairs_lod1 == &hair ? originalHairMeshLod1 : ofOther;
    if (!original) original = shown->mesh;
    const bool isMoved = rt::Length(scale - rt::Vec2{1, 1}) > 1e-5f || rt::Length(offset) > 1e-5f;
    if (hairs == &hair) _hairUsesAtlas = isMoved;
    // For the hair a move starts from the original, so a second one replaces the first instead of
    // adding to it.
    shown->mesh = original;
    if (!isMoved) return;
    rt::MeshData moved = original->Data();   // the original is shared by all who wear this cut
    // With scale 0.5 and offset 0.25 a coordinate of 0.4 becomes 0.25 + 0.2 = 0.45.
    for (rt::Vec2& uv : moved.uv) uv = offset + scale * uv;
    shown->mesh = std::make_shared<rt::Mesh>(std::move(moved));
}
