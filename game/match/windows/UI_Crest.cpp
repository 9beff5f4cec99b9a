/*
 * Picks a nation's flag or a club's crest and hides the image when there is no sprite.
 */
#include "game/match/windows/UI_Crest.h"

#include "game/ui/pictures/FlagHelper.h"
#include "runtime/ui/UiImage.h"

static std::shared_ptr<rt::Sprite> SignOf(const PZ::GameData::Club& club) {
    if (club.IsNationalTeam()) return FlagHelper::GetNationSprite(club.Nation);
    const std::string& id = club.MotherClubId.empty() ? club.Id : club.MotherClubId;
    // "a_12" gives "crest_12". Without an underscore `find` returns npos, npos + 1 wraps to 0, and
    // the whole id is used.
    return FlagHelper::GetSprite("AdLogo", "crest_" + id.substr(id.find('_') + 1));
}

void UI_Crest::Show(const PZ::GameData::Club* club) {
    auto* image = Get<rt::UiImage>();
    image->SetSprite(club ? SignOf(*club) : nullptr);
    image->SetEnabled(image->Sprite() != nullptr);
}
