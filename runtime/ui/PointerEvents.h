#pragma once

#include <vector>

#include "runtime/scene/Object.h"

namespace rt {

class UiGraphic;

/// One finger, from the first touch to the last; also the mouse.
struct PointerEvent {
    int id = 0;
    Vec2 position;   // pixels from the lower left corner
    Vec2 movement;   // since the last event
    Vec2 pressPosition;
    float scroll = 0;   // notches of the wheel
    bool isDragging = false;
    bool mayClick = true;      // false once a drag has begun elsewhere, or when the press has stopped a list
    Ref<Object> hit;           // the topmost graphic's object under it now
    Ref<Object> pressed;       // took the press
    Ref<Object> clickTarget;   // would take the click
    Ref<Object> dragged;       // takes the drag
    /// What lay under it when it came, front first.
    std::vector<Ref<Object>> found;
};

// Implemented by components. An event goes to the nearest object, from the touched graphic upwards, that has
// a handler of its kind; every handler on that object gets it.
struct PointerDownHandler {
    virtual ~PointerDownHandler() = default;
    virtual void PointerDown(PointerEvent& event) = 0;
};
struct PointerUpHandler {   // of what was pressed, also when the finger has left it
    virtual ~PointerUpHandler() = default;
    virtual void PointerUp(PointerEvent& event) = 0;
};
struct PointerClickHandler {
    virtual ~PointerClickHandler() = default;
    virtual void PointerClick(PointerEvent& event) = 0;
};
struct DragHandler {
    virtual ~DragHandler() = default;
    virtual void PotentialDrag(PointerEvent&) {}   // before the press is told; may become a drag
    virtual void BeginDrag(PointerEvent&) {}
    virtual void Drag(PointerEvent& event) = 0;
    virtual void EndDrag(PointerEvent&) {}
};
struct ScrollHandler {
    virtual ~ScrollHandler() = default;
    virtual void Scroll(PointerEvent& event) = 0;
};
/// A mouse without a pressed button; touches never hover.
struct HoverHandler {
    virtual ~HoverHandler() = default;
    virtual void PointerEnter() = 0;
    virtual void PointerExit() = 0;
};
/// Told when another object is selected: text fields end their input.
struct SelectHandler {
    virtual ~SelectHandler() = default;
    virtual void Selected() {}
    virtual void Deselected() {}
    /// Then nobody else hears that press of it.
    virtual bool EndsByBackKey() const { return false; }
};

/// Turns touches into events of the UI, with or without a window.
class PointerEvents {
public:
    /// Everything that is hit at a pixel, front first.
    static std::vector<UiGraphic*> HitsAt(Vec2 screenPoint);

    /// What the last press or code selected. Its name stays readable for one frame after a text field ended.
    static Object* Selected();
    static void Select(Object* object);

    /// The last press is the second half of one, on the same control: it should undo nothing.
    static bool IsDoubleClick();
    /// It followed another one on the same control, and the hand has not rested between them.
    static bool IsBusyHand();

    /// It has come to where a hand clicks on and on, that has not rested since.
    static bool IsUnderBusyHand(const Object& object);

    /// Moves shorter than this are still a tap. Pixels.
    static float DragThreshold();

    /// The pointer step of the frame.
    static void Process();
};

}   // namespace rt
