/*
 * Asks the generator for a portrait and puts it on the image when it comes. `Refresh` picks the
 * source, numbers the request and hands over a callback, which ends in `SetImage` if the widget
 * still exists and has not asked again since.
 */
#include "game/avatar/portrait/ProfilePic.h"

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/gamedata/GameData.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SeasonClub.h"
#include "runtime/scene/Fields.h"

// Beard and glasses are not checked, since the generator replaces unknown ones by the first of
// their kind.
static bool IsRenderableProfile(const ProfilePicInfo& info) {
    const AvatarManager& items = AvatarManager::Instance();
    return items.GetHeadInfo(info.HeadId) && items.GetHairInfo(info.HairId) && items.GetFaceInfo(info.FaceId);
}

static ProfilePicInfo HeroInHisKit(bool instance) {
    const PZ::GameDataEffective& match = PZ::GameDataEffective::Now();
    ProfilePicInfo info = ProfilePicGenerater::DescribeHero(instance);
    const auto* club = PZ::GameData::GetCurrentSeasonClub();
    // The champion road goes before a real match, and that before the career. The -1 of a hero
    // without a club is no kit; the generator turns it into its default.
    info.ClubChoice = instance        ? ProfilePicGenerater::KitOnChampionRoad()
                      : match.RealPvP ? match.MyTeamAvatarId
                      : club          ? club->AvatarId
                                      : -1;
    if (match.RealPvP) info.NationNumber = match.GetMyCoatNumber();
    return info;
}

void ProfilePic::Describe(rt::Fields<ProfilePic>& saved) {
    saved("rawImage", &ProfilePic::rawImage);
    saved("placeholder", &ProfilePic::placeholder);
    saved("wholePic", &ProfilePic::wholePic);
}

void ProfilePic::Created() {
    if (rt::UiRawImage* image = Image(); image && !image->ShownTexture()) image->SetEnabled(false);
}

// Looked up at the first need and then kept. The result may be null, which both callers check.
rt::UiRawImage* ProfilePic::Image() {
    if (!rawImage) rawImage = Owner().GetBelow<rt::UiRawImage>(true);
    return rawImage.Get();
}

void ProfilePic::Refresh(const Srv::ProfilePicInfo* srvinfo, bool forceDefault, const ProfilePicInfo* picInfo,
                         int instance) {
    if (picInfo && !IsRenderableProfile(*picInfo)) return;
    // The number is raised before the generator is asked, because a known picture comes back
    // inside that call. If a row asks for one player and then another, the first answer carries 1
    // while `requests` is 2, and it is dropped.
    const auto show = [self = rt::Ref<ProfilePic>(this), request = ++requests](const auto& picture) {
        if (self && self->requests == request) self->SetImage(picture);
    };
    ProfilePicGenerater& generator = ProfilePicGenerater::Instance();
    if (srvinfo) return generator.GetProfilePic(*srvinfo, show, wholePic);
    if (picInfo) return generator.GetProfilePic(*picInfo, show, wholePic);
    ProfilePicInfo hero = HeroInHisKit(instance != 0);
    if (const auto* collected = AvatarManager::CurrentCollectionPlayerAppearance();
        collected && !forceDefault)
        hero.appearance = *collected;
    // A collected look counts for heads; for a whole body the generator drops it.
    generator.GetProfilePic(hero, show, wholePic);
}

void ProfilePic::SetImage(std::shared_ptr<rt::Texture> texture) {
    rt::UiRawImage* image = Image();
    if (!image) return;
    if (placeholder) placeholder->SetActive(!texture);
    image->SetEnabled(texture != nullptr);
    // Moved last, since the lines above still test the texture.
    image->SetTexture(std::move(texture));
}
