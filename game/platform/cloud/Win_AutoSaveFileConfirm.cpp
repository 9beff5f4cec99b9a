#include "game/platform/cloud/Win_AutoSaveFileConfirm.h"

#include "game/foundation/log/EventLog.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/save/PlayerSetting.h"
#include "game/platform/cloud/CloudAlert.h"
#include "runtime/assets/Files.h"

void Win_AutoSaveFileConfirm::Describe(rt::Fields<Win_AutoSaveFileConfirm>& saved) {
    saved.Inherit<RecordsWindow>();
    saved("currentTitle", &Win_AutoSaveFileConfirm::currentTitle);
    saved("desc", &Win_AutoSaveFileConfirm::desc);
}

void Win_AutoSaveFileConfirm::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    backup = ParameterAs<bool>(parameter);
    CloseOnClick(closeBtn);
    confirmBtn->Clicked.Add(this, &Win_AutoSaveFileConfirm::Choose);
    currentTitle->SetString(backup ? "backup_record" : "current_record");
    desc->SetString(backup ? "backup_save5" : "backup_save6");
    FillCurrent(backup ? Source::AutomaticCopy : Source::Save);
    HideFlagsWithoutTheirPack();
}

/// The copy he does not want is not offered again. The other stays until it has become the save.
void Win_AutoSaveFileConfirm::Choose() {
    EventLog::LogEvent("backup_save", "use_backup", backup ? 1 : 0);
    if (backup) {
        Confirm(Source::AutomaticCopy);
        return ShowCloudAlert("backup_save7", {this, &Win_AutoSaveFileConfirm::AdoptConfirmed});
    }
    rt::Files::Delete(PlayerSetting::pathbackupExternal());
    SaveOnServer::SettleOlderCopy();
    Common::ViewManager::Instance().CloseAllWindow();
}
