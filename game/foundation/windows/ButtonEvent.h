#pragma once

#include "runtime/scene/Component.h"

/// Tells analytics of every click on the button beside it, while the flag for more events is on.
class ButtonEvent : public rt::Component {
private:
    void Start() override;
    void Clicked();
};
