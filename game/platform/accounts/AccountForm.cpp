/*
 * Saves the shared controls of the account forms and decides what their close button does.
 */
#include "game/platform/accounts/AccountForm.h"

#include "game/platform/accounts/Win_Tips.h"

void AccountForm::Describe(rt::Fields<AccountForm>& saved) {
    saved("closeButton", &AccountForm::closeButton);
    saved("confirmButton", &AccountForm::confirmButton);
    saved("noticeText", &AccountForm::noticeText);
}

void AccountForm::SetUpWayOut(bool isFirstSignIn) {
    if (isFirstSignIn) return closeButton->Clicked.Add({this, [] { Win_Tips::Open(Win_Tips::Guest); }});
    // Makes the form's own backdrop transparent, so the tip beneath stays visible.
    Get<rt::UiGraphic>()->SetColor({1, 1, 1, 0});
    CloseOnClick(closeButton);
}
