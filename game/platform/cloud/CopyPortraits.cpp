// The members of the copies' views that need the catalogue of looks, which the save itself does not know.

#include "game/avatar/catalogue/AvatarSave.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/gamedata/looks/ProfilePicInfo.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveCopies.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"

namespace {

// Builds the portrait from what the copy itself says: worn is asked once for each part, so both
// copies share this code and differ in the function they pass. The copy's progress goes in as the
// level.
ProfilePicInfo PortraitOfCopy(int (*worn)(Srv::AvatarParts), const std::string& clubId, int progress) {
    const PZ::GameData::Club* club = PZ::GameData::GetClubById(clubId);
    // An id that finds no club, such as the empty one of a copy without a club, falls back to
    // GetYonthTeam. Where that gives null too, ClubChoice becomes -1.
    if (!club) club = PZ::GameData::GetYonthTeam();
    return {.HairId = worn(Srv::hair),
            .HairColorIndex = worn(Srv::haircolor_index),
            .BeardId = worn(Srv::beard),
            .HeadId = worn(Srv::head),
            .FaceId = worn(Srv::face),
            .GlassesId = worn(Srv::glasses),
            .Level = progress,
            .ClubChoice = club ? club->AvatarId : -1,
            .HairSpecColorIndex = worn(Srv::hairspeccolor_index)};
}

}   // namespace

ProfilePicInfo OLData::ProfilePicInfo() {
    return PortraitOfCopy(AvatarSaveOL::GetAvatarID, EasySaveOL::GetString(saveKey::seasonClub, ""),
                          Progress());
}

ProfilePicInfo ExternalData::ProfilePicInfo() {
    return PortraitOfCopy(AvatarSaveExternal::GetAvatarID,
                          EasySaveExternal::GetString(saveKey::seasonClub, ""), Progress());
}
