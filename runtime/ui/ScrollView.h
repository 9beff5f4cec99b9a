#pragma once

#include "runtime/core/Delegate.h"
#include "runtime/ui/PointerEvents.h"
#include "runtime/ui/UiBox.h"

namespace rt {

/// Moves its content under a window by dragging, wheel or code. Positions: 0 = left or bottom, 1 = right or
/// top.
class ScrollView : public Component, public DragHandler, public ScrollHandler {
public:
    enum class Edges { Free, Elastic, Hard };
    static void Describe(Fields<ScrollView>& saved);

    Vec2 Position() const;
    void SetPosition(Vec2 value);
    Vec2 Velocity() const { return velocity; }   // units a second
    void SetVelocity(Vec2 value) { velocity = value; }
    void Stop() { velocity = {}; }
    /// Whenever the content has moved, whoever moved it.
    Callbacks<Vec2> Moved;

    Ref<UiBox> content;
    Ref<UiBox> window;   // none: its own box
    bool movesAcross = true;
    bool movesUp = true;
    Edges edges = Edges::Elastic;
    bool hasInertia = true;
    float slowing = 0.135f;    // share of the speed left after a second
    float elasticity = 0.1f;   // seconds to come back
    float acceleration = 10;   // how fast the speed follows the finger, a second
    float wheelStep = 120;

    void PotentialDrag(PointerEvent& event) override;
    void BeginDrag(PointerEvent& event) override;
    void Drag(PointerEvent& event) override;
    void EndDrag(PointerEvent& event) override;
    void Scroll(PointerEvent& event) override;

private:
    void LateUpdate() override;
    void Disabled() override;
    const UiBox& Window() const { return window ? *window : UiBox::Of(Owner()); }
    Rect ContentArea() const;
    Vec2 Overhang(Vec2 step) const;
    void MoveTo(Vec2 place);
    void Glide(float seconds);
    void TellMoves();

    Vec2 velocity;
    Vec2 dragStart;   // in the window
    Vec2 contentStart;
    Vec2 lastPlace;
    Rect lastArea;
    Vec2 lastWindow;
    bool isDragging = false;
};

}   // namespace rt
