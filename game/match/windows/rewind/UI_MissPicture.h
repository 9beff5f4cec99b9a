#pragma once

#include <vector>

#include "runtime/draw/View.h"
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
    void SingleOut(rt::Object* one, float ink);
    void ShowBall(PZ::Match& match);
    void SetWidths();
    void DrawWays();
    float CoveredShare() const;
    void FitPicture();
    float PixelsPerMetreAt(rt::Vec3 place) const;

    rt::Ref<SwipeStroke> swipe;    // his ball
    rt::Ref<SwipeStroke> turned;   // once somebody else or the goal's frame has turned it
    rt::Ref<SwipeStroke> plumb;    // from where it was out down to the line
    rt::Ref<rt::Object> sheet;
    rt::Ref<AnalogGlitch> blue;   // its own: the rewind switches the camera's

    bool isStaged = false;
    float shownFor = 0;   // seconds
    rt::View view;
    rt::Vec3 end;                              // where the ball is
    std::vector<rt::Vec3> own, theirs, drop;   // ways of the three strokes
    std::vector<rt::Ref<rt::Object>> singled;
    rt::Ref<rt::Object> marks, ball;
};
