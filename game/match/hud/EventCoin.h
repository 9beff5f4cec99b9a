#pragma once

#include "runtime/math/Vec.h"
#include "runtime/scene/Component.h"
#include "runtime/tween/Tween.h"

namespace PZ {

/// The "+1" beside the ball when a goal earns a coin of the jigsaw or a point of the building.
class EventCoin : public rt::Component {
public:
    /// Shows it when one of the two events runs and this goal counts for it.
    void ShowForGoal(rt::Vec3 ball);
    static bool OuterBuildGoalCoinEligible();

private:
    void OuterBuildCoinAnim(rt::Vec3 ball);
    void Rise(rt::Vec3 ball);

    rt::Tween motion;
};

}   // namespace PZ
