/*
 * Declares a question with two buttons whose answer reaches the asker through a callback, not a
 * return value.
 */
#pragma once

#include <string>

#include "game/foundation/windows/WindowBase.h"
#include "game/ui/texts/StringID.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

/// A question. Add a listener to `OnCloseEvent` of the window that `OpenWindow` returns: true = confirmed.
class Win_MessageBox : public Common::WindowBase {
public:
    // All four are string ids, not finished text. A button text that is left out keeps its
    // default; one set to empty replaces it.
    struct Parameter {
        std::string Title;
        std::string Content;
        std::string ConfirmText = "ok";
        std::string CancelText = "cancel";
    };
    static void Describe(rt::Fields<Win_MessageBox>& saved);
    void OnOpen(const std::any& parameter) override;

    rt::Callbacks<bool> OnCloseEvent;

private:
    void OnConfirm();
    void OnCancel();

    rt::Ref<StringID> titleText, contentText;
    rt::Ref<rt::Button> confirmBtn, cancelBtn;
};
