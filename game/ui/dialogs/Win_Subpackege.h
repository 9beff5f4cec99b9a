/*
 * Declares a reminder that gives no choice, only a sign that it is over.
 */
#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

/// Reminds once of the content packs.
class Win_Subpackege : public Common::WindowBase {   // sic
public:
    static void Describe(rt::Fields<Win_Subpackege>& saved);
    void OnOpen(const std::any& parameter) override;
    void OnClose() override;

    // Set in `OnClose` and not reset here, for whoever holds the window.
    bool Closed = false;

private:
    rt::Ref<rt::Button> closeBtn, confirmBtn;
};
