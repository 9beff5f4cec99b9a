/*
 * Dresses a ground's banners afresh at each showing. Enabled asks MatchDay for the dressing, kits
 * and flags, has Prepare build a set of designs for each side, then gives each hanging cloth a
 * random design from the pool its tag selects, or the hero's picture. Designs are materials copied
 * from one template and shared; what differs from cloth to cloth goes into the renderer's own
 * value block. Update works on the lists that Enabled filled and only switches cloths on and off.
 */
#include "game/stadium/stands/Banner.h"

#include <algorithm>

#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/kits/TexturePool.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/protocol/level_generated.h"
#include "game/remoteconfig/ABTest.h"
#include "game/stadium/stands/Flag.h"
#include "game/stadium/stands/MatchDay.h"
#include "runtime/core/Random.h"
#include "runtime/core/Text.h"
#include "runtime/draw/Renderer.h"

namespace {

constexpr rt::Vec2 WideFrame{1024, 256}, SmallFrame{614, 307};   // that slogans are centred in

Banner::Picture Preserved(const std::string& path) {
    return TexturePool::Instance().LoadTexture2D(path, true);
}

/// 1 to 5.
Banner::Picture BannerPattern(size_t number) {
    return Preserved(rt::Format("Assets/Models/stadium/flag_type{0}.png", number));
}

bool IsHeroBanner(const rt::Object& banner) {
    return banner.Tag() == "player_banner" || banner.Tag() == "player_flag";
}

// Scales a slogan to its share of the frame and shifts it by half of what is left over: 512 x 128
// in the wide frame gives 0.5 and 0.5, with offsets of -0.25 each. A design without words has size
// zero and is switched off here.
void PlaceSlogan(rt::ShaderValues& block, rt::Vec2 size, rt::Vec2 frame) {
    const float across = size.x / frame.x, up = size.y / frame.y;
    block.SetVector("_SloganST", {across, up, -(1 - across) / 2, -(1 - up) / 2});
    if (size.x == 0) block.SetNumber("_ShowSlogan", 0);
}

}   // namespace

Banner::Slogan Banner::RenderText(const std::string& text) {
    // A reference into the cache, so the picture rendered below stays there for later showings. A
    // failed rendering leaves the entry empty and is tried again at the next request.
    Picture& picture = sloganCache[text];
    if (!picture) {
        RenderTextToTexture::Parameter style;
        style.sloganFont = true;
        style.fontSize = 120;
        style.EnableOutLine = true;
        style.OutlineDistance = {6, 6};
        picture = PlayerAppearanceTool::RenderTextToTexture(text, style);
    }
    if (!picture) return {};
    return {picture, DisplaySize(picture->Width(), picture->Height())};
}

rt::Vec2 Banner::DisplaySize(int width, int height) {
    // Divided as floats, since whole numbers would cut the ratio; the height must not be zero. A
    // picture of 1024 x 256 becomes 512 x 128. One of 400 x 200 would be 256 high, so the height
    // limits it to 360 x 180.
    const float aspect = static_cast<float>(width) / static_cast<float>(height);
    return 512 / aspect > 180 ? rt::Vec2{180 * aspect, 180} : rt::Vec2{512, 512 / aspect};
}

std::shared_ptr<rt::Material> Banner::MakeMaterial(Picture bg, Picture flag, Picture slogan,
                                                   Picture normal) const {
    // A copy, so that the template stays unpainted. The template must be set by now, which Enabled
    // sees to. A picture that is none leaves the template's own in place.
    auto material = std::make_shared<rt::Material>(*templateMaterial);
    material->values.SetTexture("_BgTex", std::move(bg));
    if (flag) material->values.SetTexture("_FlagTex", std::move(flag));
    if (slogan) material->values.SetTexture("_SloganTex", std::move(slogan));
    if (normal) material->values.SetTexture("_BumpMap", std::move(normal));
    return material;
}

std::vector<Banner::Slogan> Banner::SlogansOf(const PZ::GameData::Club& club) {
    const bool isLocal = PZ::ABTest::LocalizedSlogan() && !club.LocalizedSlogans.empty();
    // Has to belong to the same list as the loop below reads, since it decides whether the texts
    // are put into capitals.
    const bool isArabic = isLocal ? club.LocalizedSlogansAR : club.SlogansAR;
    std::vector<Slogan> slogans;
    for (const std::string& written : isLocal ? club.LocalizedSlogans : club.Slogans) {
        std::string text = isArabic ? written : rt::ToUpper(written);
        std::erase(text, '\0');
        if (!text.empty()) slogans.push_back(RenderText(text));
    }
    return slogans;
}

/// `nationFlag` is none in a match of clubs.
Banner::Fans Banner::Prepare(const PZ::GameData::Club* club, int kit, const Picture& nationFlag) {
    const std::vector<Slogan> slogans = club ? SlogansOf(*club) : std::vector<Slogan>();
    Fans fans;
    std::tie(fans.color1, fans.color2) =
        club && club->TourFlagColor ? *club->TourFlagColor : TeamAvatarHelper::GetTeamFlagColor(kit);

    const Picture folds = Preserved("Assets/Models/stadium/flag_normal_2.png");
    Pool patterned;   // each of the first slogans on a pattern of its own
    // Three slogans give 3 patterned designs, 3 wide ones and 6 small ones. From the sixth slogan
    // on there is no patterned design, as there are only five patterns.
    for (size_t k = 0; k < slogans.size(); ++k) {
        const auto& [words, size] = slogans[k];
        if (k < 5) patterned.push_back({MakeMaterial(BannerPattern(k + 1), nullptr, words, nullptr), size});
        fans.slogan.push_back({MakeMaterial(BannerPattern(1), nationFlag, words, folds), size});
        for (const size_t stripes : {4, 5})
            fans.smallSlogan.push_back({MakeMaterial(BannerPattern(stripes), nullptr, words, nullptr), size});
    }
    fans.striped = nationFlag ? patterned : fans.smallSlogan;
    fans.plain = patterned;
    // `plain` must never be empty, because Paint falls back on it and picks from it unasked. So
    // without slogans it still gets one design, which has no words.
    if (nationFlag || slogans.empty())
        fans.plain = {
            {MakeMaterial(nationFlag ? nationFlag : BannerPattern(1), nullptr, nullptr, nullptr), {}}};
    return fans;
}

void Banner::Enabled() {
    MatchDay::HasLoserLeft() = false;
    banners.clear();
    opponentsBanners.clear();
    if (!MatchDay::HasDressing()) {
        for (rt::Object* child : Owner().Children()) child->SetActive(false);
        return;
    }
    // Taken once only: at a later showing the first child may already wear a painted material, and
    // each copy would carry its pictures along.
    if (const auto* first = Owner().GetBelow<rt::MeshRenderer>(true);
        !templateMaterial && first && !first->materials.empty())
        templateMaterial = first->materials.front();
    const PZLevel::Stadium* stadium = MatchDay::ClothDressing();
    if (!stadium || !templateMaterial) return;

    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    const auto [myKit, oppoKit] = MatchDay::Kits();
    const auto [myFlag, oppoFlag] =
        MatchDay::IsNational() ? Flag::GetNationFlags() : std::pair<Flag::Picture, Flag::Picture>();
    const Fans mine = Prepare(match.GetMyClub(), myKit, myFlag),
               theirs = Prepare(match.OppoClub, oppoKit, oppoFlag);
    const bool cheersHero = MatchDay::CheersHero(2);

    for (rt::Object* child : Owner().Children()) {
        const PZLevel::Banner* entry = MatchDay::Entry(stadium->Banners(), child->Name());
        child->SetActive(entry && entry->Active());
        auto* cloth = child->Get<rt::MeshRenderer>();
        if (!child->IsActive() || !cloth) continue;
        // Side -1 is the guests, and other values count as the hosts. At home -1 therefore gives
        // `theirs`; away it gives `mine`, since the player is then the guest.
        const Fans& fans = (entry->Side() != -1) == MatchDay::IsHome() ? mine : theirs;
        // Values of the last showing would otherwise remain, such as _OneInk on a cloth that no
        // longer shows the hero.
        cloth->block.Clear();
        cloth->block.SetColor("_BgColor1", fans.color1);
        cloth->block.SetColor("_BgColor2", fans.color2);
        cloth->block.SetNumber("_ShowFlag", 0);
        if (cheersHero && IsHeroBanner(*child))
            PaintHero(*cloth);
        else
            Paint(*cloth, fans);
        banners.push_back(cloth);
        if (&fans == &theirs) opponentsBanners.push_back(cloth);
    }
}

void Banner::PaintHero(rt::MeshRenderer& cloth) const {
    const int type = cloth.Owner().Tag() == "player_banner" ? 1 : 2;
    cloth.materials = {MakeMaterial(
        Preserved("Assets/Models/stadium2/player_banners_s2.png"), nullptr,
        PlayerAppearanceTool::CombineNameNumberTexture(PZ::GameDataEffective::Now().MyTeamAvatarId, type),
        Preserved("Assets/Models/stadium2/player_banners_s2_n.png"))};
    cloth.block.SetNumber("_OneInk", 1);
}

void Banner::Paint(rt::MeshRenderer& cloth, const Fans& fans) const {
    const std::string& tag = cloth.Owner().Tag();
    const Pool* pool = tag == "banner_slogan"     ? &fans.slogan
                       : tag == "banner_slogan_s" ? &fans.smallSlogan
                       : tag == "banner_flag_s"   ? &fans.striped
                                                  : &fans.plain;
    if (pool->empty()) pool = &fans.plain;   // a side without slogans
    // Cloths that draw the same design share its material, so what is set below goes into the
    // cloth's own block.
    const Design design = rt::Random::ForLooks().Pick(*pool);
    cloth.materials = {design.material};

    rt::ShaderValues& block = cloth.block;
    const bool isNational = MatchDay::IsNational();
    // From here on the pool decides and not the tag: a cloth tagged for slogans whose side has
    // none is treated as plain.
    PlaceSlogan(block, design.sloganSize, pool == &fans.slogan ? WideFrame : SmallFrame);
    if (pool == &fans.plain) {
        if (isNational) block.SetNumber("_NationFlagBg", 1);
        if (tag == "player_flag") block.SetNumber("_ShowSlogan", 0);
    } else if (pool == &fans.slogan) {
        block.SetColor("_BgColor2", fans.color1);
        if (isNational) {
            block.Remove("_ShowFlag");
            block.SetNumber("_NationFlag", 1);
            block.SetNumber("_SloganOffsetX", 0.15f);
        } else {
            block.SetColor("_FlagColor1", fans.color1);
            block.SetColor("_FlagColor2", fans.color2);
        }
    } else if ((pool == &fans.smallSlogan || !isNational) && rt::Random::ForLooks().Int(0, 3) == 2) {
        block.SetColor("_BgColor2", fans.color1);   // one in three has no pattern
    }
}

void Banner::Update() {
    // The exchange empties the list, so this is done once although the flag stays set. The cloths
    // must leave `banners` too, or the loop below would switch them on again.
    if (MatchDay::HasLoserLeft())
        for (const auto& cloth : std::exchange(opponentsBanners, {})) {
            if (cloth) cloth->SetEnabled(false);
            std::erase(banners, cloth);
        }
    for (const auto& cloth : banners)
        if (cloth) cloth->SetEnabled(!MatchDay::IsUnderTifo(cloth->Owner()));
}
