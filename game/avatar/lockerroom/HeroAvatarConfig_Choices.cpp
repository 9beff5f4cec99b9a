// What a choice in the locker room does.

#include "game/avatar/catalogue/AvatarManager.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/lockerroom/HeroAvatarConfig.h"
#include "game/net/save/EasySave.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Text.h"

// Stores a choice in the save and then redraws the figure or the ball. OnChangeItem sorts by part:
// hair, beard, glasses and sleeves have handlers of their own, the rest is stored as it is. The
// handlers keep one rule from both sides, that the pumpkin head goes with no beard or glasses and
// the ski cap with no mask: the hair handler takes them off, the other two refuse them.
static bool WearsCut(int id) {
    return AvatarSave::GetAvatarID(Srv::hair, false) == id;
}

/// Where the save keeps the colour or highlight that a cut was last worn with.
static std::string KeyOfCut(int id, std::string_view part, bool instance) {
    // Cut 7 worn with instance set gives "cut_7_color_instance", so the two looks never share a
    // remembered colour.
    return rt::Format("cut_{0}_{1}{2}", id, part, instance ? "_instance" : "");
}

void HeroAvatarConfig::OnChangeItem(const BaseInfo& item, bool instance) {
    const Srv::AvatarParts part = item.GetAvatarType();
    // The cast holds only because the part says what kind of item this is; so does the one for
    // sleeves.
    if (part == Srv::hair) return OnChangeHair(static_cast<const HairInfo&>(item), instance);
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

void HeroAvatarConfig::OnChangeHair(const HairInfo& hairInfo, bool instance) {
    using namespace AvatarIds;
    AvatarManager& items = AvatarManager::Instance();
    // Read before anything is stored, since the cut that is coming off still has to be filed with
    // its colours.
    const int wornCut = AvatarSave::GetAvatarID(Srv::hair, instance),
              wornColor = items.GetMyHairColorIndex(instance),
              wornHighlight = items.GetMyHairSpecColorIndex(instance);
    EasySave::SetInt(KeyOfCut(wornCut, "color", instance), wornColor);
    EasySave::SetInt(KeyOfCut(wornCut, "highlight", instance), wornHighlight);
    // A cut that was never worn starts with its first colour. The list must not be empty even if a
    // colour is saved, for the default is worked out either way.
    const int color =
        EasySave::GetInt(KeyOfCut(hairInfo.Id, "color", instance), hairInfo.GetHairColors(instance).at(0));
    // A new cut that starts in the worn colour keeps the worn highlight too. With colour 3 and
    // highlight 5 worn, a first colour of 3 keeps 5, and any other takes the cut's first
    // highlight.
    const int highlight =
        EasySave::GetInt(KeyOfCut(hairInfo.Id, "highlight", instance),
                         color == wornColor ? wornHighlight : hairInfo.GetHairSpecColors(instance).at(0));
    items.SetAvatar(Srv::hair, hairInfo.Id, instance);
    const bool hidesFace = hairInfo.Id == PumpkinHead;
    if (hidesFace) {
        items.SetAvatar(Srv::beard, NoBeard, instance);
        items.WearFirstBeardColors(instance);
    }
    if (hidesFace || (hairInfo.Id == SkiCap && AvatarSave::GetAvatarID(Srv::glasses, instance) == Mask))
        items.SetAvatar(Srv::glasses, NoGlasses, instance);
    // Last, because it refreshes the figure, once, when beard and glasses are settled.
    OnChangeHairColor(color, highlight, instance);
}

void HeroAvatarConfig::OnChangeHairColor(int colorIndex, int specColorIndex, bool instance) {
    AvatarManager& items = AvatarManager::Instance();
    // An index past the end wraps round: with 10 colours, 12 becomes 2. The count must not be 0.
    items.SetAvatar(Srv::haircolor_index, colorIndex % TeamAvatarHelper::HairColorCount(), instance);
    items.SetAvatar(Srv::hairspeccolor_index, specColorIndex % TeamAvatarHelper::HairSpecColorCount(),
                    instance);
    RefreshPlayer();
}

void HeroAvatarConfig::OnChangeBeard(int id, bool instance) {
    // Taking the beard off stays allowed. A refusal stores nothing and isn't reported, so callers
    // read the save to learn what is worn.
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
    // The kit held here has its own copy of the sleeve type, and both must agree before the
    // refresh.
    currentKitInfo.SleeveType = sleeveType;
    RefreshPlayer();
}
