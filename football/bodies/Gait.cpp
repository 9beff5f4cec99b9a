/*
 * Moves a man's two feet frame by frame and derives his posture from where they are. StepFeet
 * advances one shared phase; as a foot's own phase passes certain marks, the foot leaves, swings
 * or lands, while a root above the ground makes the legs hang instead. The result stays in Stride,
 * which GaitPosture and FeetTargets read without changing it. The posture comes first, since
 * FeetTargets needs its hips to see whether a heel must rise. Leave calls both as well, so that a
 * swing starts from the foot as it was shown.
 */
#include "football/bodies/Gait.h"

#include <array>
#include <span>

namespace football {
namespace {

constexpr float AnkleHeight = 0.09f;
constexpr float StandingHalfWidth = 0.12f;   // m between a foot and the middle
constexpr float LegLength = 0.83f;

/// What speed alone decides.
struct Pace {
    float rate = 1;          // strides a second
    float ground = 0.6f;     // share of a stride that a foot is on the ground
    float lowered = 0.02f;   // m, of the hips
};

/// Measured at some speeds, straight lines between; looked up by steps of 0.1 m/s.
class Paces {
public:
    // `leg` can move forward alone because the speeds ascend. At 0.7 m/s the share is 0.5, so a
    // stride lasts 0.985 s and the row's rate is about 1.015.
    Paces() {
        constexpr float speeds[]{0, 1.4f, 2.1f, 2.7f, 4, 6, 9.5f};
        constexpr float strides[]{.95f, 1.02f, .90f, .74f, .69f, .61f, .45f};   // s
        constexpr float ground[]{.60f, .63f, .52f, .30f, .225f, .16f, .105f};
        constexpr float lowered[]{.02f, .03f, .04f, .05f, .055f, .055f, .05f};
        int leg = 1;
        for (int i = 0; i < Count; ++i) {
            const float speed = 0.1f * static_cast<float>(i);
            while (leg < 6 && speed > speeds[leg]) ++leg;
            const float share = std::min((speed - speeds[leg - 1]) / (speeds[leg] - speeds[leg - 1]), 1.0f);
            rows[i] = {1 / Mix(strides[leg - 1], strides[leg], share),
                       Mix(ground[leg - 1], ground[leg], share), Mix(lowered[leg - 1], lowered[leg], share)};
        }
    }
    Pace operator()(float speed) const {
        // The limit of 95.999 keeps i + 1 within the last row, 96, however fast he is. The speed
        // becomes an index and must not be negative. 1.75 m/s gives 17.5, half way between rows 17
        // and 18.
        const float at = std::min(speed * 10, Count - 1.001f);
        const int i = static_cast<int>(at);
        const float share = at - static_cast<float>(i);
        const Pace &a = rows[i], &b = rows[i + 1];
        return {Mix(a.rate, b.rate, share), Mix(a.ground, b.ground, share), Mix(a.lowered, b.lowered, share)};
    }

private:
    static constexpr int Count = 97;
    std::array<Pace, Count> rows;
};
const Paces PaceAt;

/// Height of the ankle on its way through the air, in sixths of the way.
constexpr std::array<float, 7> WalkingFoot{.17f, .21f, .19f, .16f, .15f, .14f, .09f};
// Both curves begin at 0.17, which Swing subtracts for any speed, and end at AnkleHeight, so that
// Land changes nothing visible.
constexpr std::array<float, 7> SprintingFoot{.17f, .36f, .50f, .48f, .34f, .19f, .09f};

// Mixes the two curves by speed, walking up to 1.4 m/s and sprinting from 8.4, then draws a smooth
// line through the mixed heights. An `air` of 0.5 hits point 3: 0.16 m walking, 0.48 m sprinting.
float FootHeight(float air, float speed) {
    const float at = Clamp01(air) * 6;
    const int i = std::min(static_cast<int>(at), 5);
    const float run = Clamp01((speed - 1.4f) / 7);
    const auto height = [&](int k) { return Mix(WalkingFoot[k], SprintingFoot[k], run); };
    const float before = height(std::max(i - 1, 0)), a = height(i), b = height(i + 1),
                after = height(std::min(i + 2, 6));
    const float t = at - i;   // Catmull-Rom
    return a +
           0.5f * t *
               (b - before + t * (2 * before - 5 * a + 4 * b - after + t * (3 * (a - b) + after - before)));
}

Vec2 Ahead(float facing) {
    return {-std::sin(facing), -std::cos(facing)};
}
float SideOf(int leg) {
    return leg == 0 ? 1.0f : -1.0f;
}

// With a phase of 0.7 the right foot is at 0.2. StepFeet replaces the -1 of a man at rest before
// it asks.
float PhaseOf(const Stride& stride, int leg) {
    const float phase = stride.phase + (leg == 0 ? 0 : 0.5f);
    return phase >= 1 ? phase - 1 : phase;
}

/// Sideways the feet must not cross: they keep far apart and take short quick steps.
float HalfWidth(const Stride& stride, const Motion& motion, float speed) {
    const float straight = Mix(StandingHalfWidth, 0.07f, Clamp01(speed / 4));
    return Mix(Mix(straight, 0.22f, motion.sideways), 0.24f, stride.crouch);
}

/// Where the foot belongs when he stands.
Vec2 StandingPlace(const Stride& stride, const Motion& motion, int leg) {
    return motion.root.Flat() + motion.left * (SideOf(leg) * HalfWidth(stride, motion, 0));
}

// StandStill sets the toes 0.15 rad off his facing and Swing 0.1, so the limit for the angle must
// stay above those, or he would step on the spot without end.
bool StandsWell(const Stride& stride, const Motion& motion, int leg) {
    const Foot& foot = stride.feet[leg];
    return Distance(foot.ankle.Flat(), StandingPlace(stride, motion, leg)) < 0.11f &&
           std::fabs(WrapAngle(foot.yaw - motion.facing)) < 0.5f;
}

Pace PaceOf(const Stride& stride, const Motion& motion) {
    Pace pace = PaceAt(motion.speed);
    // Turning on the spot at 2 rad/s gives 1.5 times the table's rate. A hurry replaces the whole
    // product.
    const float quick = 1 + 1.1f * motion.sideways +
                        0.25f * std::min(std::fabs(motion.turnRate), 5.0f) * (1 - Clamp01(motion.speed / 2));
    pace.rate = stride.hurry > 0 ? stride.hurry : quick * pace.rate;
    return pace;
}

/// The legs' roots are that far from the ankle when the foot can no longer stay.
bool OutOfReach(const Foot& foot, const Motion& motion) {
    // `way` runs from the ankle to the root, so a positive `along` means that the foot is behind.
    // A distance counts only while the velocity carries the root further away; otherwise a foot
    // that has just come down far ahead would be lifted again at once.
    const Vec2 ahead = motion.ahead, way = motion.root.Flat() - foot.ankle.Flat();
    const float along = Dot(way, ahead), across = Dot(way, motion.left);
    const float alongSpeed = Dot(motion.velocity, ahead), acrossSpeed = Dot(motion.velocity, motion.left);
    return (along > 0.62f && alongSpeed > 0) || (along < -0.40f && alongSpeed < 0) ||
           (std::fabs(across) > 0.44f && across * acrossSpeed > 0) ||
           std::fabs(WrapAngle(foot.yaw - motion.facing)) > 1.2f;
}

// Starts the swing where FeetTargets shows the foot, with its heel raised, and not at the flat
// ankle stored while it stands; otherwise it would jump in this frame. The targets must be worked
// out before `planted` is cleared, as they depend on it.
void Leave(Stride& stride, const Motion& motion, int leg, float phase) {
    Foot& foot = stride.feet[leg];
    const Posture posture = GaitPosture(stride, motion, 0);
    FootTarget targets[2];
    FeetTargets(stride, motion, posture, targets);
    foot.planted = false;
    foot.leftAt = phase;
    foot.ankle = targets[leg].ankle;
    foot.from = foot.ankle - motion.root;
    foot.fromYaw = foot.yaw;
    foot.pitch = foot.fromPitch = targets[leg].pitch;
    foot.hang = foot.air = 0;
}

/// Where the foot comes down relative to the root of that moment.
Vec2 Foothold(const Stride& stride, const Motion& motion, int leg, Vec2 velocity, float contact) {
    // The foot comes down ahead of the root by a third of the way covered during contact: 0.21 m
    // at 4 m/s and 0.155 s. The last term sets it further back when he gains speed, 0.2 m at 5
    // m/s², and further ahead when he brakes.
    return velocity * (contact / 3) + motion.left * (SideOf(leg) * HalfWidth(stride, motion, motion.speed)) -
           stride.acceleration * (0.4f / 9.81f);
}

void Swing(Stride& stride, const Motion& motion, int leg, float phase, const Pace& pace) {
    Foot& foot = stride.feet[leg];
    const float whole = (1 - foot.leftAt) / pace.rate;   // s in the air
    const float air = Clamp01((phase - foot.leftAt) / (1 - foot.leftAt));
    foot.air = air;
    const float left = whole * (1 - air);
    const Vec2 velocity = motion.velocity + stride.acceleration * (left / 2);
    // A planned foothold is a point in the world. Taking off the root's travel until the landing
    // makes it relative to the root of that moment, like the result of Foothold.
    const Vec2 to = leg == stride.plants ? Limit(stride.foothold - motion.root.Flat() - velocity * left, 0.5f)
                                         : Foothold(stride, motion, leg, velocity, pace.ground / pace.rate);

    const float a2 = air * air, a3 = a2 * air;
    // Relative to the root, a foot at rest on the ground moves at minus his velocity. Arriving
    // with 0.9 of that leaves a tenth of his speed over the ground, so the foot hardly slides as
    // it lands. `whole` turns both speeds into slopes of the Hermite curve, whose parameter runs
    // from 0 to 1.
    const Vec2 out = motion.velocity * (-0.3f * whole), in = velocity * (-0.9f * whole);
    const Vec2 offset = foot.from.Flat() * (2 * a3 - 3 * a2 + 1) + out * (a3 - 2 * a2 + air) +
                        to * (3 * a2 - 2 * a3) + in * (a3 - a2);
    // What the real start height differs from the curve's 0.17 m dies away with the cube: 8 cm at
    // first are 1 cm half way.
    const float fade = (1 - air) * (1 - air) * (1 - air);
    const float height = FootHeight(air, motion.speed) + (foot.from.z - WalkingFoot[0]) * fade;
    foot.ankle = Raise(motion.root.Flat() + offset, height + motion.root.z);
    // The start heading is dragged along when he turns far. 1.3 rad here and at most 1.1 for the
    // target stay below pi together, so WrapAngle does not suddenly choose the other way round.
    foot.fromYaw = motion.facing + std::clamp(WrapAngle(foot.fromYaw - motion.facing), -1.3f, 1.3f);
    const float heading =
        motion.facing + std::clamp(motion.turnRate * left, -1.0f, 1.0f) - SideOf(leg) * 0.1f;
    foot.yaw = foot.fromYaw + WrapAngle(heading - foot.fromYaw) * Smooth(air * 1.2f);
    // In the air the foot hangs from the shin; it lies level again just before it lands.
    foot.hang = Smooth(air * 4) * (1 - Smooth((air - 0.55f) / 0.4f)) * Clamp01(motion.speed / 3);
    foot.pitch = foot.fromPitch * fade + Radians(25) * foot.hang;
}

void Land(Foot& foot) {
    foot.planted = true;
    foot.ankle.z = AnkleHeight;
    foot.pitch = foot.hang = 0;
}

/// In a jump the legs hang and trail a little.
void Dangle(Stride& stride, const Motion& motion) {
    const Vec2 ahead = motion.ahead, left = motion.left;
    for (int leg = 0; leg < 2; ++leg) {
        Foot& foot = stride.feet[leg];
        const float tuck = std::min(motion.root.z * 0.8f, leg == 0 ? 0.14f : 0.22f);
        const Vec2 below = left * (SideOf(leg) * 0.12f) - ahead * (tuck * 1.3f);
        const Vec3 hanging = motion.root + Raise(below, AnkleHeight + tuck);
        // No phase is below a `leftAt` of 0, so this foot is set down by WalkOn and not by the
        // rhythm.
        if (foot.planted) Leave(stride, motion, leg, 0);
        // In a jump's first frame `from` becomes the distance to the hanging place, replacing the
        // one to the root that Leave stored. It shrinks by 12 % a frame, to about 28 % after ten,
        // so the feet glide there. `jumps` is set after the loop so that both feet pass here.
        if (!stride.jumps) foot.from = foot.ankle - hanging;
        foot.from *= 0.88f;
        foot.ankle = hanging + foot.from;
        foot.ankle.z = std::max(foot.ankle.z, AnkleHeight);
        foot.pitch += (Radians(35) * Clamp01(motion.root.z / 0.1f) - foot.pitch) * 0.15f;
        foot.hang *= 0.85f;
        foot.yaw += WrapAngle(motion.facing - foot.yaw) * 0.1f;
    }
    stride.jumps = true;
}

/// From standing, the foot that is worse off goes first.
void FirstStep(Stride& stride, const Motion& motion, float ground) {
    // The phase is set so that the chosen foot has just used up its time on the ground and leaves
    // in this frame. With `ground` 0.63 the right foot needs 0.13, being half a stride apart.
    if (stride.next >= 0) {
        stride.phase = stride.next == 0 ? ground : std::fmod(ground + 0.5f, 1.0f);
        return;
    }
    // Metres to where the foot would belong in 0.2 s, plus 0.2 m for a radian of wrong heading. If
    // both are equal the left one goes.
    const auto need = [&](int leg) {
        const Foot& foot = stride.feet[leg];
        const Vec2 way = StandingPlace(stride, motion, leg) + motion.velocity * 0.2f - foot.ankle.Flat();
        return Length(way) + 0.2f * std::fabs(WrapAngle(foot.yaw - motion.facing));
    };
    stride.phase = need(0) >= need(1) ? ground : ground + 0.5f;
    if (stride.phase >= 1) stride.phase -= 1;
}

}   // namespace

float StrideRate(float speed) {
    return PaceAt(speed).rate;
}
float GroundShare(float speed) {
    return PaceAt(speed).ground;
}

// Members are initialised in the order of their declaration: `left` reads `ahead` and `sideways`
// reads `speed`, so that order must stay. `sideways` is the sine of the angle between facing and
// velocity, 0.71 at 45 degrees, faded in up to 0.8 m/s. The bound of 0.05 also avoids a division
// by zero.
Motion::Motion(Vec3 root, Vec2 velocity, float facing, float turnRate, float height)
    : root(root),
      velocity(velocity),
      facing(facing),
      turnRate(turnRate),
      height(height),
      ahead(Ahead(facing)),
      left(LeftOf(ahead)),
      speed(Length(velocity)),
      sideways(speed < 0.05f ? 0 : std::fabs(Cross(ahead, velocity)) / speed * Clamp01(speed / 0.8f)) {}

void StandStill(Stride& stride, const Motion& motion) {
    for (int leg = 0; leg < 2; ++leg) {
        Foot& foot = stride.feet[leg];
        foot = {};
        foot.ankle = Raise(StandingPlace(stride, motion, leg), AnkleHeight);
        foot.yaw = motion.facing - SideOf(leg) * 0.15f;
    }
    // Both feet are within their time on the ground, at 0.05 and 0.55 against a share of 0.60 when
    // standing. If he stays still, the next StepFeet puts him at rest.
    stride.phase = 0.05f;
    stride.acceleration = {};
}

void StepFeet(Stride& stride, const Motion& motion) {
    if (motion.root.z > 0) return Dangle(stride, motion);
    if (stride.jumps) WalkOn(stride);
    stride.jumps = false;
    Pace pace = PaceOf(stride, motion);
    const bool stands = stride.feet[0].planted && stride.feet[1].planted;
    const bool still = Dot(motion.velocity, motion.velocity) < 0.15f * 0.15f;
    if (stands && still && StandsWell(stride, motion, 0) && StandsWell(stride, motion, 1)) {
        stride.phase = -1;   // at rest
        return;
    }
    if (stride.phase < 0) FirstStep(stride, motion, pace.ground);
    stride.phase += pace.rate * FrameTime;
    if (stride.phase >= 1) stride.phase -= 1;
    // The way of a foot through the air depends on the rhythm; it must not jump when that changes.
    pace.rate = stride.rate += (pace.rate - stride.rate) * (stands ? 1 : 0.1f);

    for (int leg = 0; leg < 2; ++leg) {
        Foot& foot = stride.feet[leg];
        const float phase = PhaseOf(stride, leg);
        if (foot.planted) {
            // A foot lifted early for want of reach does not land early: it swings until its phase
            // wraps.
            if (phase >= pace.ground || OutOfReach(foot, motion)) Leave(stride, motion, leg, phase);
        } else if (phase < foot.leftAt) {
            // The phase has begun again, say 0.98 and then 0.01 with a `leftAt` of 0.63.
            Land(foot);
        } else {
            Swing(stride, motion, leg, phase, pace);
        }
    }
}

Posture GaitPosture(const Stride& stride, const Motion& motion, int time) {
    const float speed = motion.speed;
    const Vec2 ahead = motion.ahead, left = motion.left;
    const float run = Smooth((speed - 1.8f) / 2), sprint = Clamp01((speed - 4) / 4);
    const float moving = Smooth(speed / 0.8f);
    // Metres that the left foot is ahead of the right one. Hips, chest and arms turn with it,
    // which keeps them in time with the feet even when the rhythm changes.
    const float gap =
        std::clamp(Dot((stride.feet[0].ankle - stride.feet[1].ankle).Flat(), ahead), -1.2f, 1.2f);
    const Vec2 lean = Limit(stride.acceleration / 9.81f, 0.2f + 0.07f * speed);   // a slow man hardly leans
    const float leanAhead = Dot(lean, ahead), leanLeft = Dot(lean, left);
    const float alive = time * FrameTime + 40 * stride.habit;
    const float own = 2 * stride.habit - 1;                      // -1 ... 1
    const float shift = (1 - moving) * std::sin(0.8f * alive);   // from one leg to the other

    Posture p;
    const Pace pace = PaceAt(speed);
    const float ground = pace.ground, phase = std::max(stride.phase, 0.0f);
    // Two waves a stride, with the extreme in the middle of a foot's time on the ground. `run`
    // changes the sign: a walker is highest there, a runner lowest.
    const float bounce = Mix(0.014f, -0.028f, run) * moving * std::cos(4 * Pi * (phase - ground / 2));
    p.up = -pace.lowered + bounce - 0.13f * stride.crouch;
    p.side = 0.02f * moving * (1 - run) * std::cos(2 * Pi * (phase - ground / 2)) + 0.022f * shift;

    p.hipsYaw = -Radians(14) * gap;
    p.chestYaw = Radians(Mix(34, 40, run)) * gap;
    p.hipsPitch = 0.5f * leanAhead + Radians(Mix(1, 6, sprint)) + Radians(14) * stride.crouch;
    p.hipsRoll = 0.8f * leanLeft - Radians(3) * moving * std::cos(2 * Pi * (phase - ground / 2)) -
                 Radians(2.5f) * shift;
    p.chestPitch = 0.3f * leanAhead + Radians(Mix(2, 7, run)) + Radians(12) * stride.crouch +
                   Radians(0.8f) * std::sin(alive * 1.9f) + Radians(2.5f) * own;
    p.chestRoll = -0.5f * p.hipsRoll;
    p.headYaw = stride.lookYaw;
    // The head takes back most of the trunk's pitch, so that he does not stare at the ground when
    // he leans. Hips and chest must be set before this.
    p.headPitch = stride.lookPitch - 0.8f * (p.hipsPitch + p.chestPitch);
    p.headRoll = -0.4f * (p.hipsRoll + p.chestRoll);

    const float swing = Radians(Mix(42, 80, run)) * (1 + 0.14f * own);
    for (int side = 0; side < 2; ++side) {
        ArmPosture& arm = p.arms[side];
        // An arm swings against the leg of its own side. At a run with a gap of 0.5 m and a habit
        // of 0.5, the left one goes back by 40 * 0.8 = 32 degrees and the right one forward by 40
        // * 0.42 = 17.
        const float forward = -SideOf(side) * gap * swing;
        arm.forward = forward * (forward < 0 ? 0.8f : Mix(0.9f, 0.42f, run)) + Radians(Mix(4, 0, run)) +
                      Radians(22) * stride.crouch;
        arm.out = Radians(Mix(9, 14, run) - 3 * own) + Radians(24) * stride.crouch +
                  Radians(1) * std::sin(alive * 1.3f + side);
        arm.twist = Radians(Mix(10, 25, run));
        arm.bend = Radians(Mix(16, 86, run) - 8 * own * run) + Radians(12) * SideOf(side) * -gap +
                   Radians(50) * stride.crouch * (1 - run);
    }
    return p;
}

void WalkOn(Stride& stride) {
    for (Foot& foot : stride.feet) Land(foot);
    // Lets FirstStep choose a foot anew, as the old phase says nothing about feet that something
    // else has moved.
    stride.phase = -1;
    stride.hurry = 0;
}

namespace {

/// The heel rises about the toes until the leg reaches.
void RaiseHeel(FootTarget& target, Vec3 hip, float reach) {
    const Vec2 toes = Ahead(target.yaw);
    const Vec3 tip = target.ankle + Raise(toes * -ToeTip.y, ToeTip.z);
    const Vec3 way = hip - tip;
    const float back = -Dot(way.Flat(), toes), up = way.z, plane2 = back * back + up * up;
    const float across2 = Dot(way, way) - plane2;
    constexpr float Foot2 = ToeTip.y * ToeTip.y + ToeTip.z * ToeTip.z;
    const float foot = std::sqrt(Foot2), plane = std::sqrt(std::max(plane2, 1e-4f));
    // Law of cosines in the triangle of toe tip, ankle and hip, with `reach` from ankle to hip.
    // What lies across the foot's plane is taken off, since pitching cannot change it. If the hip
    // is too far for such a triangle, the clamp makes the angle 0 and the foot points straight at
    // it.
    const float cosine = (plane2 + across2 + Foot2 - reach * reach) / (2 * foot * plane);
    const float flat = std::atan2(-ToeTip.z, -ToeTip.y);
    const float angle = std::atan2(up, back) - std::acos(std::clamp(cosine, -1.0f, 1.0f));
    target.pitch = std::clamp(angle - flat, 0.0f, 1.2f);
    target.ankle =
        tip + Raise(toes * (-foot * std::cos(flat + target.pitch)), foot * std::sin(flat + target.pitch));
}

}   // namespace

void FeetTargets(const Stride& stride, const Motion& motion, const Posture& posture,
                 FootTarget (&targets)[2]) {
    // A little less than the whole leg, so that the knee keeps a bend: 0.81 m for a man of
    // RestHeight.
    const float reach = 0.975f * LegLength * motion.height / RestHeight;
    for (int leg = 0; leg < 2; ++leg) {
        const Foot& foot = stride.feet[leg];
        targets[leg] = {foot.ankle, foot.yaw, foot.pitch, 1 - foot.hang};
        // A foot about to land meets the ground with its toes if the leg is short, as it will stand then.
        float stands = foot.planted ? 1 : Smooth((foot.air - 0.6f) / 0.3f) * (1 - foot.hang);
        if (stands <= 0) continue;
        const Vec3 hip = HipJoint(posture, motion.root, motion.facing, motion.height, leg);
        // Grows from 0 with the hip 4.5 cm behind the ankle to 1 at 10.5 cm ahead of it, so the
        // heel comes up gradually as the body passes over the foot.
        stands *=
            Smooth(Dot((hip - foot.ankle).Flat(), Ahead(foot.yaw)) / 0.15f + 0.3f);   // not a foot in front
        if (stands <= 0) continue;
        const Vec3 way = hip - foot.ankle;
        if (Dot(way, way) <= reach * reach) continue;
        FootTarget raised = targets[leg];
        RaiseHeel(raised, hip, reach);
        targets[leg].ankle = Mix(targets[leg].ankle, raised.ankle, stands);
        targets[leg].pitch = Mix(targets[leg].pitch, raised.pitch, stands);
    }
}

}   // namespace football
