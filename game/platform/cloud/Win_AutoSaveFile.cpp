/*
 * Sets the save beside the automatic copy and sends either choice on to a confirming window.
 * quitBtn stands for keeping the save and confirmBtn for taking the copy. Nothing is settled here:
 * AskAgain only passes the choice on as a bool.
 */
#include "game/platform/cloud/Win_AutoSaveFile.h"

#include "game/foundation/windows/ViewManager.h"
#include "game/net/save/ReplacedCareer.h"
#include "game/platform/WindowID.h"

void Win_AutoSaveFile::Describe(rt::Fields<Win_AutoSaveFile>& saved) {
    saved.Inherit<RecordsWindow>();
    saved("quitBtn", &Win_AutoSaveFile::quitBtn);
    saved("quitWords", &Win_AutoSaveFile::quitWords);
    saved("confirmWords", &Win_AutoSaveFile::confirmWords);
}

void Win_AutoSaveFile::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    quitBtn->Clicked.Add({this, [this] { AskAgain(false); }});
    confirmBtn->Clicked.Add({this, [this] { AskAgain(true); }});
    FillCurrent(Source::Save);
    FillBackup(Source::AutomaticCopy);
    if (!ReplacedCareer::IsWaiting()) return;
    // The roles turn when a replaced career waits: the save is then the restored copy, and the
    // automatic copy is the career it replaced.
    desc->SetString("replaced_found");
    for (const auto& words : {currentTitle, quitWords}) words->SetString("backup_record");
    for (const auto& words : {backupTitle, confirmWords}) words->SetString("replaced_record");
}

void Win_AutoSaveFile::AskAgain(bool backup) {
    WindowBase* question =
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_AutoSaveFileConfirm, backup);
    if (!question) return;
    Owner().SetActive(false);
    // Coming back from the question shows this window again, unless the answer has closed it as
    // well.
    question->OnWindowClose.Add({this, [this] { Owner().SetActive(IsOpen()); }});
}

void Win_AutoSaveFile::OnClose() {
    WindowBase::OnClose();
    Closed = true;
}
