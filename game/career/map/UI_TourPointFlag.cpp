/*
 * Paints the career map's flag and moves it between points. ShowSideOf turns a scene into a
 * picture, either a nation's sprite or a club flag printed pixel by pixel, and hands it to the
 * cloth, which builds its waving mesh from the game clock. StandAt places the pole and stores the
 * side it flies to; Raise animates with that stored side, so StandAt has to come first for the
 * flag to face the right way. CoveredAt works out the space of a stand without moving the flag.
 */
#include "game/career/map/UI_TourPointFlag.h"

#include <cmath>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/foundation/data/Numbers.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/match/MatchKind.h"
#include "game/net/save/PlayerSetting.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/pictures/FlagHelper.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Texture.h"
#include "runtime/scene/Fields.h"
#include "runtime/tween/Tween.h"
#include "runtime/ui/UiPlate.h"

namespace {

/// Where a club's flag has its second colour; x and y from 0 to 1.
bool IsSecondColour(int type, float x, float y) {
    // The shares are of the whole flag. Type 7 is a wedge from the x = 0 edge: at y = 0.5 it
    // reaches x = 0.55, and at y = 0 it has shrunk to nothing, since 0.5 * 1.1 = 0.55. Type 6 is a
    // cross whose upright sits off the middle, at 0.38. A type without a case gets two halves,
    // split at y = 0.5.
    switch (type) {
        case 2:
            return y < x;
        case 3:
            return y > 0.34f && y < 0.66f;
        case 4:
            return x > 0.5f;
        case 5:
            return (x > 0.5f) == (y > 0.5f);
        case 6:
            return std::abs(y - 0.5f) < 0.12f || std::abs(x - 0.38f) < 0.08f;
        case 7:
            return x < 0.55f - std::abs(y - 0.5f) * 1.1f;
        default:
            return y < 0.5f;
    }
}

std::shared_ptr<rt::Texture> PrintClubFlag(int type, const TeamAvatarHelper::ColorPair& colors) {
    constexpr int side = 256;
    rt::Image picture(side, side);
    const rt::Color8 first = colors.first, second = colors.second;
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x)
            picture.SetPixel(x, y, IsSecondColour(type, float(x) / side, float(y) / side) ? second : first);
    return std::make_shared<rt::Texture>(std::move(picture),
                                         rt::TextureOptions{.mips = true, .readable = true});
}

}   // namespace

/// In strips; those that turn from the sun are a tone darker.
void UI_WavingCloth::FillMesh(rt::UiMesh& mesh, float pixelsPerUnit) {
    if (!ShownTexture()) return;
    constexpr int strips = 24;
    constexpr float slope = rt::UiPlate::Slope;
    const rt::Rect area = Box().Area();
    // One wave passes in 2π / 3, about 2.1 seconds. The remainder is taken in double, before the
    // cast, so the float stays small and keeps its precision however long the game has run; the
    // sine repeats after 2π, so the wrap doesn't show.
    const auto wave = static_cast<float>(std::fmod(rt::Clock::GameTime() * -3, 2 * M_PI));
    const float feather = 1 / pixelsPerUnit;
    for (int strip = 0; strip < strips; ++strip) {
        // A shaded strip loses less blue than red and green: 0.83 * 0.5 + 0.48 = 0.895 against
        // 0.83, which makes the shade cooler and not just darker.
        const float tone = std::cos((float(strip) + 0.5f) / strips * 5.6f + wave) > 0.55f ? 0.83f : 1;
        const rt::Color8 ink = color * rt::Color{tone, tone, tone * 0.5f + 0.48f, 1};
        const rt::Color8 clear{ink.r, ink.g, ink.b, 0};
        const auto first = static_cast<uint32_t>(mesh.vertices.size());
        for (const float u : {float(strip) / strips, float(strip + 1) / strips}) {
            // The sine is multiplied by u, so the cloth is still at the pole (u = 0) and swings
            // most at its free end, by 13% of its height. The first term makes the cloth rise
            // along its width.
            const float lift =
                u * area.width * slope / 2 - std::sin(u * 5.6f + wave) * area.height * 0.13f * u;
            const rt::Vec2 low{area.x + u * area.width, area.y + lift};
            const rt::Vec2 high = low + rt::Vec2{slope, 1} * area.height;
            const float column = uv.x + u * uv.width;
            // The outer two vertices of a column are transparent and lie 1 / pixelsPerUnit further
            // out, so the upper and lower edges fade instead of showing steps.
            mesh.vertices.push_back({low - rt::Vec2{0, feather}, {column, uv.y}, clear});
            mesh.vertices.push_back({low, {column, uv.y}, ink});
            mesh.vertices.push_back({high, {column, uv.Top()}, ink});
            mesh.vertices.push_back({high + rt::Vec2{0, feather}, {column, uv.Top()}, clear});
        }
        // Four vertices per column and two columns per strip give three quads: fade, cloth, fade.
        // `at + 4` is the same height in the right column. Neighbouring strips don't share
        // vertices, because their tones may differ.
        for (uint32_t at = first; at < first + 3; ++at)
            mesh.indexes.insert(mesh.indexes.end(), {at, at + 1, at + 5, at, at + 5, at + 4});
    }
}

void UI_TourPointFlag::Describe(rt::Fields<UI_TourPointFlag>& saved) {
    saved("flag", &UI_TourPointFlag::flag);
    saved("textCurrent", &UI_TourPointFlag::textCurrent);
    saved("fxCurrent", &UI_TourPointFlag::fxCurrent);
    saved("cloth", &UI_TourPointFlag::cloth);
}

/// Asks the tables, not the match that is set up: that may be an old one which the player has tapped.
void UI_TourPointFlag::ShowSideOf(int sceneId) {
    const PZ::GameData::Scene* scene = PZ::GameData::GetSceneById(sceneId, {});
    const PZ::GameData::Club* club = scene ? PZ::GameData::GetMyClubByScene(*scene, {}) : nullptr;
    // The exchange stores the new id while comparing it with the old one, so a second call for the
    // same club doesn't print the flag again. Without a scene or a club the cloth keeps its
    // picture and the stored id stays.
    if (!club || std::exchange(CurrentFlag, club->Id) == club->Id) return;
    const auto nation = PZ::GameData::IsNationalMatch(*scene, {})
                            ? FlagHelper::GetNationSprite(PlayerSetting::Nationality())
                            : nullptr;
    // A nation's sprite brings its own rectangle of its picture, while a printed flag fills its
    // whole texture. The cloth reads `uv` in FillMesh, so it has to change together with the
    // texture.
    cloth->uv = nation ? nation->Uv() : rt::Rect{0, 0, 1, 1};
    cloth->SetTexture(nation ? nation->Picture()
                             : PrintClubFlag(Common::IntUS::Parse(club->TourFlagType),
                                             club->TourFlagColor
                                                 ? *club->TourFlagColor
                                                 : TeamAvatarHelper::GetTeamFlagColor(club->AvatarId)));
}

constexpr std::array<UI_TourPointFlag::Stand, 4> UI_TourPointFlag::stands{
    {{{-82, 86}, false}, {{86, 86}, false}, {{120, -86}, false}, {{-120, -86}, true}}};

std::array<rt::Rect, 2> UI_TourPointFlag::CoveredAt(const Stand& stand) {
    constexpr rt::Rect pole{0, 0, 48, 268}, waving{26, 110, 208, 167};
    const auto placed = [&](const rt::Rect& part) {
        // To the left, a part is mirrored at the foot. For the foot at x = -120 the cloth, 26 to
        // 234 from the pole's outer edge, begins at -120 - 234 = -354 and ends at -146.
        const float x = stand.fliesLeft ? stand.foot.x - part.Right() : stand.foot.x + part.x;
        return rt::Rect{x, stand.foot.y + part.y, part.width, part.height};
    };
    return {placed(pole), placed(waving)};
}

void UI_TourPointFlag::StandAt(const Stand& stand) {
    side = stand.fliesLeft ? -1.f : 1.f;
    rt::UiBox& pole = rt::UiBox::Of(*flag);
    // The position is set for the pivot, not for the foot, so the pivot's distance is added. Its x
    // turns with `side`, as the scale below mirrors the flag around that pivot. Half the owner's
    // size moves the origin from the point's middle to its lower left corner.
    const rt::Vec2 pivot{pole.Pivot().x * pole.Size().x * side, pole.Pivot().y * pole.Size().y};
    pole.SetAnchoredPosition(stand.foot + pivot + rt::UiBox::Of(Owner()).Size() / 2);
    flag->Place().SetLocalScale({side, 1, 1});
}

void UI_TourPointFlag::Raise() {
    // The x scale keeps the sign of `side` at both ends of the animation; a plain 0.2 would make a
    // left-flying flag turn over while it grows.
    flag->Place().SetLocalScale({0.2f * side, 0.2f, 1});
    rt::ScaleTo(*flag, {side, 1, 1}, 0.3f).SetEase(rt::Ease::OutBack);
    textCurrent->Place().SetLocalScale({1.3f, 1.3f, 1});
    rt::ScaleTo(textCurrent->Owner(), 1, 0.1f);
    fxCurrent->Play();
}

void UI_TourPointFlag::Hide() {
    ui::Show(flag, false);
    ui::Show(textCurrent, false);
    ui::Show(fxCurrent, false);
}
