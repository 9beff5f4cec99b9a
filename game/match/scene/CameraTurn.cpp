/*
 * Reads the camera's move plan and steers the play camera by it: the zones tell where the ball
 * turns the camera, MayTurn whether a turn is allowed, and TurnTo aims it.
 */
#include "game/match/scene/CameraTurn.h"

#include <cmath>

#include "game/gamedata/match/CameraTables.h"
#include "game/level/Court.h"
#include "game/match/input/PitchcraftCamera.h"

namespace PZ {

CameraTurn::CameraTurn() {
    const auto& plan = GameData::GetCameraMovePlan();
    // A plan that is too short leaves the speeds at 0, which MayTurn refuses.
    if (plan.size() < 9) return;
    dribbleSpeed = plan[0];
    kickSpeed = plan[1];
    afterKick = {plan[2], plan[3], plan[4]};
    afterRebound = {plan[5], plan[6], plan[7]};
    endsWhenThere = plan[8] == 2;
}

bool CameraTurn::Zone::Holds(rt::Vec3 ball) const {
    return ball.x > minX && ball.x < Court::pitchHalfW && std::abs(ball.z) > minZ &&
           std::abs(ball.z) < Court::pitchHalfH;
}

bool CameraTurn::MayTurn(float speed) {
    return speed >= 0.2f && speed <= 2 && PitchcraftCamera::Instance()->GetNormalizedHeight() == 1;
}

bool CameraTurn::TurnTo(rt::Vec3 ball, float aimX, float speed) const {
    constexpr rt::Vec3 along{1, 0, 0}, up{0, 1, 0};
    PitchcraftCamera& camera = *PitchcraftCamera::Instance();
    // The angle from the long axis to the line from ball to aim: a ball at x = 45, z = 10 with aim
    // 55 turns it by 45 degrees.
    camera.TargetDirection = rt::Quat::AngleAxis(rt::SignedAngle(along, along * aimX - ball, up), up);
    camera.SetLerpSpeed(speed * PitchcraftCamera::FastLerpSpeed);
    return endsWhenThere && rt::Angle(camera.Direction, camera.TargetDirection) < 5;
}

}   // namespace PZ
