#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

/// Lets a window close from its background and by the back key. Sits on the window's object, beside a button
/// that covers the background; touches on the first child do not count.
class WindowCloseSelf : public rt::Component {
public:
    /// Seconds after its start in which a tap still belongs to what was below.
    static constexpr float DT = 0.2f;
    static void Describe(rt::Fields<WindowCloseSelf>& saved) {
        saved("closeBtn", &WindowCloseSelf::closeBtn);
    }

private:
    void Enabled() override;
    void Disabled() override;
    void Update() override;
    void OnClick();

    rt::Ref<Common::WindowBase> window;
    rt::Ref<rt::Button> closeBtn;   // none: the window closes at once
    float dt = 0;
};
