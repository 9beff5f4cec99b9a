/*
 * Aims a standing camera a little below the ball and eases it after the ball from frame to frame.
 * The eased point is the one state kept between calls to `Turn`, so without `Forget` a new shot
 * starts by swinging over from the old point.
 */
#include "game/level/cameras/BallWatch.h"

#include <algorithm>

#include "game/foundation/Extentions.h"
#include "game/level/cameras/Trailing.h"
#include "game/ui/graphics/FastDepthOfField.h"

rt::Vec3 BallWatch::TargetBelow(const rt::Camera& camera, rt::Vec3 ball) {
    ball.y = std::max(2.5f, ball.y) - 4;
    // A ball at height 1 counts as 2.5 and gives -1.5. With a field of view of 40 and a camera 20
    // away from that lowered point, another 40 * 20 / 1600 = 0.5 comes off, which makes -2.
    ball.y -= camera.fieldOfView * rt::Length(ball - camera.Place().Position()) / 1600;
    return ball;
}

float BallWatch::Distance(const rt::Camera& camera, rt::Vec3 ball) {
    return rt::Length(Common::Extentions::ToXZVector(camera.Place().Position() - ball));
}

rt::Camera* BallWatch::ShowOnly(std::span<const rt::Ref<rt::Camera>> set, int place) {
    // A negative place turns into a huge number in the cast, so it falls outside the set too.
    rt::Camera* shown = static_cast<size_t>(place) < set.size() ? set[place].Get() : nullptr;
    for (const rt::Ref<rt::Camera>& camera : set)
        if (camera) camera->Owner().SetActive(camera == shown);
    return shown;
}

void BallWatch::Turn(rt::Camera& camera, rt::Vec3 target, rt::Vec3 goal) {
    lastBallPos = rt::Lerp(lastBallPos.value_or(target), target, ShareInFrame(0.5f));
    camera.Place().LookAt(*lastBallPos);
    if (auto* blur = camera.Get<Common::FastDepthOfField>())
        blur->focusDistance = rt::Length(*lastBallPos - goal) + 27.9f;
}
