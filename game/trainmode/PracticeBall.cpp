/*
 * Simulates the practice ball ahead of time in a ring of states, 10 ms apart. Each state is
 * computed from the one before it: ground, woodwork, net and spin change the velocity, which then
 * moves the ball. A change to the current state sets `dirtyFrame` to 1, and the next
 * CalculatePrediction rebuilds all that follows. Process moves on by one state and only has to add
 * a new one at the far end.
 */
#include "game/trainmode/PracticeBall.h"

#include <algorithm>
#include <cmath>

#include "game/level/Court.h"

namespace TrainMode {

namespace {

using football::Vec2;

constexpr float mouthPlane =
    Court::pitchHalfW + 0.06f + Court::ballRadius;   // the whole ball is over the line
// Distance between the axis of the wood and the centre of a ball that just touches it.
constexpr float woodReach = Court::postRadius + Court::ballRadius;

float SideOf(float value) {
    return value < 0 ? -1.f : 1.f;
}

/// Seen along a post or the bar. Puts the ball back on its surface and turns its speed.
bool BounceOffWood(Vec2 axis, float& x, float& across, float& speedX, float& speedAcross) {
    const Vec2 offset = Vec2{x, across} - axis;
    if (Length(offset) >= woodReach) return false;
    // A ball exactly on the axis has no direction away from it, so it is sent towards the middle
    // of the pitch.
    const Vec2 away = Unit(offset, {-SideOf(x), 0}), speed{speedX, speedAcross};
    const Vec2 place = axis + away * woodReach;
    // Weighting the way out with 1.1 against 1 for the flight makes the ball leave the wood at any
    // angle. Head on, 1.1 - 1 leaves 0.1 outwards, which Unit stretches to full length; a speed of
    // 10 comes back as 8.
    const Vec2 after = Unit(away * 1.1f + Unit(speed, away)) * (0.8f * Length(speed));
    x = place.x, across = place.y;
    speedX = after.x, speedAcross = after.y;
    return true;
}

bool StrikeWoodwork(Vec3& p, Vec3& m) {
    if (std::abs(std::abs(p.x) - Court::pitchHalfW) >= woodReach) return false;
    const float line = Court::pitchHalfW * SideOf(p.x);
    const bool post = p.z < Court::goalHeight + woodReach &&
                      BounceOffWood({line, Court::goalHalfWidth * SideOf(p.y)}, p.x, p.y, m.x, m.y);
    const bool bar = std::abs(p.y) < Court::goalHalfWidth + woodReach &&
                     BounceOffWood({line, Court::goalHeight}, p.x, p.z, m.x, m.z);
    // Both tests have run by now, so in the corner a ball can strike post and bar in one step, the
    // bar seeing what the post has changed.
    return post || bar;
}

}   // namespace

bool Ball::PushByNet(Vec3 p, Vec3& m, bool isInGoal, float kept) {
    if (std::abs(p.x) <= mouthPlane) return false;
    constexpr float backPlane = Court::pitchHalfW + Court::goalDepth;
    const bool isAtSide = std::abs(p.y) >= Court::goalHalfWidth - Court::ballRadius;
    const bool isAtBack = std::abs(p.x) >= backPlane - Court::ballRadius;
    const bool isAtRoof = p.z >= Court::goalHeight + Court::ballRadius;
    const float stiffness = isInGoal ? 0.5f : 1.8f, inwards = isInGoal ? 1.f : -1.f;
    const auto stretch = [](float place, float net) {
        // The push grows steeply with the distance from the net: 0.5 gives about 0.08, and 1 or
        // more gives 1.
        return std::pow(football::Clamp01(std::abs(std::abs(place) - net)), 3.6f);
    };
    const auto taut = [&] { return stiffness + 3 * (1 - football::Clamp01((std::abs(m.x) - 55) * 2)); };

    // A ball that has not scored but is within the goal's space has come through the side net, and
    // `inwards` turns the push so that it goes out again.
    const bool side = isInGoal ? isAtSide : !isAtSide && !isAtRoof && !isAtBack;
    if (side)
        m = {kept * m.x, kept * m.y - SideOf(p.y) * stretch(p.y, Court::goalHalfWidth) * inwards * taut(),
             m.z};
    // Each net that is touched slows the ball separately: at side and back together, m.x keeps 0.9
    // * 0.9 = 0.81 before the push.
    if (isInGoal && isAtBack)
        m = {kept * m.x - SideOf(p.x) * stretch(p.x, backPlane) * stiffness, kept * m.y, m.z};
    if (isInGoal && isAtRoof) m = m * kept - Vec3{0, 0, stretch(p.z, Court::goalHeight) * taut()};
    return side || (isInGoal && (isAtBack || isAtRoof));
}

bool Ball::CheckForGoal(Vec3 last, Vec3 curr) {
    // A ball that starts behind the line and outside the posts cannot score.
    if (std::abs(last.y) > Court::goalHalfWidth && std::abs(last.x) > mouthPlane) return false;
    for (const float plane : {-mouthPlane, mouthPlane}) {
        if ((last.x - plane) * (curr.x - plane) >= 0) continue;
        // The point of crossing is interpolated, since a fast ball can be well past the plane
        // after one step. From 0.2 before it to 0.6 beyond, the share is 0.2 / 0.8 = 0.25.
        const Vec3 at = Mix(last, curr, (plane - last.x) / (curr.x - last.x));
        if (std::abs(at.y) <= Court::goalHalfWidth && at.z >= 0 && at.z <= Court::goalHeight) return true;
    }
    return false;
}

void Ball::CalculatePrediction(const BallSpatialInfo& prev, BallSpatialInfo& next) const {
    football::Ball ball{.position = prev.position, .velocity = prev.momentum, .spin = prev.spin};
    const football::Ground ground = FallToGround(ball, rules);
    next.woodwork = StrikeWoodwork(ball.position, ball.velocity);
    // This uses the previous state's goal mark, so the net holds a ball from inside only from the
    // step after it crosses the line.
    next.ballTouchesNet = PushByNet(ball.position, ball.velocity, prev.ballIsInGoal, 0.9f);
    if (ground.contact > 0) GripGround(ball, ground, rules.radius);
    Bend(ball);
    next.position = ball.position + ball.velocity * football::FrameTime;
    next.momentum = ball.velocity;
    next.spin = ball.spin;
    // Once set, the mark is passed on to all later states.
    next.ballIsInGoal = prev.ballIsInGoal || CheckForGoal(prev.position, next.position);
}

void Ball::CalculatePrediction() {
    for (int index = dirtyFrame; index < stateCount; ++index)
        CalculatePrediction(predictions[Slot(index - 1)], predictions[Slot(index)]);
    // After the ring moves on by one, only its last state is out of date.
    dirtyFrame = stateCount - 1;
}

Vec3 Ball::Predict(int predictTime_ms) const {
    // 25 ms gives state 2. Times before now or past the end give the first or last state.
    return GetPrediction(std::clamp(predictTime_ms / 10, 0, stateCount - 1)).position;
}

void Ball::Touch(Vec3 targetMomentum, float radianX, float radianY, float radianZ, float bias) {
    Current().position.z = std::max(Current().position.z, rules.radius);
    ChangeMometum(targetMomentum);
    SetRotation(radianX, radianY, radianZ, bias);
    // Rebuilt at once, so that Predict already answers for the new shot.
    CalculatePrediction();
}

void Ball::SetRotation(float radianX, float radianY, float radianZ, float bias) {
    const auto limited = [](float rate) { return std::clamp(rate, -490 * football::Pi, 490 * football::Pi); };
    // A bias of 0 keeps the present spin and 1 replaces it.
    Current().spin =
        Mix(Current().spin, {limited(-radianX), limited(radianY), limited(radianZ)}, football::Clamp01(bias));
    dirtyFrame = 1;
}

void Ball::SetPosition(Vec3 target) {
    // The other fields return to their defaults, so the old speed, spin and goal mark do not carry
    // over.
    Current() = {.position = target};
    dirtyFrame = 1;
}

void Ball::ChangeMometum(Vec3 mometum) {
    Current().momentum = mometum;
    dirtyFrame = 1;
}

void Ball::Process() {
    // Pending changes must be worked in before the step, because the next state becomes the
    // current one. The second call then fills the slot freed at the end.
    CalculatePrediction();
    spatialIndex = (spatialIndex + 1) % stateCount;
    CalculatePrediction();
    // Unit keeps rounding errors from building up over many turns.
    rotation = Unit(Rotation(Current().spin * football::FrameTime) * rotation);
}

}   // namespace TrainMode
