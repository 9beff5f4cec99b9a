#pragma once

#include <array>

#include "runtime/motion/VirtualCamera.h"

namespace Common {
class FastDepthOfField;
}

/// Takes the picture after a goal and keeps it on the scorer, until the level is over. In the match scene.
class CelebrationCamera : public rt::Component {
public:
    static void Describe(rt::Fields<CelebrationCamera>& saved);

    /// `type` is the engine's kind of celebration: an excited scorer is followed, others are looked at from
    /// afar. The look glides from `curlookAtPos` to him. `cameraType` 0: he is not the hero; 1 to 3: the play
    /// camera looked straight, left or right.
    void Active(int type, rt::Object* lookAtTarget, rt::Vec3 curlookAtPos, int cameraType);
    void Deactive();   // sic

    /// Draws him once as a celebration does. A driver with an empty cache takes a second to build the shaders
    /// for that: the player waits now, not at his first goal.
    void Rehearse(const rt::Object& scorer);

private:
    void Created() override;
    void LateUpdate() override;
    void PlaceForScorer(int cameraType);
    void LookAtScorer(rt::Vec3 curlookAtPos);
    void FocusOnScorer();

    rt::Ref<rt::VirtualCamera> vcam;
    rt::Ref<Common::FastDepthOfField> depthOfField;   // of the real camera; on while it shows a scorer
    rt::Ref<rt::Object> _LookatAdaptor;
    float defaultDeadZoneHeight = 0;
    float flashcardDeadZoneHeight = 0.1f;
    std::array<rt::Vec3, 4> cameraNewPoses{{{-30, 15, 0}, {-10, 4, 0.01f}, {-6, 4, -8}, {-6, 4, 8}}};
    rt::Ref<rt::Object> target;
    rt::Vec3 relativePosition;   // from the scorer; zero: it stands still
};
