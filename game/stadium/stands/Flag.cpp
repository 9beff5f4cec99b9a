/*
 * Dresses the flags of a stand for one match and keeps them out of the way during it. Enabled
 * draws an atlas with the hosts' and the guests' flags in alternate rows, and RaiseTeamFlags
 * points each cloth it raises at a random cell for its side. The hero's flags share a second,
 * smaller picture. Raise sets the shader values and enters the flag in `flags`, the list that
 * Update and MakeRoomFor later show or hide and Disabled cleans up. The atlases are borrowed from
 * a pool until Disabled, while the two nation pictures are static and outlive the component.
 */
#include "game/stadium/stands/Flag.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/kits/TexturePool.h"
#include "game/foundation/Const.h"
#include "game/foundation/loading/ResourcesManager.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/protocol/level_generated.h"
#include "game/stadium/FilmingCamera.h"
#include "game/stadium/stands/MatchDay.h"
#include "game/ui/Inks.h"
#include "game/ui/graphics/AutoRecycleRenderTexturePool.h"
#include "runtime/core/Random.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/PixelDrawing.h"
#include "runtime/draw/Renderer.h"

namespace {

constexpr int FlagWidth = 512, FlagHeight = 256;
// With mips on, UpdateMips has to follow each finished drawing, or flags seen from afar would not
// show it.
constexpr rt::RenderTargetOptions flagPicture{.depth = false, .mips = true};

std::shared_ptr<rt::RenderTarget> FlagAtlasFor(Flag& owner, int width, int height) {
    auto target = Common::CommonAutoRecycleRenderTexturePool::Instance().GetRenderTexture(
        {width, height, flagPicture}, owner);
    // A pooled picture may still hold what its last user drew.
    target->Clear(inks::Chalk.color);
    return target;
}

/// Of an atlas, from its top left.
rt::Rect FlagCell(int column, int row) {
    // Column 1, row 2 gives {512, 512, 512, 256}.
    return {static_cast<float>(column * FlagWidth), static_cast<float>(row * FlagHeight), FlagWidth,
            FlagHeight};
}

class NationFlag {
public:
    /// A nation without a flag flies a plain one.
    Flag::Picture Of(std::string_view wanted) {
        // The first call has no target and so draws in any case. Later calls redraw only for
        // another name, and into the same target, so a picture handed out earlier changes with it.
        if (target && nation == wanted) return target->Picture();
        nation = wanted;
        if (!target) target = std::make_shared<rt::RenderTarget>(FlagWidth, FlagHeight, flagPicture);
        target->Clear(inks::Chalk.color);
        const auto [atlas, place] =
            Common::ResourcesManager::Instance().GetSpriteTexture(PZ::Const::NationIcons, nation);
        if (atlas) rt::PixelDrawing(*target).Add(*atlas, FlagCell(0, 0), place);
        target->UpdateMips();
        return target->Picture();
    }

private:
    std::string nation;
    std::shared_ptr<rt::RenderTarget> target;
};

struct NationFlags {
    NationFlag myNationFlag, oppoNationFlag;
};
rt::Static<NationFlags> nationFlags;

void SetDyes(rt::Material& dye, std::pair<rt::Color, rt::Color> colors) {
    dye.values.SetColor("_Color1", colors.first);
    dye.values.SetColor("_Color2", colors.second);
}

}   // namespace

void Flag::Describe(rt::Fields<Flag>& saved) {
    saved("playerFlags", &Flag::playerFlags);
}

std::pair<Flag::Picture, Flag::Picture> Flag::GetNationFlags(std::string_view myNation,
                                                             std::string_view oppoNation) {
    return {nationFlags->myNationFlag.Of(myNation), nationFlags->oppoNationFlag.Of(oppoNation)};
}

std::pair<Flag::Picture, Flag::Picture> Flag::GetNationFlags() {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    const auto nation = [](const PZ::GameData::Club* club) { return club ? club->Nation : ""; };
    return GetNationFlags(nation(match.GetMyClub()), nation(match.OppoClub));
}

void Flag::Enabled() {
    FilmingCameraNeedsRoom().Add(this, &Flag::MakeRoomFor);
    // Left set from the last match, this would make the first Update hide the opponents' new
    // flags.
    MatchDay::HasLoserLeft() = false;
    flags.clear();
    opponentsFlags.clear();
    const auto cloth = TexturePool::Instance().LoadTexture2D("Assets/Models/stadium/flag.tga", false);
    const bool canDress = MatchDay::HasDressing() && cloth;
    if (playerFlags) playerFlags->SetActive(canDress && MatchDay::CheersHero(1));
    // `flags` is still empty here, so Update and MakeRoomFor have nothing that they could show
    // again.
    if (!canDress) {
        for (rt::Object* child : Owner().Children()) child->SetActive(false);
        return;
    }
    rt::Material dye(rt::Shader::Find("Pz/ApplyColor1Color2"));
    dye.values.SetTexture("_MainTex", cloth);
    const bool isNational = MatchDay::IsNational();
    // Either call creates `flagAtlas`, which the next two lines use.
    isNational ? DrawNationAtlas() : DrawClubAtlas(dye);
    flagAtlas->UpdateMips();
    // The grid must match the atlas just drawn: 1 for one column of two rows, 2 for two columns of
    // four rows.
    RaiseTeamFlags(isNational ? 1 : 2);

    if (!playerFlags || !playerFlags->IsActive()) return;
    DrawHeroAtlas();
    // These show their picture whole, at half the speed range of the team flags.
    for (rt::Object* flag : playerFlags->Children())
        Raise(*flag, flagAtlasPlayer->Picture(), {1, 1, 0, 0}, rt::Random::ForLooks().Float(0.25f, 0.4f));
}

void Flag::Disabled() {
    FilmingCameraNeedsRoom().Remove(this, &Flag::MakeRoomFor);
    // The blocks refer to the atlases, so they are emptied before the pool may hand those to
    // another owner.
    for (const auto& flag : flags)
        if (auto* cloth = flag ? flag->GetBelow<rt::MeshRenderer>(true) : nullptr) cloth->block.Clear();
    // The exchange leaves both members null, so a released atlas is not kept here or released a
    // second time.
    for (auto* atlas : {&flagAtlas, &flagAtlasPlayer})
        Common::CommonAutoRecycleRenderTexturePool::Instance().Release(std::exchange(*atlas, nullptr));
}

/// The hosts' flag above the guests'.
void Flag::DrawNationAtlas() {
    const auto [mine, theirs] = GetNationFlags();
    // Rows follow hosts and guests, not mine and theirs: in an away match my flag takes row 1, the
    // lower one.
    const int myRow = MatchDay::IsHome() ? 0 : 1;
    flagAtlas = FlagAtlasFor(*this, FlagWidth, 2 * FlagHeight);
    rt::PixelDrawing drawing(*flagAtlas);
    drawing.Add(*mine, FlagCell(0, myRow));
    drawing.Add(*theirs, FlagCell(0, 1 - myRow));
}

/// Four of the seven patterns, each in the hosts' colours above the guests'.
void Flag::DrawClubAtlas(rt::Material& dye) {
    const auto [myKit, oppoKit] = MatchDay::Kits();
    const int myRow = MatchDay::IsHome() ? 0 : 1;
    const auto mine = TeamAvatarHelper::GetTeamFlagColor(myKit),
               theirs = TeamAvatarHelper::GetTeamFlagColor(oppoKit);
    int patterns[] = {1, 2, 3, 4, 5, 6, 7};
    // Shuffling and taking the first four gives four different patterns, which four separate draws
    // would not ensure.
    rt::Random::ForLooks().Shuffle(std::span<int>(patterns));
    flagAtlas = FlagAtlasFor(*this, 2 * FlagWidth, 4 * FlagHeight);
    for (int quarter = 0; quarter < 4; ++quarter) {
        const std::string mask = rt::Format("Assets/Models/stadium/flag_type{0}.png", patterns[quarter]);
        dye.values.SetTexture("_AlphaTex", TexturePool::Instance().LoadTexture2D(mask, true));
        for (const int row : {0, 1}) {
            SetDyes(dye, row == myRow ? mine : theirs);
            // Each quarter is one column wide and two rows high. Quarter 3 fills column 1, rows 2
            // and 3, with the hosts in row 2.
            rt::PixelDrawing(*flagAtlas).Add(dye, FlagCell(quarter % 2, quarter / 2 * 2 + row));
        }
    }
}

/// His name above his number, on the ink of his team that shows them best.
void Flag::DrawHeroAtlas() {
    constexpr rt::Rect whole{0, 0, FlagWidth / 2, FlagHeight / 2};
    // Centred across the 256 wide picture, as 46 + 164 / 2 = 128. From -9 to 155 it overhangs the
    // 128 high picture above and below.
    constexpr rt::Rect letters{46, -9, 164, 164};   // their picture has room below them
    const int myKit = MatchDay::Kits().first;
    const bool isLight = TeamAvatarHelper::GetApproximateNumberColor(myKit).first.starts_with("white");
    const rt::Color number = (isLight ? inks::Chalk : inks::Night).color;
    const auto contrast = [number](rt::Color ink) {
        return std::abs(inks::Luminance(ink) - inks::Luminance(number));
    };
    const auto [first, second] = TeamAvatarHelper::GetTeamFlagColor(myKit);
    // On a tie the first of the three wins, so the team's own colours go before chalk. Under a
    // chalk number chalk has a contrast of 0 and is never chosen; it can win only under a dark
    // number.
    const rt::Color ink = std::ranges::max({first, second, inks::Chalk.color}, {}, contrast);
    flagAtlasPlayer = FlagAtlasFor(*this, FlagWidth / 2, FlagHeight / 2);
    rt::PixelDrawing(*flagAtlasPlayer).Fill(whole, ink);
    if (const auto name = PlayerAppearanceTool::CombineNameNumberTexture(myKit, 2))
        rt::PixelDrawing(*flagAtlasPlayer).Add(*name, letters);
    flagAtlasPlayer->UpdateMips();
}

/// `grid`: patterns along each side of the atlas.
void Flag::RaiseTeamFlags(int grid) {
    const PZLevel::Stadium* stadium = MatchDay::ClothDressing();
    // A ground that the dressing does not know keeps its children as they were.
    if (!stadium) return;
    rt::Random& random = rt::Random::ForLooks();
    for (rt::Object* child : Owner().Children()) {
        const PZLevel::Flag* entry = MatchDay::Entry(stadium->Flags(), child->Name());
        child->SetActive(entry && entry->Active());
        // Hidden children must stay out of `flags`, or MakeRoomFor would show them as soon as the
        // camera is far enough away.
        if (!child->IsActive()) continue;
        // Hosts and guests alternate, so the side picks the row within a pair and the pattern
        // picks the pair. With grid 2, pattern 3 and side 1 the row is 0 + 3 / 2 * 2 + 1 = 3.
        const int pattern = random.Int(0, grid * grid),
                  row = (entry->Side() == 1 ? 0 : 1) + pattern / grid * 2 + 1;
        const float share = 1 / static_cast<float>(grid);
        // Scale first, then offset, as shares of the atlas. Pattern 3 with row 3 on grid 2 gives
        // {0.5, 0.25, 1.5, 0.75}. Offsets can reach 1 and more, so the column comes out right only
        // if the picture repeats: 1.5 lands on the same column as 0.5.
        Raise(*child, flagAtlas->Picture(),
              {share, share / 2, static_cast<float>(pattern) * share, static_cast<float>(row) * share / 2},
              random.Float(0.5f, 0.8f));
        // Side 1 is the hosts. They are the opponents when the player is away, and the other side
        // is when he is at home.
        if ((entry->Side() == 1) != MatchDay::IsHome()) opponentsFlags.emplace_back(*child);
    }
}

void Flag::Raise(rt::Object& flag, const Picture& atlas, rt::Vec4 cell, float speed) {
    const rt::Object* cloth = flag.Find("flag_single");
    auto* renderer = cloth ? cloth->Get<rt::MeshRenderer>() : nullptr;
    // A flag without its cloth is not entered in `flags`, so nothing here shows or hides it later.
    if (!renderer) return;
    // The values go into the renderer's own block, not its material, so that flags with a common
    // material can still differ in cell and speed.
    renderer->block.SetTexture("_MainTex", atlas);
    renderer->block.SetVector("_MainTexST", cell);
    renderer->block.SetNumber("_AnimIdx", static_cast<float>(rt::Random::ForLooks().Int(0, 3)));
    renderer->block.SetNumber("_AnimSpeed", speed);
    flag.SetActive(true);   // it may have made room in the last match
    flags.push_back(flag);
}

void Flag::Update() {
    // The exchange empties the list, so this takes effect once although the mark stays set. The
    // flags also have to leave `flags`, and before the call below, because both ways of making
    // room switch the remaining ones on again.
    if (MatchDay::HasLoserLeft())
        for (const auto& flag : std::exchange(opponentsFlags, {})) {
            if (flag) flag->SetActive(false);
            std::erase(flags, flag);
        }
    MatchDay::MakeRoomForTifo(flags);
}

void Flag::MakeRoomFor(const rt::Camera* camera) {
    MatchDay::MakeRoomFor(camera, flags);
}
