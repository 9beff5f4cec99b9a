#include "game/match/input/PlayView.h"

#include <algorithm>
#include <cmath>

#include "game/foundation/Extentions.h"
#include "game/level/Court.h"
#include "game/match/input/Yaw.h"
#include "runtime/device/Screen.h"

namespace PZ {
namespace {

/// Of what only a wide picture does, from a tablet's shape to a desktop's.
float InWide(float shape, float value) {
    constexpr float wide = 1.6f;
    return rt::Lerp(1, value,
                    rt::Clamp01((shape - rt::Screen::WidestShape) / (wide - rt::Screen::WidestShape)));
}

// ---- 1. The ball

/// Of a shot that has gone past the goal: soon it is behind the boards, and there is nothing to see but the
/// goal that it has missed.
rt::Vec3 PastGoal(rt::Vec3 ball) {
    constexpr float beside = 1;   // m from a post
    if (ball.x < Court::pitchHalfW) return ball;
    const float farthest = Court::goalHalfWidth + beside;
    return {Court::pitchHalfW, std::min(ball.y, Court::goalHeight), rt::Clamp(ball.z, -farthest, farthest)};
}

/// The camera passes men, and the long lower edge of a wide picture cuts off many. From so much nearer, with
/// a lens as much wider, they are passed sooner.
float ComeNearer(Framing& view, float shape) {
    constexpr float nearest = 0.64f;
    const float nearer = InWide(shape, nearest);
    if (nearer < 1) {
        view.lens = 2 * std::atan(std::tan(view.lens / 2 * Yaw::Radians) / nearer) / Yaw::Radians;
        view.distance *= nearer;
    }
    return nearer;
}

// ---- 2. A shot, a lost ball

/// From the side of the shot, and so far back that the goal is seen beside the ball, if men stay large.
void HoldGoal(Framing& view, float side, float nearer, float shape) {
    constexpr float mostTurn = 20, farthest = 20;   // degrees, m
    constexpr float letsGo = 18, fades = 8;         // m: a ball cleared from the goal leaves it behind
    constexpr float inside = 0.85f;                 // of half the picture's width lie the posts,
    constexpr float mostAside = 0.65f;              // and of that the ball
    constexpr float lower = 0.1f;                   // of the picture: it cuts off fewer of the men before it
    view.yaw = side + rt::Clamp(TurnOf(side, view.yaw), -mostTurn, mostTurn);
    const float wide = inside * std::tan(LensIn(view.lens, shape) / 2 * Yaw::Radians) * shape;
    const rt::Vec3 ahead = Yaw::Forward(Yaw::Turn(view.yaw)), right{ahead.z, 0, -ahead.x};
    float toLeft = 0, toRight = 0;   // so far behind the ball each side asks the eye to be
    for (const rt::Vec3 post : Court::GoalPosts) {
        const rt::Vec3 way = post - view.ball;
        toRight = std::max(toRight, Dot(way, right) / wide - Dot(way, ahead));
        toLeft = std::max(toLeft, -Dot(way, right) / wide - Dot(way, ahead));
    }
    const float pull = rt::Clamp01((letsGo - rt::Length(Court::GoalCenter - view.ball)) / fades);
    view.distance = std::min(std::max(view.distance, pull * (toLeft + toRight) / 2), farthest * nearer);
    view.low += lower;
    const float most = mostAside * view.distance;
    view.ball += right * (wide * pull * rt::Clamp((toRight - toLeft) / 2, -most, most));
}

void StepBack(Framing& view, float yaw) {
    constexpr float farther = 6;   // m: nobody runs after it
    view.yaw = yaw;
    view.distance += farther;
}

// ---- 3. The stands

/// It goes as far into one as it must: from there one sees torn rows of fans.
void StayBeforeBoards(Framing& view) {
    constexpr float nearest = 8;   // m
    const float room = Court::WayToBoards(view.ball, -Yaw::Forward(Yaw::Turn(view.yaw)));
    view.distance = std::min(view.distance, std::max(room, nearest));
}

/// As far aside as it must, and a little more, so that a lost ball lies beside the middle.
void StepOutOfStand(Framing& view, float shape) {
    constexpr float before = 2, steps = 6;   // m from the boards
    const rt::Vec3 ball = view.ball, eye = EyeOf(view, shape).at;
    const rt::Vec3 room = Court::Boards - rt::Vec3{before, 0, before};
    const rt::Vec3 way{rt::Clamp(eye.x, -room.x, room.x) - eye.x, 0,
                       rt::Clamp(eye.z, -room.z, room.z) - eye.z};
    for (float step = 1; step <= steps && ShowsStandFromItsEnd(view, shape); ++step)
        view.ball = ball + way * (std::min(step + 1, steps) / steps);
}

// ---- 4. After a kick

/// From a decision's view to play's: the ball takes the picture along before that changes.
Framing Leave(const Play::Kick& kick, const Framing& play) {
    constexpr float way = 6;   // m
    const auto smooth = [](float share) {
        share = rt::Clamp01(share);
        return share * share * (3 - 2 * share);
    };
    const Framing& decision = kick.seen;
    const float share = smooth(kick.metres / way);
    Framing view{.ball = rt::Lerp(decision.ball, play.ball, smooth(kick.soon / way)),
                 .yaw = decision.yaw + share * TurnOf(decision.yaw, play.yaw),
                 .distance = decision.distance * std::pow(play.distance / decision.distance, share)};
    for (const auto part : {&Framing::rise, &Framing::lens, &Framing::aside, &Framing::low})
        view.*part = rt::Lerp(decision.*part, play.*part, share);
    return view;
}

// ---- 5. The goal's frame

/// From the eye to the nearer goal, as a box; 0: within it.
float MetresToGoal(rt::Vec3 eye) {
    const float inFront = Court::pitchHalfW - std::abs(eye.x), behind = -inFront - Court::goalDepth;
    return std::hypot(std::max({inFront, behind, 0.f}), std::max(eye.y - Court::goalHeight, 0.f),
                      std::max(std::abs(eye.z) - Court::goalHalfWidth, 0.f));
}

void StepOutOfGoal(Framing& view, float shape) {
    constexpr float room = 2.5f, step = 0.25f, farthest = 15;   // m
    for (float back = 0; back < farthest && MetresToGoal(EyeOf(view, shape).at) < room; back += step)
        view.distance += step;
}

// ---- 6. Before a decision

/// Never farther from its view than one can go calmly in the time that is left.
Framing Near(Framing play, const Framing& next, float seconds) {
    constexpr float turn = 80, growth = 0.7f;   // degrees and the logarithm of a size, each second
    constexpr float lag = 0.5f, others = 1;     // s
    const float left = std::max(seconds - lag, 0.f), share = std::min(left / others, 1.f);
    play.yaw = next.yaw + rt::Clamp(TurnOf(next.yaw, play.yaw), -turn * left, turn * left);
    play.distance = next.distance * std::exp(rt::Clamp(std::log(play.distance / next.distance),
                                                       -growth * left, growth * left));
    play.rise = rt::Lerp(next.rise, play.rise, share);
    play.lens = rt::Lerp(next.lens, play.lens, share);
    play.aside = rt::Lerp(next.aside, play.aside, share);
    play.low = rt::Lerp(next.low, play.low, share);
    return play;
}

}   // namespace

float TurnOf(float from, float to) {
    constexpr float mostByGoal = 240;
    const float turn = rt::DeltaAngle(0, to) - rt::DeltaAngle(0, from);
    return std::abs(turn) > mostByGoal ? rt::DeltaAngle(from, to) : turn;
}

Framing BehindBall(rt::Vec3 ball, rt::Vec3 soon, const Play::Usual& usual) {
    constexpr float forPace = 0.12f;      // farther from a long ball, which flies alone
    constexpr float forHeight = 1.4f;     // and from a high one,
    constexpr float above = 0.02f;        // which leaves more sky: shares of the picture for each metre,
    constexpr float belowPoint = 0.11f;   // also up to the point looked at
    constexpr float lowest = 0.2f;
    constexpr float nearer = 0.82f;   // in a wide picture, which shows as much from there
    const rt::Vec3 way = Common::Extentions::ToXZVector(soon - ball);
    // Behind the boards nothing is to be seen.
    const rt::Vec3 ground{rt::Clamp(ball.x, -Court::Boards.x, Court::Boards.x), 0,
                          rt::Clamp(ball.z, -Court::Boards.z, Court::Boards.z)};
    return {.ball = ground,
            .yaw = usual.yaw ? *usual.yaw : YawOfPlay(soon),
            .distance = std::max(InWide(usual.shape, nearer) * usual.distance + forPace * Dot(way, way),
                                 forHeight * (ball.y + 1)),
            .rise = usual.rise,
            .lens = usual.lens,
            .low = std::max(0.5f - belowPoint * usual.height - above * ball.y, lowest)};
}

Framing FramingOf(const Play& play) {
    const float shape = play.usual.shape;
    Framing view = play.shot ? BehindBall(PastGoal(play.ball), PastGoal(play.soon), play.usual)
                             : BehindBall(play.ball, play.soon, play.usual);
    const float nearer = play.passesMen ? ComeNearer(view, shape) : 1;
    if (play.shot)
        HoldGoal(view, *play.shot, nearer, shape);
    else if (play.lost)
        StepBack(view, *play.lost);
    StayBeforeBoards(view);
    StepOutOfStand(view, shape);
    if (play.kick) view = Leave(*play.kick, view);
    StepOutOfGoal(view, shape);
    return play.coming ? Near(view, *play.coming, play.left) : view;
}

}   // namespace PZ
