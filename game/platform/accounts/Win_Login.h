#pragma once

#include "game/platform/accounts/AccountForm.h"

/// Signs in to an account of this device. Parameter: true at the first sign-in, false to switch accounts.
class Win_Login : public AccountForm {
public:
    static void Describe(rt::Fields<Win_Login>& saved);

    void OnOpen(const std::any& parameter) override;
    /// After the sign-in: a switch needs a restart; else the account's career is taken up.
    static void OnClosed(bool onLogin);

private:
    void Login();
    void DelayClose() { OnClosed(switchAcc); }   // the window stays below what follows

    rt::Ref<rt::Button> registerButton;
    rt::Ref<rt::TextField> username, password;
    bool switchAcc = false;
};
