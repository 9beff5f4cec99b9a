/*
 * Writes the club's name at once and keeps the shirt image disabled until the generator delivers
 * the picture for the kit.
 */
#include "game/events/road/UI_RoadClub.h"

#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/gamedata/GameData.h"
#include "game/ui/controls/Optional.h"

void UI_RoadClub::Describe(rt::Fields<UI_RoadClub>& saved) {
    saved("name", &UI_RoadClub::name);
    saved("uniform", &UI_RoadClub::uniform);
}

void UI_RoadClub::Show(const PZ::GameData::Club& club, int kit) {
    ui::SetWritten(name, PZ::GameData::GetString(club.NameStr));
    uniform->SetEnabled(false);
    // Captures the image's Ref, so a row destroyed in the meantime is caught by the null check.
    ProfilePicGenerater::Instance().GetClubPic(kit, [image = uniform](const auto& picture) {
        if (!image || !picture) return;
        image->SetTexture(picture);
        image->SetEnabled(true);
    });
}
