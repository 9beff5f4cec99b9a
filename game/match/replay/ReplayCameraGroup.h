#pragma once

#include <vector>

#include "game/match/cameras/BallWatch.h"

struct ReplayPicture;

/// The cameras of the goal replays, in the match scene. One takes what was planned for a goal. The others
/// stand still and turn after the ball, for a clip in which nobody strikes.
class ReplayCameraGroup : public rt::Component {
public:
    static void Describe(rt::Fields<ReplayCameraGroup>& saved);
    /// Where the whole picture lies behind the result. Men then stand between 0.27 and 0.74 of the screen's
    /// height, where no window is.
    static constexpr float bandBottom = 0.21f, bandTop = 0.83f;

    /// Width by height of its picture.
    float Aspect() const { return planned->PictureSize().x / planned->PictureSize().y; }
    /// `isTurned`: it was planned for the other goal. `isBehindResult`: pressed into the band that the
    /// result's windows leave clear.
    void Show(const ReplayPicture& picture, bool isTurned, bool isBehindResult);
    /// Another one of those that are far from the kick.
    void ShowFar(rt::Vec3 kick);
    void TurnAfterBall();     // after each frame that is shown
    void StopRelayCamera();   // sic

    rt::Ref<rt::Camera> selectCamera;   // none while stopped

private:
    using Cameras = std::vector<rt::Ref<rt::Camera>>;

    void Start() override;
    void Select(rt::Camera* camera);

    rt::Ref<rt::Camera> planned;
    Cameras cameras;
    Cameras saveCameras;   // at the player's own goal
    BallWatch watch;
};
