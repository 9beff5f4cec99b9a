/*
 * Wires the window's one button to close it.
 */
#include "game/ui/dialogs/Win_SubpackegeTip.h"

void Win_SubpackegeTip::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
}
