#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

/// The account of the cloud copy: sign in and out, and the ways to `Win_SaveFile`. It counts as signed in
/// only when the account's copy has been fetched, so that nobody uploads over one he has not seen.
///
/// "IOS" is the second kind of sign-in, by a refresh token. It is idle unless the device holds one.
class Win_LoginSimple : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_LoginSimple>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void SignIn();
    void AuthCallback();
    rt::Routine Login();
    rt::Routine LoginIOS();
    static void ResetIOS();
    void LoginWaiting(bool wait, bool ios);
    void HandleLogin(bool login);
    void ShowAccount(const std::string& name);
    void ShowDate();

    void SignOut();
    void Upload();
    void Download();
    void AskToDeleteData();
    void DeleteData(bool isConfirmed);
    void OnDataDeleted(bool isDone);

    rt::Ref<rt::Button> closeBtn;
    rt::Ref<rt::Object> loginDetail;
    rt::Ref<rt::Button> loginBtn, loginIOSBtn;   // child 1 is the face, child 2 shows while it waits
    rt::Ref<rt::UiRawImage> profilePic;
    rt::Ref<rt::UiText> userName;   // stands directly on the panel of the account
    rt::Ref<StringID> date;
    rt::Ref<rt::Button> logoutBtn, uploadBtn, downloadBtn, dataDeletionBtn;
};
