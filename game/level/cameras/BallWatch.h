#pragma once

#include <optional>
#include <span>

#include "runtime/draw/Camera.h"

/// What the cameras of replays and of cinematic levels share: each stands still and turns after the ball.
class BallWatch {
public:
    /// Below the ball, the more so the farther and wider the camera is: so the play fills the picture.
    static rt::Vec3 TargetBelow(const rt::Camera& camera, rt::Vec3 ball);
    /// Along the ground.
    static float Distance(const rt::Camera& camera, rt::Vec3 ball);
    /// Shows this one of a set and no other; none for a place outside.
    static rt::Camera* ShowOnly(std::span<const rt::Ref<rt::Camera>> set, int place);

    void Forget() { lastBallPos.reset(); }
    /// Half of the way to `target` in a 60th of a second, the first time all of it. The focus counts from
    /// `goal`.
    void Turn(rt::Camera& camera, rt::Vec3 target, rt::Vec3 goal);

private:
    std::optional<rt::Vec3> lastBallPos;
};
