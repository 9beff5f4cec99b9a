#pragma once

#include <functional>

#include "game/ui/SoundID.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"
#include "runtime/ui/Controls.h"

/// What every button does when it is touched: it sounds, trembles and gives way. Also tells of taps while it
/// is switched off.
class ClickExtension : public rt::Component,
                       public rt::PointerClickHandler,
                       public rt::PointerDownHandler,
                       public rt::PointerUpHandler {
public:
    static void Describe(rt::Fields<ClickExtension>& saved);

    std::function<void()> uninteractiveAction;   // set by the owner

    void PointerDown(rt::PointerEvent& event) override;
    void PointerUp(rt::PointerEvent& event) override;
    void PointerClick(rt::PointerEvent& event) override;

private:
    void Created() override;
    void Update() override;

    bool hasSFX = true;
    bool middleVib = false;
    bool hasScale = true;
    SoundID soundId = SoundID::tap;
    rt::Ref<rt::Object> target;   // what gives way; none: its own object
    float scaleRatio = 0.95f;

    rt::Vec3 localScale{1, 1, 1};   // remembered at the press
    rt::Ref<rt::Control> selectable;
    bool interactable = true;   // at the last frame
};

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

/// A hand that points at a button until it is clicked.
class LoadClickhint : public rt::Component {
public:
    /// `onlyThis`: only a click on this button removes it; else one on any button does. `delay`: shows after
    /// 2 s.
    void SetupTarget(rt::Button& target, rt::Vec2 offset, bool onlyThis, bool delay);
    void Hide();

    /// Removes the latest hint that any click may remove.
    static std::function<void()>& AllClickAction();

private:
    rt::Routine Show(rt::Ref<rt::Button> target, rt::Vec2 offset, bool onlyThis, bool delay);
    void StopShowing();
    void DestroyHint();

    rt::Ref<rt::Object> hint;
    rt::RoutineHandle showing;
};

/// A mark without behaviour.
class SelectThis : public rt::Component {};

class DetectEnableEvent : public rt::Component {
public:
    rt::Callbacks<bool> EnableChanged;

private:
    void Enabled() override { EnableChanged.RaiseGuarded(true); }
    void Disabled() override { EnableChanged.RaiseGuarded(false); }
};
