/*
 * Watches a drag and passes it to the enclosing scroll view once it is steep enough. From then on
 * the outer view gets the moves even if they turn sideways.
 */
#include "game/ui/lists/NestedScrollDragForwarder.h"

#include <cmath>
#include <utility>

#include "runtime/scene/Fields.h"

void NestedScrollDragForwarder::Describe(rt::Fields<NestedScrollDragForwarder>& saved) {
    saved("verticalRatio", &NestedScrollDragForwarder::verticalRatio);
}

void NestedScrollDragForwarder::BeginDrag(rt::PointerEvent& event) {
    outer = Owner().Parent() ? Owner().Parent()->GetAbove<rt::ScrollView>() : nullptr;
    forwarding = false;
    startPosition = event.position;
}

void NestedScrollDragForwarder::Drag(rt::PointerEvent& event) {
    if (!outer) return;
    if (!forwarding) {
        const rt::Vec2 way = event.position - startPosition;
        // With a ratio of 1.2, 10 units across need more than 12 upright. No movement fails too,
        // as 0 <= 0.
        if (std::abs(way.y) <= std::abs(way.x) * verticalRatio) return;
        forwarding = true;
        outer->BeginDrag(event);
    }
    outer->Drag(event);
}

void NestedScrollDragForwarder::EndDrag(rt::PointerEvent& event) {
    // The outer view gets an end just when it got a beginning.
    if (std::exchange(forwarding, false) && outer) outer->EndDrag(event);
}
