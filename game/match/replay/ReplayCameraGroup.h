#pragma once

#include <vector>

#include "game/level/cameras/BallWatch.h"

struct ReplayPicture;

/// The cameras of the goal replays, in the match scene. One takes what was planned for a goal. The others
/// stand still and turn after the ball, for a clip in which nobody strikes.
class ReplayCameraGroup : public rt::Component {
public:
    static void Describe(rt::Fields<ReplayCameraGroup>& saved);
    /// The part of the screen's height in which the whole picture lies.
    struct Band {
        float bottom = 0, top = 1;
        float Height() const { return top - bottom; }
    };
    /// Behind most results. Men then stand between 0.27 and 0.74, where no window is.
    static constexpr Band behindResult{0.21f, 0.83f};

    /// Width by height of its picture.
    float Aspect() const { return planned->PictureSize().x / planned->PictureSize().y; }
    /// `isTurned`: it was planned for the other goal.
    void Show(const ReplayPicture& picture, bool isTurned, Band band);
    /// Another one of those that are far from the kick.
    void ShowFar(rt::Vec3 kick);
    void TurnAfterBall();     // after each frame that is shown
    void StopRelayCamera();   // sic

    rt::Ref<rt::Camera> selectCamera;   // none while stopped
    float covered = 0;                  // of the screen's height, from below, by the result's page

private:
    using Cameras = std::vector<rt::Ref<rt::Camera>>;

    void Start() override;
    void Select(rt::Camera* camera);

    rt::Ref<rt::Camera> planned;
    Cameras cameras;
    Cameras saveCameras;   // at the player's own goal
    BallWatch watch;
};
