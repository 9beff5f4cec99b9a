#pragma once

#include <vector>

#include "runtime/core/Delegate.h"
#include "runtime/scene/Component.h"

/// Lets the `RestartCountdown` beside it run, or, where the flags want none, shows the way out instead.
class EnableCountdown : public rt::Component {
public:
    static void Describe(rt::Fields<EnableCountdown>& saved);

    void OnCloseWindow() { OnCloseButton.RaiseGuarded(); }
    rt::Callbacks<> OnCloseButton;

private:
    void Start() override;

    std::vector<rt::Ref<rt::Object>> RewindFill;
    rt::Ref<rt::Object> CloseButton;
};
