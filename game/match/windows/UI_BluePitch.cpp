/*
 * Tints the match camera's picture and tilts it while the component is shown. Update only advances
 * `shownFor`, which drives both the colour and the tilt. LookDown turns the camera just before it
 * culls and LookBack undoes that after the render.
 */
#include "game/match/windows/UI_BluePitch.h"

#include <algorithm>

#include "game/match/input/PitchcraftCamera.h"
#include "game/match/replay/AnalogGlitch.h"
#include "game/match/scene/Match.h"
#include "runtime/core/Clock.h"
#include "runtime/draw/Camera.h"

void UI_BluePitch::Enabled() {
    if (PZ::PitchcraftCamera* camera = PZ::PitchcraftCamera::Instance())
        blue = camera->Owner().Add<AnalogGlitch>();
}

void UI_BluePitch::Start() {
    rt::Camera* camera = blue ? blue->Get<rt::Camera>() : nullptr;
    if (!camera) return;
    camera->BeforeCull.Add(this, &UI_BluePitch::LookDown);
    camera->AfterRender.Add(this, &UI_BluePitch::LookBack);
}

void UI_BluePitch::Update() {
    constexpr float driftPerSecond = 1.5f;
    shownFor += rt::Clock::UnscaledDeltaTime();
    if (blue) blue->colorDrift = rt::Clamp01(driftPerSecond * shownFor);
}

void UI_BluePitch::Disabled() {
    if (blue) blue->Destroy();
}

void UI_BluePitch::LookDown(rt::Camera& camera) {
    constexpr float aboveSheet = 0.6f, sinkSeconds = 0.3f;
    // Kept before the early returns, because LookBack restores it even when nothing was tilted.
    steered = camera.Place().Rotation();
    const PZ::Match* match = PZ::Match::GetMatch();
    if (!match || !blue) return;
    const rt::Vec3 ball = camera.WorldToViewport(match->GetBallPos());
    // Behind the camera the viewport height means nothing.
    if (ball.z <= 0) return;
    // As if the picture's height were shared evenly among its degrees.
    const float degrees = camera.fieldOfView * (aboveSheet - std::clamp(ball.y, 0.2f, aboveSheet));
    // Eases out: after 0.15 s `left` is 0.5, and 0.75 of the tilt is reached.
    const float left = 1 - rt::Clamp01(shownFor / sinkSeconds);
    camera.Place().SetRotation(steered * rt::Quat::Euler(degrees * (1 - left * left), 0, 0));
}

void UI_BluePitch::LookBack(rt::Camera& camera) {
    camera.Place().SetRotation(steered);
}
