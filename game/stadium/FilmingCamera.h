#pragma once

#include "game/level/RunningMatch.h"
#include "runtime/draw/Camera.h"

/// What things in a ground make room for: the camera of a cinematic level, else that of the play. None
/// without a match, and while that camera is off.
inline const rt::Camera* FilmingCamera() {
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    if (!match) return nullptr;
    const rt::Camera* camera = match->CineCamera() ? match->CineCamera() : match->PlayCamera();
    return camera && camera->IsEnabled() ? camera : nullptr;
}
