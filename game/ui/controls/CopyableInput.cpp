/*
 * Hooks the copy button at start; each click puts the field's text of that moment on the
 * clipboard.
 */
#include "game/ui/controls/CopyableInput.h"

#include "runtime/services/Phone.h"

void CopyableInput::Describe(rt::Fields<CopyableInput>& saved) {
    saved("copyBtn", &CopyableInput::copyBtn);
    saved("currentInput", &CopyableInput::currentInput);
}

void CopyableInput::Start() {
    copyBtn->Clicked.Add(this, &CopyableInput::OnCopy);
}

void CopyableInput::OnCopy() {
    rt::Phone::SetClipboard(currentInput->Text());
}
