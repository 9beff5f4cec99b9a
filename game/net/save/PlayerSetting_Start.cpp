/*
 * Turns what lies on disk into a running career at start, and gives access to a few fields of the
 * record. Load locks the folder, lets LoadFromFile pick a file, allows saving, and then either
 * goes on with that career or begins a new one. InitialSetting serves a loaded save, a new player
 * and Clear alike. The setters change the record in memory only; what they change reaches the disk
 * with a later Save.
 */
#include <algorithm>
#include <cmath>
#include <cstdio>

#include "game/foundation/GameTime.h"
#include "game/foundation/Util.h"
#include "game/foundation/log/EventLog.h"
#include "game/gamedata/awards/SeasonAwardSave.h"
#include "game/net/save/ABTestSave.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/OldSaves.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/ReplacedCareer.h"
#include "game/net/save/SaveFile.h"
#include "game/net/save/SaveKeys.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"

using PZ::ABTest;

namespace {

struct StartState {
    // Set by CountLoginDay; until then it is the first day of the system clock's epoch.
    std::chrono::sys_days lastLogin{};
    std::string keptSave;   // a damaged one, moved aside
};
rt::Static<StartState> start;

const std::string& AppVersion() {
    return rt::Profile::Current().appVersion;
}
int AppVersionNumber() {
    return static_cast<int>(Common::Util::VersionStrToNum(AppVersion()));
}

void ProcessOldSave() {
    // The role moves from the device's settings into the save, but only where the save has none
    // yet. Deleting the key keeps it from being applied again.
    if (SyncIntData::GetInt(Srv::select_role) == 0 && rt::Settings::GetInt("selectRole") == 1) {
        SyncIntData::SetInt(Srv::select_role, 1);
        rt::Settings::Delete("selectRole");
    }
    if (PlayerSetting::Nationality() == "Macedonia") PlayerSetting::SetNationality("NorthMacedonia");
}

void PromoteFlagsOfNextStart(Srv::LocalSave& local) {
    if (local.abtestnextstart().empty()) return;
    // A flag put aside replaces the present value of the same key, and the other flags stay. The
    // list is cleared afterwards, so each value is promoted once.
    for (const auto& [key, value] : local.abtestnextstart()) (*local.mutable_abtest())[key] = value;
    local.clear_abtestnextstart();
    PlayerSetting::MarkLocalDirtyFlag();
}

/// Coins of version 2.5 counted more; the curve falls again for rich players, but never below nothing.
int ConvertChallengeCoins(int coins) {
    // Without this, the constant term of the curve would give 2 coins to a player who had none.
    if (coins == 0) return 0;
    const float count = static_cast<float>(coins);
    // 100 coins give -10 + 35.87 + 1.514, rounded up to 28. 300 give 20, and 400 would fall to
    // about -15, so they give 0.
    return std::max(0, static_cast<int>(std::ceil(count * count * -0.001f + count * 0.3587f + 1.514f)));
}

// Runs whenever the stored version differs from the present one, so also after a step back to an
// older version and for a new record, where lastVersion is -1.
void UpgradeFrom(int lastVersion) {
    SyncIntData::SetInt(Srv::level_i_var, -1);
    ABTest::Refresh2DefaultConfig();
    // Only a save last used by version 2.5 is converted. InitialSetting stores the new number
    // right after, so the coins do not shrink again at the next start.
    if (lastVersion == 205)
        EasySave::SetInt(saveKey::dailyChallengeCoins,
                         ConvertChallengeCoins(EasySave::GetInt(saveKey::dailyChallengeCoins, 0)));
    // Packs are downloaded anew
    for (const char* pack : {"stadiums", "leveltour", "gloryroomscene", "activity", "gloryroom",
                             "activityscene", "hair", "card_collection_event", "card_collection"})
        EasySave::SetInt(pack, 0);
}

void CountLoginDay() {
    const int today = PlayerSetting::GetCurrentDate();
    if (!EasySave::HasInt(saveKey::installDate)) EasySave::SetInt(saveKey::installDate, today);
    // A player without a login date gets today, so his first day leaves the count at its default
    // of 1.
    const int last = EasySave::GetInt(saveKey::lastLoginDate, today);
    start->lastLogin = PZ::Utils::FromDateNumber(last);
    // That date moves on only when he plays, however often he starts before
    if (last == today || EasySave::GetInt("last_counted_login", 0) == today) return;
    // Last played on the 5th and started on the 6th: the count goes from 1 to 2. A second start on
    // the 6th finds this mark and adds nothing.
    EasySave::SetInt("last_counted_login", today);
    EasySave::SetInt(saveKey::dailyLoginCount, EasySave::GetInt(saveKey::dailyLoginCount, 1) + 1);
}

/// Saves of the first versions have another kind of legendary match.
void ResetOldLegendaryMatch() {
    if (Common::Util::VersionStrToNum(VersionData::InstallVersion()) > 55) return;
    LocalDataBase::SetLegendarySeasonId(0);
    LocalDataBase::SetLegendaryMatchIndex(-1);
    LocalDataBase::SetLegendaryMatchClubId("");
    LocalDataBase::SetLegendaryMatchSceneId(0);
    LocalDataBase::SetLegendaryMatchLevelIds("");
    PlayerSetting::MarkLocalDirtyFlag();
}

void ReportPlayer() {
    EventLog::SetPlayerInfo("login_version", AppVersionNumber());
    EventLog::SetPlayerInfo("install_date", EasySave::GetInt(saveKey::installDate, 0));
    EventLog::SetPlayerInfo("install_date2", EasySave::GetInt(saveKey::installDate, 0));
    EventLog::SetPlayerInfo("level", GameProgress::Progress());
}

/// The match whose poster has shown by itself. An older save is behind it, and would never show one again.
void LowerMapMark() {
    const int progress = PlayerSetting::setting().syncdata().progress();
    // With the mark at 12 and a save at match 8, the mark drops to 7, so that match 8 can still
    // show its poster.
    if (rt::Settings::GetInt("popped_match_info") > progress)
        rt::Settings::SetInt("popped_match_info", progress - 1);
}

void StampInstallVersion() {
    VersionData::SetInstallVersion(AppVersion());
    EventLog::SetPlayerInfo("install_version", AppVersionNumber());
}

}   // namespace

void PlayerSetting::CreateMissingRecords() {
    PZ::SeasonAwardSave::ResetEverActivatedCache();   // the record is another one
    // The career part doubles as the sign that a career exists: ReplaceBy and ReadSaveCopy refuse
    // a record without it. A record that has one keeps its values.
    if (!setting().has_syncdata()) {
        Srv::SyncData& sync = *setting().mutable_syncdata();
        sync.set_verion(1);
        sync.set_medal(250);
        sync.set_progress(1);
    }
    // Mutable access creates a message that is absent and leaves a present one as it is, so these
    // calls may be repeated on any record.
    setting().mutable_syncdata()->mutable_buff();   // a server's copy may come without
    setting().mutable_serverconfig();
    setting().mutable_localdata();
}

void PlayerSetting::InitialSetting() {
    // Must come first, as the steps below read and write inside these records.
    CreateMissingRecords();
    ProcessOldSave();
    PromoteFlagsOfNextStart(*setting().mutable_localdata());
    const int lastVersion = EasySave::GetInt("lastversion", -1);
    if (lastVersion != AppVersionNumber()) UpgradeFrom(lastVersion);
    EasySave::SetInt("lastversion", AppVersionNumber());
    CountLoginDay();
    ABTestSave::SetString("autorun", "false");
}

SaveFile::Found PlayerSetting::LoadFromFile() {
    // Reads straight into the live record, so the save that Find returns is already in memory.
    // Load clears the record when no file was taken.
    const auto accept = [](std::string_view payload) { return OldSaves::Read(payload, setting()); };
    const SaveFile::Search search = SaveFile::Find(Paths(), accept);
    if (search.found == SaveFile::Found::Damaged) {
        EventLog::LogEvent(search.hadBackup ? "failed_load_hash2" : "failed_load_hash");
        // Moved aside now, because the new career that follows will be written to the same paths.
        start->keptSave = SaveFile::KeepDamaged(Paths());
    }
    if (search.found == SaveFile::Found::CannotOpen) TroubleReason() = search.path + ": " + search.reason;
    if (search.found != SaveFile::Found::Save) return search.found;
    // The waiting career has become the save itself. Renamed, it no longer lies there as a
    // replaced one for FindAtStart to judge.
    if (search.path == Paths().ReplacedCareer()) std::rename(search.path.c_str(), Paths().Main().c_str());
    // Both files get the image just found, before InitialSetting changes the record. If the game
    // ends before its first Save, the next start still finds this career in them.
    SaveFile::MakeEqual(Paths(), search.image);
    if (search.path != Paths().Main())
        EventLog::LogEvent("use_backup_save", "progress", setting().syncdata().progress());
    rt::Log::Info("Loaded from file {0}", search.path);
    InitialSetting();
    ABTest::ClearNotSupportABConfig();
    return search.found;
}

bool PlayerSetting::Load() {
    // The lock comes before any reading, so that two running games do not write over each other's
    // files.
    if (!LockFolder()) {
        OnTrouble().Raise(Trouble::AlreadyRunning);
        return false;
    }
    const SaveFile::Found found = LoadFromFile();
    if (found == SaveFile::Found::CannotOpen) {
        OnTrouble().Raise(Trouble::CannotOpen);
        // Leaves before AllowSaving: the file that would not open may hold a good career, and
        // nothing may be written over it.
        return false;
    }
    AllowSaving();
    if (found == SaveFile::Found::Save) {
        // Only a loaded save can lack its install version here; a new player is stamped with the
        // present one below.
        if (VersionData::InstallVersion().empty()) VersionData::SetInstallVersion("Unknown");
        if (setting().localdata().cheated()) rt::Log::SetFilter(rt::Log::Level::Info);
    } else {
        rt::Log::Info("Load from server");
        // A file that was rejected may have left parts of itself in the record.
        setting().Clear();
        InitialSetting();
        ForgetCareerSettings();
        // Has to follow the Clear above, which would have wiped the note out of the record.
        if (!start->keptSave.empty()) EasySave::SetString(DamagedSaveKey, start->keptSave);
        StampInstallVersion();   // a player without one counts as one of the first versions
        // Listeners get the path of the damaged save that was moved aside, or an empty string when
        // there was none.
        NewPlayer().Raise(start->keptSave);
    }
    // Compares the other careers on disk with the one in memory, so the record must be complete by
    // now.
    ReplacedCareer::FindAtStart();
    LowerMapMark();
    ABTest::UsingDefaults();   // what is built from flags at start does not wait for the service
    ReportPlayer();
    ResetOldLegendaryMatch();
    rt::Clock::SetTimeScale(ABTest::TimeScale());
    return true;
}

void PlayerSetting::Clear() {
    setting().Clear();
    InitialSetting();
    VersionData::SetInstallVersion(AppVersion());
    ABTest::UsingDefaults();
    // Hands the new record over at once instead of waiting for a tick. While saving is stopped
    // this does nothing, and the old files stay.
    Save();
    // Wipes the lasting settings too, unlike ForgetCareerSettings.
    rt::Settings::DeleteAll();
    rt::Settings::Flush();
}

void PlayerSetting::ForgetCareerSettings() {
    constexpr std::string_view lasting[] = {"music", "sound", "vibrate",
                                            "pvpstart",   // a duel that the server still counts
                                            // an operator's, by their beginnings
                                            "address.", "config_encrypt_key", "data_deletion_page",
                                            "feedback_mail", "share_link", "social_host", "store_",
                                            "test_accounts_password", "token.", "unit.", "untrusted_trackers",
                                            "upload_service", "video_events_app_id", "web_host"};
    rt::Settings::DeleteAllBut([&](std::string_view key) {
        // Each name counts as a beginning, the plain ones as well: "store_" keeps every key that
        // starts so, and "music" would also keep "music_volume".
        return std::ranges::any_of(lasting, [&](std::string_view name) { return key.starts_with(name); });
    });
    rt::Settings::Flush();
}

void PlayerSetting::ClearLocalBackup() {
    // Otherwise a later Save would fill the emptied files again. Saving stays stopped afterwards.
    StopSaving();
    SaveFile::ClearLocalBackup(Paths());
}

std::chrono::sys_days PlayerSetting::LastLoginDate() {
    return start->lastLogin;
}

int PlayerSetting::GetCurrentDate() {
    return PZ::Utils::Today();
}

std::string PlayerSetting::HeroName() {
    return setting().syncdata().hero_name();
}
void PlayerSetting::SetHeroName(std::string_view name) {
    // An unchanged name marks nothing and so causes no write.
    if (name == setting().syncdata().hero_name()) return;
    setting().mutable_syncdata()->set_hero_name(rt::ValidUtf8(name));
    MarkSyncDirtyFlag();
}
bool PlayerSetting::HeroNameInputted() {
    return setting().syncdata().name_inputted();
}
void PlayerSetting::SetHeroNameInputted(bool value) {
    if (value == HeroNameInputted()) return;
    setting().mutable_syncdata()->set_name_inputted(value);
    MarkSyncDirtyFlag();
}
std::string PlayerSetting::Nationality() {
    return setting().syncdata().nationality();
}
void PlayerSetting::SetNationality(std::string_view nation) {
    // Marks nothing, so the change waits for a Save that comes for another reason or is called
    // directly.
    setting().mutable_syncdata()->set_nationality(rt::ValidUtf8(nation));
}
std::string PlayerSetting::InstanceNationality() {
    return setting().syncdata().instancenationality();
}
void PlayerSetting::SetInstanceNationality(std::string_view nation) {
    setting().mutable_syncdata()->set_instancenationality(rt::ValidUtf8(nation));
}
