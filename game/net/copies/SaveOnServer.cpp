#include "game/net/copies/SaveOnServer.h"

#include <algorithm>

#include "game/foundation/log/EventLog.h"
#include "game/net/link/ServerAddress.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/OldSaves.h"
#include "game/net/save/PlayerSetting.h"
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
constexpr const char* settledWithKey = "older_copy_settled_with";   // names of servers
constexpr const char* replacedKey = "replaced_career";              // 1: he may still go back to it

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

/// Where the career lies that he may go back to.
std::string OlderCopy() {
    return SaveOnServer::HasReplacedCareer() ? SaveOnServer::ReplacedCareer()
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

bool WriteAsMainFile(const Srv::AllSettings& copy) {
    if (!copy.has_syncdata()) return false;
    PlayerSetting::StopSaving();
    if (SaveFile::SafeWriteFile(PlayerSetting::Paths().Main(), SaveFile::Image(Record::Encode(copy))))
        return true;
    PlayerSetting::ResumeSaving();
    return false;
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

/// Who restores twice before he has answered goes back to what he has played, not to the first copy.
bool SaveOnServer::SaveOLToFile() {
    const std::string present = SaveFile::Image(Record::Encode(PlayerSetting::setting()));
    if (!HasReplacedCareer() && !SaveFile::SafeWriteFile(ReplacedCareer(), present)) return false;
    Srv::AllSettings& copy = PlayerSetting::settingOL();
    (*copy.mutable_localdata()->mutable_easyint())[replacedKey] = 1;
    return WriteAsMainFile(copy);
}

bool SaveOnServer::SaveExternalToFile() {
    if (!WriteAsMainFile(PlayerSetting::settingExternal())) return false;
    rt::Files::Delete(OlderCopy());
    return true;
}

std::string SaveOnServer::ReplacedCareer() {
    return PlayerSetting::Paths().folder + "/player4.dat";
}

bool SaveOnServer::HasReplacedCareer() {
    std::string image;
    std::string_view record;
    return EasySave::GetInt(replacedKey, 0) != 0 && SaveFile::LoadHashedFile(ReplacedCareer(), image, record);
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
    const bool isHere = HasReplacedCareer();
    rt::Files::Delete(OlderCopy());
    if (isHere) return EasySave::SetInt(replacedKey, 0);
    if (ExpectsOlderCopy())
        EasySave::SetString(settledWithKey,
                            EasySave::GetString(settledWithKey, "") + " " + ServerAddress::CurrentName());
}

bool SaveOnServer::ExpectsOlderCopy() {
    if (HasReplacedCareer()) return true;
    const std::string server = ServerAddress::CurrentName();
    const std::vector<std::string> settled = rt::Split(EasySave::GetString(settledWithKey, ""), ' ');
    const bool isSettled = !server.empty() && std::ranges::count(settled, server) > 0;
    return PZ::ABTest::BackupSaves() && EasySave::GetInt(olderCopyKey, 0) != 0 && !isSettled;
}

void SaveOnServer::SeekOlderCopy() {
    if (ExpectsOlderCopy()) rt::StartRoutine(FetchOlderCopy({}));
}

/// One that is already here counts, whatever the server has lost since.
rt::Routine SaveOnServer::FetchOlderCopy(rt::Delegate<> ifThereIsNone) {
    if (HasReplacedCareer()) co_return;   // that question comes first
    bool hasAnswered = false;
    co_await Common::Util::LoadFileAuto(rt::Profile::DeviceId(), &hasAnswered);
    if (!hasAnswered || HasMoreThanThisCareer()) co_return;
    SettleOlderCopy();
    ifThereIsNone();
}

bool SaveOnServer::HasOlderCopyToOffer() {
    return ExpectsOlderCopy() && (HasReplacedCareer() ? LoadFromExternal() : HasMoreThanThisCareer());
}

void SaveOnServer::IntroduceToServer() {
    if (GameProgress::Progress() >= PZ::ABTest::SaveUploadLevel() &&
        EasySave::GetString(knownByKey, "") != ServerAddress::CurrentName())
        SaveToExternal();
}

void SaveOnServer::SaveToExternal() {
    if (ExpectsOlderCopy()) {
        rt::StartRoutine(FetchOlderCopy(&SaveOnServer::SaveToExternal));
        return;
    }
    EasySave::SetString(knownByKey, ServerAddress::CurrentName());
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
