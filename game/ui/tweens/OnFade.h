#pragma once

#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// Tells who waits for it when a fading screen is covered and when it is over. Each listener hears it once.
class OnFade : public rt::Component {
public:
    static void Describe(rt::Fields<OnFade>& saved);

    rt::Callbacks<> FadeinCallback;    // covered: change what lies below now
    rt::Callbacks<> FadeoutCallback;   // over

    // Called by the clip
    void OnFadeinUI() { TellOnce(FadeinCallback); }
    void OnFadeoutUI() { TellOnce(FadeoutCallback); }

private:
    static void TellOnce(rt::Callbacks<>& callbacks);
};
