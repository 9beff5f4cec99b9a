#pragma once

#include <vector>

#include "runtime/motion/Animated.h"
#include "runtime/scene/Component.h"

class AnalogGlitch;
class SwipeStroke;
namespace Common {
class PlayerBoneHolder;
}
namespace PZ {
class Match;
}

/// The picture behind an offer to rewind, in the blues of a rewind: who has lost the ball, from near and with
/// his head in his hands, beyond him the goal or the end of his pass, and the way of his ball in Sun. The
/// match's next frames and the play camera take all of it back.
class UI_MissPicture : public rt::Component {
public:
    static void Describe(rt::Fields<UI_MissPicture>& saved);

private:
    void Enabled() override;
    void LateUpdate() override;
    void Disabled() override;

    void Stage(PZ::Match& match, Common::PlayerBoneHolder& him);
    rt::Vec3 BeyondHim() const;
    void HoldHead();
    void DrawBall();

    rt::Ref<SwipeStroke> swipe;
    rt::Ref<AnalogGlitch> blue;   // its own: the rewind switches the camera's
    rt::Ref<Common::PlayerBoneHolder> man;
    rt::ClipRun pose;
    rt::Vec3 place, facing;      // his
    std::vector<rt::Vec3> way;   // of the ball
    float shownFor = 0;          // seconds
};
