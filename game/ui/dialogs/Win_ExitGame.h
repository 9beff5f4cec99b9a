#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

/// Asks before the game ends. `WindowCloseSelf` beside it answers the back key.
class Win_ExitGame : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_ExitGame>& saved);
    void OnOpen(const std::any& parameter) override;

private:
    void OnStay();

    rt::Ref<rt::Button> closeBtn, confirmBtn;
};
