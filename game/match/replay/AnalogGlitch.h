#pragma once

#include <memory>

#include "runtime/scene/Component.h"

namespace rt {
class Camera;
}

/// The look of a rewind, on the camera of its object while it is switched on: the picture turns to night blue
/// and slips in slanted strips.
class AnalogGlitch : public rt::Component {
public:
    static void Describe(rt::Fields<AnalogGlitch>& saved);

    // 0 to 1
    float scanLineJitter = 0;    // how far the strips slip
    float horizontalShake = 0;   // of the whole picture
    float colorDrift = 0;        // from a third on, only blue is left
    bool hasSun = false;         // somebody is to be printed in Sun

private:
    class Pass;
    void Enabled() override;
    void Disabled() override;
    void MarkLawn(rt::Camera& camera);
    void UnmarkLawn(rt::Camera& camera);

    std::shared_ptr<Pass> pass;
};
