// What a choice in the locker room does.

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/protocol/message.pb.h"

static bool WearsCut(int id) {
    return AvatarSave::GetAvatarID(Srv::hair, false) == id;
}

void HeroAvatarConfig::OnChangeItem(const BaseInfo& item, bool instance) {
    const Srv::AvatarParts part = item.GetAvatarType();
    if (part == Srv::hair) return OnChangeHair(static_cast<const HairInfo&>(item), instance, -1);
    if (part == Srv::beard) return OnChangeBeard(item.Id, instance);
    if (part == Srv::glasses) return OnChangeGlasses(item.Id, instance);
    if (part == Srv::sleeve_type)
        return OnChangeSleeveType(static_cast<const SleeveInfo&>(item).SleevType, instance);
    AvatarManager::Instance().SetAvatar(part, item.Id, instance);
    if (part == Srv::ball)
        RefreshBall();
    else if (part != Srv::ball_trail && part != Srv::body_vfx)   // those show only in a match
        RefreshPlayer();
}

void HeroAvatarConfig::OnChangeHair(const HairInfo& hairInfo, bool instance, int hairColorIndex) {
    using namespace AvatarIds;
    AvatarManager& items = AvatarManager::Instance();
    if (hairColorIndex == -1) hairColorIndex = hairInfo.GetHairColors(instance).at(0);
    items.SetAvatar(Srv::hair, hairInfo.Id, instance);
    const bool hidesFace = hairInfo.Id == PumpkinHead;
    if (hidesFace) {
        items.SetAvatar(Srv::beard, NoBeard, instance);
        items.WearFirstBeardColors(instance);
    }
    if (hidesFace || (hairInfo.Id == SkiCap && AvatarSave::GetAvatarID(Srv::glasses, instance) == Mask))
        items.SetAvatar(Srv::glasses, NoGlasses, instance);
    if (hairColorIndex == items.GetMyHairColorIndex(instance))
        RefreshPlayer();
    else
        OnChangeHairColor(hairColorIndex, hairInfo.GetHairSpecColors(instance).at(0), instance);
}

void HeroAvatarConfig::OnChangeHairColor(int colorIndex, int specColorIndex, bool instance) {
    AvatarManager& items = AvatarManager::Instance();
    items.SetAvatar(Srv::haircolor_index, colorIndex % TeamAvatarHelper::HairColorCount(), instance);
    items.SetAvatar(Srv::hairspeccolor_index, specColorIndex % TeamAvatarHelper::HairSpecColorCount(),
                    instance);
    RefreshPlayer();
}

void HeroAvatarConfig::OnChangeBeard(int id, bool instance) {
    if (WearsCut(AvatarIds::PumpkinHead) && id > AvatarIds::NoBeard) return;
    AvatarManager::Instance().SetAvatar(Srv::beard, id, instance);
    AvatarManager::Instance().WearFirstBeardColors(instance);
    RefreshPlayer();
}

void HeroAvatarConfig::OnChangeBeardColor(int colorIndex, int color1Index, int color2Index, bool instance) {
    AvatarManager::Instance().SetMyBeardColors(colorIndex, color1Index, color2Index, instance);
    RefreshPlayer();
}

void HeroAvatarConfig::OnChangeGlasses(int id, bool instance) {
    using namespace AvatarIds;
    if ((WearsCut(PumpkinHead) && id > NoGlasses) || (WearsCut(SkiCap) && id == Mask)) return;
    AvatarManager::Instance().SetAvatar(Srv::glasses, id, instance);
    RefreshPlayer();
}

void HeroAvatarConfig::OnChangeSleeveType(SleeveType sleeveType, bool instance) {
    AvatarManager::Instance().SetMySleeveType(sleeveType, instance);
    currentKitInfo.SleeveType = sleeveType;
    RefreshPlayer();
}
