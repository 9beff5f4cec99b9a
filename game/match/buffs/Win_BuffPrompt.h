/*
 * A window with nothing but a close button. Opening it does not mark the event as announced; that
 * takes `BuffManager::SetPrompted`.
 */
#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"

/// Announces a new buff event.
class Win_BuffPrompt : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_BuffPrompt>& saved) { saved("closeBtn", &Win_BuffPrompt::closeBtn); }

    void OnOpen(const std::any& parameter) override {
        WindowBase::OnOpen(parameter);
        CloseOnClick(closeBtn);
    }

private:
    rt::Ref<rt::Button> closeBtn;
};
