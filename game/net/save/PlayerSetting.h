#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/Event.h"
#include "game/net/link/MessagePool.h"
#include "game/net/save/SaveFile.h"
#include "game/protocol/Record.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"

struct ActivityConfig;
namespace Srv {
class AllSettings;
class CommonActivityClaimResult;
class CommonActivityLeaderboard;
class CommonActivityProgress;
class GuildRanking;
class LoadConfig;
class Ranking;
class SyncData;
enum OpCode : int;
}   // namespace Srv
namespace rt {
class Texture;
}

/// Owns the player's save: one record, loaded at start, written half a second after a change at the latest.
///
/// It also owns the link to the game server, and the copies of the save: `docs/server.md`.
///
/// Features never touch the record; they go through the views (`GameProgress`, `EasySave`, `LocalDataBase`,
/// ...). The component lives from the first scene to the end and drives the static side. Main thread only.
class PlayerSetting : public rt::Component {
public:
    static void Describe(rt::Fields<PlayerSetting>& saved) { saved.Order(rt::UpdateOrder::ServerLink); }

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

    static SaveFile::Paths Paths();
    static std::string pathbackupOL() { return Paths().CloudCopy(); }
    static std::string pathbackupExternal() { return Paths().AutomaticCopy(); }

    // Loading

    /// Loads the save or makes a new player. False when a save exists that cannot be opened, or another copy
    /// of the game uses it: the game must end, and nothing is ever written over it.
    [[nodiscard]] static bool Load();
    /// Completes a record after each load and for each new player.
    static void InitialSetting();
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

    /// Writes the record now, whether it has changed or not, and waits for the disk.
    static void Save();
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

    // Copies: game/net/copies/

    /// Into `settingOL` and `settingExternal`. False for a copy that is missing, cut or foreign.
    static bool LoadFromOL();
    static bool LoadFromExternal();
    /// The copy becomes the main file, and nothing is saved any more: end the game. False: all is as before.
    [[nodiscard]] static bool SaveOLToFile();
    [[nodiscard]] static bool SaveExternalToFile();
    /// Uploads the automatic copy.
    static void SaveToExternal();
    /// Others see the level and the face of this copy. So a server that has none of this career gets one with
    /// the login, not only with the next win.
    static void IntroduceToServer();
    /// A new player may have lost a career whose automatic copy is still there. Until that is settled, by his
    /// answer or because there is none, `SaveToExternal` replaces nothing and fetches it instead. Afterwards
    /// no copy is ever offered: the server's is his own.
    static void ExpectOlderCopy();
    static bool ExpectsOlderCopy();
    static void SeekOlderCopy();
    /// It has come, and he has not answered yet: he is asked by `Win_AutoSaveFile`.
    static bool HasOlderCopyToOffer();
    static void SettleOlderCopy();
    /// The cloud copy has been fetched in this run.
    static bool& DownloadedBackup();

    // Dumps, for developers

    enum class DumpType { DumpAll, DumpABtest, DumpSyncData };   // sic
    static constexpr const char* Dumppath = "./save.json";
    static std::string DumpToString(DumpType type);
    static bool DumpToFile();
    /// False only for `DumpABtest`. A dump that cannot be read is logged and changes nothing.
    static bool LoadDump(const std::string& text, DumpType type);
    static bool LoadDumpFile();   // throws when there is none
    static std::vector<std::pair<std::string, std::string>> DumpABTest();
    static bool LoadDumpABTest(const std::vector<std::pair<std::string, std::string>>& flags);
    /// Lets `action` change the record, builds anew what stood on the old one, and saves.
    static bool LoadDumpImplement(const std::function<void()>& action);
    /// A dump has changed a flag from which the chests' tables are built.
    static rt::Callbacks<>& OnChestPlanChanged();

    // Asked once a run: game/net/web/

    /// Country, city, latitude, longitude and perhaps the country's code; empty until known.
    static const std::vector<std::string>& cityInfo();
    /// Only at the points of the career where clubs near the player are soon offered.
    static void RequestCityInfo(bool isEndOfMatch);
    static void SaveIpClub();

    struct CloudProfile {
        std::optional<std::string> FacebookName;   // none until the profile has arrived
        std::shared_ptr<rt::Texture> FacebookPic;
        bool RequestFacebookFailed = false;
    };
    static CloudProfile& Profile();
    /// Ends with a name or with `RequestFacebookFailed`.
    static void RequestFacebookProfile();

    // The link: game/net/link/. It is opened by the first message, and after a loss by the next one.

    static bool Connecting();
    static bool Connected();
    static bool LoginIn();             // stays true after a loss, until the next connect
    static bool IsServerReachable();   // connected and logged in
    static bool IsConnectionAlive();   // and the socket knows of no loss
    static bool IsAppSuspended();
    static float SecondsSinceResume();

    static void Connect();
    static void EnsureConnection();   // replaces a dead one
    static void ForceReconnect();     // replaces any
    static void Disconnect();

    /// A link that was logged in is lost; not while the app is away, or just back.
    static Common::Event<>& GameServerDisconnected();
    /// A new link was made within 8 s of coming back.
    static Common::Event<>& ConnectionRestoredAfterResume();

    // Messages. They wait for the login, in order, and are dropped unseen when the connect fails:
    // `GameConnection` tells of that.

    using MessageHandler = rt::Delegate<const Common::GameMessage&>;

    static void SendMessage(Srv::OpCode op) { WriteAsync(op, {}); }
    static void SendMessage(Srv::OpCode op, const Record::Message& message) {
        WriteAsync(op, Record::Encode(message));
    }
    static void WriteAsync(Srv::OpCode op, std::string body);

    /// `onAnswer` gets the next message of this op, once or never; there is no time limit.
    ///
    ///     PlayerSetting::Request<Srv::Ranking>(Srv::RANKING_LOAD, {this, &Win_Ranking::Show});
    template <class TResponse>
    static void Request(Srv::OpCode op, rt::Delegate<TResponse> onAnswer) {
        AwaitAnswer(op, std::move(onAnswer));
        SendMessage(op);
    }
    template <class TResponse>
    static void Request(Srv::OpCode op, const Record::Message& request, rt::Delegate<TResponse> onAnswer) {
        AwaitAnswer(op, std::move(onAnswer));
        SendMessage(op, request);
    }
    static void RegisterHandler(Srv::OpCode op, MessageHandler handler);

    /// Listeners get every message, behind the handlers that wait for it.
    static void AddMsgListener(MessageHandler listener);
    static void RemoveMsgListener(const MessageHandler& listener);
    static void ReceiveMessage(const Common::GameMessage& message);

    /// The server's copy of the progress replaces this one unless it is older or behind.
    static void LoadFromServer();
    static void RankingLoadAsync(rt::Delegate<Srv::Ranking> onAnswer, bool global);
    static void GuildRankingLoadAsync(rt::Delegate<Srv::GuildRanking> onAnswer, bool global);
    static void RemoteConfigLoadAsync(const Srv::LoadConfig& request, rt::Delegate<Srv::LoadConfig> onAnswer);

    // Activities: game/net/activities/

    /// Asks for the round that runs and for the unclaimed ones; the answers come as the server's own news.
    static void LoadActivity(const ActivityConfig& config);
    static void ActivityScoreChange(const ActivityConfig& config, Srv::CommonActivityProgress& progress);
    static void ActivityGetLeaderboardAsync(int id, Srv::OpCode op,
                                            rt::Delegate<Srv::CommonActivityLeaderboard> onAnswer);
    static void ActivityClaim(int id, Srv::OpCode op, rt::Delegate<Srv::CommonActivityClaimResult> onAnswer);
    static void ActivityForceSettle(int id, Srv::OpCode op);

private:
    static void CreateMissingRecords();
    static void TakeServerCopy(const Srv::SyncData& copy);
    static rt::Routine ReportDamagedSave(std::string keptPath);
    static rt::Routine FetchOlderCopy(rt::Delegate<> ifThereIsNone);
    static SaveFile::Found LoadFromFile();
    [[nodiscard]] static bool LockFolder();
    static void AllowSaving();
    static void BeginWriting();

    void Created() override;
    void Update() override;
    void Paused(bool paused) override;
    void Destroyed() override;
    void Quitting() override;
    rt::Routine AsyncLoadSavePath();
    void LoadSavePath();
    rt::Routine RequestNetworkTime();
    rt::Routine SaveChanges();
    void TellPlayer(const Trouble& trouble);

    // The link
    void ListenToLink();
    static rt::Routine DoWriteAsync();
    static void WaitAccountInfo();
    static void StartKeepAlive();
    static rt::Routine CoKeepAlive();
    static void OnGameServerDisconnected(const std::string& reason);
    static void HandleAppPaused();
    static void HandleAppResumed();
    static rt::Routine CoReconnectAfterResumeDelay();
    static rt::Routine CoNotifyConnectionRestored();

    // Messages
    template <class TResponse>
    static void AwaitAnswer(Srv::OpCode op, rt::Delegate<TResponse> onAnswer) {
        RegisterHandler(op, {nullptr, [onAnswer](const Common::GameMessage& answer) {
                                 if (onAnswer.IsAlive()) onAnswer(answer.Parse<TResponse>());
                             }});
    }
    static void OnMessage(const Common::GameMessage& message);
    void OnReceiveMsg(const Common::GameMessage& message);
    rt::Routine WaitForViewManager(uint32_t version);

    bool ownsLink = false;   // a second copy only removes itself
};
