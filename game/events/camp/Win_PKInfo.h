/*
 * Beyond what WindowBase does on opening, this window only hooks up its one button to close it.
 */
#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"

/// The rules of the camp match.
class Win_PKInfo : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_PKInfo>& saved) { saved("closeBtn", &Win_PKInfo::closeBtn); }

    void OnOpen(const std::any& parameter) override {
        WindowBase::OnOpen(parameter);
        CloseOnClick(closeBtn);
    }

private:
    rt::Ref<rt::Button> closeBtn;
};
