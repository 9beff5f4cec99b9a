/*
 * Holds the player's save in memory and decides when it goes to disk. A change sets a dirty flag,
 * CheckDirtyFlag turns the flag into a Save, and Save hands the encoded record to the writer,
 * whose outcome HearOfWrite collects later. A refusal sets the flags again and delays the next
 * try. Save does nothing until AllowSaving has been called, nor after StopSaving, until
 * ResumeSaving or AllowSaving lifts that.
 */
#include <algorithm>
#include <optional>

#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveFile.h"
#include "game/net/save/SaveWriter.h"
#include "game/protocol/Record.h"
#include "game/protocol/message.pb.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/core/LockStep.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"

namespace {

constexpr double longestPause = 30;   // seconds between tries while the disk refuses

struct SaveState {
    Srv::AllSettings setting, settingOL, settingExternal;
    bool syncDirty = false;
    bool localDirty = false;
    bool isStopped = false;
    int together = 0;              // open `Together`s
    bool awaitsTheirEnd = false;   // a `Save`
    bool mayWrite = false;         // only after a load: an empty record must never replace a save
    double pause = 0;
    double nextTry = 0;
    bool wasTold = false;
    rt::Callbacks<PlayerSetting::Trouble> onTrouble;
    std::string troubleReason;
    // Declared before the writer and so destroyed after it: the folder stays locked until the last
    // write has ended.
    std::optional<SaveFile::Lock> lock;
    std::optional<SaveWriter> writer;   // last: ends first, and writes what still waits
};
rt::Static<SaveState> save;

/// A write that failed leaves the save changed, so that the next tick tries again.
void HearOfWrite() {
    // No value means no news, an empty string a success, and any other text the reason of a
    // refusal.
    const std::optional<std::string> refusal = save->writer ? save->writer->TakeOutcome() : std::nullopt;
    if (!refusal) return;
    if (refusal->empty()) {
        save->pause = 0;
        save->nextTry = 0;
        return;
    }
    save->syncDirty = save->localDirty = true;
    // From 0 the pause grows to 0.5, 1, 2, 4, 8, 16 and then 30 seconds, where it stays until a
    // write succeeds.
    save->pause = std::clamp(save->pause * 2, 0.5, longestPause);
    save->nextTry = rt::Clock::RealTime() + save->pause;
    if (std::exchange(save->wasTold, true)) return;
    save->troubleReason = *refusal;
    save->onTrouble.Raise(PlayerSetting::Trouble::CannotWrite);
}

}   // namespace

Srv::AllSettings& PlayerSetting::setting() {
    return save->setting;
}
Srv::AllSettings& PlayerSetting::settingOL() {
    return save->settingOL;
}
Srv::AllSettings& PlayerSetting::settingExternal() {
    return save->settingExternal;
}

void PlayerSetting::MarkSyncDirtyFlag() {
    save->syncDirty = true;
}
void PlayerSetting::MarkLocalDirtyFlag() {
    save->localDirty = true;
}
bool PlayerSetting::IsDirty() {
    return save->syncDirty || save->localDirty;
}

rt::Callbacks<PlayerSetting::Trouble>& PlayerSetting::OnTrouble() {
    return save->onTrouble;
}

std::string& PlayerSetting::TroubleReason() {
    return save->troubleReason;
}

SaveFile::Paths PlayerSetting::Paths() {
    return {rt::Folders::Save(), rt::Folders::Persistent()};
}

bool PlayerSetting::LockFolder() {
    // A second call first gives up the lock of the earlier one, because emplace destroys the old
    // value before it makes the new one.
    return !save->lock.emplace(Paths()).IsTaken();
}

void PlayerSetting::AllowSaving() {
    save->mayWrite = true;
    save->isStopped = false;
}
void PlayerSetting::StopSaving() {
    save->isStopped = true;
    FinishWriting();
}
void PlayerSetting::ResumeSaving() {
    save->isStopped = false;
}
bool PlayerSetting::IsStopped() {
    return save->isStopped;
}

bool PlayerSetting::ReplaceBy(const Srv::AllSettings& copy) {
    if (!copy.has_syncdata()) return false;
    // Saving stays stopped after a success, since memory still holds the old career and the next
    // Save would put it over the copy. Only a failed write resumes it.
    StopSaving();
    if (SaveFile::SafeWriteFile(Paths().Main(), SaveFile::Image(Record::Encode(copy)))) return true;
    ResumeSaving();
    return false;
}

void PlayerSetting::FinishWriting() {
    if (save->writer) save->writer->Finish();
}

rt::Routine PlayerSetting::UntilWritten() {
    co_await rt::NextFrame();
    Save();   // some changes mark nothing
    co_await rt::NextFrame();
    co_await rt::Until([] { return !save->writer || !save->writer->IsBusy(); });
    HearOfWrite();
}

bool PlayerSetting::IsWriteFailing() {
    // The pause doubles as the sign of failure: a refusal makes it at least 0.5, a success sets it
    // to 0.
    return save->pause > 0;
}

PlayerSetting::Together::Together() {
    ++save->together;
}
PlayerSetting::Together::~Together() {
    // Scopes may nest. However many Saves were asked for inside, the end of the outermost one
    // makes a single write.
    if (--save->together == 0 && std::exchange(save->awaitsTheirEnd, false)) Save();
}

void PlayerSetting::Save() {
    if (!save->mayWrite || save->isStopped) return;
    if (save->together > 0) {
        save->awaitsTheirEnd = true;
        return;
    }
    const SaveFile::Paths paths = Paths();
    std::vector<std::string> files = {paths.Main(), paths.Backup()};
    if (save->setting.localdata().cheated()) files.push_back(paths.DeveloperCopy());
    if (!save->writer) {
        save->writer.emplace();
        rt::LockStep::AddWriter(FinishWriting);
    }
    save->writer->Write(Record::Encode(save->setting), std::move(files));
    // Clean means handed over here, not written; HearOfWrite marks both again if the disk refuses.
    save->syncDirty = save->localDirty = false;
}

void PlayerSetting::CheckDirtyFlag() {
    // The outcome comes first, so that a fresh refusal moves nextTry before it is compared.
    // Otherwise the same tick could try again at once.
    HearOfWrite();
    if (IsDirty() && rt::Clock::RealTime() >= save->nextTry) Save();
}

bool PlayerSetting::SaveBeforeLeaving() {
    // Twice: the first round also hears of an earlier write that failed
    for (int round = 0; round < 2; ++round) {
        if (IsDirty()) Save();
        FinishWriting();
        HearOfWrite();
    }
    // False also when changes remain because saving is stopped or was never allowed.
    return !IsDirty();
}
