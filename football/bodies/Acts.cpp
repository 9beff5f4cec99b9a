/*
 * Turns what a man intends into an act and carries it through, from the run-up over the contact to
 * the moment he is back in his gait. FollowIntent decides whether to begin, keep, turn or end it;
 * MoveByAct then moves the root by run-up, jump, dive or slide, ForeseeMeeting corrects where the
 * root will be at the contact, and MoveFeetByAct leads the feet while a whole clip plays. They
 * share player.body.act, whose frames are absolute. Whatever changes the motion abruptly does so
 * inside the life of a Bridge, which hides the jump from the eye.
 */
#include "football/bodies/Acts.h"

#include <utility>

#include "football/bodies/ActKinds.h"
#include "football/bodies/Steering.h"

namespace football {
namespace {

// Longest time for an old posture to fade; shorter if a contact comes sooner.
constexpr int BridgeLength = 16;   // frames

/// First and last frame of the clip, if there is none a plain guess.
int FirstFrame(const Clip* clip) {
    // Frames of a clip count from the contact, hence the minus.
    return clip ? clip->first : -15;
}
// Also used for the clip of rising, where the count starts at risesAt.
int LastFrame(const Clip* clip) {
    return clip ? clip->last : 15;
}

// The named clip serves the right side, and its mirror the left if it has one. Without a name the
// number stays -1.
int FindClip(const char* name, bool left) {
    const Motions& motions = CurrentMotions();
    const int number = name ? motions.Find(name) : -1;
    const Clip* clip = motions.Get(number);
    return clip && left && clip->mirror >= 0 ? clip->mirror : number;
}

/// Keeps what the eye has just seen and lets it fade into the new posture.
class Bridge {
public:
    // Must be made before anything about the player changes, since it records the posture and feet
    // of frameBefore as they were shown. `before` has to be declared ahead of `feet`, which are
    // found from it.
    Bridge(Player& player, float height, int frame, int frameBefore)
        : player(player),
          height(height),
          frame(frame),
          before(ShownPosture(player, height, frameBefore)),
          rise(player.position.z) {
        ShownFeet(player, before, height, frameBefore, feet);
    }
    // Does the work at the end of the scope: whatever the caller changed in between is compared
    // with what was recorded, and the difference is carried on.
    ~Bridge() {
        Body& body = player.body;
        // So far in the past that the old remainder counts as faded. Otherwise it would be part of
        // `after` and be lost from the difference.
        body.carriedFrom = -1000;
        const Posture after = ShownPosture(player, height, frame);
        FootTarget feetAfter[2];
        ShownFeet(player, after, height, frame, feetAfter);
        for (int leg = 0; leg < 2; ++leg) {
            const FootTarget &from = feet[leg], &to = feetAfter[leg];
            body.carriedFeet[leg] = {from.ankle - to.ankle, WrapAngle(from.yaw - to.yaw),
                                     from.pitch - to.pitch, from.grip - to.grip};
        }
        for (int i = 0; i < Posture::Numbers; ++i)
            body.carried.begin()[i] = before.begin()[i] - after.begin()[i];
        // A jump of the root would show as well, so it goes into the posture, in units of a man of
        // rest height. If the root was at -0.5 m and is now at 0, such a man starts with his hips
        // 0.5 m lower and comes up from there.
        body.carried.up += (rise - player.position.z) * RestHeight / height;
        body.carriedFrom = frame;
        // whatever is left must not keep him from the ball
        const int left = body.act.contact - frame;
        const bool meetsBall = TouchesBall(body.act.action) && left >= 0;
        // With 6 frames left it is 5, and nothing is carried any more one frame before the
        // contact. With 40 left it is the full 16.
        body.carriedFor = meetsBall ? std::clamp(left - 1, 1, BridgeLength) : BridgeLength;
    }

private:
    // A reference: the bridge sees the changed player at its end and must not outlive him.
    Player& player;
    float height;
    int frame;
    Posture before;
    FootTarget feet[2];
    float rise;
};

void NameMotion(State& state, int man, int clip) {
    Body& body = state.players[man].body;
    body.clip = static_cast<int16_t>(clip);
    body.clipFrame = state.frame;
    state.Tell({Event::Clip, static_cast<int8_t>(man), static_cast<int16_t>(clip)});
}

/// No foot gets to a ball at the height of the shoulders: he plays it with his head.
Action ActionFor(const Intent& intent) {
    // A volley at 1.4 m becomes a header, a bicycle kick at that height stays, because it belongs
    // to the actions that fall. The result depends on the intent alone, so FollowIntent can
    // compare it with the running act.
    const bool byFoot = KindOf(intent.action).part == Part::Foot && !KindOf(intent.action).falls;
    return byFoot && intent.contact.z > 1.25f ? Action::Header : intent.action;
}

/// With which foot, or to which side. A change of mind just before the contact keeps the foot.
bool ChooseSide(const Player& player, const ActionProgress& before, const ActionProgress& act) {
    if (act.action == Action::Dive) {   // his chest stays to where he looks, or else to the pitch
        // Towards the halfway line, at half the weight of the facing: it tips the balance but
        // cannot cancel where he looks.
        const Vec2 pitch{player.position.x > 0 ? -0.5f : 0.5f, 0};
        return Dot((act.ball - player.position).Flat(), LeftOf(FacingDirection(player.facing) + pitch)) > 0;
    }
    if (KindOf(act.action).part != Part::Foot) return false;
    if (act.runsUp) return ChooseRunUpFoot(player, act);
    // The same contact frame marks it as the same ball. Choosing again could swap the legs in the
    // middle of the swing.
    const bool changesMind = before.action != Action::None && before.contact == act.contact;
    return changesMind ? before.left : ChooseFoot(player, act.ball, (act.contact - act.start) * FrameTime);
}

/// How long it takes, and how he leaves the ground and comes back to it.
void PlanAct(Player& player, const Setup& setup, float height) {
    // Needs the new act in the player already, with its clip set, because PlanHeader asks for the
    // posture at the contact.
    ActionProgress& act = player.body.act;
    act.end = act.contact + LastFrame(ClipOf(act));
    if (KindOf(act.action).part == Part::Head) PlanHeader(player, height);
    if (act.action == Action::Catch || act.action == Action::Parry) PlanCatch(act, height);
    if (act.action == Action::WallJump || act.action == Action::Leap) PlanLeap(act);
    if (act.action == Action::Dive) {
        PlanDive(act, player, height, setup.ballRules);
        // A dive ends by its landing and not by its clip, since the flight depends on the ball.
        act.end = act.landing + 12;
    }
    if (act.action == Action::Fall) act.end = std::max(act.end, player.intent.upFrame);
    if (!KindOf(act.action).falls) return;
    // Taken before `end` grows by the clip of rising. With the contact at 100, a last frame of 30
    // and a rise of 50 he gets up at 130 and is done at 180.
    act.risesAt = act.end;
    act.end += LastFrame(CurrentMotions().Get(act.rise));
}

void Begin(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    const Intent& intent = player.intent;
    const float height = setup.players[man].height;
    // First of all, and alive until the function returns, so that it spans all the changes below.
    const Bridge bridge(player, height, state.frame, state.frame - 1);

    ActionProgress act;
    act.asked = intent.action;
    act.action = ActionFor(intent);
    act.start = state.frame;
    // A contact that is already past is moved to now, so that no plan gets a negative time.
    act.contact = std::max(intent.contactFrame, state.frame);
    act.ball = intent.contact;
    act.incoming = intent.incoming;
    act.inVain = act.action == Action::Dive && intent.inVain;
    act.aim = Unit(intent.aim.Flat(), FacingDirection(player.facing));
    // A first guess, straight on at his present speed; ForeseeMeeting refines it frame by frame.
    act.root = player.position.Flat() + player.velocity.Flat() * ((act.contact - act.start) * FrameTime);
    const Kind kind = KindOf(act.action);
    act.runsUp = intent.runsUp && kind.part == Part::Foot;
    // MoveByAct asks for fewer frames left than this, so 1 is added to have a run-up led from its
    // very first frame.
    act.steers = act.runsUp ? act.contact - act.start + 1 : kind.steers;
    // player.body.act is still the act before, which is needed to keep the foot.
    act.left = ChooseSide(player, player.body.act, act);
    act.clip = static_cast<int16_t>(FindClip(kind.clip, act.left));
    act.rise = static_cast<int16_t>(FindClip(kind.rise, act.left));

    // The height of the hips moves from the posture to the root, as PlanDive starts the flight
    // from there. It must be read while the old act is still in place.
    if (act.action == Action::Dive)   // from here on the root goes where the hips go
        player.position.z += ShownPosture(player, height, state.frame - 1).up * height / RestHeight;
    player.body.act = act;
    PlanAct(player, setup, height);
    NameMotion(state, man, act.clip);
}

void Finish(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    // Read now, because the act is cleared below.
    const bool fell = KindOf(player.body.act.action).falls;
    {
        // The inner scope makes the bridge end right after the changes, with the root back on the
        // ground and the gait in charge.
        const Bridge bridge(player, setup.players[man].height, state.frame, state.frame - 1);
        player.body.act = {};
        player.position.z = 0;
        player.velocity.z = 0;
        if (fell) WalkOn(player.body.stride);
        player.body.stride.hurry = 0;
        player.body.stride.next = player.body.stride.plants = -1;
    }
    player.onFeet = true;
    player.body.clip = -1;   // the gait names itself
}

/// The aim may still turn while he runs up: the whole motion turns with it, evenly.
void TurnAim(ActionProgress& act, const Intent& intent, int frame) {
    const Vec2 wanted = Unit(intent.aim.Flat(), act.aim);
    const float way = AngleOf(Cross(act.aim, wanted), Dot(act.aim, wanted));
    // Divides what is left by the frames left, this one included. 90 degrees with 10 frames to go
    // are 9 in each, and the frame of the contact does the rest completely.
    act.aim = Turn(act.aim, way / std::max(1, act.contact - frame + 1));
}

/// Slides to rest; and whoever gets up does not stand where he lay.
void MoveOnGround(Player& player, float deceleration, int frame) {
    SlowDown(player, deceleration);
    player.position += player.velocity * FrameTime;
    const ActionProgress& act = player.body.act;
    const Clip* rise = CurrentMotions().Get(act.rise);
    // Starts one frame after risesAt, because the way is the difference to the frame before.
    // ActPosture leaves forward and side out of whole clips, so this is where they show.
    if (!rise || act.risesAt <= 0 || frame <= act.risesAt) return;
    const float time = static_cast<float>(frame - act.risesAt);
    const Posture before = rise->At(time - 1), now = rise->At(time);
    const Vec2 ahead = FacingDirection(player.facing);
    player.position +=
        Raise(ahead * (now.forward - before.forward) + LeftOf(ahead) * (now.side - before.side), 0);
}

void Reel(Player& player) {
    SlowDown(player, 5, 1.2f);
    player.position += player.velocity * FrameTime;
}

/// His last step before a jump ends as he leaves the ground.
void StepToJump(Player& player, int frame) {
    Stride& stride = player.body.stride;
    const int left = player.body.act.leaves - frame;
    // The 1 added gives a time above zero even in the frame of the take-off, and TakeOffRhythm
    // divides by it. Once `leaves` is past nothing is set.
    if (left >= 0 && stride.phase >= 0)
        stride.hurry = TakeOffRhythm(stride, Length(player.velocity.Flat()), (left + 1) * FrameTime);
}

/// Nobody steers in the air.
void MoveInJump(Player& player, int frame) {
    const ActionProgress& act = player.body.act;
    const float t = (frame - act.contact) * FrameTime;
    player.position += Raise(player.velocity.Flat() * FrameTime, 0);
    // Time counts from the contact, where the height is exactly act.jump. With a jump of 0.38 and
    // climbs of 0 he is at 0.33 a tenth of a second before and after. The landing falls on a whole
    // frame, so the height is set to 0 there.
    player.position.z =
        frame == act.landing ? 0 : std::max(0.0f, act.jump + (act.climbs - Gravity / 2 * t) * t);
}

/// To where he can play the ball, in the rhythm that has his kicking foot in the air then.
void RunUp(Player& player, float seconds) {
    ActionProgress& act = player.body.act;
    // The step of this frame still counts, so there is time left even at the contact itself.
    const float arrives = seconds + FrameTime;
    if (KindOf(act.action).part != Part::Head)   // headers have planned it with the jump
        act.meet = MeetingPlace(act, player.position.Flat() + player.velocity.Flat() * arrives);
    MeetPlace(player, act.meet, arrives);
    // Until 0.3 s before the contact he looks where he runs, then he turns to how he must stand to
    // play.
    const bool approaches = act.runsUp && seconds > 0.3f;
    TurnTo(player, FacingAngle(approaches ? act.meet - player.position.Flat() : FacingAtContact(act)));
    player.position += Raise(player.velocity.Flat() * FrameTime, 0);
    Stride& stride = player.body.stride;
    stride.next = static_cast<int8_t>(act.runsUp ? FirstFootOfRunUp(act) : act.left ? 0 : 1);
    // From standing his real speed would give far too slow a rhythm, and FirstFootOfRunUp counts
    // the steps at this speed too.
    const float speed = act.runsUp ? RunUpSpeed : Length(player.velocity.Flat());
    if (KindOf(act.action).part == Part::Foot && seconds > 0 && stride.phase >= 0)
        stride.hurry = KickingRhythm(stride, speed, act.left, seconds);
    if (!act.runsUp || stride.hurry <= 0) return;
    // the last step puts the standing foot beside the ball
    const int standing = act.left ? 1 : 0;
    // `seconds * hurry` is the number of strides left. At 1.8 strides a second the standing foot
    // is given its place from about 0.6 s before the contact, and that is set while this foot is
    // on the ground.
    if (stride.feet[standing].planted)
        stride.plants = static_cast<int8_t>(seconds * stride.hurry < 1.1f ? standing : -1);
    // 22 cm short of the ball and 26 cm to the side away from the kicking foot: to the right for a
    // left-footed kick.
    stride.foothold = act.ball.Flat() - act.aim * 0.22f - LeftOf(act.aim) * (SideOf(act.left) * 0.26f);
}

/// Until his hands are at the ball he turns his side to it, so that the body is stretched towards it.
void TurnInDive(Player& player, int frame) {
    const ActionProgress& act = player.body.act;
    const Vec2 way = (act.ball - act.from).Flat();
    // A ball almost above him gives no direction to turn to.
    if (frame > act.contact || Length(way) < 0.3f) return;
    // Diving to the left he faces to the right of the way, which puts his left side towards the
    // ball.
    const float wanted = FacingAngle(LeftOf(way) * -SideOf(act.left));
    player.facing += WrapDegrees(wanted - player.facing) / static_cast<float>(act.contact - frame + 1);
    player.facing = WrapDegrees(player.facing);
}

void MoveInDive(Player& player, int frame) {
    ActionProgress& act = player.body.act;
    TurnInDive(player, frame);
    const float t = (frame - act.start) * FrameTime;
    const float since = std::max(0.0f, (frame - act.contact) * FrameTime);   // the contact
    // From the contact on his speed sinks to the share act.slows, most of it within the first 0.08
    // s or so. This is the way lost by that; with a share of 1 it is zero.
    const float braked = (1 - act.slows) * (since - 0.08f * (1 - std::exp(-since / 0.08f)));
    // Seconds at full speed that would cover the same way. A push of 0.18 s counts 0.09 at its
    // end, and from there each second counts whole, so the two halves join without a jump.
    const float gone = t < act.pushTime ? t * t / (2 * act.pushTime) : t - act.pushTime / 2 - braked;
    const float flight = std::max(0.0f, t - act.pushTime);
    const Vec2 before = player.position.Flat();
    if (frame <= act.landing) {
        player.position =
            act.from + Raise(act.push.Flat() * gone, act.push.z * gone - Gravity / 2 * flight * flight);
        // The path is that of the hips, and the root lies HipHeight lower, so it is below the
        // ground when he lies.
        player.position.z = std::max(player.position.z, LyingHips) - HipHeight;
        // Taken from the way really covered, so that MoveOnGround carries on with this speed after
        // the landing.
        player.velocity = Raise((player.position.Flat() - before) / FrameTime, 0);
        return;
    }
    MoveOnGround(player, 9, frame);
}

/// A foot on the ground stays where it is until the motion takes it well away; in the air it comes to its
/// place softly.
void LeadFoot(Foot& foot, Vec3 target, bool onGround, int since) {
    // Lets go beyond 15 cm and takes hold again within 3 cm, so that a foot does not flicker
    // between the two. The offset at that moment goes into `from`, and nothing jumps.
    if (foot.planted && (!onGround || Distance(foot.ankle.Flat(), target.Flat()) > 0.15f)) {
        foot.planted = false;
        foot.from = foot.ankle - target;
    } else if (!foot.planted && onGround && Length(foot.from) < 0.03f) {
        foot.planted = true;
        foot.from = {};
    }
    if (foot.planted) {
        foot.ankle.z = 0.09f;
        return;
    }
    // 2 percent of the offset goes in the first frame, rising to 14 percent from the seventh on.
    foot.from *= 1 - 0.14f * Clamp01(static_cast<float>(since + 1) / 7);
    foot.ankle = target + foot.from;
}

}   // namespace

bool TouchesBall(Action action) {
    return KindOf(action).part != Part::None;
}

Motion MotionOf(const Player& player, float height) {
    return Motion(player.position, player.body.stride.velocity, Radians(player.facing), player.body.turnRate,
                  height);
}

void FollowIntent(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Intent& intent = player.intent;
    ActionProgress& act = player.body.act;
    const Clip* clip = ClipOf(act);
    // Before the first frame of a whole clip the gait is shown, and from here on the clip alone.
    if (clip && clip->kind == Clip::Whole && state.frame == act.contact + clip->first) {
        // From the run into the clip: nothing changes but the frame.
        const Bridge bridge(player, setup.players[man].height, state.frame, state.frame - 1);
    }
    if (act.risesAt > 0 && act.risesAt == state.frame) {   // the clip of getting up has the ground at 0
        const Bridge bridge(player, setup.players[man].height, state.frame, state.frame - 1);
        // Inside the scope of the bridge, which takes the jump in height into the posture.
        player.position.z = 0;
    }
    const bool pending = act.action != Action::None && state.frame <= act.contact;
    if (act.action != Action::None && state.frame > act.end) {
        // The wish is fulfilled and is taken back, or the same act would begin again below. A wish
        // with a later contact stays and can begin in this very frame.
        if (intent.action == act.asked && intent.contactFrame <= state.frame) intent.action = Action::None;
        Finish(state, setup, man);
    }
    if (intent.action == Action::None) {
        // If the wish is withdrawn before the contact he breaks off. Past it, or once committed to
        // a fall, the clip plays to its end.
        if (pending && KindOf(act.action).part != Part::None && !KindOf(act.action).falls)
            Finish(state, setup, man);
        return;
    }
    const bool same =
        act.contact == intent.contactFrame && act.action == ActionFor(intent);   // another wish, same motion
    // Also covers a wish that is still there after its contact: the act it asked for is running
    // out and must not start anew.
    const bool known = same || (act.asked == intent.action && intent.contactFrame < state.frame);
    if (known) {
        if (pending) TurnAim(act, intent, state.frame);
        return;
    }
    if (!player.onFeet) return;   // first he has to get up
    Begin(state, setup, man);
}

// False leaves the moving of the root to the caller; the rhythm may have been set all the same. A
// flight goes before the run-up, because in the air he cannot be led even if the contact is still
// ahead.
bool MoveByAct(State& state, int man) {
    Player& player = state.players[man];
    ActionProgress& act = player.body.act;
    if (act.action == Action::None) return false;
    const Kind kind = KindOf(act.action);
    const int frame = state.frame, left = act.contact - frame;
    const bool down = kind.falls && frame >= act.contact + FirstFrame(ClipOf(act));
    // Stays false until Finish, and FollowIntent begins nothing new that long.
    if (kind.falls) player.onFeet = !down;

    if (act.action == Action::Dive) {
        MoveInDive(player, frame);
    } else if (act.landing > 0 && frame > act.leaves && frame <= act.landing) {
        MoveInJump(player, frame);
    } else if (kind.part != Part::None && left >= 0 && left < act.steers) {
        RunUp(player, left * FrameTime);
        StepToJump(player, frame);
    } else {
        // Takes back what RunUp set, so that the gait finds its own rhythm and footholds after the
        // contact.
        player.body.stride.hurry = 0;
        player.body.stride.plants = -1;
        StepToJump(player, frame);
        const bool reels = act.action == Action::Stumble && left > -45;
        if (!down && !reels) return false;
        if (down) MoveOnGround(player, 6, frame);
        if (reels) Reel(player);
    }
    return true;
}

void ForeseeMeeting(Player& player, float height, int frame) {
    ActionProgress& act = player.body.act;
    if (act.action == Action::None || frame > act.contact) return;
    const float t = (act.contact - frame) * FrameTime;
    const bool flies = act.landing > 0 && frame > act.leaves;
    Vec2 root = player.position.Flat() + player.velocity.Flat() * t;
    // The way of a push that fades evenly to nothing at the contact; a steady one would give t * t
    // / 2. In the air there is no push.
    if (!flies) root += player.body.stride.push * (t * t / 3);
    // He may run into somebody: the leg goes over to the new place evenly.
    const Vec2 change = root - act.root;
    // Spreads the change over the frames left but one: 0.60 m with 11 frames to go is 0.06 in
    // each. Less than 4 cm is done at once.
    const float even = Length(change) / static_cast<float>(std::max(act.contact - frame - 1, 1));
    act.root += Limit(change, std::max(even, 0.04f));
    if (KindOf(act.action).part != Part::Head || t > 0.14f) return;
    // Cleared before the skull is measured, because ActPosture would add the old nudge and the
    // miss would look smaller than it is.
    const Vec3 before = std::exchange(act.nudge, {});
    // In a flight the root carries the jump, so it is added here; in a diving header the posture
    // already holds it.
    const Vec3 skull = SkullAtContact(player, height, player.facing + Degrees(player.body.turnRate * t / 2)) +
                       Raise(act.root, act.landing > 0 ? act.jump : 0);
    const Vec3 missing = SkullPlace(act) - skull;
    const float most = act.landing > 0 ? 0.3f : 0.4f;   // on his feet he can bow
    const Vec3 wanted = Limit(missing, most) - before;
    // the first time nothing shows of it yet; later the hips must not jump
    const float quickest = t > 0.13f ? 1 : 0.05f;
    act.nudge = before + Limit(wanted, quickest);
}

// Leads both feet by the clip while a whole one plays, getting up included. False means that the
// gait still has them.
bool MoveFeetByAct(Player& player, float height, int frame) {
    const ActionProgress& act = player.body.act;
    const Clip* clip = ClipOf(act);
    if (!clip || clip->kind != Clip::Whole || frame < act.contact + clip->first) return false;
    const float scale = height / RestHeight, facing = Radians(player.facing);
    const Posture posture = ShownPosture(player, height, frame);
    const Vec2 ahead = FacingDirection(player.facing), left = LeftOf(ahead);
    const Vec3 hips = player.position +
                      Raise(left * posture.side + ahead * posture.forward, HipHeight + posture.up) * scale;
    const Quat trunk = HipsTurned(posture, facing);
    const bool flies = act.action == Action::Dive && frame < act.risesAt;   // legs turn with the body then
    // In the flight of a dive the legs are stretched along the tilted trunk; otherwise the clip
    // gives the feet in upright axes, turned by the facing alone.
    const Quat turned = flies ? trunk : Rotation({0, 0, -facing});
    const float upright = flies ? 0 : Smooth(((trunk * Vec3{0, 0, 1}).z - 0.3f) / 0.4f);
    // 0 in the first frame of the clip, or of the act if that began later than the clip should
    // have.
    const int since = frame - std::max(act.start, act.contact + clip->first);
    for (int leg = 0; leg < 2; ++leg) {
        Foot& foot = player.body.stride.feet[leg];
        const FootPosture& wanted = posture.feet[leg];
        const float side = SideOf(leg == 0);
        Vec3 target = hips + turned * (Vec3{side * wanted.side, -wanted.forward, wanted.up} * scale);
        target.z = std::max(target.z, 0.06f);
        // The distance from where the foot really is, for LeadFoot to wear down.
        if (since == 0) foot.from = foot.ankle - target;
        // A foot he dives off stays on its spot for up to 12 frames, as long as the leg can reach
        // it; it then keeps its angles too.
        const bool pushesOff =
            flies && foot.planted && frame < act.start + 12 && Distance(foot.ankle, hips) < 0.9f * scale;
        if (pushesOff) continue;
        LeadFoot(foot, target, target.z < 0.105f && !flies, since);
        foot.yaw = facing - side * wanted.yaw;
        foot.pitch = wanted.pitch;
        const float level = foot.planted ? 1 : Smooth((0.3f - target.z) / 0.2f);
        // Goes a fifth of the way in each frame towards 0 for a foot on the ground under an
        // upright man and 1 for one in the air or of a man who lies.
        foot.hang += (1 - level * upright - foot.hang) * 0.2f;
    }
    return true;
}

}   // namespace football
