#pragma once

#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"
#include "runtime/tween/Tween.h"

namespace rt {
class UiBox;
}

namespace PZ {

/// The wipe between two levels: a sheet of Night behind a Sun stripe crosses the screen. While it is there it
/// takes every touch. Each call replaces the wipe before it, together with what that still had to tell.
class ScreenFade : public rt::Component {
public:
    static void Describe(rt::Fields<ScreenFade>& saved);

    /// Covers the screen, tells so once, and moves on.
    void Play(rt::Delegate<> covered);
    /// Covers it at once, until `Reveal`.
    void Cover();
    void Reveal();
    void Hide();

private:
    rt::Tween Move(float from, float to);
    void PlaceSheet(float share);   // -1 before the screen, 0 on it, 1 behind it

    rt::Ref<rt::UiBox> sheet;
    rt::Tween wipe;
};

}   // namespace PZ
