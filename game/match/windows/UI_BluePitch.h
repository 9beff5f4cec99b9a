#pragma once

#include "runtime/scene/Component.h"

class AnalogGlitch;

/// While it is shown, the match behind it is printed in the blues of a rewind.
class UI_BluePitch : public rt::Component {
    void Enabled() override;
    void Update() override;
    void Disabled() override;

    rt::Ref<AnalogGlitch> blue;   // its own: the rewind switches the camera's
};
