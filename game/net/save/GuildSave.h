#pragma once

#include "game/net/save/LocalDataBase.h"

namespace Srv {
class GuildAllInfo;
}

/// The player's guild as last received, and whom he has muted there.
class GuildSave : public LocalDataBase {
public:
    static const Srv::GuildAllInfo* GetGuildAllInfo();   // none: never received. Its guildId -1: in no guild
    static void RefreshAllInfo(const Srv::GuildAllInfo& info);

    static bool InBlackList(int playerId);
    static void AddToBlackList(int playerId);
    static void RemoveFromBlackList(int playerId);

    /// Seconds until the player may ask for energy again. The server tells them once; here they run down.
    static int GetReqEnergyRemainTime();
    static void RefreshReqEnergyRemainTime(int seconds);

    static bool GuildUnlockHavePopup();   // the news of guilds has been shown
    static void GuildUnlockPopuped();
};
