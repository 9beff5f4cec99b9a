#pragma once

#include "game/platform/accounts/AccountForm.h"

/// Reads the age from a national identity number and files the account under its age group. Name and number
/// are kept nowhere. Parameter: true at the first sign-in.
class Win_RealNameVerify : public AccountForm {
public:
    static void Describe(rt::Fields<Win_RealNameVerify>& saved);

    void OnOpen(const std::any& parameter) override;

private:
    void RealNameVerify();
    void OnClosed();

    rt::Ref<rt::TextField> realName, number;
    int age = 0;   // years
};
