/*
 * Lets both buttons close the window and sets `Closed` on the way out, whichever of them was
 * tapped.
 */
#include "game/ui/dialogs/Win_Subpackege.h"

void Win_Subpackege::Describe(rt::Fields<Win_Subpackege>& saved) {
    saved("closeBtn", &Win_Subpackege::closeBtn);
    saved("confirmBtn", &Win_Subpackege::confirmBtn);
}

void Win_Subpackege::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    CloseOnClick(confirmBtn);
}

void Win_Subpackege::OnClose() {
    WindowBase::OnClose();
    Closed = true;
}
