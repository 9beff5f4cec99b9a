/*
 * Keeps the player's guild data inside the local part of the save record and reads it back from
 * there, with no copy of its own. A change goes into the record first or compares with it, then
 * raises the local dirty flag for the next save. The mute list holds a player at most once, as
 * adding looks first, so removing one entry is enough.
 */
#include "game/net/save/GuildSave.h"

#include <algorithm>

#include "game/protocol/message.pb.h"
#include "runtime/core/Clock.h"

const Srv::GuildAllInfo* GuildSave::GetGuildAllInfo() {
    return Data().has_guildinfo() ? &Data().guildinfo() : nullptr;
}

void GuildSave::RefreshAllInfo(const Srv::GuildAllInfo& info) {
    *Data().mutable_guildinfo() = info;
    MarkDirty(false);
}

bool GuildSave::InBlackList(int playerId) {
    const auto& muted = Data().guildblacklist();
    return std::ranges::find(muted, playerId) != muted.end();
}

void GuildSave::AddToBlackList(int playerId) {
    if (InBlackList(playerId)) return;
    Data().add_guildblacklist(playerId);
    MarkDirty(false);
}

void GuildSave::RemoveFromBlackList(int playerId) {
    auto& muted = *Data().mutable_guildblacklist();
    const auto found = std::ranges::find(muted, playerId);
    if (found == muted.end()) return;
    muted.erase(found);
    MarkDirty(false);
}

int GuildSave::GetReqEnergyRemainTime() {
    const auto& told = Data().energyrequestremaintime();   // seconds left, and when that was
    if (told.size() < 2) return 0;
    // Counts in 64 bits, as the sum can exceed an int. 300 seconds told at 1000 give 200 at 1100,
    // and 0 from 1300 on.
    return static_cast<int>(
        std::clamp<int64_t>(int64_t{told[0]} + told[1] - rt::Clock::UtcSeconds(), 0, INT32_MAX));
}

void GuildSave::RefreshReqEnergyRemainTime(int seconds) {
    auto& told = *Data().mutable_energyrequestremaintime();
    told.Clear();
    told.Add(seconds);
    told.Add(static_cast<int>(rt::Clock::UtcSeconds()));
    MarkDirty(false);
}

bool GuildSave::GuildUnlockHavePopup() {
    return Data().guildunlockpopuped();
}

void GuildSave::GuildUnlockPopuped() {
    // Must come before the write: it compares with the old value.
    MarkDirty(GuildUnlockHavePopup());
    Data().set_guildunlockpopuped(true);
}
