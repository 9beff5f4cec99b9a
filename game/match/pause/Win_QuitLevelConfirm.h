#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "game/match/pause/UI_Stakes.h"
#include "runtime/ui/Controls.h"

/// Asks whether the match is to be left although that costs something. Its parameter is the `rt::Delegate<>`
/// that leaves.
///
/// Four templates share it. What is at stake decides which one opens, and with it the sign beside the title;
/// each names all of it.
class Win_QuitLevelConfirm : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_QuitLevelConfirm>& saved);

    void OnOpen(const std::any& parameter) override;

    rt::Callbacks<> OnStay;

protected:
    virtual void Leave(const rt::Delegate<>& leaveMatch) { leaveMatch(); }

private:
    void Confirm();

    rt::Ref<rt::Button> closeBtn, confirmBtn;
    rt::Ref<UI_Stakes> stakes;   // none on the champion road, which has its own words
    rt::Delegate<> leave;
};
