/*
 * Opens a notice whose two buttons both just close it; the choice itself is not made here.
 */
#include "game/platform/consent/Win_CMPAsk.h"

#include "runtime/scene/Fields.h"

void Win_CMPAsk::Describe(rt::Fields<Win_CMPAsk>& saved) {
    saved("closeBtn", &Win_CMPAsk::closeBtn);
    saved("continueBtn", &Win_CMPAsk::continueBtn);
}

void Win_CMPAsk::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    CloseOnClick(closeBtn);
    CloseOnClick(continueBtn);
}
