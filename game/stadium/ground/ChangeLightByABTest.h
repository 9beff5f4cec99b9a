#pragma once

#include "game/stadium/ground/StadiumLight.h"

/// Scales the light on its object by the flag `PlayerBrighterRatio`.
class ChangeLightByABTest : public rt::Component {
private:
    void Created() override;
    void Enabled() override;

    rt::Ref<StadiumLight> lightC;
    float intensity = 1;   // as the scene has it
};
