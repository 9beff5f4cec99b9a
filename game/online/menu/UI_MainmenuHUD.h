#pragma once

#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"

class UI_Start;

/// Energy and medals above the main menu's tabs. Each leads to where more can be had.
class UI_MainmenuHUD : public rt::Component {
public:
    static void Describe(rt::Fields<UI_MainmenuHUD>& saved);

private:
    void Created() override;
    void OnEnergy();

    rt::Ref<UI_Start> _start;
    rt::Ref<rt::Button> energyUI, medalUI;
};
