/*
 * Declares a window whose buttons are bound by name in Describe and get their clicks in OnOpen.
 */
#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"

/// The game's three social pages.
class Win_Social : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_Social>& saved);

    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> closeBtn, fbBtn, insBtn, tiktokBtn;
};
