#include "game/match/windows/UI_BluePitch.h"

#include "game/match/input/PitchcraftCamera.h"
#include "game/match/replay/AnalogGlitch.h"
#include "runtime/core/Clock.h"

void UI_BluePitch::Enabled() {
    if (PZ::PitchcraftCamera* camera = PZ::PitchcraftCamera::Instance())
        blue = camera->Owner().Add<AnalogGlitch>();
}

void UI_BluePitch::Update() {
    constexpr float driftPerSecond = 1.5f;
    if (blue)
        blue->colorDrift = rt::Clamp01(blue->colorDrift + driftPerSecond * rt::Clock::UnscaledDeltaTime());
}

void UI_BluePitch::Disabled() {
    if (blue) blue->Destroy();
}
