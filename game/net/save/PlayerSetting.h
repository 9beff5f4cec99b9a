#pragma once

#include <chrono>
#include <string>
#include <string_view>

#include "game/net/save/SaveFile.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"

namespace Srv {
class AllSettings;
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

    // Who else lives by the save listens here: `RegisterNet`.

    /// The component has begun, and the save is still to come.
    static rt::Callbacks<PlayerSetting&>& Opened();
    /// The save is there and goes to the disk by itself.
    static rt::Callbacks<PlayerSetting&>& Loaded();
    /// There was none, so this one begins. With the place where a damaged save was kept, or "".
    static rt::Callbacks<const std::string&>& NewPlayer();

    // The record

    static Srv::AllSettings& setting();
    static Srv::AllSettings& settingOL();   // copy from the cloud, until the player adopts or refuses it
    static Srv::AllSettings& settingExternal();   // the same, uploaded without asking

    static void MarkSyncDirtyFlag();
    static void MarkLocalDirtyFlag();
    static bool IsDirty();

    static SaveFile::Paths Paths();
    static std::string pathbackupOL() { return Paths().CloudCopy(); }
    static std::string pathbackupExternal() { return Paths().AutomaticCopy(); }

    // Loading

    /// Loads the save or makes a new player. False when a save exists that cannot be opened, or another copy
    /// of the game uses it: the game must end, and nothing is ever written over it.
    [[nodiscard]] static bool Load();
    /// Completes a record after each load and for each new player.
    static void InitialSetting();
    /// What every record has; one from elsewhere may come without.
    static void CreateMissingRecords();
    /// Starts anew, as after an installation.
    static void Clear();
    /// Another career begins or comes back: what the stored settings remember of the last one goes. The
    /// player's sounds and what an operator has set stay.
    static void ForgetCareerSettings();
    /// In `EasySave`: where a damaged save was kept when this career began, until the player has been told.
    static constexpr const char* DamagedSaveKey = "damaged_save";
    /// The next start makes a new player.
    static void ClearLocalBackup();

    // Writing

    /// Begins to write the record as it is now, changed or not. Nobody waits for the disk.
    static void Save();
    /// While one lives, `Save` waits for its end: the disk never holds a part of what goes together.
    class Together {
    public:
        Together();
        ~Together();
        Together(const Together&) = delete;
        Together& operator=(const Together&) = delete;
    };
    /// Saves what has changed and waits for the disk: the game is about to be left. True when all is safe.
    static bool SaveBeforeLeaving();
    /// Called every half second of real time. Saves what has changed, without waiting; after a failed write
    /// it tries again ever more rarely.
    static void CheckDirtyFlag();
    /// Waits until the writer has nothing left to do.
    static void FinishWriting();
    /// Ends when the main file holds all changes up to this frame's end, unless `IsWriteFailing`.
    static rt::Routine UntilWritten();
    static bool IsWriteFailing();
    /// The copy lies in place of the save, and nothing is written any more: end the game. False: all is as
    /// before.
    [[nodiscard]] static bool ReplaceBy(const Srv::AllSettings& copy);
    /// From now on nothing is written.
    static void StopSaving();
    static void ResumeSaving();
    static bool IsStopped();   // also once a copy lies in place of the save

    enum class Trouble {
        CannotWrite,     // told once; goes on trying
        CannotOpen,      // the game ends
        AlreadyRunning   // on the same folder; this copy ends
    };
    /// What the player must be told. The component does it.
    static rt::Callbacks<Trouble>& OnTrouble();
    static std::string& TroubleReason();   // of the last one: the file, and what the system says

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

private:
    static SaveFile::Found LoadFromFile();
    [[nodiscard]] static bool LockFolder();
    static void AllowSaving();

    void Created() override;
    void Paused(bool paused) override;
    void Quitting() override;
    rt::Routine AsyncLoadSavePath();
    void LoadSavePath();
    rt::Routine SaveChanges();
    void TellPlayer(const Trouble& trouble);
};
