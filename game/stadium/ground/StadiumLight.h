#pragma once

#include "runtime/scene/Component.h"

/// A light of a ground. Its direction is the camera's business; the brightest of those that are on gives the
/// scene its intensity.
class StadiumLight : public rt::Component {
public:
    static void Describe(rt::Fields<StadiumLight>& saved);

    float Intensity() const { return intensity; }
    void SetIntensity(float value);

private:
    void Enabled() override;
    void Disabled() override;

    float intensity = 1;
};
