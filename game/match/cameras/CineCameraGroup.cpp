/*
 * Picks one fixed camera for a level, shows it alone and turns it after the ball until stopped.
 * StartCineCamera takes the set and the place in it, from the save or by a fresh choice, and hands
 * over to UpdateCamera, which does nothing while no camera is selected.
 */
#include "game/match/cameras/CineCameraGroup.h"

#include "game/foundation/Extentions.h"
#include "game/level/RunningMatch.h"
#include "game/net/save/LocalDataBase.h"

namespace {

constexpr int lastLevelAtTheOtherGoal = -99999;

rt::Vec3 CineBall() {
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    return match ? match->GetBallPos() : rt::Vec3{};
}

}   // namespace

void CineCameraGroup::Describe(rt::Fields<CineCameraGroup>& saved) {
    saved("selfCameras", &CineCameraGroup::selfCameras);
    saved("oppoCameras", &CineCameraGroup::oppoCameras);
    saved("notUsedCameras", &CineCameraGroup::notUsedCameras);
}

void CineCameraGroup::Start() {
    if (!selectCamera) StopCineCamera();   // the first level may have been quicker
    BallWatch::ShowOnly(notUsedCameras, -1);
}

// Returns a place in the set, drawn from the cameras more than 20 away from the ball. With the
// ball at x 40, z 10, the Goal_Left and Goal_Right ones drop out as well; at x 30 they stay.
int CineCameraGroup::Choose(const Cameras& set, rt::Vec3 ball) {
    const bool isCloseToGoal = std::abs(ball.x) >= 38.5f && std::abs(ball.z) <= 20.15f;
    std::vector<int> candidates;
    for (int place = 0; place < std::ssize(set); ++place) {
        const std::string& name = set[place]->Name();
        if (isCloseToGoal && (name.starts_with("Goal_Left") || name.starts_with("Goal_Right"))) continue;
        if (BallWatch::Distance(*set[place], ball) > 20) candidates.push_back(place);
    }
    return Common::Extentions::RandomGet(candidates);
}

void CineCameraGroup::StartCineCamera(int levelId) {
    StopCineCamera();
    oppoGoal = levelId >= lastLevelAtTheOtherGoal;
    const Cameras& cameras = oppoGoal ? oppoCameras : selfCameras;
    // The save holds a place in the list, not a name, so reordering a set changes the camera of
    // levels already stored. A place outside the set is chosen anew and overwritten.
    int chosen = LocalDataBase::GetCineCamera(levelId);
    if (chosen < 0 || chosen >= std::ssize(cameras)) {
        chosen = Choose(cameras, CineBall());
        LocalDataBase::SetCineCamera(levelId, chosen);
    }
    selectCamera = BallWatch::ShowOnly(cameras, chosen);
    UpdateCamera();
}

void CineCameraGroup::UpdateCamera() {
    if (selectCamera)
        watch.Turn(*selectCamera, BallWatch::TargetBelow(*selectCamera, CineBall()),
                   {oppoGoal ? -55.f : 55.f, 0, 0});
}

void CineCameraGroup::StopCineCamera() {
    BallWatch::ShowOnly(selfCameras, -1);
    BallWatch::ShowOnly(oppoCameras, -1);
    selectCamera = nullptr;
    watch.Forget();
}
