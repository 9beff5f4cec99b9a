#include "game/platform/cloud/Win_AutoSaveFileConfirm.h"

#include "game/foundation/log/EventLog.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/save/ReplacedCareer.h"
#include "game/platform/cloud/CloudAlert.h"

void Win_AutoSaveFileConfirm::Describe(rt::Fields<Win_AutoSaveFileConfirm>& saved) {
    saved.Inherit<RecordsWindow>();
}

void Win_AutoSaveFileConfirm::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    backup = ParameterAs<bool>(parameter);
    CloseOnClick(closeBtn);
    confirmBtn->Clicked.Add(this, &Win_AutoSaveFileConfirm::Choose);
    if (ReplacedCareer::IsWaiting()) {
        currentTitle->SetString(backup ? "replaced_record" : "backup_record");
        desc->SetString(backup ? "replaced_back" : "replaced_gone");
    } else {
        currentTitle->SetString(backup ? "backup_record" : "current_record");
        desc->SetString(backup ? "backup_save5" : "backup_save6");
    }
    FillCurrent(backup ? Source::AutomaticCopy : Source::Save);
    HideFlagsWithoutTheirPack();
}

/// The copy he does not want is gone. The other stays until a start has read it as the save.
void Win_AutoSaveFileConfirm::Choose() {
    EventLog::LogEvent("backup_save", "use_backup", backup ? 1 : 0);
    if (backup) {
        Confirm(Source::AutomaticCopy);
        return ShowCloudAlert("backup_save7", {this, &Win_AutoSaveFileConfirm::Restore});
    }
    SaveOnServer::SettleOlderCopy();
    Common::ViewManager::Instance().CloseAllWindow();
}

/// The message that the game closes now must not stay when it can't.
void Win_AutoSaveFileConfirm::Restore() {
    Common::ViewManager::Instance().CloseWindow(Common::WindowID::Win_AlertBox, false);
    AdoptConfirmed();
}
