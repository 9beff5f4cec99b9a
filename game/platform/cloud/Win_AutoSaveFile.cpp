#include "game/platform/cloud/Win_AutoSaveFile.h"

#include "game/foundation/windows/ViewManager.h"
#include "game/platform/WindowID.h"

void Win_AutoSaveFile::Describe(rt::Fields<Win_AutoSaveFile>& saved) {
    saved.Inherit<RecordsWindow>();
    saved("quitBtn", &Win_AutoSaveFile::quitBtn);
}

void Win_AutoSaveFile::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    for (const auto& keep : {closeBtn, quitBtn}) keep->Clicked.Add({this, [this] { AskAgain(false); }});
    confirmBtn->Clicked.Add({this, [this] { AskAgain(true); }});
    FillCurrent(Source::Save);
    FillBackup(Source::AutomaticCopy);
}

void Win_AutoSaveFile::AskAgain(bool backup) {
    WindowBase* question =
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_AutoSaveFileConfirm, backup);
    if (!question) return;
    Owner().SetActive(false);
    question->OnWindowClose.Add({this, [this] { Owner().SetActive(IsOpen()); }});
}

void Win_AutoSaveFile::OnClose() {
    WindowBase::OnClose();
    Closed = true;
}
