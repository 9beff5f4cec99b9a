#pragma once

#include <map>
#include <vector>

#include "game/net/save/SyncDataBase.h"

namespace Srv {
enum AvatarParts : int;
}

/// Part -> an item's id, a colour's index or a number.
using AvatarMap = std::map<int, int>;

/// What the hero wears and owns, as the save has it. `instance`: the hero of the champion road.
/// Unlock and clear through `AvatarManager`, which keeps its lists in step.
class AvatarSave : public SyncDataBase {
public:
    static AvatarMap GetMyAllAvatar(bool instance);
    /// -1 when nothing is stored.
    static int GetAvatarID(Srv::AvatarParts part, bool instance);
    static void SetAvatar(Srv::AvatarParts part, int value, bool instance);

    static std::vector<int> GetUnlockedID(bool instance);   // in the order in which they are shown
    static bool IsUnlocked(int id, bool instance);
    /// False when it is owned already.
    static bool Unlock(int id, bool onTop, bool instance);
    static bool RemoveUnlock(int id, bool instance);
    /// Reaches the disk with the new look that follows.
    static void ClearAvatars(bool instance);

    // Pieces declined at a chest, for both heroes
    static bool IsGivenUp(int id);
    static void GiveUp(int id);   // reaches the disk with the claim that follows
};

/// The career's hero in the copy from the cloud.
struct AvatarSaveOL {
    static int GetAvatarID(Srv::AvatarParts part);
};

/// The same in the copy that was uploaded by itself.
struct AvatarSaveExternal {
    static int GetAvatarID(Srv::AvatarParts part);
};
