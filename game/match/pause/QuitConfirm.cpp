/*
 * On confirmation the window closes, the subclass takes the stakes, and the stored delegate
 * leaves, in that order.
 */
#include "game/match/pause/QuitConfirm.h"

#include "game/ui/controls/Optional.h"

void QuitConfirm::Describe(rt::Fields<QuitConfirm>& saved) {
    saved("closeBtn", &QuitConfirm::closeBtn);
    saved("confirmBtn", &QuitConfirm::confirmBtn);
}

void QuitConfirm::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    leave = TryParameterAs<rt::Delegate<>>(parameter).value_or(rt::Delegate<>());
    CloseOnClick(closeBtn);
    ui::OnClick(confirmBtn, this, &QuitConfirm::Confirm);
    ShowStakes();
}

void QuitConfirm::Confirm() {
    // A second click finds the window closed, so nothing is lost or left twice.
    if (!IsOpen()) return;
    CloseWithoutAnim();
    LoseStakes();
    Leave(leave);
}
