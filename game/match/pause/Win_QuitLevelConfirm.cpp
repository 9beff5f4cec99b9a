/*
 * On confirmation closes, gives up the streaks and then calls Leave, which a subclass may replace.
 */
#include "game/match/pause/Win_QuitLevelConfirm.h"

#include "game/match/controller/RunningEvents.h"
#include "game/ui/controls/Optional.h"

void Win_QuitLevelConfirm::Describe(rt::Fields<Win_QuitLevelConfirm>& saved) {
    saved("closeBtn", &Win_QuitLevelConfirm::closeBtn);
    saved("confirmBtn", &Win_QuitLevelConfirm::confirmBtn);
    saved("stakes", &Win_QuitLevelConfirm::stakes);
}

void Win_QuitLevelConfirm::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    leave = TryParameterAs<rt::Delegate<>>(parameter).value_or(rt::Delegate<>());
    CloseOnClick(closeBtn);
    // Raised by the close button alone, so confirming never tells listeners that he stays.
    closeBtn->Clicked.Add({this, [this] { OnStay.RaiseGuarded(); }});
    ui::OnClick(confirmBtn, this, &Win_QuitLevelConfirm::Confirm);
    // The sheet that grows is the parent of the stakes' own object.
    if (stakes) stakes->ShowOn(*stakes->Owner().Parent());
}

void Win_QuitLevelConfirm::Confirm() {
    if (!IsOpen()) return;
    CloseWithoutAnim();
    PZ::RunningEvents::GiveUpStreaks();   // before he is home, where they are read
    Leave(leave);
}
