/*
 * Keeps a target progress in the save; 0 or less counts as none, both when read and when set.
 */
#include "game/level/ProgressJumpMarker.h"

#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSetting.h"

std::optional<int> ProgressJumpMarker::TryGet() {
    const int target = EasySave::GetInt(Key, 0);
    return target > 0 ? std::optional(target) : std::nullopt;
}

void ProgressJumpMarker::Set(int targetProgress) {
    if (targetProgress > 0) EasySave::SetInt(Key, targetProgress);
}

void ProgressJumpMarker::Clear() {
    // With nothing stored, the save is not marked as changed.
    if (!EasySave::HasInt(Key)) return;
    EasySave::DeleteInt(Key);
    PlayerSetting::MarkLocalDirtyFlag();
}
