#pragma once

#include <vector>

#include "game/level/cameras/BallWatch.h"

/// The fixed cameras that film a level without input, in the match scene. The one that a level gets is kept
/// in the save, so that it always looks the same.
class CineCameraGroup : public rt::Component {
public:
    static void Describe(rt::Fields<CineCameraGroup>& saved);

    void StartCineCamera(int levelId);
    void UpdateCamera();   // after each engine frame
    void StopCineCamera();

    rt::Ref<rt::Camera> selectCamera;   // none while stopped

private:
    using Cameras = std::vector<rt::Ref<rt::Camera>>;

    void Start() override;
    static int Choose(const Cameras& set, rt::Vec3 ball);

    Cameras selfCameras, oppoCameras;   // by the goal that they film
    Cameras notUsedCameras;
    bool oppoGoal = false;
    BallWatch watch;
};
