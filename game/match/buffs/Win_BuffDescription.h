#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/match/buffs/BuffSlots.h"
#include "runtime/ui/Controls.h"

/// Explains the buffs for wins in a row, and shows how far the player is.
class Win_BuffDescription : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_BuffDescription>& saved) {
        saved("buffs", &Win_BuffDescription::buffs);
        saved("closeBtn", &Win_BuffDescription::closeBtn);
        saved("okBtn", &Win_BuffDescription::okBtn);
    }

    void OnOpen(const std::any& parameter) override {
        WindowBase::OnOpen(parameter);
        buffs.Refresh();
        CloseOnClick(closeBtn);
        CloseOnClick(okBtn);
    }

private:
    BuffSlots buffs;
    rt::Ref<rt::Button> closeBtn, okBtn;
};
