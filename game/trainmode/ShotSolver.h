#pragma once

#include "game/trainmode/PracticeBall.h"

namespace TrainMode {

struct Shot {
    Vec3 touchVec;                        // m/s
    float xRot = 0, yRot = 0, zRot = 0;   // as `Ball::Touch` takes them
};

/// A first guess. `rot` is the swipe's bend, about -0.39 to 0.39.
Shot GetShot(Vec3 manualTarget, Vec3 ballPos, float rot);
/// Kicks the ball again and again, at most 51 times, until its way passes within 0.2 m of the target. A shot
/// keeps its forward speed, any other kick its upward one; the spin is never changed.
void AlterBallTouch(Ball& ball, bool shot, Vec3 manualTarget, Shot kick);

}   // namespace TrainMode
