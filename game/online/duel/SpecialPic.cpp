/*
 * Describes the hero, changes pose and kit, and asks the generator for the picture, which a
 * callback puts on the image.
 */
#include "game/online/duel/SpecialPic.h"

#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/gamedata/GameData.h"
#include "game/net/save/PlayerSetting.h"
#include "runtime/ui/UiImage.h"

void SpecialPic::Refresh() {
    const rt::Ref<rt::UiRawImage> image = Get<rt::UiRawImage>();
    if (!image) return;
    // An earlier picture stays visible while the new one is made.
    image->SetEnabled(image->ShownTexture() != nullptr);

    ProfilePicInfo hero = ProfilePicGenerater::DescribeHero(false);
    hero.PoseId = pose;
    // Without a team for the nationality he keeps the club from his own description.
    if (const auto* team = PZ::GameData::GetNationalTeam(PlayerSetting::Nationality(), false))
        hero.ClubChoice = team->AvatarId;
    const auto show = [image](const ProfilePicGenerater::Picture& picture) {
        // The image may be gone by the time the picture comes.
        if (!image || !picture) return;
        image->SetTexture(picture);
        image->SetEnabled(true);
    };
    ProfilePicGenerater::Instance().GetProfilePic(hero, show, true);
}
