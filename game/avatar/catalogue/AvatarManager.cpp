// The start, and what the heroes own.

#include "game/avatar/catalogue/AvatarManager.h"

#include <algorithm>

#include "game/avatar/collection/TourChestManager.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/net/save/LocalDataBase.h"
#include "game/protocol/Record.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Random.h"

// The steps depend on each other: saved ids are looked up in the loaded catalogue, the repairs
// compare what is worn with what is owned, and CheckHeroSkin goes by the worn face and head.
// `instance` picks between two separate sets of owned and worn items; the hero skin is settled
// here for one of them only.
void AvatarManager::Init() {
    Load();
    unlocked = instanceUnlocked = {};
    LoadUnLockedAvatar(false);
    LoadUnLockedAvatar(true);
    TourChestManager::Instance()
        .CheckAcquiredAvatars();   // before the repair, which takes off what is not owned
    CheckCurrentAvatarValid(false);
    CheckCurrentAvatarValid(true);
    CheckHeroSkin(false);
}

// The order counts too: when an item is already owned and its own part has nothing left,
// AddUnlockedItem seeks a replacement in these parts from first to last.
std::span<const Srv::AvatarParts> AvatarManager::NeedUnlockTypes() {
    static constexpr Srv::AvatarParts parts[] = {
        Srv::hair,     Srv::head,        Srv::beard,     Srv::glasses,     Srv::shoe,        Srv::cele_glove,
        Srv::cele_hat, Srv::cele_jacket, Srv::cele_mask, Srv::cele_motion, Srv::sleeve_type, Srv::glove,
        Srv::ball,     Srv::ball_trail,  Srv::body_vfx,  Srv::hero_skin};
    return parts;
}

bool AvatarManager::IsNeedUnLockItem(Srv::AvatarParts part) {
    return std::ranges::count(NeedUnlockTypes(), part) > 0;
}

const std::vector<int>& AvatarManager::Owned(Srv::AvatarParts part, bool instance) const {
    return (instance ? instanceUnlocked : unlocked).at(part);
}

// Hero skins with a female face are left out unless `instance` is set, so they are neither drawn
// at random nor counted as missing by AvatarAllGet.
AvatarManager::List<BaseInfo> AvatarManager::Obtainable(Srv::AvatarParts part, bool instance) const {
    List<BaseInfo> items = GetAllInfoByType(part);
    if (part == Srv::hero_skin && !instance)
        std::erase_if(
            items, [this](const BaseInfo* item) { return GetHeroSkinInfo(item->Id)->FaceInfo->IsFemale(); });
    return items;
}

void AvatarManager::Own(const BaseInfo& item, bool onTop, bool instance) {
    AvatarSave::Unlock(item.Id, onTop, instance);
    std::vector<int>& owned = (instance ? instanceUnlocked : unlocked)[item.GetAvatarType()];
    // Celebration items have no list in the catalogue, so they go to the save but not into
    // `owned`. An item that is already owned keeps its place even with `onTop`.
    const bool isListed = !GetAllInfoByType(item.GetAvatarType()).empty();
    if (isListed && std::ranges::count(owned, item.Id) == 0)
        owned.insert(onTop ? owned.begin() : owned.end(), item.Id);
}

void AvatarManager::LoadUnLockedAvatar(bool instance) {
    // Saved ids that the catalogue does not know are passed over. The call below then sees to it
    // that parts with a list have at least one owned item.
    for (const int id : AvatarSave::GetUnlockedID(instance))
        if (const BaseInfo* item = GetInfoById(id)) Own(*item, false, instance);
    UnlockIfNotEnough(1, false, instance);
}

// Returns the id that was really given, which need not be the one asked for, or a code for the
// reason why nothing was; AddNewItem counts on these codes being below 0.
int AvatarManager::AddUnlockedItem(int id, bool instance, bool onTop) {
    if (id < 0 || BaseInfo::GetTypeById(id) >= PartCount) {
        rt::Log::Warning("avatar item {0} is of no part", id);
        return NothingLeft;
    }
    const auto part = static_cast<Srv::AvatarParts>(BaseInfo::GetTypeById(id));
    const BaseInfo* item = GetInfoById(id);
    // An unknown id within a valid part asks for any item of that part: if 3000 is no item, 3000 /
    // 1000 = 3 draws a hair. UnlockAnyOf calls back with an id that exists, so this does not go
    // round again.
    if (!item) return UnlockAnyOf(part, instance);
    // Past this line something is still locked, so the search for a replacement below has
    // something to find.
    if (AvatarAllGet(instance)) return AllOwned;
    if (!IsNeedUnLockItem(part)) {
        rt::Log::Error("unlock unsupport item,its id is:{0}its type is：{1}", id, Record::EnumText(part));
        return NotUnlockable;
    }
    if (!IsItemUnLocked(id, instance)) {
        Own(*item, onTop, instance);
        return id;
    }
    int other = TryGetAAvatar(part, instance);
    for (const Srv::AvatarParts next : NeedUnlockTypes())
        if (other == NothingLeft) other = TryGetAAvatar(next, instance);
    return other;
}

int AvatarManager::AddNewItem(int id, bool onTop) {
    const int won = AddUnlockedItem(id, false, onTop);
    if (won < 0) return won;
    rt::Settings::SetInt(NewMark(won), 1);
    rt::Settings::SetInt(AnyNewMark, 1);
    return won;
}

// Draws among owned items too; if one comes up, AddUnlockedItem gives a locked one instead, or
// reports that all are owned. Beards take part only if their table marks them available.
int AvatarManager::UnlockAnyOf(Srv::AvatarParts part, bool instance) {
    rt::Log::Info("random get avatar type:{0}", Record::EnumText(part));
    List<BaseInfo> candidates = Obtainable(part, instance);
    if (part == Srv::beard)
        std::erase_if(candidates,
                      [this](const BaseInfo* beard) { return !GetBeardInfo(beard->Id)->Available; });
    const BaseInfo* drawn = rt::Random::Shared().Pick(candidates);
    return drawn ? AddUnlockedItem(drawn->Id, instance, false) : NothingLeft;
}

int AvatarManager::TryGetAAvatar(Srv::AvatarParts part, bool instance) {
    const std::vector<int> locked = LockedAvatar(part, instance);
    if (locked.empty()) return NothingLeft;
    const int id = rt::Random::Shared().Pick(locked);
    Own(*GetInfoById(id), false, instance);
    return id;
}

std::vector<int> AvatarManager::LockedAvatar(Srv::AvatarParts part, bool instance) const {
    std::vector<int> locked;
    for (const BaseInfo* item : Obtainable(part, instance))
        if (std::ranges::count(Owned(part, instance), item->Id) == 0) locked.push_back(item->Id);
    return locked;
}

// True also for a part without items, so the celebration parts do not keep AvatarAllGet from being
// true.
bool AvatarManager::IsAllUnlock(Srv::AvatarParts part, bool instance) const {
    return LockedAvatar(part, instance).empty();
}

bool AvatarManager::AvatarAllGet(bool instance) const {
    return std::ranges::all_of(NeedUnlockTypes(), [&](auto part) { return IsAllUnlock(part, instance); });
}

int AvatarManager::UnlockedCount(Srv::AvatarParts part, bool instance) const {
    return static_cast<int>(Owned(part, instance).size());
}

int AvatarManager::AvatarUnlockedCount(bool instance) const {
    int count = 0;
    for (const Srv::AvatarParts part : NeedUnlockTypes()) count += UnlockedCount(part, instance);
    return count;
}

// Both the list and the save must forget the id; left in the save, it would come back with the
// next LoadUnLockedAvatar.
void AvatarManager::ClearAvatar(int id, bool instance) {
    for (std::vector<int>& owned : instance ? instanceUnlocked : unlocked) std::erase(owned, id);
    AvatarSave::RemoveUnlock(id, instance);
}

void AvatarManager::ClearAllAvatar(bool instance) {
    (instance ? instanceUnlocked : unlocked) = {};
    AvatarSave::ClearAvatars(instance);
}

AvatarManager::List<BaseInfo> AvatarManager::GetUnLockedInfo(Srv::AvatarParts part, bool instance) const {
    // With this flag set, everything obtainable is returned as if unlocked, but the lists of owned
    // items are not changed.
    if (LocalDataBase::Data().cheated()) return Obtainable(part, instance);
    List<BaseInfo> items;
    for (const int id : Owned(part, instance)) items.push_back(GetInfoById(id));
    return items;
}

int AvatarManager::PiecesNeeded(int id) {
    const CollectionConfig* item = TourChestManager::GetMainCollectionConfig(id);
    return item ? item->Quantity : 0;
}

int AvatarManager::PiecesCollected(int id) {
    return LocalDataBase::GetAvatarJigsawQuantity(id, static_cast<int>(ChestType::Avatar));
}

AvatarManager::List<BaseInfo> AvatarManager::BeingCollected(Srv::AvatarParts part, bool instance,
                                                            bool isBegun) const {
    List<BaseInfo> items;
    if (LocalDataBase::Data().cheated()) return items;
    // For an item of 5 pieces, 2 collected put it in GetJigsawInfo, and none collected in
    // GetWholeLockedInfo. Items that need 0 pieces appear in neither.
    for (const int id : LockedAvatar(part, instance))
        if ((PiecesCollected(id) > 0) == isBegun && PiecesNeeded(id) > 0) items.push_back(GetInfoById(id));
    return items;
}

AvatarManager::List<BaseInfo> AvatarManager::GetJigsawInfo(Srv::AvatarParts part, bool instance) const {
    return BeingCollected(part, instance, true);
}

AvatarManager::List<BaseInfo> AvatarManager::GetWholeLockedInfo(Srv::AvatarParts part, bool instance) const {
    return BeingCollected(part, instance, false);
}

void AvatarManager::UnlockIfNotEnough(int needCount, bool afterChoosePlayer, bool instance) {
    // `needCount` plays no part in this branch, which hands out a fixed set and one haircut drawn
    // at random.
    if (afterChoosePlayer && PZ::ABTest::SimpleStyle()) return GiveStarterItems(instance);
    for (const Srv::AvatarParts part : NeedUnlockTypes()) UnlockIfNotEnough(part, needCount, instance);
}

void AvatarManager::UnlockIfNotEnough(Srv::AvatarParts part, int needCount, bool instance) {
    const bool onlyTheFirstIsFree = part == Srv::glove || part == Srv::ball || part == Srv::glasses ||
                                    part == Srv::ball_trail || part == Srv::body_vfx;
    for (const BaseInfo* item : GetAllInfoByType(part)) {
        // Counted anew for each item, since Own adds nothing for one already owned. With only the
        // second item owned and 3 needed, the first and third are added.
        if (UnlockedCount(part, instance) >= needCount) return;
        Own(*item, false, instance);
        if (onlyTheFirstIsFree) return;
    }
}

void AvatarManager::GiveStarterItems(bool instance) {
    using namespace AvatarIds;
    GetMyHairInfo(instance);
    const auto secondCuts = instance ? std::array{3010, 3038, 3059} : std::array{3047, 3056, 3059};
    AddUnlockedItem(rt::Random::Shared().Pick(secondCuts), instance, false);
    // A hero who wears a beard keeps it; NoBeard is put on only where there is none.
    const bool wearsBeard = GetMyBeard(instance) != nullptr;
    AddUnlockedItem(NoBeard, instance, false);
    if (!wearsBeard) AvatarSave::SetAvatar(Srv::beard, NoBeard, instance);
    for (const int id : {NoGlasses, NoGlove, NoSleeve, PlainBall, PlainTrail, NoBodyEffect}) {
        AddUnlockedItem(id, instance, false);
        AvatarSave::SetAvatar(static_cast<Srv::AvatarParts>(BaseInfo::GetTypeById(id)), id, instance);
    }
}

void AvatarManager::CheckCurrentAvatarValid(bool instance) {
    struct Range {
        Srv::AvatarParts part;
        int least, most, repaired;
    };
    // Worn values that are plain numbers, each with its lowest and highest allowed value and a
    // substitute. A height of 195 becomes 180, not the nearest limit of 190.
    const Range ranges[] = {{Srv::haircolor_index, 0, TeamAvatarHelper::HairColorCount() - 1, 0},
                            {Srv::body_type, 0, 2, static_cast<int>(BodyType::Normal)},
                            {Srv::coat_number, 1, INT32_MAX, 99},
                            {Srv::hero_height, 160, 190, 180},
                            {Srv::national_coat_number, 1, INT32_MAX, 99},
                            {Srv::hairspeccolor_index, 0, TeamAvatarHelper::HairSpecColorCount() - 1, 0}};
    for (const auto& [part, least, most, repaired] : ranges)
        if (const int worn = AvatarSave::GetAvatarID(part, instance); worn < least || worn > most)
            SetAvatar(part, repaired, instance);
    if (AvatarSave::GetAvatarID(Srv::sleeve_type, instance) == -1)
        SetMySleeveType(SleeveType::NoneSleeve, instance);

    // For these parts the worn value is an item id and must be owned; otherwise the front of the
    // owned list replaces it, which is where Own puts items added with `onTop`.
    for (const auto part : {Srv::skin, Srv::hair, Srv::beard, Srv::face, Srv::glove, Srv::tattoo, Srv::shoe,
                            Srv::celebration, Srv::ball, Srv::glasses, Srv::ball_trail, Srv::body_vfx}) {
        const std::vector<int>& owned = Owned(part, instance);
        // Parts outside NeedUnlockTypes, such as skin and face, get nothing from
        // UnlockIfNotEnough, so their list can be empty; the worn id then stays as it is.
        if (owned.empty())
            rt::Log::Info("no available Avatar on {0}", Record::EnumText(part));
        else if (std::ranges::count(owned, AvatarSave::GetAvatarID(part, instance)) == 0)
            SetAvatar(part, owned.front(), instance);
    }
}

void AvatarManager::CheckHeroSkin(bool instance) {
    if (GetMyHeroSkinInfo(instance)) return;
    const List<HeroSkinInfo> ofFace = GetAllHeroSkinInfoByFace(GetMyFace(instance).Id);
    // Comparing addresses is enough, because the catalogue holds one record per head and hero
    // skins point to it.
    const auto ofHead = std::ranges::find(ofFace, &GetMyHeadInfo(instance), &HeroSkinInfo::HeadInfo);
    // The best match has both the face and the head of the hero; next comes the first person with
    // that face, and last the first person in the table.
    const int id = ofHead != ofFace.end() ? (*ofHead)->Id
                   : ofFace.empty()       ? First<HeroSkinInfo>().Id
                                          : ofFace.front()->Id;
    AddUnlockedItem(id, instance, false);
    SetMyHeroSkin(id, instance);
}
