/*
 * Declares a window with a single button, which is saved with it and does nothing but close it.
 */
#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

class Win_SubpackegeTip : public Common::WindowBase {   // sic
public:
    static void Describe(rt::Fields<Win_SubpackegeTip>& saved) {
        saved("closeBtn", &Win_SubpackegeTip::closeBtn);
    }
    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> closeBtn;
};
