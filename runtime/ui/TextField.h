#pragma once

#include <string>

#include "runtime/ui/Controls.h"

namespace rt {

struct Stroke;

/// One line that the player can write. Lengths count UTF-16 units. With a `UiClip` beside it, a line that is
/// too long moves along with the caret.
class TextField : public Control, public DragHandler {
public:
    static void Describe(Fields<TextField>& saved);

    const std::string& Text() const { return text; }
    void SetText(std::string_view value);
    Callbacks<std::string> Changed;   // every edit, also by code
    Callbacks<std::string> Ended;     // submitted, or another object was selected

    int limit = 0;   // 0 = none
    bool isReadOnly = false;
    bool isSecret = false;   // shows a star for each letter

    /// What is typed takes the place of the whole text. It stays marked while another object is selected in
    /// between, and at the tap that comes back.
    void MarkAll();
    void Selected() override;
    void Deselected() override;
    bool EndsByBackKey() const override { return isWriting && !isOffered; }
    void PointerDown(PointerEvent& event) override;
    void BeginDrag(PointerEvent& event) override;
    void Drag(PointerEvent& event) override;

private:
    void Created() override { Show(); }
    void Update() override;
    void Press(const Stroke& stroke);
    void Insert(std::string_view typed);
    void Replace(size_t from, size_t to, std::string_view typed);
    void MoveTo(size_t place, bool marks);
    void Mark(size_t from, size_t to);
    void MarkWord();
    int ShownBefore(size_t place) const;
    size_t PlaceNear(Vec2 point) const;
    size_t PlaceUnder(Vec2 pixel) const;
    void Show();
    void KeepCaretInSight(float caretAt);

    std::string text;
    size_t caret = 0;        // bytes before it
    size_t markedFrom = 0;   // from there to the caret, in either direction
    float movedAside = 0;    // the label, to the left
    double pressedAt = 0;    // s
    bool isWriting = false;
    bool isOffered = false;   // marked by `MarkAll`, and nothing done to it since
    Ref<UiText> label;
    Ref<Object> placeholder;   // shown while empty
    Ref<UiBox> cursor;
};

}   // namespace rt
