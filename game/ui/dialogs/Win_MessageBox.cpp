/*
 * Fills a question from its parameter and reports the choice through `OnCloseEvent`. Both ways out
 * raise the event first and close afterwards, so listeners hear the answer while the window is
 * still open.
 */
#include "game/ui/dialogs/Win_MessageBox.h"

namespace {
void SetLabel(const rt::Ref<rt::Button>& button, const std::string& id) {
    // A missing button or one without a label is passed over.
    if (StringID* label = button ? button->Owner().GetBelow<StringID>(true) : nullptr) label->SetString(id);
}
}   // namespace

void Win_MessageBox::Describe(rt::Fields<Win_MessageBox>& saved) {
    saved("titleText", &Win_MessageBox::titleText);
    saved("contentText", &Win_MessageBox::contentText);
    saved("confirmBtn", &Win_MessageBox::confirmBtn);
    saved("cancelBtn", &Win_MessageBox::cancelBtn);
}

void Win_MessageBox::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    const auto given = ParameterAs<Parameter>(parameter);
    titleText->SetString(given.Title);
    contentText->SetString(given.Content);
    SetLabel(confirmBtn, given.ConfirmText);
    SetLabel(cancelBtn, given.CancelText);
    confirmBtn->Clicked.Add(this, &Win_MessageBox::OnConfirm);
    cancelBtn->Clicked.Add(this, &Win_MessageBox::OnCancel);
    // The back key takes the same way as the cancel button, so listeners get false.
    ClickOnBack(cancelBtn);
}

void Win_MessageBox::OnConfirm() {
    OnCloseEvent.RaiseGuarded(true);
    Close();
}

void Win_MessageBox::OnCancel() {
    OnCloseEvent.RaiseGuarded(false);
    Close();
}
