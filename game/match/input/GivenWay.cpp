/*
 * Searches for a small change of camera that brings the ball and, if it can, the goal into the
 * usable part of the picture. It steps the eye back bit by bit and measures at each step the
 * angles to the ball, posts and goal centre. The first step whose turn and lift stay within bounds
 * wins, so going back is kept least, not the turn.
 */
#include "game/match/input/GivenWay.h"

#include <algorithm>

#include "game/level/Court.h"
#include "game/match/input/Yaw.h"

namespace PZ {
namespace {

float Up(rt::Vec3 way) {
    return std::atan2(way.y, std::hypot(way.x, way.z)) / Yaw::Radians;
}

}   // namespace

/// Farther back it is higher, too, over the men, and sees more at once.
Look Look::GivingWay(const GivenWay& way) const {
    constexpr float rises = 0.2f, widens = 0.018f;   // for each metre
    const float yaw = Yaw::Of(ahead), tilt = Up(ahead) + way[1];
    // Back along the old yaw, before any turn: so turn and lift move neither eye nor lens, and the
    // search can measure angles first and choose both afterwards.
    const rt::Vec3 back = rt::Vec3{0, rises, 0} - Yaw::Forward(Yaw::Turn(yaw));
    return {eye + back * way[2],
            Yaw::Forward(Yaw::Turn(yaw + way[0])) + rt::Vec3{0, std::tan(tilt * Yaw::Radians), 0},
            2 * std::atan(std::tan(lens / 2 * Yaw::Radians) * (1 + widens * way[2])) / Yaw::Radians};
}

std::optional<GivenWay> WayForGoalAnd(rt::Vec3 ball, const Look& look, float shape) {
    // Of half the picture: at its top stands the score
    constexpr float aside = 0.85f, below = 0.75f, above = 0.55f;
    constexpr float farthest = 12, step = 0.5f, mostTurn = 35, mostLift = 10;   // m; degrees
    const float yaw = Yaw::Of(look.ahead), tilt = Up(look.ahead);
    // Half metres add up exactly in a float, so the last step is exactly 12 and the loop ends
    // there.
    for (float back = 0;; back += step) {
        const auto [eye, ahead, lens] = look.GivingWay({0, 0, back});
        const auto angleOf = [half = std::tan(lens / 2 * Yaw::Radians)](float share) {
            return std::atan(half * share) / Yaw::Radians;
        };
        const float side = angleOf(shape * aside), down = angleOf(below), up = angleOf(above);
        const auto across = [&](rt::Vec3 place) { return rt::DeltaAngle(yaw, Yaw::Of(place - eye)); };
        const auto over = [&](rt::Vec3 place) { return Up(place - eye) - tilt; };

        float left = across(ball), right = left, low = over(ball), high = low;
        // The last step measures the ball alone, so its spread is zero and it needs no fit.
        if (back < farthest) {
            for (const rt::Vec3 place : {Court::GoalPosts[0], Court::GoalPosts[1], Court::GoalCenter}) {
                left = std::min(left, across(place)), right = std::max(right, across(place));
                low = std::min(low, over(place)), high = std::max(high, over(place));
            }
            if (right - left > 2 * side || high - low > down + up) continue;
        }
        // The turn nearest to none that keeps both ends inside. With side 15, left 5 and right 25,
        // turns from 10 to 20 do, and 10 is taken. The spread test above keeps these bounds in
        // order.
        const GivenWay way{rt::Clamp(0, right - side, left + side), rt::Clamp(0, high - up, low + down),
                           back};
        if (std::abs(way[0]) < mostTurn && std::abs(way[1]) < mostLift) return way;
        if (back >= farthest) return {};
    }
}

}   // namespace PZ
