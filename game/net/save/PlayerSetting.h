#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <string_view>

#include "game/net/save/SaveFile.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"

namespace Srv {
class AllSettings;
}
class ServerLink;
namespace Common {
class GameMessage;
}

/// Owns the player's save: one record, loaded at start, written half a second after a change at the latest.
///
/// Features never touch the record; they go through the views (`GameProgress`, `EasySave`, `LocalDataBase`,
/// ...). The component lives from the first scene to the end and drives the static side. Main thread only.
class PlayerSetting : public rt::Component {
public:
    static PlayerSetting* inst();
    static bool isiPad();   // the screen is squarer than 5 : 8
    // For clean pictures of a match: without its result panels, without the developer's labels.
    static bool& hideUI();
    static bool& hideDebug();

    // The record

    static Srv::AllSettings& setting();
    static Srv::AllSettings& settingOL();   // copy from the cloud, until the player adopts or refuses it
    static Srv::AllSettings& settingExternal();   // the same, uploaded without asking

    static void MarkSyncDirtyFlag();
    static void MarkLocalDirtyFlag();
    static bool IsDirty();

    // Loading

    /// Loads the save or makes a new player. False when a save exists that cannot be opened, or another copy
    /// of the game uses it: the game must end, and nothing is ever written over it.
    [[nodiscard]] static bool Load();
    /// Completes a record after each load and for each new player.
    static void InitialSetting();
    /// Starts anew, as after an installation.
    static void Clear();
    /// The next start makes a new player.
    static void ClearLocalBackup();

    // Writing

    /// Writes the record now, whether it has changed or not, and waits for the disk.
    static void Save();
    /// Saves what has changed and waits for the disk: the game is about to be left. True when all is safe.
    static bool SaveBeforeLeaving();
    /// Called every half second of real time. Saves what has changed, without waiting; after a failed write
    /// it tries again ever more rarely.
    static void CheckDirtyFlag();
    /// Waits until the writer has nothing left to do.
    static void FinishWriting();
    /// From now on nothing is written: a restored copy lies in place of the save, and the game ends.
    static void StopSaving();
    /// The copy could not be put in place after all.
    static void ResumeSaving();

    enum class Trouble {
        CannotWrite,     // told once; goes on trying
        CannotOpen,      // the game ends
        AlreadyRunning   // on the same folder; this copy ends
    };
    /// What the player must be told. The component does it.
    static rt::Callbacks<Trouble>& OnTrouble();

    // Who the player is

    static std::string HeroName();
    static void SetHeroName(std::string_view name);
    static bool HeroNameInputted();
    static void SetHeroNameInputted(bool value);
    static std::string Nationality();
    static void SetNationality(std::string_view nation);   // reaches the disk with the next change
    static std::string InstanceNationality();              // in the champion road
    static void SetInstanceNationality(std::string_view nation);

    /// Day of the last visit, as found at start.
    static std::chrono::sys_days LastLoginDate();
    static int GetCurrentDate();   // yyyymmdd, UTC

    /// The server's copy of the progress replaces this one unless it is older or behind.
    static void LoadFromServer();
    static void UseServer(std::unique_ptr<ServerLink> server);
    static ServerLink* Server();   // none: no connection

    // Every message of the game server. The connection hands each one to `ReceiveMessage`.

    static void AddMsgListener(rt::Delegate<const Common::GameMessage&> listener);
    static void RemoveMsgListener(const rt::Delegate<const Common::GameMessage&>& listener);
    static void ReceiveMessage(const Common::GameMessage& message);

private:
    static SaveFile::Paths Paths();
    static SaveFile::Found LoadFromFile();
    [[nodiscard]] static bool LockFolder();
    static void AllowSaving();
    static void BeginWriting();

    void Created() override;
    void Paused(bool paused) override;
    void Quitting() override;
    rt::Routine AsyncLoadSavePath();
    void LoadSavePath();
    rt::Routine RequestNetworkTime();
    rt::Routine SaveChanges();
    void TellPlayer(const Trouble& trouble);
};
