#pragma once

#include <array>
#include <optional>

#include "runtime/math/Vec.h"

namespace PZ {

/// By which a camera gives way: degrees to the side and upwards, and metres back.
using GivenWay = std::array<float, 3>;

/// From where and whereto one looks. `lens`: degrees from top to bottom of the picture.
struct Look {
    rt::Vec3 eye, ahead;
    float lens = 50;

    Look GivingWay(const GivenWay& way) const;
};

/// The least that holds goal and ball, in a picture of that shape. Where that is too much, the ball and as
/// much as it can; none when the ball is far off.
std::optional<GivenWay> WayForGoalAnd(rt::Vec3 ball, const Look& look, float shape);

}   // namespace PZ
