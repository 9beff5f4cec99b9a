/*
 * Turns its object towards the ball in LateUpdate and never moves it. Init aims at once, so the
 * first picture doesn't wait for a frame.
 */
#include "game/match/cameras/CineCamera.h"

#include <algorithm>

#include "runtime/draw/Camera.h"

void CineCamera::Describe(rt::Fields<CineCamera>& saved) {
    saved("ballTransform", &CineCamera::ballTransform);
}

void CineCamera::Init(rt::Object& ball) {
    ballTransform = ball;
    LateUpdate();
}

void CineCamera::LateUpdate() {
    if (!ballTransform) return Place().LookAt({});
    const rt::Vec3 ball = ballTransform->Place().Position();
    // A ball at height 0.1 is looked at as if at 2.5; one at 6 is followed up to 6.
    Place().LookAt({ball.x, std::max(2.5f, ball.y), ball.z});
}

void CineCamera::SetNear(float metres) {
    if (auto* camera = Get<rt::Camera>()) camera->near = metres;
}
