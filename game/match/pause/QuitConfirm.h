#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"

/// Asks whether the match is to be left although that costs something. Its parameter is the `rt::Delegate<>`
/// that leaves.
class QuitConfirm : public Common::WindowBase {
public:
    static void Describe(rt::Fields<QuitConfirm>& saved);

    void OnOpen(const std::any& parameter) override;

protected:
    virtual void ShowStakes() = 0;
    virtual void LoseStakes() {}
    virtual void Leave(const rt::Delegate<>& leaveMatch) { leaveMatch(); }

private:
    void Confirm();

    rt::Ref<rt::Button> closeBtn, confirmBtn;
    rt::Delegate<> leave;
};
