/*
 * Joins a text field with a copy button, both bound through Describe, and lets callers set the
 * text or hear when editing ends.
 */
#pragma once

#include <string>
#include <string_view>

#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/TextField.h"

/// A text field whose text can be copied.
class CopyableInput : public rt::Component {
public:
    static void Describe(rt::Fields<CopyableInput>& saved);

    // Needs currentInput to be bound already, as it is not checked.
    void SetText(std::string_view text) { currentInput->SetText(text); }
    void AddOnEndEdit(rt::Delegate<std::string> listener) { currentInput->Ended.Add(std::move(listener)); }
    void OnCopy();

private:
    void Start() override;

    rt::Ref<rt::Button> copyBtn;
    rt::Ref<rt::TextField> currentInput;
};
