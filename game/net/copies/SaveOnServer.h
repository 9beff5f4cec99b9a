#pragma once

#include <string>

#include "runtime/core/Delegate.h"
#include "runtime/scene/Routine.h"

namespace Srv {
class SyncData;
}

/// The copies of the save on the server: fetches, sends and restores them. `docs/server.md` tells them apart.
class SaveOnServer {
public:
    /// Into `settingOL` and `settingExternal`. False for a copy that is missing, cut or foreign.
    static bool LoadFromOL();
    static bool LoadFromExternal();
    /// The copy becomes the main file, and nothing is saved any more: end the game. False: all is as before.
    /// The career that a cloud copy replaces is kept, as an older copy that waits for his answer: see
    /// `ReplacedCareer`.
    [[nodiscard]] static bool SaveOLToFile();
    [[nodiscard]] static bool SaveExternalToFile();
    /// The cloud copy has been fetched in this run.
    static bool& DownloadedBackup();

    /// Uploads the automatic copy.
    static void SaveToExternal();
    /// Others see the level and the face of this copy. So a server that has none of this career gets one with
    /// the login, not only with the next win.
    static void IntroduceToServer();

    /// A new player may have lost a career: looks for what the server has of it, and reports the damaged save
    /// that was kept, unless there is none.
    static void SeekLostCareer(const std::string& keptSave);
    /// Until that is settled with a server, by his answer or because it has no copy, `SaveToExternal`
    /// replaces nothing there and fetches it instead. Afterwards that server's copy is his own, and never
    /// offered.
    static void ExpectOlderCopy();
    static bool ExpectsOlderCopy();
    static void SeekOlderCopy();
    /// It is here, and he has not answered yet: he is asked by `Win_AutoSaveFile`.
    static bool HasOlderCopyToOffer();
    /// The present career goes on, and the other file goes.
    static void SettleOlderCopy();

private:
    /// The server's copy of the progress replaces this one unless it is older or behind.
    static void LoadFromServer();
    static void TakeServerCopy(const Srv::SyncData& copy);
    static rt::Routine ReportDamagedSave(std::string keptPath);
    static rt::Routine FetchOlderCopy(rt::Delegate<> ifThereIsNone);
};
