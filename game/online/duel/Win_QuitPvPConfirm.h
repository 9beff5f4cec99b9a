#pragma once

#include "game/foundation/windows/WindowBase.h"

/// "Leave the duel?" Its parameter, an `rt::Delegate<>`, does that; it runs before the window closes.
class Win_QuitPvPConfirm : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_QuitPvPConfirm>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    rt::Ref<rt::Button> closeBtn, confirmBtn;
};
