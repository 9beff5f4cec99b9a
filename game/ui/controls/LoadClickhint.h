#pragma once

#include <functional>

#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"

/// A hand that points at a button until it is clicked.
class LoadClickhint : public rt::Component {
public:
    /// Above, where it hides no words: for a button with an icon over them.
    enum class From { LowerRight, Above };
    /// `onlyThis`: only a click on this button removes it; else one on any button does. `delay`: shows after
    /// 2 s.
    void SetupTarget(rt::Button& target, From side, bool onlyThis, bool delay);
    void Hide();

    /// Removes the latest hint that any click may remove.
    static std::function<void()>& AllClickAction();

private:
    rt::Routine Show(rt::Ref<rt::Button> target, From side, bool onlyThis, bool delay);
    void StopShowing();
    void DestroyHint();

    rt::Ref<rt::Object> hint;
    rt::RoutineHandle showing;
};
