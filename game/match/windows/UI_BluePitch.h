#pragma once

#include "runtime/math/Quat.h"
#include "runtime/scene/Component.h"

class AnalogGlitch;
namespace rt {
class Camera;
}

/// While it is shown, the match behind it is printed in the blues of a rewind, and the view sinks until the
/// ball lies above the offer's sheet.
class UI_BluePitch : public rt::Component {
    void Enabled() override;
    void Start() override;
    void Update() override;
    void Disabled() override;
    // Only for the picture: whoever steers the camera finds it as he left it.
    void LookDown(rt::Camera& camera);
    void LookBack(rt::Camera& camera);

    rt::Ref<AnalogGlitch> blue;   // its own: the rewind switches the camera's
    rt::Quat steered;
    float shownFor = 0;   // seconds
};
