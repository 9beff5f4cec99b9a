#pragma once

#include "runtime/scene/Component.h"
#include "runtime/ui/Controls.h"

/// The button of a bag on the main menu: what it takes to earn it, or the word that opens it.
class UI_MenuBag : public rt::Component {
public:
    static void Describe(rt::Fields<UI_MenuBag>& saved) {
        saved("unReached", &UI_MenuBag::unReached);
        saved("open", &UI_MenuBag::open);
    }

    void SwitchState(bool canOpen) {
        unReached->SetActive(!canOpen);
        open->SetActive(canOpen);
    }
    bool CanOpen() const { return open->IsActive(); }

private:
    rt::Ref<rt::Object> unReached, open;
};
