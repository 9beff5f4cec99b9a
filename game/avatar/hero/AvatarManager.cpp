/*
 * Loads the hair colour tables and puts together the hero's fixed look from them. GetMyAppearance
 * takes its hair colours from the tables that Init fills, so Init has to come first.
 */
#include "game/avatar/hero/AvatarManager.h"

#include <cmath>

#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/foundation/Csv.h"
#include "game/foundation/Later.h"

void AvatarManager::Init() {
    TeamAvatarHelper::InitHairColor(Common::Util::ReadCsv("heroAvatar/hairColorConfig.csv", true));
    TeamAvatarHelper::InitHairSpecColor(Common::Util::ReadCsv("heroAvatar/hairSpecColorConfig.csv", true));
    Common::Later("AvatarManager::LoadCatalogue");
}

PlayerAppearancePathInfo AvatarManager::GetMyAppearance(bool instance) const {
    using Helper = TeamAvatarHelper;
    constexpr int brown = 1;
    PlayerAppearancePathInfo look;
    look.SkinPath = Helper::GetSkinPathByName("skin_southeuropean");
    look.ShoePath = Helper::GetShoePathByName("shoe_sun");
    look.FaceTexturePaths = {
        Helper::GetFacePathByName(instance ? "face/skin_female_southeuropean" : "face/skin_southeuropean")};
    look.HairMeshName = instance ? "hair_horsetail" : "hair_quiff";
    look.HairColor = Helper::GetHairColorByIndex(brown)[0];
    look.HairDarkColor = Helper::GetHairColorByIndex(brown)[1];
    look.HairSpecColor = Helper::GetHairSpecColorByIndex(brown);
    look.BodyType = GetMyBodyType(instance);
    // Metres become whole centimetres, 1.74 to 174. Rounding keeps a float that falls just below a
    // whole number from losing a centimetre.
    look.HeroHeight = static_cast<int>(std::lround(GetMyHeight(instance) * 100));
    look.HeadMeshInfo.param = Helper::ParseHeadMorph("JawSize,25|smile,20");
    return look;
}
