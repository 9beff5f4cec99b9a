#include "game/net/copies/SaveOnServer.h"

#include <algorithm>

#include "game/foundation/log/EventLog.h"
#include "game/net/link/ServerAddress.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/OldSaves.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/ReplacedCareer.h"
#include "game/net/save/SaveCopies.h"
#include "game/net/save/SaveKeys.h"
#include "game/net/web/WebServices.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"

namespace {

constexpr const char *olderCopyKey = "older_copy_expected", *knownByKey = "copy_sent_to";
constexpr const char* settledWithKey = "older_copy_settled_with";   // a list of `HimThere`

rt::Static<bool> isCloudCopyHere;

/// A record without a career is no copy, however sound its digest: restoring it would make a new player.
bool LoadCopy(const std::string& path, Srv::AllSettings& copy) {
    std::string image;
    std::string_view payload;
    Srv::AllSettings read;
    if (!SaveFile::LoadHashedFile(path, image, payload) || !OldSaves::Read(payload, read) ||
        !read.has_syncdata())
        return false;
    copy.Swap(&read);
    return true;
}

/// The present server, and who he is there. It is somebody else as soon as he brings his old id along, and
/// what that one has there is another question.
std::string HimThere() {
    const std::string server = ServerAddress::CurrentName();
    return server.empty() ? "" : server + "/" + ServerAddress::Fingerprint();
}

/// Where the career lies that he may go back to.
std::string OlderCopy() {
    return ReplacedCareer::IsWaiting() ? PlayerSetting::Paths().ReplacedCareer()
                                       : PlayerSetting::pathbackupExternal();
}

/// The copy that has come is of another career, or of more of this one. Else there is nothing to choose, as
/// when the server that has his own copy got another name.
bool HasMoreThanThisCareer() {
    return SaveOnServer::LoadFromExternal() &&
           (ExternalData::Progress() > GameProgress::Progress() ||
            (!ExternalData::HeroName().empty() && ExternalData::HeroName() != PlayerSetting::HeroName()) ||
            EasySaveExternal::GetInt(saveKey::installDate, 0) != EasySave::GetInt(saveKey::installDate, 0));
}

}   // namespace

bool& SaveOnServer::DownloadedBackup() {
    return *isCloudCopyHere;
}

bool SaveOnServer::LoadFromOL() {
    return LoadCopy(PlayerSetting::pathbackupOL(), PlayerSetting::settingOL());
}

bool SaveOnServer::LoadFromExternal() {
    return LoadCopy(OlderCopy(), PlayerSetting::settingExternal());
}

bool SaveOnServer::SaveOLToFile() {
    return ReplacedCareer::GiveWayTo(PlayerSetting::settingOL());
}

bool SaveOnServer::SaveExternalToFile() {
    if (!PlayerSetting::ReplaceBy(PlayerSetting::settingExternal())) return false;
    rt::Files::Delete(OlderCopy());
    return true;
}

void SaveOnServer::SeekLostCareer(const std::string& keptSave) {
    if (!keptSave.empty()) rt::StartRoutine(ReportDamagedSave(keptSave));
    ExpectOlderCopy();
    LoadFromServer();
}

void SaveOnServer::LoadFromServer() {
    ServerLink::Request<Srv::SyncData>(Srv::BACKUP_DOWNLOAD, TakeServerCopy);
}

void SaveOnServer::TakeServerCopy(const Srv::SyncData& copy) {
    Srv::SyncData& own = SyncDataBase::Data();
    if (copy.verion() < own.verion()) return;
    if (copy.progress() < own.progress()) {
        rt::Log::Warning("the server's copy is behind: scene {0}, here {1}", copy.progress(), own.progress());
        return;
    }
    own = copy;
    PlayerSetting::CreateMissingRecords();
    PlayerSetting::MarkSyncDirtyFlag();
    VersionData::SetInstallVersion(rt::Profile::Current().appVersion);
}

void SaveOnServer::ExpectOlderCopy() {
    EasySave::SetInt(olderCopyKey, 1);
    EasySave::SetString(settledWithKey, "");
}

void SaveOnServer::SettleOlderCopy() {
    if (ReplacedCareer::IsWaiting()) return ReplacedCareer::Settle();
    rt::Files::Delete(PlayerSetting::pathbackupExternal());
    if (ExpectsOlderCopy())
        EasySave::SetString(settledWithKey, EasySave::GetString(settledWithKey, "") + " " + HimThere());
}

bool SaveOnServer::ExpectsOlderCopy() {
    if (ReplacedCareer::IsWaiting()) return true;
    const std::string server = ServerAddress::CurrentName(), himThere = HimThere();
    const std::vector<std::string> settled = rt::Split(EasySave::GetString(settledWithKey, ""), ' ');
    const bool isSettled = !server.empty() && std::ranges::any_of(settled, [&](const std::string& each) {
        return each == himThere || each == server;   // earlier builds kept the server alone
    });
    return PZ::ABTest::BackupSaves() && EasySave::GetInt(olderCopyKey, 0) != 0 && !isSettled;
}

void SaveOnServer::SeekOlderCopy() {
    if (ExpectsOlderCopy()) rt::StartRoutine(FetchOlderCopy({}));
}

/// One that is already here counts, whatever the server has lost since.
rt::Routine SaveOnServer::FetchOlderCopy(rt::Delegate<> ifThereIsNone) {
    if (ReplacedCareer::IsWaiting()) co_return;   // that question comes first
    bool hasAnswered = false;
    co_await Common::Util::LoadFileAuto(rt::Profile::DeviceId(), &hasAnswered);
    if (!hasAnswered || HasMoreThanThisCareer()) co_return;
    SettleOlderCopy();
    ifThereIsNone();
}

bool SaveOnServer::HasOlderCopyToOffer() {
    return ExpectsOlderCopy() && (ReplacedCareer::IsWaiting() ? LoadFromExternal() : HasMoreThanThisCareer());
}

void SaveOnServer::IntroduceToServer() {
    if (GameProgress::Progress() >= PZ::ABTest::SaveUploadLevel() &&
        EasySave::GetString(knownByKey, "") != HimThere())
        SaveToExternal();
}

void SaveOnServer::SaveToExternal() {
    if (ExpectsOlderCopy()) {
        rt::StartRoutine(FetchOlderCopy(&SaveOnServer::SaveToExternal));
        return;
    }
    EasySave::SetString(knownByKey, HimThere());
    rt::StartRoutine(Common::Util::SaveFileAuto(rt::Profile::DeviceId(), false));
}

/// The save is read before the id of the installation is known.
rt::Routine SaveOnServer::ReportDamagedSave(std::string keptPath) {
    if (!ServerAddress::Current()) co_return;
    EventLog::LoadID();
    const double end = rt::Clock::RealTime() + 10;
    co_await rt::Until([end] { return !EventLog::FirebaseID().empty() || rt::Clock::RealTime() > end; });
    const std::string id = EventLog::FirebaseID();
    co_await Common::Util::SaveFileCorrupt(id, keptPath);
}
