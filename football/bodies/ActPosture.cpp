/*
 * Works out the posture and the foot targets that a man shows in a given frame, from his gait, his
 * act and the motion he has just left. ActPosture lays the clip over the gait and ActFeet brings
 * the acting foot to the ball; ShownPosture and ShownFeet add what is still carried from before.
 * Feet are found for a finished posture, so the posture comes first. The player is read and not
 * changed, which lets the plans ask for the pose of a frame still to come. MissOf measures in a
 * solved pose how far the contact is off.
 */
#include "football/bodies/ActKinds.h"
#include "football/bodies/Acts.h"

// What a man looks like in the middle of an action.

namespace football {
namespace {

/// Share of the motion before that still shows.
float StillCarried(const Body& body, int frame) {
    const int since = frame - body.carriedFrom;
    // With carriedFor at 16 the fraction is 1/17 in the frame of the bridge and 1 sixteen frames
    // later, when nothing is left. The 1 added below also keeps a length of 0 from dividing by
    // zero.
    return since < 0 ? 0 : 1 - Smooth((since + 1.0f) / static_cast<float>(body.carriedFor + 1));
}

// Works on a copy, over the flat numbers `from` up to but not including `to`. The ranges that
// callers pass depend on the order of the fields in Posture: 6 to 8 chest, 9 to 11 head, 12 to 19
// arms.
Posture Blend(Posture under, const Posture& over, float share, int from, int to) {
    for (int i = from; i < to; ++i) under.begin()[i] += (over.begin()[i] - under.begin()[i]) * share;
    return under;
}

/// The head looks where he looks, however the trunk is bent.
void HoldHead(Posture& posture, const Stride& stride) {
    // Takes the turn of the trunk off again: hips at 0.5 and chest at 0.3 with the look straight
    // ahead give -0.8. It reads hips and chest as they are now, so it has to come after they are
    // blended.
    posture.headYaw = std::clamp(stride.lookYaw - posture.hipsYaw - posture.chestYaw, -1.2f, 1.2f);
    posture.headPitch =
        std::clamp(stride.lookPitch - 0.85f * (posture.hipsPitch + posture.chestPitch), -0.9f, 0.7f);
    posture.headRoll = -0.4f * (posture.hipsRoll + posture.chestRoll);
}

/// The ankle in the frame of the contact, for a foot that lies like this.
Vec3 AnkleAtBall(Vec3 ball, Vec2 aim, float yaw, float pitch) {
    // Puts the ball beside the line from ankle to toe tip, 8 cm along it and FootToBall away from
    // it, which is the distance at which MissOf finds no miss.
    const Quat foot = Rotation({0, 0, -yaw}) * Rotation({pitch, 0, 0});
    const Vec3 line = Unit(foot * ToeTip);
    const Vec3 sideways = Unit(Cross(line, Vec3{0, 0, 1})), above = Cross(sideways, line);
    Vec3 towards = Raise(aim, 0);
    // Without its part along the foot the direction is square to the line, so the distance stays
    // exact. If the aim runs along the foot nothing remains, and `sideways` steps in.
    towards = Unit(towards - line * Dot(line, towards), sideways);
    // Refers to `towards` and does not copy it, so that the second call below uses the direction
    // as corrected for the grass.
    const auto ankle = [&] { return ball - line * 0.08f - towards * FootToBall; };
    const Vec3 free = ankle();
    // How far the foot must come up for the ankle to be 8.5 cm and the toe tip 2.5 cm above the
    // ground.
    const float low = std::max({0.0f, 0.085f - free.z, 0.025f - (free + foot * ToeTip).z});
    if (low > 0) {   // the grass is in the way: the ball is met more from the side
        // `sideways` is level, so `above` alone gives height. To lift the ankle by 3 cm, `towards`
        // must lose 0.03 / 0.15 = 0.2 of its z; `flat` then makes the length 1 again, on the side
        // of the aim.
        const float up = std::clamp((towards.z - low / FootToBall) / std::max(above.z, 0.1f), -1.0f, 1.0f);
        const float flat = std::sqrt(1 - up * up);
        towards = sideways * (Dot(sideways.Flat(), aim) < 0 ? -flat : flat) + above * up;
    }
    return ankle();
}

/// The last centimetres of a header come from the hips.
void Nudge(Posture& posture, const Player& player, float at) {
    // The nudge is a vector in the world and is split into his own axes. It counts in full at the
    // contact and fades over 13 frames on either side.
    const Vec3 nudge = player.body.act.nudge * Smooth(1 - std::fabs(at) / 13);
    const Vec2 ahead = FacingDirection(player.facing);
    posture.forward += Dot(nudge.Flat(), ahead);
    posture.side += Dot(nudge.Flat(), LeftOf(ahead));
    posture.up += nudge.z;
}

/// Hands get down to a low ball with bent knees and a bowed back.
void Stoop(Posture& posture, const ActionProgress& act, float at) {
    // Nothing for a ball at 1 m or higher, everything at 0.1 m. At 0.55 m it is half: 12 cm down,
    // hips bowed by 21 degrees, chest by 13. He goes down within 20 frames and takes 30 to come
    // up.
    const float low = Clamp01((1.0f - act.ball.z) / 0.9f) * Smooth(at < 0 ? 1 + at / 20 : 1 - at / 30);
    posture.up -= 0.24f * low;
    posture.forward -= 0.10f * low;
    posture.hipsPitch += Radians(42) * low;
    posture.chestPitch += Radians(26) * low;
}

/// A foot that hardly gets to the ball takes the hips along: he lunges.
void Lunge(Posture& posture, const Player& player, const Clip& clip, float height, float at) {
    const float share = Smooth(1 - std::fabs(at) / 13);
    if (share <= 0) return;
    const ActionProgress& act = player.body.act;
    const FootPosture touch = clip.At(0).feet[act.left ? 0 : 1];
    const float yaw = Radians(FacingAngle(act.aim)) - SideOf(act.left) * touch.yaw;
    const Vec3 ankle = AnkleAtBall(act.ball, act.aim, yaw, touch.pitch);
    const float scale = height / RestHeight, leg = 0.79f * scale;
    const Vec2 way = ankle.Flat() - act.root;
    // The hips first go up to 14 cm sideways towards a foot more than 20 cm away; what is still
    // missing is gained by sinking.
    const float far = Length(way), shift = std::clamp(far - 0.2f, 0.0f, 0.14f);
    // The limit of 0.7 of the leg keeps the root below well above zero. At rest height, with the
    // ankle 0.70 m away and 0.09 m high: shift 0.14, across 0.48, hips at 0.09 + 0.63 = 0.72, so
    // from 0.92 he sinks by 0.20 m.
    const float across = std::min(std::max(far - shift - 0.08f, 0.0f), 0.7f * leg);
    const float hip = ankle.z + std::sqrt(leg * leg - across * across), now = (0.92f + posture.up) * scale;
    const Vec2 ahead = FacingDirection(player.facing), over = Unit(way) * (shift * share);
    posture.up -= std::clamp(now - hip, 0.0f, 0.4f) * share;
    posture.forward += Dot(over, ahead);
    posture.side += Dot(over, LeftOf(ahead));
}

/// A sliding or flying man's foot: the clip brings it near, the last bit is for the ball.
void MeetWithLeg(const Player& player, const Clip& clip, float at, FootTarget& foot) {
    const ActionProgress& act = player.body.act;
    const float share = Smooth(1 - std::fabs(at) / 12), side = SideOf(act.left);
    if (share <= 0) return;
    const FootPosture touch = clip.At(0).feet[act.left ? 0 : 1];
    const float yaw = Radians(FacingAngle(act.aim)) - side * touch.yaw;
    // This branch leaves yaw, pitch and grip as they came and moves the ankle alone.
    if (act.action == Action::BicycleKick) {   // upside down, with the instep: the foot keeps to its shin
        const Vec3 ankle = act.ball - Raise(act.aim * FootToBall, 0.06f);
        foot.ankle = Mix(foot.ankle, ankle + Raise(player.position.Flat() - act.root, 0), share);
        return;
    }
    const Vec3 contact = AnkleAtBall(act.ball, act.aim, yaw, touch.pitch);
    // The target is shifted by as much as the root is still away from act.root, so that foot and
    // ball meet when he gets there.
    foot.ankle = Mix(foot.ankle, contact + Raise(player.position.Flat() - act.root, 0), share);
    foot.yaw += WrapAngle(yaw - foot.yaw) * share;
    foot.pitch = Mix(foot.pitch, touch.pitch, share);
    foot.grip = Mix(foot.grip, 1, share);
}

/// The legs without what is left of the motion before.
void ActFeet(const Player& player, const Posture& posture, float height, int frame, FootTarget (&feet)[2]) {
    const Body& body = player.body;
    // Both feet get their place from the gait first; what follows bends the acting one away from
    // it, and the other keeps it.
    FeetTargets(body.stride, MotionOf(player, height), posture, feet);
    const ActionProgress& act = body.act;
    const Clip* clip = ClipOf(act);
    if (KindOf(act.action).part != Part::Foot || !clip) return;
    const float at = static_cast<float>(frame - act.contact);
    if (clip->kind == Clip::Whole) return MeetWithLeg(player, *clip, at, feet[act.left ? 0 : 1]);
    // Comes in over the first 10 frames of the clip and goes out over the last 14, so that the
    // gait has the leg again when the clip ends.
    const float share = Smooth((at - clip->first + 1) / 10) * Smooth((clip->last - at) / 14);
    if (share <= 0) return;

    const int leg = act.left ? 0 : 1;
    const float side = SideOf(act.left), aimed = Radians(FacingAngle(act.aim));
    const FootPosture now = clip->At(at).feet[leg], touch = clip->At(0).feet[leg];
    // Found anew in each frame, because the aim may still turn and the foot has to turn with it.
    const Vec3 contact = AnkleAtBall(act.ball, act.aim, aimed - side * touch.yaw, touch.pitch);
    // The path is fixed to the root, so that the leg swings with him and is at the ball when he is.
    const Vec3 path = Raise(act.aim * now.forward + LeftOf(act.aim) * (side * now.side), now.up);
    Vec3 ankle = contact + path + Raise(player.position.Flat() - act.root, 0);
    ankle.z = std::max(ankle.z, 0.09f);

    FootTarget& foot = feet[leg];
    foot.ankle = Mix(foot.ankle, ankle, share);
    foot.yaw += WrapAngle(aimed - side * now.yaw - foot.yaw) * share;
    foot.pitch = Mix(foot.pitch, now.pitch, share);
    foot.grip = Mix(foot.grip, Smooth(1 - std::fabs(at) / 12), share);
}

}   // namespace

// Starts from the gait, which stands alone until the clip begins. A whole clip then replaces it,
// while other clips are laid over it by a share that comes and goes. SkullAtContact calls this for
// the frame of the contact long before it is reached, so it must depend on `frame` and the player
// alone.
Posture ActPosture(const Player& player, float height, int frame) {
    const Body& body = player.body;
    const ActionProgress& act = body.act;
    Posture posture = GaitPosture(body.stride, MotionOf(player, height), frame);
    // Before the action, so that the arms of its clip go over the holding ones.
    if (body.holds > 0) {
        const Clip* hold = CurrentMotions().Get(body.hold);
        if (hold) posture = Blend(posture, hold->At(0), Smooth(body.holds), 12, 20);
    }
    const Clip* clip = ClipOf(act);
    const float at = static_cast<float>(frame - act.contact);
    if (act.action == Action::None || !clip || at < clip->first) {
        HoldHead(posture, body.stride);
        return posture;
    }
    // A risesAt of 0 means that no getting up is planned. From there on time counts from risesAt
    // and not from the contact.
    const bool rises = act.risesAt > 0 && frame >= act.risesAt;
    if (rises) clip = CurrentMotions().Get(act.rise);
    if (!clip) return posture;
    const float time = rises ? static_cast<float>(frame - act.risesAt) : at;
    const Posture shown = clip->At(time);
    if (clip->kind == Clip::Whole) {
        Posture whole = shown;
        whole.side = whole.forward = 0;   // the root itself goes that way: `MoveOnGround`
        // PlanHeader plans no flight for a diving header, so the height it found is added to the
        // posture here; it may be negative for a low ball.
        if (act.action == Action::DivingHeader && !rises) {
            whole.up += act.jump * Smooth(1 - std::fabs(at) / 22);
            Nudge(whole, player, at);
        }
        if (act.action == Action::Dive && !rises) {
            // the long axis of the body points to the ball, then he comes down on his side
            const float gone = Smooth((frame - act.start + 1.0f) / std::max(1, act.contact - act.start));
            // From the contact to the landing the roll goes over from act.tilt to LyingTilt. The
            // least of 8 frames keeps him from snapping over when he lands at once.
            const float down =
                Smooth((frame - act.contact) / std::max(8.0f, 1.0f * (act.landing - act.contact)));
            whole.hipsRoll = SideOf(act.left) * Mix(gone * act.tilt, LyingTilt, down);
        }
        return whole;
    }
    const float share = Smooth((time - clip->first + 1) / 9) * Smooth((clip->last - time) / 12);
    // Hips are added to the gait, so that the sway of the run goes on below the action. Chest and
    // arms are replaced, or they would swing twice.
    posture.side += shown.side * share;
    posture.forward += shown.forward * share;
    posture.up += shown.up * share;
    posture.hipsYaw += shown.hipsYaw * share;
    posture.hipsPitch += shown.hipsPitch * share;
    posture.hipsRoll += shown.hipsRoll * share;
    posture = Blend(posture, shown, share, 6, 9);     // chest
    posture = Blend(posture, shown, share, 12, 20);   // arms
    HoldHead(posture, body.stride);
    // After HoldHead, which would overwrite what the clip does with the head.
    for (int i = 9; i < 12; ++i) posture.begin()[i] += shown.begin()[i] * share;
    if (act.action == Action::Header) Nudge(posture, player, at);
    if (act.action == Action::Catch || act.action == Action::Parry) Stoop(posture, act, at);
    if (clip->kind == Clip::Foot) Lunge(posture, player, *clip, height, at);
    return posture;
}

// The carried numbers are the old posture minus the new one, so that a new motion starts close to
// what was last seen and then comes into its own.
Posture ShownPosture(const Player& player, float height, int frame) {
    Posture posture = ActPosture(player, height, frame);
    const Body& body = player.body;
    const float left = StillCarried(body, frame);
    if (left <= 0) return posture;
    for (int i = 0; i < Posture::Numbers; ++i) posture.begin()[i] += body.carried.begin()[i] * left;
    return posture;
}

// The posture has to be the one of the same frame. Sums are limited afterwards, because a
// remainder could press the ankle into the ground or take the grip out of 0 to 1.
void ShownFeet(const Player& player, const Posture& posture, float height, int frame, FootTarget (&feet)[2]) {
    ActFeet(player, posture, height, frame, feet);
    const float left = StillCarried(player.body, frame);
    if (left <= 0) return;
    for (int leg = 0; leg < 2; ++leg) {
        const FootTarget& rest = player.body.carriedFeet[leg];
        FootTarget& foot = feet[leg];
        foot.ankle += rest.ankle * left;
        foot.ankle.z = std::max(foot.ankle.z, 0.06f);
        foot.yaw += rest.yaw * left;
        foot.pitch += rest.pitch * left;
        foot.grip = Clamp01(foot.grip + rest.grip * left);
    }
}

// Gap in metres between the acting part and the ball. For head and foot too near counts as well as
// too far: a ball 0.18 m from the line of the foot misses by 0.03. For the hands the nearer one
// counts, and anything within 0.19 m is a hit.
float MissOf(const Pose& pose, const Player& player, float height, Vec3 ball) {
    const ActionProgress& act = player.body.act;
    const Joints joints(pose, height);
    switch (KindOf(act.action).part) {
        case Part::None:
            return 0;
        case Part::Head:
            return std::fabs(Distance(joints.Skull(), ball) - SkullToBall);
        case Part::Hands: {
            const float left = Distance(joints.at[LeftHand], ball),
                        right = Distance(joints.at[RightHand], ball);
            return std::max(0.0f, std::min(left, right) - 0.19f);
        }
        case Part::Foot:
            break;
    }
    const Bone foot = act.left ? LeftFoot : RightFoot;
    const Vec3 ankle = joints.at[foot], line = joints.Toe(foot) - ankle;
    // The nearest point between ankle and toe; the clamp keeps it from lying beyond either end.
    const float share = Clamp01(Dot(ball - ankle, line) / Dot(line, line));
    return std::fabs(Distance(ankle + line * share, ball) - FootToBall);
}

}   // namespace football
