#pragma once

#include "game/level/RunningMatch.h"
#include "runtime/draw/Camera.h"

/// Keeps a label in the world square to the match's camera.
class FacePlayCamera : public rt::Component {
    void LateUpdate() override {
        const PZ::RunningMatch* match = PZ::RunningMatch::Current();
        const rt::Camera* camera = match ? match->PlayCamera() : nullptr;
        if (camera) Place().SetRotation(camera->Place().Rotation());
    }
};
