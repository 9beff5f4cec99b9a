#pragma once

#include "runtime/scene/Component.h"
#include "runtime/ui/PointerEvents.h"

/// Keeps clicks from the handlers of its parents: they go to the nearest object that takes them.
class ParentClickBlocker : public rt::Component,
                           public rt::PointerClickHandler,
                           public rt::PointerDownHandler,
                           public rt::PointerUpHandler {
public:
    void PointerClick(rt::PointerEvent&) override {}
    void PointerDown(rt::PointerEvent&) override {}
    void PointerUp(rt::PointerEvent&) override {}
};
