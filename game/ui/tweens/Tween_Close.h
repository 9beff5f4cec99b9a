#pragma once

#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/UiGraphic.h"

/// The closing motion of a window. Sits on the part that moves, right below the window, and waits until the
/// window manager switches it on.
class Tween_Close : public rt::Component {
public:
    static void Describe(rt::Fields<Tween_Close>& saved) {
        saved("DT", &Tween_Close::DT);
        saved("slides", &Tween_Close::slides);
    }

    /// Closing motions that run now. No advert may start above one.
    static int ActiveRef();

    float DT = 0.15f;   // seconds; the window lives one frame longer

protected:
    void Created() override;
    virtual rt::Routine DelayClose();
    void FadeBackground();

private:
    void Enabled() override;
    void Destroyed() override;

    rt::Ref<rt::Object> closeMask;   // catches touches meanwhile
    rt::Ref<rt::UiGraphic> parentBg;
    bool slides = false;   // a sheet at the foot of the screen goes down whole, instead of shrinking
    bool isCounted = false;
};
