/*
 * Shows the save beside its cloud copy and moves one over the other in the direction given at
 * opening. OnOpen fills both cards and hangs either Upload or ConfirmDownload on one confirm
 * button. When that step is done, ShowOnly leaves a single card and LetConfirm gives the same
 * button its next job, so the button's handler is what marks the page. A failed upload changes
 * neither cards nor handler.
 */
#include "game/platform/cloud/Win_SaveFile.h"

#include "game/foundation/log/EventLog.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/web/WebServices.h"
#include "game/platform/cloud/CloudAlert.h"
#include "runtime/assets/Settings.h"
#include "runtime/services/Phone.h"
#include "runtime/ui/UiBox.h"

void Win_SaveFile::Describe(rt::Fields<Win_SaveFile>& saved) {
    saved.Inherit<RecordsWindow>();
    saved("title", &Win_SaveFile::title);
    saved("confirmWords", &Win_SaveFile::confirmWords);
    saved("loading", &Win_SaveFile::loading);
    saved("arrow", &Win_SaveFile::arrow);
}

void Win_SaveFile::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const bool upload = ParameterAs<bool>(parameter);
    CloseOnClick(closeBtn);
    // Only one direction is bound, since the same button serves both.
    confirmBtn->Clicked.Add(this, upload ? &Win_SaveFile::Upload : &Win_SaveFile::ConfirmDownload);
    desc->SetString(upload ? "save_detail" : "load_detail");
    for (const auto& words : {title, confirmWords})
        words->SetString(upload ? "cloud_upload" : "cloud_restore");
    arrow->Find(upload ? "Down" : "Up")->SetActive(true);
    FillCurrent(Source::Save);
    // Without a cloud copy an upload still makes sense and shows one card, but a restore has
    // nothing to offer and throws.
    if (SaveOnServer::LoadFromOL())
        FillBackup(Source::CloudCopy);
    else if (upload)
        ShowOnly(currentPic);
    else
        throw rt::Error("there is no cloud copy to restore");
    HideFlagsWithoutTheirPack();
}

/// The card takes the upper place, and the paper ends below it.
void Win_SaveFile::ShowOnly(const rt::Ref<ProfilePic>& kept) {
    // The arrow doubles as the mark that both cards still stand. A first upload has already
    // dropped the lower card in OnOpen, so the call from OnUploaded must not shrink the paper
    // again.
    if (!arrow->IsActive()) return;
    rt::UiBox& upper = rt::UiBox::Of(*currentPic->Owner().Parent());
    rt::UiBox& lower = rt::UiBox::Of(*backupPic->Owner().Parent());
    rt::UiBox& paper = *upper.ParentBox();
    // With the upper card at y -100 and the lower at -400, the paper loses 300. This has to be
    // measured before the lower card is moved up.
    paper.SetHeight(paper.Size().y - (upper.AnchoredPosition().y - lower.AnchoredPosition().y));
    lower.SetAnchoredPosition(upper.AnchoredPosition());
    (kept == currentPic ? lower : upper).Owner().SetActive(false);
    arrow->SetActive(false);
}

void Win_SaveFile::LetConfirm(const char* words, rt::Delegate<> act) {
    confirmWords->SetString(words);
    // The old handler must go first, or the next tap would upload or restore again besides running
    // the new act.
    confirmBtn->Clicked.Clear();
    confirmBtn->Clicked.Add(std::move(act));
}

// --- Up

void Win_SaveFile::Upload() {
    // Hides the confirm button before the routine starts, so a second tap cannot start a second
    // upload.
    SetLoading(true);
    const rt::Delegate<> done(this, &Win_SaveFile::OnUploaded), failed(this, &Win_SaveFile::OnUploadFailed);
    using namespace Common;
    if (rt::SocialLogin::IsSignedIn())
        StartCoroutine(Util::SaveFile(rt::SocialLogin::Token(), done, failed));
    else
        StartCoroutine(Util::SaveFileIOS(rt::ProtectedStore::Get(Util::RefreshTokenKey), done, failed));
    EventLog::LogEvent("facebook_upload_confirm");
}

void Win_SaveFile::SetLoading(bool isLoading) {
    loading->SetActive(isLoading);
    confirmBtn->Owner().SetActive(!isLoading);
    Get<rt::Button>()->SetInteractable(!isLoading);
}

void Win_SaveFile::OnUploaded() {
    SetLoading(false);
    ShowOnly(currentPic);
    desc->SetString("save_success");
    currentTitle->SetString("current_record_update");
    LetConfirm("ok", {this, &Win_SaveFile::Close});
    SaveSuccess = true;
}

void Win_SaveFile::OnUploadFailed() {
    // The button comes back with Upload still on it, so he can try again. SaveSuccess stays false.
    SetLoading(false);
    ShowCloudAlert("save_failed");
}

// --- Down

void Win_SaveFile::ConfirmDownload() {
    ShowOnly(backupPic);
    desc->SetString("load_success");
    // The first tap only turns the page; AdoptConfirmed waits for a second tap on the same button.
    LetConfirm("cloud_close_game", {this, &Win_SaveFile::AdoptConfirmed});
    Confirm(Source::CloudCopy);
    EventLog::LogEvent("facebook_download_confirm");
}
