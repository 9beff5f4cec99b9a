/*
 * Registers a name and password with TestAccounts, shows the outcome in the form and closes it
 * after a delay; it does not sign the new account in.
 */
#include "game/platform/accounts/Win_Register.h"

#include "game/platform/accounts/TestAccounts.h"

void Win_Register::Describe(rt::Fields<Win_Register>& saved) {
    saved.Inherit<AccountForm>();
    saved("username", &Win_Register::username);
    saved("password", &Win_Register::password);
}

void Win_Register::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeButton);
    confirmButton->Clicked.Add(this, &Win_Register::Register);
}

void Win_Register::Register() {
    if (IsScheduled(&Win_Register::DelayClose)) return;
    // Asked first, so that a refusal below can only mean an unusable name or password.
    if (TestAccounts::Has(username->Text())) return noticeText->SetText("账号已存在！");
    if (!TestAccounts::AddAccount(username->Text(), password->Text()))
        return noticeText->SetText("请输入账号（不含逗号）和密码！");
    noticeText->SetText("注册成功！");
    Schedule(&Win_Register::DelayClose, 1);
}
