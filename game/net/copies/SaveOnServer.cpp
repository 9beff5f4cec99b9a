/*
 * Keeps the save and its copies on the server from overwriting a career that is further on. A new
 * player's progress is fetched by SeekLostCareer and accepted or refused in TakeServerCopy. The
 * automatic copy is the work of LookThenSend: it fetches the server's copy, keeps it on disk if it
 * holds more, and otherwise sends the save when asked to. A kept copy blocks further traffic until
 * HasOlderCopyToOffer has loaded it and it is either restored or given up by SettleOlderCopy.
 */
#include "game/net/copies/SaveOnServer.h"

#include <algorithm>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "game/foundation/log/EventLog.h"
#include "game/net/link/ServerAddress.h"
#include "game/net/link/ServerLink.h"
#include "game/net/save/CareerPoint.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/ReplacedCareer.h"
#include "game/net/save/SaveCopies.h"
#include "game/net/web/WebServices.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Statics.h"
#include "runtime/device/Profile.h"

namespace {

rt::Static<bool> isCloudCopyHere;

// Shared by the requests and the one running routine: isDue asks for another look, and sends lets
// that look end in an upload.
struct Look {
    rt::RoutineHandle routine;
    bool isDue = false, sends = false;
    std::vector<CareerPoint> givenUp;   // in this run: what a server still has of them may go
};
rt::Static<Look> look;

/// The career that he is asked about.
std::string OlderCopy() {
    // A replaced career takes precedence over the server's copy, so only one is offered at a time.
    return ReplacedCareer::IsWaiting() ? PlayerSetting::Paths().ReplacedCareer()
                                       : PlayerSetting::pathbackupExternal();
}

/// Something in that copy would be lost.
bool HasMore(std::string_view image) {
    Srv::AllSettings copy;
    // An image that cannot be read counts as holding nothing more, so it does not hold up the
    // sending.
    if (!ReadSaveCopy(image, copy)) return false;
    const auto has = [there = CareerPoint::Of(copy)](const CareerPoint& career) {
        return there.IsReachedBy(career);
    };
    // True only if neither the present career nor one given up in this run has reached the point
    // of the copy.
    return !has(CareerPoint::Of(PlayerSetting::setting())) && std::ranges::none_of(look->givenUp, has);
}

bool IsServersCopyWaiting() {
    return HasMore(rt::Files::Read(PlayerSetting::pathbackupExternal()).value_or(""));
}

}   // namespace

bool& SaveOnServer::DownloadedBackup() {
    return *isCloudCopyHere;
}

bool SaveOnServer::LoadFromOL() {
    return LoadSaveCopy(PlayerSetting::pathbackupOL(), PlayerSetting::settingOL());
}

bool SaveOnServer::LoadFromExternal() {
    return LoadSaveCopy(OlderCopy(), PlayerSetting::settingExternal());
}

bool SaveOnServer::SaveOLToFile() {
    return ReplacedCareer::GiveWayTo(PlayerSetting::settingOL());
}

bool SaveOnServer::SaveExternalToFile() {
    return PlayerSetting::ReplaceBy(PlayerSetting::settingExternal());
}

void SaveOnServer::SeekLostCareer(const std::string& keptSave) {
    if (!keptSave.empty()) rt::StartRoutine(ReportDamagedSave(keptSave));
    LoadFromServer();
}

void SaveOnServer::LoadFromServer() {
    ServerLink::Request<Srv::SyncData>(Srv::BACKUP_DOWNLOAD, TakeServerCopy);
}

void SaveOnServer::TakeServerCopy(const Srv::SyncData& copy) {
    Srv::SyncData& own = SyncDataBase::Data();
    // An equal version and equal progress are accepted. With version 5 and scene 40 here, a copy
    // of version 4 is dropped silently, and one of version 6 at scene 39 is dropped with a
    // warning.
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

// --- The automatic copy

void SaveOnServer::SeekOlderCopy() {
    look->isDue = true;
    // While a routine runs, setting isDue is enough, as its loop tests the flag again.
    if (!look->routine) look->routine = rt::StartRoutine(LookThenSend());
}

void SaveOnServer::SaveToExternal() {
    look->sends = true;
    SeekOlderCopy();
}

void SaveOnServer::IntroduceToServer() {
    // With an upload level of 30, a player at scene 29 only looks, and one at scene 30 also sends.
    GameProgress::Progress() < PZ::ABTest::SaveUploadLevel() ? SeekOlderCopy() : SaveToExternal();
}

/// One at a time, so that what is sent replaces only what it has seen. What is asked for meanwhile looks
/// anew.
rt::Routine SaveOnServer::LookThenSend() {
    // The flags are cleared before the waiting starts, so a request that arrives during the
    // download sets them again and leads to another round.
    while (std::exchange(look->isDue, false)) {
        const bool sends = std::exchange(look->sends, false);
        // A waiting copy drops this request and its upload; SettleOlderCopy asks for a new one
        // once the player has answered.
        if (ReplacedCareer::IsWaiting() || IsServersCopyWaiting()) continue;
        std::optional<std::string> copy;
        co_await Common::Util::LoadFileAuto(rt::Profile::DeviceId(), &copy);
        if (!copy) continue;   // no answer
        if (HasMore(*copy))    // when the disk refuses, the next look tries again
            (void)SaveFile::SafeWriteFile(PlayerSetting::pathbackupExternal(), *copy);
        else if (sends)
            co_await Common::Util::SaveFileAuto(rt::Profile::DeviceId(), false);
    }
}

bool SaveOnServer::HasOlderCopyToOffer() {
    // The file is loaded into settingExternal only when something waits, and a failed load means
    // nothing is offered. A replaced career is offered whatever BackupSaves says.
    return (ReplacedCareer::IsWaiting() || (PZ::ABTest::BackupSaves() && IsServersCopyWaiting())) &&
           LoadFromExternal();
}

/// The server gets his answer at once: it is the only one who remembers it.
void SaveOnServer::SettleOlderCopy() {
    // Reads settingExternal, so HasOlderCopyToOffer must have loaded it. Noted before the upload
    // is asked for: the server still has that career, and the next look would otherwise keep it
    // and ask again.
    look->givenUp.push_back(CareerPoint::Of(PlayerSetting::settingExternal()));
    if (ReplacedCareer::IsWaiting())
        ReplacedCareer::Settle();
    else
        rt::Files::Delete(PlayerSetting::pathbackupExternal());
    SaveToExternal();
}

/// The save is read before the id of the installation is known.
rt::Routine SaveOnServer::ReportDamagedSave(std::string keptPath) {
    if (!ServerAddress::Current()) co_return;
    EventLog::LoadID();
    const double end = rt::Clock::RealTime() + 10;
    // Waits at most 10 seconds for the id; after that the report goes out with whatever id there
    // is.
    co_await rt::Until([end] { return !EventLog::FirebaseID().empty() || rt::Clock::RealTime() > end; });
    const std::string id = EventLog::FirebaseID();
    co_await Common::Util::SaveFileCorrupt(id, keptPath);
}
