/*
 * Reads and writes the buff part of the synced save, with the prompted events kept as a single id.
 */
#include "game/net/save/BuffSave.h"

#include "game/net/save/SaveViews.h"
#include "game/protocol/message.pb.h"

Srv::BuffData& BuffSave::Data() {
    return *SyncDataBase::Data().mutable_buff();
}

SAVED_NUMBER(BuffSave, int, WinCombo, win_combo)
SAVED_NUMBER(BuffSave, int, BuffConfigId, buff_config_id)

bool BuffSave::HasBuffPrompted(int id) {
    // With 7 stored, events up to 7 count as prompted and 8 does not.
    return Data().max_prompted_id() >= id;
}

void BuffSave::OnBuffPrompted(int id) {
    MarkDirty(id == Data().max_prompted_id());
    Data().set_max_prompted_id(id);
}
