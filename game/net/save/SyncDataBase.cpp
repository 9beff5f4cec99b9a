/*
 * Reads and writes single fields of the record that `PlayerSetting` holds. A setter compares the
 * new value with the stored one and reports to `MarkDirty` before it stores, because afterwards
 * the two would be equal. Counters by slot take one more step: their list is brought to full
 * length before it is read or written.
 */
#include "game/net/save/SyncDataBase.h"

#include <array>

#include "game/foundation/log/EventLog.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveViews.h"
#include "game/protocol/message.pb.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

Srv::SyncData& SyncDataBase::Data() {
    return *PlayerSetting::setting().mutable_syncdata();
}

void SyncDataBase::MarkDirty(bool same) {
    if (!same) PlayerSetting::MarkSyncDirtyFlag();
}

SAVED_NUMBER(SyncDataBase, int, GoldCoinDailyTimestamp, gold_coin_daily_timestamp)
SAVED_NUMBER(SyncDataBase, int, GoldCoinDailyProgress, gold_coin_daily_progress)
SAVED_NUMBER(GoldCoinData, int, Count, gold_coin)
SAVED_TEXT(VersionData, InstallVersion, installversion)

int RewindCoinData::Count() {
    return Data().rewind_coin();
}

void RewindCoinData::SetCount(int count) {
    const int before = Count();
    MarkDirty(count == before);
    // From 3 to 5 tickets this logs a count of 2 and a current count of 3; spending logs nothing.
    if (count > before)
        EventLog::LogEvent("item_get",
                           {{"item_name", 0}, {"count", count - before}, {"current_count", before}});
    Data().set_rewind_coin(count);
}

namespace {

// The position is the slot. A slot without a value here would start at 0.
constexpr std::array<int, Srv::int_data_count> nDataDefaults = {0, 0, 0, 0, -1, -1, 0, 0, 0, 0, 0};

bool Exists(Srv::IntUsage slot) {
    const bool exists = slot >= 0 && slot < Srv::int_data_count;
    if (!exists) rt::Log::Error("no counter has slot {0}", static_cast<int>(slot));
    return exists;
}

}   // namespace

int SyncIntData::GetInt(Srv::IntUsage slot) {
    if (!Exists(slot)) return 0;
    if (FillSlots(*Data().mutable_intdata(), nDataDefaults)) MarkDirty(false);
    return Data().intdata(slot);
}

void SyncIntData::SetInt(Srv::IntUsage slot, int value) {
    if (!Exists(slot)) return;
    // `GetInt` also fills up a short list, so the slot exists when the next line writes to it.
    MarkDirty(value == GetInt(slot));
    Data().set_intdata(slot, value);
}
