#pragma once

#include <vector>

#include "runtime/scene/Component.h"

class AnalogGlitch;
class SwipeStroke;
struct MissStory;
namespace PZ {
class Match;
}

/// The still behind an offer to rewind, in the blues of a rewind: the way of the lost ball in Sun, everybody
/// as he stood when it ended, who ended it in red, and the kicker with his head in his hands. The match's
/// next frames and the play camera take all of it back.
class UI_MissPicture : public rt::Component {
public:
    static void Describe(rt::Fields<UI_MissPicture>& saved);

private:
    void Enabled() override;
    void LateUpdate() override;
    void Disabled() override;

    void Stage(PZ::Match& match);
    void HoldHead(PZ::Match& match, const MissStory& story);
    void PrintInRed(bool on);
    void DrawBall();
    float CoveredShare() const;

    rt::Ref<SwipeStroke> swipe;
    rt::Ref<rt::Object> sheet;
    rt::Ref<AnalogGlitch> blue;   // its own: the rewind switches the camera's
    std::vector<rt::Ref<rt::Object>> red;
    std::vector<rt::Vec3> way;   // of the ball
    bool isOut = false;          // nobody has it
    bool isStaged = false;
    float shownFor = 0;   // seconds
};
