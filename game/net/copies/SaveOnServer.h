#pragma once

#include <string>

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
    /// The career that a cloud copy replaces is kept, and he is asked about it: see `ReplacedCareer`.
    [[nodiscard]] static bool SaveOLToFile();
    [[nodiscard]] static bool SaveExternalToFile();
    /// The cloud copy has been fetched in this run.
    static bool& DownloadedBackup();

    /// Looks what the server has. Another career, or more of this one, stays here and waits until he has
    /// answered `Win_AutoSaveFile`: till then nothing is fetched or sent.
    static void SeekOlderCopy();
    /// Looks, and sends the save if nothing there would be lost.
    static void SaveToExternal();
    /// With each login: a server may have been off while he won. Others see the level and the face of what is
    /// sent.
    static void IntroduceToServer();
    /// A new player may have lost a career: asks the server for it, and reports the damaged save that was
    /// kept, unless there is none.
    static void SeekLostCareer(const std::string& keptSave);

    /// Loads what `Win_AutoSaveFile` has to ask about. False: nothing waits.
    static bool HasOlderCopyToOffer();
    /// The present career goes on, and he has read that the other one is gone.
    static void SettleOlderCopy();

private:
    /// The server's copy of the progress replaces this one unless it is older or behind.
    static void LoadFromServer();
    static void TakeServerCopy(const Srv::SyncData& copy);
    static rt::Routine ReportDamagedSave(std::string keptPath);
    static rt::Routine LookThenSend();
};
