#pragma once

#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"

/// Decides whether the main menu shows its video button, which carries a `RewardWithVideo`.
class ShowAdInMainmenu : public rt::Component {
public:
    static void Describe(rt::Fields<ShowAdInMainmenu>& saved);

private:
    void Start() override;

    rt::Ref<rt::Button> _button;
};
