/*
 * Moves one actor through his role frame by frame and solves his pose. Step takes the cues that
 * are due, steers and turns him, then lays the gestures begun so far over his gait, later over
 * earlier. The constructor sets him back by the run-up, during which Step leaves his velocity
 * alone. Greet and Touch bend the arms of the solved pose, so they must follow Step, and the other
 * man must be posed for the same frame. Cues are kept as pointers into the role, which must
 * outlive the actor.
 */
#include "tools/contentc/cutscenes/Actor.h"

#include <utility>

#include "tools/contentc/cutscenes/Spots.h"

namespace content::cutscene {

using namespace football;

namespace {

constexpr float acceleration = 7, braking = 5, slideBraking = 4.5f;   // m/s²
constexpr float fastestTurn = 5;                                      // radians a second
constexpr float gestureBlend = 0.28f, kickBlend = 0.1f;               // seconds

bool IsWhole(const Cue* gesture) {
    return gesture && !gesture->clips.empty() && gesture->clips[0].kind == Clip::Whole;
}

bool IsKick(const Cue* gesture) {
    return gesture && !gesture->clips.empty() && gesture->clips[0].kind == Clip::Foot;
}

/// A clip whose ends are equal loops.
Posture ClipAt(const Clip& clip, float seconds) {
    const float length = float(clip.last - clip.first), frame = seconds / FrameTime;
    const Posture first = clip.At(float(clip.first)), last = clip.At(float(clip.last + Clip::Step));
    const bool loops = length > 0 && std::equal(first.begin(), first.end(), last.begin());
    // With a length of 30, frame 70 becomes 70 - 30 * 2 = 10. Floor also brings the negative
    // frames of the run-up into the clip: -5 becomes 25. A clip that does not loop passes its
    // frame on as it is.
    return clip.At(float(clip.first) + (loops ? frame - length * std::floor(frame / length) : frame));
}

/// The trunk's numbers add to the gait; an arm that the clip leaves out goes on swinging.
void LayOver(Posture& posture, const Posture& clip) {
    // Walks the posture as one run of floats, so the trunk's numbers must stay in front of
    // arms[0].
    for (float* number = posture.begin(); number != &posture.arms[0].forward; ++number)
        *number += clip.begin()[number - posture.begin()];
    for (int side = 0; side < 2; ++side) {
        const ArmPosture& arm = clip.arms[side];
        if (arm.forward != 0 || arm.out != 0 || arm.bend != 0) posture.arms[side] = arm;
    }
}

}   // namespace

Actor::Actor(const Role& role) : role(role), position(role.mark) {
    stride.habit = role.habit;
    TakeCues(0);
    if (move) {   // so that he passes his mark at time 0
        velocity = Unit(move->marks[0] - position) * move->speed;
        // Closer than his braking distance he must come in slower. At 4 m/s that distance is 16 /
        // 10 = 1.6 m; from 0.9 m he starts with sqrt(2 * 5 * 0.9) = 3 m/s.
        if (Distance(move->marks[0], position) < move->speed * move->speed / (2 * braking))
            velocity = Limit(velocity, std::sqrt(2 * braking * Distance(move->marks[0], position)));
        position -= velocity * runUp;
        facing = Radians(FacingAngle(velocity));
    }
    pose.place = Raise(position, role.floor);
}

void Actor::TakeCues(float time) {
    // Cues must be sorted by time, since the loop stops at the first that is not due. nextCue does
    // not go back, so each is taken once.
    for (; nextCue < role.cues.size() && role.cues[nextCue].time <= time; ++nextCue) {
        const Cue& cue = role.cues[nextCue];
        switch (cue.kind) {
            case Cue::Kind::Move:
                move = &cue;
                nextMark = 0;
                turn = {};
                break;
            case Cue::Kind::Turn:
                turn = cue.aim;
                break;
            case Cue::Kind::Look:
                look = cue.aim;
                break;
            case Cue::Kind::Gesture:
                gestures.push_back(&cue);
                break;
            case Cue::Kind::Face:
                smile = cue.smile;
                break;
            case Cue::Kind::Touch:
                touches[cue.arm].push_back(&cue);
                break;
            case Cue::Kind::Hold:
                break;   // the prop follows him
        }
    }
}

void Actor::Steer() {
    // While the latest gesture takes the whole body, a move that begins is dropped too, and he
    // slides to a stop at slideBraking.
    const bool isDown = !gestures.empty() && IsWhole(gestures.back());
    if (isDown) move = nullptr;
    Vec2 wanted;
    if (move) {
        const bool isLast = nextMark + 1 == move->marks.size();
        const Vec2 way = move->marks[nextMark] - position;
        // On the way to the last mark the lowest limit holds. At 5 m/s braking begins 25 / 10 =
        // 2.5 m away; below about 0.28 m the linear limit takes over, so at 0.1 m he does 0.6 m/s
        // instead of 1.
        const float speed =
            isLast ? std::min({move->speed, std::sqrt(2 * braking * Length(way)), 6 * Length(way)})
                   : move->speed;
        wanted = Unit(way) * speed;
        // Other marks count as reached 0.3 s ahead, 1.5 m at 5 m/s, so he rounds the corner.
        if (!isLast && Length(way) < 0.3f * move->speed) ++nextMark;
        if (isLast && Length(way) < 0.03f) move = nullptr;
    }
    stride.push = Limit((wanted - velocity) / FrameTime, isDown ? slideBraking : acceleration);
    stride.acceleration += (stride.push - stride.acceleration) * 0.09f;
    velocity += stride.push * FrameTime;
}

std::optional<float> Actor::FacingTo(const Aim& aim, const Find& find) const {
    if (aim.angle) return Radians(-*aim.angle);
    if (aim.name.empty()) return {};
    return Radians(FacingAngle(find(aim.name).Flat() - position));
}

void Actor::Face(const Find& find, bool atOnce) {
    const float free = move && Length(velocity) > 0.7f ? Radians(FacingAngle(velocity)) : facing;
    const float missing = WrapAngle(FacingTo(turn, find).value_or(free) - facing);
    // The wanted rate reaches its limit at 5 / 9 = 0.56 radians missing, about 32 degrees, and
    // falls from there as he comes round.
    turnRate += (std::clamp(9 * missing, -fastestTurn, fastestTurn) - turnRate) * 0.25f;
    facing += atOnce ? missing : turnRate * FrameTime;
    if (atOnce) turnRate = 0;
}

void Actor::Look(const Find& find) {
    const float yaw = -WrapAngle(FacingTo(look, find).value_or(facing) - facing);
    float pitch = 0;
    if (!look.name.empty()) {
        // The pose is still the old one here, as Step solves the new one last. Upwards is
        // negative, so he looks up by 0.75 radians at most and down by 0.6.
        const Vec3 way = find(look.name) - Body().Skull();
        pitch = -std::atan2(way.z, Length(way.Flat()));
    }
    stride.lookYaw += (std::clamp(yaw, -1.15f, 1.15f) - stride.lookYaw) * 0.07f;
    stride.lookPitch += (std::clamp(pitch, -0.75f, 0.6f) - stride.lookPitch) * 0.1f;
}

Actor::Shown Actor::Show(const Cue* gesture, float time, const Motion& motion) const {
    Shown shown{GaitPosture(stride, motion, int(std::lround((time + runUp) / FrameTime))), {}};
    Posture& posture = shown.posture;
    if (gesture && !gesture->clips.empty()) {
        // What he does from the start is in full swing, each man at his own point of it.
        const float since =
            gesture->time > 0 ? time - gesture->time : time + (IsWhole(gesture) ? 0 : runUp + role.habit);
        for (const Clip& clip : gesture->clips) {
            if (clip.kind == Clip::Whole)
                posture = ClipAt(clip, since);
            else
                LayOver(posture, ClipAt(clip, since));
        }
        for (int side = 0; side < 2; ++side) {   // a held pose breathes
            // Phases differ by man and arm, so that they do not sway in step. The bend gains 0 to
            // 4 degrees and so does not drop below the clip's.
            posture.arms[side].out += Radians(1.5f) * std::sin(2.1f * time + 9 * role.habit + float(side));
            posture.arms[side].bend +=
                Radians(2) * (1 + std::sin(2.9f * time + 5 * role.habit + float(side)));
        }
    }
    if (IsWhole(gesture)) {
        const Vec3 hips = motion.root + Raise(motion.left * posture.side + motion.ahead * posture.forward,
                                              HipHeight + posture.up);
        for (int leg = 0; leg < 2; ++leg) {
            const FootPosture& foot = posture.feet[leg];
            const float side = leg == 0 ? 1 : -1;
            const Vec3 ankle =
                hips + Raise(motion.left * (side * foot.side) + motion.ahead * foot.forward, foot.up);
            const bool isFlat = foot.pitch < 0.1f && ankle.z < 0.14f;
            shown.feet[leg] = {ankle, facing - side * foot.yaw, foot.pitch, isFlat ? 1.f : 0.f};
        }
        return shown;
    }
    // Hips above their standing height take the feet along: he jumps.
    const float leap = std::max(0.f, posture.up - 0.03f);
    // FeetTargets gets the hips at standing height, and the feet are lifted afterwards. With up at
    // 0.23 the leap is 0.2: the ankles rise 0.25, more than the hips, so the knees bend, and the
    // pitch gains 0.5, the cap on 0.8.
    posture.up -= leap;
    FeetTargets(stride, motion, posture, shown.feet);
    posture.up += leap;
    if (IsKick(gesture)) {   // the ball lies just ahead of his right foot
        const FootPosture foot = ClipAt(gesture->clips[0], time - gesture->time).feet[1];
        const Vec2 from = motion.left * -(0.14f + foot.side) + motion.ahead * (0.16f + foot.forward);
        shown.feet[1] = {motion.root + Raise(from, 0.13f + foot.up), facing + foot.yaw, foot.pitch, 0};
    }
    for (FootTarget& foot : shown.feet) {
        foot.ankle.z += 1.25f * leap;
        foot.pitch += std::min(leap * 4, 0.5f);
    }
    return shown;
}

float Actor::Weight(size_t gesture, float time) const {
    const Cue* cue = gestures[gesture];
    // A gesture set for time 0 is fully on from the first frame, run-up included.
    return cue->time == 0 ? 1 : Smooth((time - cue->time) / (IsKick(cue) ? kickBlend : gestureBlend));
}

void Actor::Step(float time, const Find& find) {
    TakeCues(time);
    if (time >= 0) Steer();
    position += velocity * FrameTime;
    Face(find, !hasBegun);
    Look(find);
    const Motion motion(Raise(position, 0), velocity, facing, turnRate, RestHeight);
    // True on the first call only. The stride needs standing feet and a phase of its own before
    // StepFeet can go on from them.
    if (!std::exchange(hasBegun, true)) {
        StandStill(stride, motion);
        stride.phase = role.habit;
    }
    StepFeet(stride, motion);

    Shown shown = Show(nullptr, time, motion);
    for (size_t gesture = 0; gesture < gestures.size(); ++gesture) {
        const float share = Weight(gesture, time);
        const Shown next = Show(gestures[gesture], time, motion);
        // A somersault ends a whole turn round, and must not be wound back.
        shown.posture.hipsPitch =
            next.posture.hipsPitch + WrapAngle(shown.posture.hipsPitch - next.posture.hipsPitch);
        for (int number = 0; number < Posture::Numbers; ++number)
            shown.posture.begin()[number] =
                Mix(shown.posture.begin()[number], next.posture.begin()[number], share);
        for (int leg = 0; leg < 2; ++leg) {
            FootTarget& foot = shown.feet[leg];
            const FootTarget& to = next.feet[leg];
            foot = {Mix(foot.ankle, to.ankle, share), foot.yaw + WrapAngle(to.yaw - foot.yaw) * share,
                    Mix(foot.pitch, to.pitch, share), Mix(foot.grip, to.grip, share)};
        }
    }
    // Solved over a floor at height 0, which the foot heights in Show count from; the role's own
    // floor is added last.
    pose = SolvePose(shown.posture, motion.root, facing, RestHeight, shown.feet);
    pose.place.z += role.floor;
}

void Actor::Greet(float time, const Others& other) {
    for (size_t gesture = 0; gesture < gestures.size(); ++gesture) {
        const Cue& cue = *gestures[gesture];
        if (cue.aim.name.empty()) continue;
        const float share =
            Weight(gesture, time) * (gesture + 1 < gestures.size() ? 1 - Weight(gesture + 1, time) : 1);
        if (share <= 0) continue;
        const Vec2 own = Body().at[RightArm].Flat(), his = other(cue.aim.name).Body().at[RightArm].Flat();
        const bool shakes = cue.meetingHeight < 1.5f;
        // Each wrist stays on its own side of the midpoint, 7.5 cm for a handshake below 1.5 m and
        // 3 cm for a meeting higher up. Both men shake by the same clock, so their hands move
        // together.
        const Vec2 wrist = Mix(own, his, 0.5f) + Unit(own - his) * (shakes ? 0.075f : 0.03f);
        const float height = role.floor + cue.meetingHeight + (shakes ? 0.025f * std::sin(14 * time) : 0);
        ReachWithArm(pose, RestHeight, 1, Raise(wrist, height), share);
    }
}

void Actor::Touch(float time, const Others& other) {
    const auto begun = [time](const Cue& cue) {
        return cue.time == 0 ? 1 : Smooth((time - cue.time) / gestureBlend);
    };
    for (const int arm : {0, 1})
        for (auto cue = touches[arm].begin(); cue != touches[arm].end(); ++cue) {
            // A cue gives way as the next one comes in. One without a spot is skipped itself but
            // still weakens the cue before it, and so lets the hand go.
            const float share = begun(**cue) * (cue + 1 == touches[arm].end() ? 1 : 1 - begun(*cue[1]));
            if ((*cue)->spot.empty() || share <= 0) continue;
            // Read anew for each cue, since the reach before it may have changed the pose.
            const Joints own = Body();
            const Bone hand = arm == 0 ? LeftHand : RightHand;
            Vec3 palm = SpotOn(other((*cue)->aim.name).Body(), (*cue)->spot, arm, own.at[hand - 2]);
            if ((*cue)->rubs) palm += Raise(LeftOf(Ahead()) * (0.08f * std::sin(15 * time)), 0);
            // The target is meant for the palm but the reach is for the hand's joint, so it is
            // shifted by the present offset between the two.
            ReachWithArm(pose, RestHeight, arm, palm - PalmOf(own, hand) + own.at[hand], share);
        }
}

}   // namespace content::cutscene
