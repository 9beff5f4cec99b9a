#pragma once

#include <string>

#include "runtime/ui/Controls.h"

namespace rt {

/// One line that the player can write. Lengths count UTF-16 units. With a `UiClip` beside it, a line that is
/// too long moves along with the caret.
class TextField : public Control {
public:
    static void Describe(Fields<TextField>& saved);

    const std::string& Text() const { return text; }
    void SetText(std::string_view value);
    Callbacks<std::string> Changed;   // every edit, also by code
    Callbacks<std::string> Ended;     // submitted, or another object was selected

    int limit = 0;   // 0 = none
    bool isReadOnly = false;
    bool isSecret = false;   // shows a star for each letter

    /// Until the next edit or move of the caret: what is typed takes the place of the whole text. It stays so while
    /// another object is selected in between.
    void MarkAll();
    void Selected() override;
    void Deselected() override;

private:
    void Created() override { Show(); }
    void Update() override;
    void ReadKeys();
    void Insert(std::string_view typed);
    void Show();
    void KeepCaretInSight(float caretAt);

    std::string text;
    size_t caret = 0;       // bytes before it
    float movedAside = 0;   // the label, to the left
    bool isWriting = false;
    bool isMarked = false;
    Ref<UiText> label;
    Ref<Object> placeholder;   // shown while empty
    Ref<UiBox> cursor;
    Ref<UiBox> marking;   // lies behind a marked text
};

}   // namespace rt
