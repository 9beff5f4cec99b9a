/*
 * Signs the player in, fetches his cloud copy and shows the account with the date of that copy.
 * Two ways lead there, Login for a social sign-in and LoginIOS for a stored refresh token; both
 * fetch through FetchCloudCopy and end in ShowAccount when they succeed. They share
 * SaveOnServer::DownloadedBackup, which tells whether the fetch worked, and the copy that
 * LoadFromOL reads. SignOut clears what either way has left.
 */
#include "game/platform/cloud/Win_LoginSimple.h"

#include "game/foundation/DeviceUtil.h"
#include "game/foundation/GameTime.h"
#include "game/foundation/log/EventLog.h"
#include "game/foundation/windows/WindowID.h"
#include "game/net/copies/SaveOnServer.h"
#include "game/net/link/ServerAddress.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveCopies.h"
#include "game/net/web/Lookups.h"
#include "game/net/web/WebServices.h"
#include "game/platform/OnMainThread.h"
#include "game/platform/WindowID.h"
#include "game/platform/cloud/CloudAlert.h"
#include "game/platform/cloud/RecordsWindow.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/controls/Optional.h"
#include "game/ui/dialogs/Win_MessageBox.h"
#include "game/ui/texts/DateText.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Statics.h"
#include "runtime/services/Phone.h"

namespace {

// Both false means that no answer came. LoginIOS then shows an alert, while a refusal goes to
// ResetIOS without one.
struct TokenSignIn {
    bool IsIOSLoggedIn = false, IOSLoggedInFailed = false;
};
// The callbacks of RefreshTokenSignIn are plain functions that capture nothing, so they leave
// their outcome here for LoginIOS to read.
rt::Static<TokenSignIn> tokenSignIn;

std::string RefreshToken() {
    return rt::ProtectedStore::Get(Common::Util::RefreshTokenKey);
}

rt::Routine RefreshTokenSignIn() {
    const auto accepted = +[](const std::string&) {
        tokenSignIn->IsIOSLoggedIn = true;
        EventLog::LogEvent("user_email");   // without the address
    };
    return Common::Util::RefreshLoginIOS(
        RefreshToken(), accepted, +[] { tokenSignIn->IOSLoggedInFailed = true; });
}

/// A window that is just closing may still hold the download.
rt::Routine FetchCloudCopy(bool ios) {
    co_await rt::Until([] { return !Common::Util::downloading(); });
    // Read after the wait, so it is the token in force when this download starts.
    const std::string token = ios ? RefreshToken() : rt::SocialLogin::Token();
    const auto load = ios ? Common::Util::LoadFileIOS : Common::Util::LoadFile;
    co_await load(token);
}

}   // namespace

void Win_LoginSimple::Describe(rt::Fields<Win_LoginSimple>& saved) {
    saved("closeBtn", &Win_LoginSimple::closeBtn);
    saved("loginDetail", &Win_LoginSimple::loginDetail);
    saved("loginBtn", &Win_LoginSimple::loginBtn);
    saved("loginIOSBtn", &Win_LoginSimple::loginIOSBtn);
    saved("profilePic", &Win_LoginSimple::profilePic);
    saved("userName", &Win_LoginSimple::userName);
    saved("date", &Win_LoginSimple::date);
    saved("logoutBtn", &Win_LoginSimple::logoutBtn);
    saved("uploadBtn", &Win_LoginSimple::uploadBtn);
    saved("downloadBtn", &Win_LoginSimple::downloadBtn);
    saved("dataDeletionBtn", &Win_LoginSimple::dataDeletionBtn);
}

void Win_LoginSimple::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    loginBtn->Clicked.Add(this, &Win_LoginSimple::SignIn);
    loginIOSBtn->Clicked.Add(+[] { EventLog::LogEvent("ios_login"); });
    logoutBtn->Clicked.Add(this, &Win_LoginSimple::SignOut);
    uploadBtn->Clicked.Add(this, &Win_LoginSimple::Upload);
    downloadBtn->Clicked.Add(this, &Win_LoginSimple::Download);
    dataDeletionBtn->Clicked.Add(this, &Win_LoginSimple::AskToDeleteData);
    // A social sign-in goes before a stored refresh token. With neither, the window stays as it is
    // until a button is pressed.
    if (rt::SocialLogin::IsSignedIn())
        StartCoroutine(Login());
    else if (!RefreshToken().empty())
        StartCoroutine(LoginIOS());
    ui::Show(loginIOSBtn, false);
}

// --- Signing in

void Win_LoginSimple::SignIn() {
    LoginWaiting(true, false);
    const rt::Delegate<> answered(this, &Win_LoginSimple::AuthCallback);
    // Goes through OnMainThread because AuthCallback changes buttons and starts a coroutine. The
    // content of the answer is dropped; AuthCallback asks IsSignedIn instead.
    rt::SocialLogin::SignIn(OnMainThread([answered](const rt::ServiceAnswer&) { answered(); }));
    EventLog::LogEvent("facebook_login");
}

void Win_LoginSimple::AuthCallback() {
    LoginWaiting(false, false);
    if (rt::SocialLogin::IsSignedIn())
        StartCoroutine(Login());
    else if (PZ::ABTest::ExtraLog())
        EventLog::LogEvent("facebook_login_fail");
}

rt::Routine Win_LoginSimple::Login() {
    Lookups::CloudProfile& profile = Lookups::Profile();
    // A failure left from an earlier try would end the wait below at once, before the new request
    // had answered.
    profile.RequestFacebookFailed = false;
    LoginWaiting(true, false);
    if (!profile.FacebookName) Lookups::RequestFacebookProfile();
    co_await FetchCloudCopy(false);
    // Without a copy there is nothing more to wait for, since the sign-in fails anyway. With one,
    // the wait lasts until the name is there or its request has failed.
    co_await rt::Until([&] {
        return !SaveOnServer::DownloadedBackup() || profile.FacebookName || profile.RequestFacebookFailed;
    });
    LoginWaiting(false, false);
    if (!SaveOnServer::DownloadedBackup() || !profile.FacebookName) co_return ShowCloudAlert("fail_detail");
    // The server inside the game has no name in the player's language.
    const ServerAddress* server = ServerAddress::Current();
    ShowAccount(server && server->isNamed ? *profile.FacebookName : StringLoader::Instance()["cloud_here"]);
}

rt::Routine Win_LoginSimple::LoginIOS() {
    LoginWaiting(true, true);
    co_await RefreshTokenSignIn();
    const bool isRefused = tokenSignIn->IOSLoggedInFailed;
    if (!isRefused && tokenSignIn->IsIOSLoggedIn) co_await FetchCloudCopy(true);
    // Stands before all the exits below, so none of them leaves the buttons blocked.
    LoginWaiting(false, true);
    if (isRefused) co_return ResetIOS();
    if (!tokenSignIn->IsIOSLoggedIn || !SaveOnServer::DownloadedBackup())
        co_return ShowCloudAlert("fail_detail");
    ShowAccount(EasySave::GetString("ios_display_name", ""));
}

void Win_LoginSimple::ResetIOS() {
    *tokenSignIn = {};
}

// Both buttons are blocked while either way is busy, but only the one in use changes its face.
// Child 1 is the resting face and child 2 the waiting one, so a template must keep that order and
// have at least three children.
void Win_LoginSimple::LoginWaiting(bool wait, bool ios) {
    for (const auto& button : {loginBtn, loginIOSBtn}) button->SetInteractable(!wait);
    const auto& faces = (ios ? loginIOSBtn : loginBtn)->Owner().Children();
    faces[1]->SetActive(!wait);
    faces[2]->SetActive(wait);
}

void Win_LoginSimple::HandleLogin(bool login) {
    ui::Show(loginDetail, !login);
    ui::Show(loginBtn, !login);
    ui::Show(ui::ParentOf(userName), login);
    for (const auto& button : {uploadBtn, downloadBtn, dataDeletionBtn}) ui::Show(button, login);
}

void Win_LoginSimple::ShowAccount(const std::string& name) {
    HandleLogin(true);
    ui::SetWritten(userName, name);
    profilePic->SetTexture(Lookups::Profile().FacebookPic);
    // LoginIOS requests no profile, so there may be no picture; the image is then switched off.
    profilePic->SetEnabled(Lookups::Profile().FacebookPic != nullptr);
    ShowDate();
}

void Win_LoginSimple::ShowDate() {
    // The date may be read only once LoadFromOL has succeeded; without a readable copy the player
    // sees dashes.
    date->SetParam({SaveOnServer::LoadFromOL() ? DateText(PZ::Utils::FromDateNumber(OLData::LastLoginDate()))
                                               : "----/--/--"});
}

// --- Signed in

void Win_LoginSimple::SignOut() {
    rt::SocialLogin::SignOut();
    HandleLogin(false);
    // The profile, the mark of a finished download and the local copy belong to the account. Left
    // behind, they could turn up under the next one.
    Lookups::Profile() = {};
    SaveOnServer::DownloadedBackup() = false;
    rt::Files::Delete(PlayerSetting::pathbackupOL());
    EventLog::LogEvent("facebook_logout");
    // Without this, the next opening of the window would find the token and start LoginIOS by
    // itself.
    rt::ProtectedStore::Delete(Common::Util::RefreshTokenKey);
    ResetIOS();
}

void Win_LoginSimple::Upload() {
    // The parameter true opens the window for uploading, false for downloading. The date is read
    // again when it closes, as an upload may have changed the copy.
    if (WindowBase* window = Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_SaveFile, true))
        window->OnWindowClose.Add(this, &Win_LoginSimple::ShowDate);
    EventLog::LogEvent("facebook_upload_window");
}

void Win_LoginSimple::Download() {
    if (SaveOnServer::LoadFromOL())
        Common::ViewManager::Instance().OpenWindow(Common::WindowID::Win_SaveFile, false);
    else
        ShowCloudAlert("no_backup");
    EventLog::LogEvent("facebook_download_window");
}

/// An operator may have a page for it. The game's own server needs none: it deletes when it is asked.
void Win_LoginSimple::AskToDeleteData() {
    if (const std::string page = rt::Settings::GetString("data_deletion_page"); !page.empty())
        return Common::Util::OpenURL(page);
    const Win_MessageBox::Parameter question{"cloud_delete", "cloud_delete_words", "cloud_delete_yes"};
    // The answer comes later, through OnCloseEvent, and a refusal reaches DeleteData as false.
    if (auto* box = Common::ViewManager::Instance().OpenWindow<Win_MessageBox>(
            Common::WindowID::Win_MessageBox, {.parameter = question}))
        box->OnCloseEvent.Add(this, &Win_LoginSimple::DeleteData);
}

void Win_LoginSimple::DeleteData(bool isConfirmed) {
    if (!isConfirmed) return;
    // The same preference as in OnOpen, so the deletion concerns the account that the window has
    // signed in.
    const std::string token = rt::SocialLogin::IsSignedIn() ? rt::SocialLogin::Token() : RefreshToken();
    StartCoroutine(Common::Util::DelFile(token, {this, &Win_LoginSimple::OnDataDeleted}));
}

void Win_LoginSimple::OnDataDeleted(bool isDone) {
    // If the server could not delete, the local copy stays and the player can try again. Otherwise
    // the local file goes too, and ShowDate reads anew what is left.
    if (!isDone) return ShowCloudAlert("warning_can_not_connect");
    rt::Files::Delete(PlayerSetting::pathbackupOL());
    ShowDate();
}
