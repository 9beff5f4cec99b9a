#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

/// Lets a window close from its background, and by the back key where it names no button for that. Sits on
/// the window's object, beside a button that covers the background; touches on the first child do not count,
/// nor between what it has at the sides of a wide window.
class WindowCloseSelf : public rt::Component, public rt::PointerDownHandler {
public:
    static void Describe(rt::Fields<WindowCloseSelf>& saved) {
        saved("closeBtn", &WindowCloseSelf::closeBtn);
    }

private:
    void Enabled() override;
    void Disabled() override;
    void OnClick();
    void Leave();
    void PointerDown(rt::PointerEvent& event) override;

    rt::Ref<Common::WindowBase> window;
    rt::Ref<rt::Button> closeBtn;   // none: the window closes at once
    bool isOnPage = false;          // the finger
};
