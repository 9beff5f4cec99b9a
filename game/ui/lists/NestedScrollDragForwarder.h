#pragma once

#include "runtime/ui/ScrollView.h"

/// Beside a scroll view that lies inside another one: hands drags that are clearly upright to the outer view.
class NestedScrollDragForwarder : public rt::Component, public rt::DragHandler {
public:
    static void Describe(rt::Fields<NestedScrollDragForwarder>& saved);

    void BeginDrag(rt::PointerEvent& event) override;
    void Drag(rt::PointerEvent& event) override;
    void EndDrag(rt::PointerEvent& event) override;

private:
    float verticalRatio = 1.2f;
    rt::Ref<rt::ScrollView> outer;
    rt::Vec2 startPosition;
    bool forwarding = false;
};
