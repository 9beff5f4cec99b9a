/*
 * Wires up a confirmation window: one button merely closes it, the other runs the action that the
 * opener passed in and then closes.
 */
#include "game/online/duel/Win_QuitPvPConfirm.h"

#include "runtime/ui/Controls.h"

void Win_QuitPvPConfirm::Describe(rt::Fields<Win_QuitPvPConfirm>& saved) {
    saved("closeBtn", &Win_QuitPvPConfirm::closeBtn);
    saved("confirmBtn", &Win_QuitPvPConfirm::confirmBtn);
}

void Win_QuitPvPConfirm::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    const auto quit = TryParameterAs<rt::Delegate<>>(parameter).value_or(rt::Delegate<>());
    confirmBtn->Clicked.Add({this, [this, quit] {
                                 // A click that arrives after closing is ignored, so the action
                                 // runs once per opening.
                                 if (!IsOpen()) return;
                                 quit();
                                 CloseWithoutAnim();
                             }});
}
