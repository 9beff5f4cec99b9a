#pragma once

#include <vector>

#include "runtime/scene/Component.h"

namespace rt {

/// A way to film the scene. Among the enabled ones the highest priority is live: the camera with the
/// `CameraBrain` takes its place; the latest one counts among equals.
class VirtualCamera : public Component {
public:
    static void Describe(Fields<VirtualCamera>& saved);

    int priority = 10;
    float fieldOfView = 40;
    float near = 0.1f, far = 1000;

    Ref<Object> follow;      // stays at `offset` from it; none: stands where it is
    Vec3 offset;             // world axes
    float followTime = 0;    // seconds to catch up; 0: at once
    std::vector<Vec3> way;   // a dolly path in the world, instead of `follow`
    float wayShare = 0;      // place on it, 0 to 1

    Ref<Object> lookAt;   // none: keeps its rotation

    /// Takes its place now and without delay: after a jump of what it follows.
    void UpdateNow() { Move(-1); }

private:
    friend class CameraBrain;
    void Enabled() override;
    void Disabled() override;
    void Move(float seconds);   // below 0: at once

    Vec3 velocity;
};

/// Drives the camera on its object by the live virtual camera, behind all late updates of a frame.
class CameraBrain : public Component {
public:
    static void Describe(Fields<CameraBrain>& saved);

    float blendTime = 2;   // game seconds, when another one becomes live; 0: a cut

    VirtualCamera* Live() const { return live.Get(); }
    bool IsBlending() const { return passed < length; }
    /// The whole step now, in the middle of a frame.
    void UpdateNow() { Run(0); }
    /// The brain's part of the frame.
    void FollowLive();

private:
    struct Pose {
        Vec3 position;
        Quat rotation;
        float fieldOfView = 60;
    };

    void Enabled() override;
    void Disabled() override;
    void Run(float seconds);
    void SwitchTo(VirtualCamera* camera);
    Pose Present() const;

    Ref<VirtualCamera> live;
    bool hasFilmed = false;   // the first one is there at once
    Pose from;                // where the blend has begun
    float passed = 0, length = 0;
};

}   // namespace rt
