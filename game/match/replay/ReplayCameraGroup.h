#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "game/match/cameras/BallWatch.h"

/// Marks a camera of the newer replay direction, which shows the three types in turn.
class ReplayCameraType : public rt::Component {
public:
    static void Describe(rt::Fields<ReplayCameraType>& saved) { saved("Type", &ReplayCameraType::Type); }

    int Type = 1;   // 1 to 3
};

/// The broadcast cameras of the goal replays, in the match scene: chooses one for each clip and keeps it on
/// the ball. It knows some of them by name.
class ReplayCameraGroup : public rt::Component {
public:
    /// What the choice depends on.
    struct Goal {
        rt::Vec3 lastInput;   // the ball at the player's last kick
        rt::Vec3 ball;        // in the net
        int type = 0;         // 1 bicycle kick, 2 diving header
        rt::Object* scorer = nullptr;
    };
    static void Describe(rt::Fields<ReplayCameraGroup>& saved);

    /// For the clip that is playing, or with `newClip` for the next. Gives the camera's name.
    std::string StartReplayCamera(bool keepCamera, bool newClip);
    std::string StartReplayCamera(const Goal& goal, bool keepCamera);
    void UpdateCamera();      // after each frame that is shown
    void StopRelayCamera();   // sic

    rt::Ref<rt::Camera> selectCamera;   // none while stopped

private:
    using Cameras = std::vector<rt::Ref<rt::Camera>>;

    void Start() override;
    void Destroyed() override;
    void DrawNumber();
    std::vector<int> FarCameras(const Cameras& set, rt::Vec3 kick) const;
    std::vector<int> CamerasOfNextType(const Goal& goal);
    bool Suits(const rt::Camera& camera, const Goal& goal) const;
    rt::Vec3 PlaceOf(std::string_view name) const;
    void PlaceCloseCamera(const Goal& goal);
    void Zoom();
    rt::Vec3 Target() const;

    Cameras cameras;
    Cameras saveCameras;   // at the player's own goal
    Cameras camerasNew;    // all below that have a type
    bool newMode = false;
    bool save = false;
    std::array<int, 3> cameraSequence{1, 2, 3};
    int currentSequenceIndex = -1;
    std::map<int, std::vector<int>> shownTypeCamera;   // offered since the type last ran out
    int currentRandomIndex = -1;                       // of the chosen one in its set
    std::map<const rt::Camera*, float> widestLens;     // as the scene has them
    BallWatch watch;
};
