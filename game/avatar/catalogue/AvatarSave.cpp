/*
 * Reads and changes what the two heroes wear and own, directly in the save's message in memory.
 * `WornInSave` and `OwnedInSave` choose the hero's map or list, and the other methods work on the
 * reference they get. Changes are reported through `MarkDirty`, except in `ClearAvatars` and
 * `GiveUp`, which leave that to a later write. The two copies of the save are only read, with the
 * same lookup.
 */
#include "game/avatar/catalogue/AvatarSave.h"

#include <algorithm>

#include "game/net/save/PlayerSetting.h"
#include "game/protocol/message.pb.h"

namespace {

// The `mutable_` accessors create a missing part of the message, so even a first read gets an
// empty map instead of a failure.
auto& WornInSave(bool instance) {
    Srv::SyncData& data = SyncDataBase::Data();
    return instance ? *data.mutable_instanceavatarconfig() : *data.mutable_avatarconfig();
}

auto& OwnedInSave(bool instance) {
    Srv::SyncData& data = SyncDataBase::Data();
    return instance ? *data.mutable_instanceunlockedavatars() : *data.mutable_unlockedavatars();
}

int WornValue(const google::protobuf::Map<int32_t, int32_t>& worn, Srv::AvatarParts part) {
    const auto found = worn.find(part);
    return found == worn.end() ? -1 : found->second;
}

}   // namespace

AvatarMap AvatarSave::GetMyAllAvatar(bool instance) {
    return {WornInSave(instance).begin(), WornInSave(instance).end()};
}

int AvatarSave::GetAvatarID(Srv::AvatarParts part, bool instance) {
    return WornValue(WornInSave(instance), part);
}

void AvatarSave::SetAvatar(Srv::AvatarParts part, int value, bool instance) {
    auto& worn = WornInSave(instance);
    // True tells that nothing changes. This must run before the assignment, and `count` must come
    // before the brackets, which would insert a 0: storing 0 for an absent part would then pass
    // for no change.
    MarkDirty(worn.count(part) > 0 && worn[part] == value);
    worn[part] = value;
}

std::vector<int> AvatarSave::GetUnlockedID(bool instance) {
    return {OwnedInSave(instance).begin(), OwnedInSave(instance).end()};
}

bool AvatarSave::IsUnlocked(int id, bool instance) {
    const auto& owned = OwnedInSave(instance);
    return std::find(owned.begin(), owned.end(), id) != owned.end();
}

bool AvatarSave::Unlock(int id, bool onTop, bool instance) {
    if (IsUnlocked(id, instance)) return false;
    auto& owned = OwnedInSave(instance);
    owned.Add(id);
    // Moves the new id to the front and keeps the order of the rest: 5, 7 and a new 9 become 9, 5,
    // 7.
    if (onTop) std::rotate(owned.begin(), owned.end() - 1, owned.end());
    MarkDirty(false);
    return true;
}

bool AvatarSave::RemoveUnlock(int id, bool instance) {
    auto& owned = OwnedInSave(instance);
    const auto found = std::find(owned.begin(), owned.end(), id);
    if (found == owned.end()) return false;
    owned.erase(found);
    MarkDirty(false);
    return true;
}

void AvatarSave::ClearAvatars(bool instance) {
    WornInSave(instance).clear();
    OwnedInSave(instance).Clear();
}

bool AvatarSave::IsGivenUp(int id) {
    return std::count(Data().given_up_avatars().begin(), Data().given_up_avatars().end(), id) > 0;
}

void AvatarSave::GiveUp(int id) {
    Data().add_given_up_avatars(id);
}

int AvatarSaveOL::GetAvatarID(Srv::AvatarParts part) {
    return WornValue(PlayerSetting::settingOL().syncdata().avatarconfig(), part);
}

int AvatarSaveExternal::GetAvatarID(Srv::AvatarParts part) {
    return WornValue(PlayerSetting::settingExternal().syncdata().avatarconfig(), part);
}
