/*
 * Activates one scene camera at a time for a goal replay: either `planned`, posed afresh by each
 * Show, or a standing camera that ShowFar draws at random and TurnAfterBall keeps on the ball.
 * Both go through Select, which hands over and remembers the choice in `selectCamera`.
 */
#include "game/match/replay/ReplayCameraGroup.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/foundation/Extentions.h"
#include "game/level/Court.h"
#include "game/level/RunningMatch.h"
#include "game/match/replay/ShotPlan.h"

void ReplayCameraGroup::Describe(rt::Fields<ReplayCameraGroup>& saved) {
    saved("planned", &ReplayCameraGroup::planned);
    saved("cameras", &ReplayCameraGroup::cameras);
    saved("saveCameras", &ReplayCameraGroup::saveCameras);
}

void ReplayCameraGroup::Start() {
    StopRelayCamera();
}

void ReplayCameraGroup::Select(rt::Camera* camera) {
    if (selectCamera == camera) return;
    if (selectCamera) selectCamera->Owner().SetActive(false);
    if (camera) camera->Owner().SetActive(true);
    selectCamera = camera;
    // Reached on a real change alone; asking for the current camera again leaves the watch as it
    // is.
    watch.Forget();
}

void ReplayCameraGroup::Show(const ReplayPicture& picture, bool isTurned, Band band) {
    constexpr float degrees = 180 / std::numbers::pi_v<float>;
    Select(planned.Get());
    // Tangent of half the whole screen's angle, widened so that the picture fills just the band. A
    // lens of 20 degrees in a band 0.62 high gives 0.176 / 0.62 = 0.284, a field of view of about
    // 31.7 degrees.
    const float half = std::tan(picture.lens / 2 / degrees) / band.Height();
    // Moves the picture's middle to the band's middle. For 0.21 to 0.83 the sum less 1 is 0.04,
    // which adds about 0.65 degrees in the example above.
    const float pitch = picture.pitch + std::atan((band.top + band.bottom - 1) * half) * degrees;
    // A half turn about the vertical axis through the origin: x and z change sign and the yaw
    // gains 180 degrees, while height and pitch stay.
    const float turn = isTurned ? -1 : 1;
    planned->fieldOfView = 2 * std::atan(half) * degrees;
    planned->Place().SetPositionAndRotation(
        {picture.eye.x * turn, picture.eye.y, picture.eye.z * turn},
        rt::Quat::Euler(pitch, picture.yaw + (isTurned ? 180.f : 0.f), 0));
}

void ReplayCameraGroup::ShowFar(rt::Vec3 kick) {
    constexpr float far = 20;   // m
    // A copy, so the erasing below does not touch the saved lists.
    Cameras candidates = kick.x <= -Court::penaltyAreaX ? saveCameras : cameras;
    std::erase_if(candidates, [&](const rt::Ref<rt::Camera>& camera) {
        return camera == selectCamera || BallWatch::Distance(*camera, kick) <= far;
    });
    // With no candidate left the current camera stays.
    if (!candidates.empty()) Select(Common::Extentions::RandomGet(candidates).Get());
    TurnAfterBall();
}

void ReplayCameraGroup::TurnAfterBall() {
    const PZ::RunningMatch* match = PZ::RunningMatch::Current();
    if (selectCamera && match)
        watch.Turn(*selectCamera, BallWatch::TargetBelow(*selectCamera, match->GetBallPos()), {55, 0, 0});
}

void ReplayCameraGroup::StopRelayCamera() {
    for (const rt::Camera* camera : Owner().AllBelow<rt::Camera>(true)) camera->Owner().SetActive(false);
    // Without this, Select would take the same camera for active and return before switching it
    // on.
    selectCamera = nullptr;
}
