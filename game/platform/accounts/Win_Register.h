/*
 * Declares the form whose confirm button registers a name and password and, on success, closes it
 * after a delay.
 */
#pragma once

#include "game/platform/accounts/AccountForm.h"

/// Makes an account on this device.
class Win_Register : public AccountForm {
public:
    static void Describe(rt::Fields<Win_Register>& saved);

    void OnOpen(const std::any& parameter) override;

private:
    void Register();
    void DelayClose() { Close(); }

    rt::Ref<rt::TextField> username, password;
};
