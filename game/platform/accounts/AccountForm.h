#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/TextField.h"
#include "runtime/ui/UiText.h"

/// What the three windows of the accounts share: a way out, a way on, and a line that says what is wrong.
class AccountForm : public Common::WindowBase {
public:
    static void Describe(rt::Fields<AccountForm>& saved);

protected:
    /// At the first sign-in, closing offers to play as a guest. Later the form lies over a tip and just
    /// closes.
    void SetUpWayOut(bool isFirstSignIn);

    rt::Ref<rt::Button> closeButton, confirmButton;
    rt::Ref<rt::UiText> noticeText;
};
