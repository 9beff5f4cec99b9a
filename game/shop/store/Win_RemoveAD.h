/*
 * Shows a notice with a single button that closes it; opening it changes neither the save nor the
 * adverts, so the caller does that.
 */
#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

/// Tells that the adverts are gone.
class Win_RemoveAD : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_RemoveAD>& saved) { saved("closeBtn", &Win_RemoveAD::closeBtn); }

    void OnOpen(const std::any& parameter) override {
        WindowBase::OnOpen(parameter);
        CloseOnClick(closeBtn);
    }

private:
    rt::Ref<rt::Button> closeBtn;
};
