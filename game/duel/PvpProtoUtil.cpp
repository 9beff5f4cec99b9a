/*
 * Turns a portrait into the card that the server passes on, and back, and picks the word for a
 * loss. Both directions walk the same table of fields, so they cannot cover different numbers. The
 * hero's own portrait is gathered from the avatar and career data and then takes the common way
 * out. A card that comes in can be copied as it is or be checked against this game's catalogue
 * first. Nothing is kept between calls.
 */
#include "game/duel/PvpProtoUtil.h"

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/portrait/ProfilePicGenerater.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/protocol/message.pb.h"

namespace {

using Card = Srv::ProfilePicInfo;

constexpr int highestShirtNumber = 99;

// One number of the portrait with its reader and writer on the card. All rows have the same types,
// so the compiler does not notice a getter paired with the setter of another field.
struct CardField {
    int ProfilePicInfo::*local;
    int32_t (Card::*get)() const;
    void (Card::*set)(int32_t);
};
// A number without a row here travels in neither direction: the card leaves it unset, and the
// local portrait keeps its own default.
constexpr CardField cardFields[] = {
    {&ProfilePicInfo::HairId, &Card::hairid, &Card::set_hairid},
    {&ProfilePicInfo::HairColorIndex, &Card::haircolorindex, &Card::set_haircolorindex},
    {&ProfilePicInfo::HairSpecColorIndex, &Card::hairspeccolorindex, &Card::set_hairspeccolorindex},
    {&ProfilePicInfo::BeardId, &Card::beardid, &Card::set_beardid},
    {&ProfilePicInfo::BeardColorIndex, &Card::beardcolorindex, &Card::set_beardcolorindex},
    {&ProfilePicInfo::BeardColor1Index, &Card::beardcolor1index, &Card::set_beardcolor1index},
    {&ProfilePicInfo::BeardColor2Index, &Card::beardcolor2index, &Card::set_beardcolor2index},
    {&ProfilePicInfo::HeadId, &Card::headid, &Card::set_headid},
    {&ProfilePicInfo::FaceId, &Card::faceid, &Card::set_faceid},
    {&ProfilePicInfo::GlassesId, &Card::glassesid, &Card::set_glassesid},
    {&ProfilePicInfo::ShoeId, &Card::shoeid, &Card::set_shoeid},
    {&ProfilePicInfo::GloveId, &Card::gloveid, &Card::set_gloveid},
    {&ProfilePicInfo::SleeveType, &Card::sleevetype, &Card::set_sleevetype},
    {&ProfilePicInfo::BodyType, &Card::bodytype, &Card::set_bodytype},
    {&ProfilePicInfo::Level, &Card::level, &Card::set_level},
    {&ProfilePicInfo::ClubChoice, &Card::clubchoice, &Card::set_clubchoice},
    {&ProfilePicInfo::NationClub, &Card::nationclub, &Card::set_nationclub},
    {&ProfilePicInfo::NationNumber, &Card::nationnumber, &Card::set_nationnumber},
};

// Nothing worn travels as id 0.
template <class Item>
int IdOfWorn(const Item* item) {
    return item ? item->Id : 0;
}

}   // namespace

Srv::ProfilePicInfo PvpProtoUtil::BuildMyProfilePic() {
    AvatarManager& hero = AvatarManager::Instance();
    // The base of the portrait. Head, face, sleeves, level and the two hair colours stay as they
    // are given here; the lines below overwrite the rest of what the card carries.
    ProfilePicInfo look = ProfilePicGenerater::DescribeHero(false);
    look.HairId = IdOfWorn(hero.GetMyHairInfo(false));
    look.BeardId = IdOfWorn(hero.GetMyBeard(false));
    look.GlassesId = IdOfWorn(hero.GetMyGlasses(false));
    look.ShoeId = IdOfWorn(hero.GetMyShoeInfo(false));
    look.GloveId = IdOfWorn(hero.GetMyGlove(false));
    look.BodyType = static_cast<int>(hero.GetMyBodyType(false));
    look.BeardColorIndex = hero.GetMyBeardColorIndex(false);
    look.BeardColor1Index = hero.GetMyBeardColor1Index(false);
    look.BeardColor2Index = hero.GetMyBeardColor2Index(false);
    const PZ::GameData::Club* club = PZ::GameData::GetCurrentSeasonClub();
    look.ClubChoice = club ? club->AvatarId : 0;
    look.NationClub = PZ::GameDataEffective::DefaultTeamAvatarId();
    look.NationNumber = AvatarSave::GetAvatarID(Srv::national_coat_number, false);
    return ToServerProfile(look);
}

Srv::ProfilePicInfo PvpProtoUtil::ToServerProfile(const ProfilePicInfo& local) {
    Card card;
    // The parentheses are needed: a call binds tighter than `.*`, so without them the member
    // pointer itself would be called.
    for (const CardField& field : cardFields) (card.*field.set)(local.*field.local);
    return card;
}

ProfilePicInfo PvpProtoUtil::ToLocalProfile(const Srv::ProfilePicInfo& server) {
    ProfilePicInfo local;
    for (const CardField& field : cardFields) local.*field.local = (server.*field.get)();
    return local;
}

// Head, hair and face decide whether there is a portrait at all. The kit and the shirt number are
// only corrected in the local copy, and the server's card stays untouched.
std::optional<ProfilePicInfo> PvpProtoUtil::TryToLocalProfile(const Srv::ProfilePicInfo& server) {
    ProfilePicInfo local = ToLocalProfile(server);
    if (!IsRenderableProfile(local)) return std::nullopt;
    if (!PZ::GameData::GetNationalTeamByAvatarId(local.NationClub, false)) local.NationClub = 0;
    // 99 stays 99, and 100 becomes -1.
    if (local.NationNumber > highestShirtNumber) local.NationNumber = -1;
    return local;
}

// A reason that is not named here, even one unknown to this game, gives the plain word. The texts
// are literals, so the caller must not free them.
const char* PvpProtoUtil::WordsForLoss(int reason) {
    return reason == Srv::PVP_END_ESCAPE       ? "lose_quit"
           : reason == Srv::PVP_END_DISCONNECT ? "lose_connection"
                                               : "lose";
}

// Beard, glasses, shoes and gloves are not looked up, so a missing one does not cost the whole
// portrait.
bool PvpProtoUtil::IsRenderableProfile(const ProfilePicInfo& local) {
    const AvatarManager& items = AvatarManager::Instance();
    return items.GetHeadInfo(local.HeadId) && items.GetHairInfo(local.HairId) &&
           items.GetFaceInfo(local.FaceId);
}
