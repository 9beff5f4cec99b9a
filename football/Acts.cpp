/*
 * Turns what a player intends into a timed action and shows it over his gait. FollowIntent starts,
 * keeps or ends the action; Begin writes the plan into body.act, with all times reckoned from the
 * contact frame. MoveByAct then moves the root, ForeseeMeeting predicts where the root will be at
 * the contact, and ShownPosture, ShownFeet and MoveFeetByAct read the same plan to pose the trunk
 * and legs. At every switch of motion a Bridge stores the visible difference in the body, and this
 * fades out. PlaceHands, KeepAboveGround and MissOf work on the finished pose.
 */
#include "football/Acts.h"

#include "football/Steering.h"

namespace football {
namespace {

constexpr float Gravity = 9.81f;
// AnkleAtBall places the foot by this distance and MissOf measures against it, so both follow when
// it changes.
constexpr float FootToBall = 0.15f;   // from the line ankle - toe tip to the ball's centre
constexpr float SkullToBall = 0.20f;
// 1.37 rad is about 78 degrees from upright.
constexpr float LyingTilt = 1.37f;   // of the trunk then: he lies on his shoulder, not through it
constexpr float LyingHips = 0.17f;   // height of the hips of a man who lies on his side

enum class Part : uint8_t { None, Foot, Head, Hands };

/// How an action is done. Frames count from the contact.
struct Kind {
    const char* clip = nullptr;
    const char* rise = nullptr;   // how he gets up afterwards
    Part part = Part::None;
    int steers = 0;                // so long before the contact the root goes to the right place
    float ahead = 0, beside = 0;   // ball from the root at the contact, in m; beside towards the acting foot
    bool falls = false;   // he is not on his feet from the first frame of the clip until he has risen
};

// Fields left out of a row keep their defaults: a row with a clip alone has no acting part, no
// steering and no fall. An action not listed gets the empty Kind, as None does.
Kind KindOf(Action action) {
    switch (action) {
        case Action::None:
            return {};
        case Action::ShortPass:
            return {"short_pass", nullptr, Part::Foot, 40, 0.24f, 0.13f};
        case Action::LongPass:
            return {"long_pass", nullptr, Part::Foot, 40, 0.24f, 0.17f};
        case Action::Shot:
            return {"shot", nullptr, Part::Foot, 40, 0.24f, 0.17f};
        case Action::Chip:
            return {"chip", nullptr, Part::Foot, 40, 0.28f, 0.13f};
        case Action::Volley:
            return {"volley", nullptr, Part::Foot, 40, 0.40f, 0.22f};
        case Action::Control:
            return {"control", nullptr, Part::Foot, 40, 0.30f, 0.12f};
        case Action::Dribble:
            return {"dribble", nullptr, Part::Foot, 40, 0.32f, 0.10f};
        case Action::StandingTackle:
            return {"standing_tackle", nullptr, Part::Foot, 30, 0.55f, 0.10f};
        case Action::KeeperKick:
            return {"keeper_kick", nullptr, Part::Foot, 40, 0.45f, 0.12f};
        case Action::SlidingTackle:
            return {"sliding_tackle", "rise_seat", Part::Foot, 45, 1.0f, 0.1f, true};
        case Action::BicycleKick:
            return {"180_bicycle", "rise_back", Part::Foot, 45, -0.2f, 0.1f, true};
        case Action::Header:
            return {"header", nullptr, Part::Head, 40};
        case Action::DivingHeader:
            return {"000_headerdive", "rise_front", Part::Head, 45, 0, 0, true};
        case Action::ThrowIn:
            return {"throw_in", nullptr, Part::Hands, 0};
        case Action::Catch:
            return {"keeper_catch", nullptr, Part::Hands, 40, 0.38f};
        case Action::Parry:
            return {"keeper_parry", nullptr, Part::Hands, 40, 0.42f};
        case Action::KeeperThrow:
            return {"keeper_throw", nullptr, Part::Hands, 0};
        case Action::Dive:
            return {"keeper_dive", "keeper_rise", Part::Hands, 0, 0, 0, true};
        case Action::Stumble:
            return {"stumble"};
        case Action::Fall:
            return {"fall", "rise_front", Part::None, 0, 0, 0, true};
        case Action::WallJump:
            return {"wall_jump"};
        case Action::CheerRun:
            return {"cheer_run"};
        case Action::CheerStand:
            return {"cheer_stand"};
        case Action::CheerKnees:
            return {"cheer_knees", "rise_knees", Part::None, 0, 0, 0, true};
        case Action::Dejected:
            return {"dejected"};
    }
    return {};
}

const Clip* ClipOf(const ActionProgress& act) {
    return CurrentMotions().Get(act.clip);
}

/// First and last frame of the clip, if there is none a plain guess.
int FirstFrame(const Clip* clip) {
    // Without a clip an action still has a length, from 15 frames before the contact to 15 after
    // it, so that it also comes to an end.
    return clip ? clip->first : -15;
}
int LastFrame(const Clip* clip) {
    return clip ? clip->last : 15;
}

// Gives the clip's number, for the left side that of its mirrored twin if it has one. A null name
// gives -1, which Begin stores for actions without a clip for getting up.
int FindClip(const char* name, bool left) {
    const Motions& motions = CurrentMotions();
    const int number = name ? motions.Find(name) : -1;
    const Clip* clip = motions.Get(number);
    return clip && left && clip->mirror >= 0 ? clip->mirror : number;
}

Vec2 Ahead(float facing) {
    return {-std::sin(facing), -std::cos(facing)};
}
// A quarter turn to the left: facing 0 looks along -y, and his left is then +x.
Vec2 LeftOf(Vec2 ahead) {
    return {-ahead.y, ahead.x};
}
float SideOf(bool left) {
    return left ? 1.0f : -1.0f;
}

/// Phase of the left foot at which the kicking foot is half-way through the air.
float KickingPhase(bool left, float speed) {
    // The foot is in the air from the end of its ground share to 1. With a share of 0.6 the middle
    // of that is 0.8; the right foot runs half a stride apart, so the left foot's phase is 0.3
    // when the right one swings.
    const float middle = (1 + GroundShare(speed)) / 2;
    return left ? middle : middle - 0.5f;
}

/// The rhythm that brings a foot to the ball in time, and how much it bends the natural one.
struct Rhythm {
    float rate = 0;   // strides a second
    float bend = 0;
};

// Counts the strides until the kicking foot swings, adds whole strides to come near to what the
// natural rhythm would make, and spreads them over the time. With phase 0.5, goal 0.8, 1.5 strides
// a second and 0.8 s: way is 0.3, expected 1.2, one stride is added, so 1.3 strides give a rate of
// 1.625.
Rhythm RhythmFor(const Stride& stride, float speed, bool left, float seconds) {
    const float natural = StrideRate(speed), phase = std::max(stride.phase, 0.0f);
    float way = KickingPhase(left, speed) - phase;
    // Wraps into 0 to 1, so that a phase already passed means the next stride.
    way -= std::floor(way);
    const float expected = natural * seconds;
    way += std::max(0.0f, std::round(expected - way));
    // The rate stays within what legs can do. The bend below is taken from the unclamped way, and
    // as a logarithm, so that twice as fast counts like half as fast.
    const float rate = std::clamp(way / std::max(seconds, 0.03f), 0.55f * natural, 2.1f * natural);
    return {rate, std::fabs(std::log(std::max(way, 0.01f) / std::max(expected, 0.01f)))};
}

/// The foot that needs less bending; at rest the one nearer to the ball.
bool ChooseFoot(const Player& player, Vec3 ball, float seconds) {
    const Vec2 left = LeftOf(Ahead(Radians(player.facing)));
    const float beside = Dot((ball - player.position).Flat(), left);
    const float speed = Length(player.velocity.Flat());
    if (speed < 0.5f) return beside > 0.05f;
    const Stride& stride = player.body.stride;
    const float nearer = std::clamp(beside, -0.3f, 0.3f);
    return RhythmFor(stride, speed, true, seconds).bend - nearer <
           RhythmFor(stride, speed, false, seconds).bend;
}

Posture ActPosture(const Player& player, float height, int frame);

/// Keeps what the eye has just seen and lets it fade into the new posture.
class Bridge {
public:
    Bridge(Player& player, float height, int frame, int frameBefore)
        : player(player),
          height(height),
          frame(frame),
          before(ShownPosture(player, height, frameBefore)),
          rise(player.position.z) {
        ShownFeet(player, before, height, frameBefore, feet);
    }
    ~Bridge() {
        Body& body = player.body;
        // Puts the old fade far into the past, so that the posture after the change is taken
        // without it. Otherwise the old rest would be subtracted from the new one.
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
        // The height of the root is not part of a posture. If the root drops from 0.3 to 0
        // meanwhile, 0.3 is added here and the hips stay where they were seen.
        body.carried.up += rise - player.position.z;
        body.carriedFrom = frame;
    }

private:
    Player& player;
    float height;
    int frame;
    Posture before;
    FootTarget feet[2];
    float rise;
};

constexpr int BridgeLength = 16;   // frames

/// Share of the motion before that still shows.
float StillCarried(const Body& body, int frame) {
    // Zero for a frame before the bridge. The 1 added makes the fade begin on the very frame of
    // the switch, with 1/17 of the way, and end 16 frames later.
    const int since = frame - body.carriedFrom;
    return since < 0 ? 0 : 1 - Smooth((since + 1.0f) / (BridgeLength + 1));
}

// Stores the clip with its first frame and reports it as an event. The numbers are narrowed: man
// has to fit into 8 bits, clip into 16.
void NameMotion(State& state, int man, int clip) {
    Body& body = state.players[man].body;
    body.clip = static_cast<int16_t>(clip);
    body.clipFrame = state.frame;
    state.Tell({Event::Clip, static_cast<int8_t>(man), static_cast<int16_t>(clip)});
}

/// The skull's middle relative to the root, in the pose of the contact.
Vec3 SkullAtContact(const Player& player, float height) {
    const ActionProgress& act = player.body.act;
    const FootTarget feet[2] = {{{0.1f, 0, 0.09f}}, {{-0.1f, 0, 0.09f}}};
    const Posture posture = ActPosture(player, height, act.contact);
    return Joints(SolvePose(posture, {}, Radians(player.facing), height, feet), height).Skull();
}

/// Where the middle of the skull meets the ball: from behind and a little below.
Vec3 SkullPlace(const ActionProgress& act) {
    // 0.94 and 0.34 are about the cosine and sine of 20 degrees, so the distance remains
    // SkullToBall: 0.188 m behind the ball and 0.068 m below it.
    return act.ball - Raise(act.aim * (SkullToBall * 0.94f), SkullToBall * 0.34f);
}

/// For a ball above his hands or his head he jumps, and is highest when he meets it.
void PlanJump(ActionProgress& act) {
    const int flight = static_cast<int>(std::sqrt(2 * act.jump / Gravity) / FrameTime);
    act.leaves = act.contact - flight;
    act.landing = act.contact + flight;
}

void PlanHeader(Player& player, float height) {
    ActionProgress& act = player.body.act;
    const Vec3 skull = SkullAtContact(player, height), place = SkullPlace(act);
    // A negative jump lowers a diving man's hips in ActPosture. A standing header does not leave
    // the ground for less than 2 cm; Nudge makes up for the small rest.
    act.jump = std::clamp(place.z - skull.z, -0.35f, 0.75f);
    // Where the root has to be so that the skull is in its place. MoveByAct steers there and does
    // not reckon it anew for the head.
    act.meet = (place - skull).Flat();
    if (act.action != Action::Header || act.jump < 0.02f) return;
    PlanJump(act);
}

/// Hips of a diving keeper: a push, free flight past the ball, a slide.
/// Share of his speed that a diving man may keep without sliding into a post.
float RoomToPost(const BallRules& rules, Vec3 hips, Vec2 speed, float falls) {
    // Sliding is the braking that MoveInDive uses after the landing; the two have to agree, or the
    // length of the slide comes out wrong.
    constexpr float HeadAhead = 0.95f, Sliding = 9;
    if (rules.goalLine - std::fabs(hips.x) > 2.5f || std::fabs(hips.y) > rules.goalHalfWidth) return 1;
    // Speed towards the middle of the goal does not count, as it leads away from the near post.
    const float outwards = hips.y * speed.y >= 0 ? std::fabs(speed.y) : 0;
    // Way until he lies still: the flight down, then a slide of v * v / (2 * Sliding), of which
    // the outward part counts. With y at 1.2, 5 m/s straight outwards and 0.4 s of falling it is
    // 3.39 m; a half width of 3.66 leaves 1.51 m of room, so he keeps 0.45 of his speed.
    const float way = outwards * (falls + Length(speed) / (2 * Sliding));
    const float room = rules.goalHalfWidth - HeadAhead - std::fabs(hips.y);
    return way > 0.01f ? std::clamp(room / way, 0.1f, 1.0f) : 1;
}

// Finds where the hips must be at the contact and then the push that brings them there. Begin has
// already put the shown height of the hips into the root, so the path starts where he is seen.
void PlanDive(ActionProgress& act, const Player& player, float height, const BallRules& rules) {
    const float scale = height / RestHeight;
    const Vec3 hips = player.position + Vec3{0, 0, HipHeight * scale};
    const Vec3 way = act.ball - hips;
    // The hips stop short of the ball by the length of the stretched body, at least 0.4 m, so that
    // the hands and not the hips come to it.
    const float reach = std::clamp(0.95f * Length(way), 0.4f, 1.10f * scale);
    Vec3 axis = Unit(way);
    const Vec3 there = act.ball - axis * reach;
    const float seconds = std::max(1, act.contact - act.start) * FrameTime;
    // The push lasts at most 60 percent of the time, so it is over before the contact and there is
    // always some flight.
    const float push = std::min(0.18f, 0.6f * seconds), flight = seconds - push;
    act.meet = there.Flat();
    act.pushTime = push;
    act.from = hips;
    // Under an even push he covers half of what the full speed would give, hence seconds less push
    // / 2. With 0.5 s and a push of 0.18 s, 1.64 m are divided by 0.41 s, which makes 4 m/s.
    // MoveInDive uses the same rule.
    const Vec2 speed = (there - hips).Flat() / (seconds - push / 2);
    const float up =
        (std::max(there.z, LyingHips) - hips.z + Gravity / 2 * flight * flight) / (seconds - push / 2);
    act.push = Raise(Limit(speed, 7), std::clamp(up, -2.5f, 5.0f));
    // Angle of the body from upright: 0 for a ball straight above the hips, a quarter turn for one
    // level with them, and a little more for a lower one.
    act.tilt = std::atan2(Length(axis.Flat()), std::max(axis.z, -0.2f));
    // he comes down when his hips are at lying height
    const float top = hips.z + act.push.z * push / 2;
    // The later solution of the fall from the height at the end of the push to LyingHips. The root
    // is kept from going negative if he is already lower.
    const float fall =
        (act.push.z + std::sqrt(std::max(0.0f, act.push.z * act.push.z + 2 * Gravity * (top - LyingHips)))) /
        Gravity;
    // He does not land before the contact, even if the fall alone would be shorter.
    act.landing = act.start + std::max(act.contact - act.start, static_cast<int>((push + fall) / FrameTime));
    act.slows =
        RoomToPost(rules, there, act.push.Flat(), static_cast<float>(act.landing - act.contact) * FrameTime);
}

/// No foot gets to a ball at the height of the shoulders: he plays it with his head.
Action ActionFor(const Intent& intent) {
    // Kicks that fall, the sliding tackle and the bicycle kick, keep their own motion at any
    // height.
    const bool byFoot = KindOf(intent.action).part == Part::Foot && !KindOf(intent.action).falls;
    return byFoot && intent.contact.z > 1.25f ? Action::Header : intent.action;
}

// Replaces whatever action is running by a fresh plan for the intent. The order matters: record
// the old look, read what is needed of the old act, wipe it, choose the side, then the clips, then
// jump or dive, and last the times of the end, which build on all this.
void Begin(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    const Intent& intent = player.intent;
    const Action action = ActionFor(intent);
    const Kind kind = KindOf(action);
    const float height = setup.players[man].height;
    // Lives to the end of Begin, so it compares the old look with the finished plan.
    const Bridge bridge(player, height, state.frame, state.frame - 1);
    if (action == Action::Dive)   // from here on the root goes where the hips go
        player.position.z += ShownPosture(player, height, state.frame - 1).up * height / RestHeight;
    // Read before act is wiped: if one kick turns into another for the same contact, he keeps his
    // foot and need not change step in the run-up.
    const bool sameContact = player.body.act.action != Action::None && kind.part == Part::Foot &&
                             player.body.act.contact == intent.contactFrame;
    const bool keptFoot = player.body.act.left;
    ActionProgress& act = player.body.act;
    act = {};
    // The wish and what is done may differ: a Volley at 1.4 m is asked for but done as a Header.
    // FollowIntent needs both to recognise an intent that is already being served.
    act.asked = intent.action;
    act.action = action;
    act.start = state.frame;
    // An intent that comes too late is met in this frame, so the time left is not negative.
    act.contact = std::max(intent.contactFrame, state.frame);
    act.ball = intent.contact;
    act.aim = Unit(intent.aim.Flat(), FacingDirection(player.facing));
    const float seconds = (act.contact - state.frame) * FrameTime;
    act.root = player.position.Flat() + player.velocity.Flat() * seconds;
    const Vec2 left = LeftOf(Ahead(Radians(player.facing)));
    if (kind.part == Part::Foot)
        act.left = sameContact ? keptFoot : ChooseFoot(player, act.ball, seconds);
    else if (action == Action::Dive)
        act.left = Dot((act.ball - player.position).Flat(), left) > 0;
    act.clip = static_cast<int16_t>(FindClip(kind.clip, act.left));
    act.rise = static_cast<int16_t>(FindClip(kind.rise, act.left));
    const Clip* clip = ClipOf(act);
    act.end = act.contact + LastFrame(clip);
    if (kind.part == Part::Head) PlanHeader(player, height);
    const float handsReach = 1.88f * height / RestHeight;
    if ((action == Action::Catch || action == Action::Parry) && act.ball.z > handsReach) {
        // The hands reach 1.88 m on a man of RestHeight. For a ball at 2.3 m he jumps 0.42 m;
        // above 2.58 m he jumps 0.7 m and no higher.
        act.jump = std::min(act.ball.z - handsReach, 0.7f);
        PlanJump(act);
    }
    if (action == Action::Dive) {
        PlanDive(act, player, height, setup.ballRules);
        // A dive ends 12 frames after the landing, whatever the length of its clip. This has to
        // come before risesAt is taken from the end.
        act.end = act.landing + 12;
    }
    if (kind.falls) {
        if (action == Action::Fall) act.end = std::max(act.end, intent.upFrame);
        // Getting up begins where the fall ends, and the action then lasts as long as the clip for
        // it. A Fall keeps him down until intent.upFrame if that is later.
        act.risesAt = act.end;
        act.end += LastFrame(CurrentMotions().Get(act.rise));
    }
    NameMotion(state, man, act.clip);
}

void Finish(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    // Read now, as act is wiped below.
    const bool fell = KindOf(player.body.act.action).falls;
    {
        // The inner scope closes the bridge once the gait is fully restored, so its new look
        // contains the stride after WalkOn and a root on the ground.
        const Bridge bridge(player, setup.players[man].height, state.frame, state.frame - 1);
        player.body.act = {};
        player.position.z = 0;
        player.velocity.z = 0;
        if (fell) WalkOn(player.body.stride);
        // Frees the gait from the rhythm and the foot that MoveByAct asked for; -1 stands for no
        // foot, 0 and 1 for left and right.
        player.body.stride.hurry = 0;
        player.body.stride.next = -1;
    }
    player.onFeet = true;
    player.body.clip = -1;   // the gait names itself
}

/// The aim may still turn while he runs up: the whole motion turns with it, evenly.
void TurnAim(ActionProgress& act, const Intent& intent, int frame) {
    const Vec2 wanted = Unit(intent.aim.Flat(), act.aim);
    const float way = AngleOf(Cross(act.aim, wanted), Dot(act.aim, wanted));
    // Divides what is left of the turn by the frames left, this one included. For 60 degrees with
    // two frames to go it turns 20 now, 20 of the other 40 next, and the last 20 at the contact.
    act.aim = Turn(act.aim, way / std::max(1, act.contact - frame + 1));
}

/// Where he stands best to play the ball to the aim. He need not run all the way round it: from up to 70
/// degrees beside that place the leg still comes at it well.
Vec2 MeetingPlace(const ActionProgress& act, const Kind& kind, Vec2 expected) {
    // The root stands behind the ball and on the side away from the acting foot, so that this foot
    // swings through it.
    const Vec2 best = act.aim * -kind.ahead - LeftOf(act.aim) * (SideOf(act.left) * kind.beside);
    const Vec2 off = expected - act.ball.Flat();
    const float turn = AngleOf(Cross(best, off), Dot(best, off));
    // He may also stand up to 12 cm further off than the best place. For a ShortPass that means
    // 0.27 to 0.39 m from the ball.
    const float distance = std::clamp(Length(off), Length(best), Length(best) + 0.12f);
    return act.ball.Flat() + Turn(Unit(best), std::clamp(turn, -1.2f, 1.2f)) * distance;
}

// Follows the path that PlanDive laid from act.from; until the landing the place depends on the
// frame alone and not on the step before. After that he slides on with the speed of the last
// flying frame.
void MoveInDive(Player& player, int frame) {
    ActionProgress& act = player.body.act;
    const float t = (frame - act.start) * FrameTime;
    const float since = std::max(0.0f, (frame - act.contact) * FrameTime);   // the contact
    // Way lost by braking from the contact on. The speed goes smoothly from full to the share
    // act.slows, with a time constant of 0.08 s: for a share of 0.4 it is at 0.43 after 0.24 s.
    const float braked = (1 - act.slows) * (since - 0.08f * (1 - std::exp(-since / 0.08f)));
    const float gone = t < act.pushTime ? t * t / (2 * act.pushTime) : t - act.pushTime / 2 - braked;
    const float flight = std::max(0.0f, t - act.pushTime);
    const Vec2 before = player.position.Flat();
    if (frame <= act.landing) {
        player.position =
            act.from + Raise(act.push.Flat() * gone, act.push.z * gone - Gravity / 2 * flight * flight);
        player.position.z = std::max(player.position.z, LyingHips) - HipHeight;
        // The speed is taken from the real step, as the slide starts with it. Its height is left
        // out.
        player.velocity = Raise((player.position.Flat() - before) / FrameTime, 0);
        return;
    }
    SlowDown(player, 9);
    player.position += player.velocity * FrameTime;
}

// Works on the posture as a row of numbers from `from` up to, but not including, `to`. The ranges
// used by ActPosture rely on the order of the fields in Posture.
Posture Blend(Posture under, const Posture& over, float share, int from, int to) {
    for (int i = from; i < to; ++i) under.begin()[i] += (over.begin()[i] - under.begin()[i]) * share;
    return under;
}

/// The head looks where he looks, however the trunk is bent.
void HoldHead(Posture& posture, const Stride& stride) {
    // The neck makes up for the trunk: looking to 0.5 with hips at 0.2 and chest at 0.1 leaves 0.2
    // for the head. It must therefore run after the trunk has its final angles.
    posture.headYaw = std::clamp(stride.lookYaw - posture.hipsYaw - posture.chestYaw, -1.2f, 1.2f);
    posture.headPitch =
        std::clamp(stride.lookPitch - 0.85f * (posture.hipsPitch + posture.chestPitch), -0.9f, 0.7f);
    posture.headRoll = -0.4f * (posture.hipsRoll + posture.chestRoll);
}

/// The ankle in the frame of the contact, for a foot that lies like this.
Vec3 AnkleAtBall(Vec3 ball, Vec2 aim, float yaw, float pitch) {
    const Quat foot = Rotation({0, 0, -yaw}) * Rotation({pitch, 0, 0});
    const Vec3 line = Unit(foot * ToeTip);
    const Vec3 sideways = Unit(Cross(line, Vec3{0, 0, 1})), above = Cross(sideways, line);
    Vec3 towards = Raise(aim, 0);
    towards = Unit(towards - line * Dot(line, towards), sideways);
    // Takes `towards` by reference, so the second call gives the ankle for the changed direction.
    const auto ankle = [&] { return ball - line * 0.08f - towards * FootToBall; };
    const Vec3 free = ankle();
    // How much the ankle or the toe tip would be too low, whichever is worse.
    const float low = std::max({0.0f, 0.085f - free.z, 0.025f - (free + foot * ToeTip).z});
    if (low > 0) {   // the grass is in the way: the ball is met more from the side
        // Each centimetre the foot must rise takes 0.01 / FootToBall off the height of `towards`:
        // 3 cm lower it by 0.2. The level part then fills the vector up to length 1, on the side
        // of the aim.
        const float up = std::clamp((towards.z - low / FootToBall) / std::max(above.z, 0.1f), -1.0f, 1.0f);
        const float flat = std::sqrt(1 - up * up);
        towards = sideways * (Dot(sideways.Flat(), aim) < 0 ? -flat : flat) + above * up;
    }
    return ankle();
}

/// Hands get down to a low ball with bent knees and a bowed back.
void Stoop(Posture& posture, const ActionProgress& act, float at) {
    // A ball at 1 m or higher needs no stoop, one at 0.1 m the whole, one at 0.55 m half of it. He
    // goes down over the 20 frames before the contact and comes up over the 30 after it.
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
    // From the foreseen root, not the present one, as the foot has to reach the ball at the
    // contact.
    const Vec2 way = ankle.Flat() - act.root;
    // First the hips shift by up to 14 cm, then they sink until the leg spans the rest. With scale
    // 1, a way of 0.6 m and the ankle at 0.09 m: shift 0.14, across 0.38, hips at 0.78, so from
    // 0.92 they go down by 0.14.
    const float far = Length(way), shift = std::clamp(far - 0.2f, 0.0f, 0.14f);
    // Capped at 0.7 of the leg, which keeps the root below real for a ball out of reach.
    const float across = std::min(std::max(far - shift - 0.08f, 0.0f), 0.7f * leg);
    const float hip = ankle.z + std::sqrt(leg * leg - across * across), now = (0.92f + posture.up) * scale;
    const Vec2 ahead = FacingDirection(player.facing), over = Unit(way) * (shift * share);
    posture.up -= std::clamp(now - hip, 0.0f, 0.4f) * share;
    posture.forward += Dot(over, ahead);
    posture.side += Dot(over, LeftOf(ahead));
}

/// The last centimetres of a header come from the hips.
void Nudge(Posture& posture, const Player& player, float at) {
    // ForeseeMeeting gives the nudge in the directions of the pitch; here it is split into forward
    // and side of the player.
    const Vec3 nudge = player.body.act.nudge * Smooth(1 - std::fabs(at) / 13);
    const Vec2 ahead = FacingDirection(player.facing);
    posture.forward += Dot(nudge.Flat(), ahead);
    posture.side += Dot(nudge.Flat(), LeftOf(ahead));
    posture.up += nudge.z;
}

// Starts from the gait and, once the clip has begun, either replaces it by a Whole clip or lays
// the clip over it. It depends on the plan and the given frame, so it can also be asked for a
// frame to come, as SkullAtContact does.
Posture ActPosture(const Player& player, float height, int frame) {
    const Body& body = player.body;
    const ActionProgress& act = body.act;
    Posture posture = GaitPosture(body.stride, MotionOf(player, height), frame);
    if (body.holds > 0) {
        const Clip* hold = CurrentMotions().Get(CurrentMotions().hold);
        if (hold) posture = Blend(posture, hold->At(0), Smooth(body.holds), 12, 20);
    }
    const Clip* clip = ClipOf(act);
    const float at = static_cast<float>(frame - act.contact);
    if (act.action == Action::None || !clip || at < clip->first) {
        HoldHead(posture, body.stride);
        return posture;
    }
    const bool rises = act.risesAt > 0 && frame >= act.risesAt;
    // From risesAt on, the second clip plays, with its time counted from there and no longer from
    // the contact.
    if (rises) clip = CurrentMotions().Get(act.rise);
    if (!clip) return posture;
    const float time = rises ? static_cast<float>(frame - act.risesAt) : at;
    const Posture shown = clip->At(time);
    if (clip->kind == Clip::Whole) {
        Posture whole = shown;
        if (act.action == Action::DivingHeader && !rises) {
            // The root of a diving header stays on the ground; the planned height, up or down,
            // goes into the hips instead, whole at the contact and gone 22 frames away from it.
            whole.up += act.jump * Smooth(1 - std::fabs(at) / 22);
            Nudge(whole, player, at);
        }
        if (act.action == Action::Dive && !rises) {
            // the long axis of the body points to the ball, then he comes down on his side
            const float gone = Smooth((frame - act.start + 1.0f) / std::max(1, act.contact - act.start));
            const float down =
                Smooth((frame - act.contact) / std::max(8.0f, 1.0f * (act.landing - act.contact)));
            whole.hipsRoll = SideOf(act.left) * Mix(gone * act.tilt, LyingTilt, down);
        }
        return whole;
    }
    // Comes in over the first 9 frames and is back to the gait in the last, so that a layered clip
    // needs no bridge at its ends.
    const float share = Smooth((time - clip->first + 1) / 9) * Smooth((clip->last - time) / 12);
    // The hips are added to those of the gait, so he keeps running under the clip. Chest and arms
    // are drawn over to the clip instead.
    posture.side += shown.side * share;
    posture.forward += shown.forward * share;
    posture.up += shown.up * share;
    posture.hipsYaw += shown.hipsYaw * share;
    posture.hipsPitch += shown.hipsPitch * share;
    posture.hipsRoll += shown.hipsRoll * share;
    posture = Blend(posture, shown, share, 6, 9);     // chest
    posture = Blend(posture, shown, share, 12, 20);   // arms
    // After hips and chest, as it makes up for them; the clip's own movement of the head then
    // comes on top.
    HoldHead(posture, body.stride);
    for (int i = 9; i < 12; ++i) posture.begin()[i] += shown.begin()[i] * share;
    if (act.action == Action::Header) Nudge(posture, player, at);
    if (act.action == Action::Catch || act.action == Action::Parry) Stoop(posture, act, at);
    if (clip->kind == Clip::Foot) Lunge(posture, player, *clip, height, at);
    return posture;
}

}   // namespace

Motion MotionOf(const Player& player, float height) {
    return Motion(player.position, player.body.stride.velocity, Radians(player.facing), player.body.turnRate,
                  height);
}

// Decides once for the current frame whether the running action goes on, ends, is dropped or gives
// way to a new one. The ends come before the new intent is looked at, so that another action can
// start in the same frame.
void FollowIntent(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Intent& intent = player.intent;
    ActionProgress& act = player.body.act;
    const Clip* clip = ClipOf(act);
    if (clip && clip->kind == Clip::Whole && state.frame == act.contact + clip->first)
        const Bridge bridge(player, setup.players[man].height, state.frame,
                            state.frame - 1);              // from the run
    if (act.risesAt > 0 && act.risesAt == state.frame) {   // the clip of getting up has the ground at 0
        const Bridge bridge(player, setup.players[man].height, state.frame, state.frame - 1);
        player.position.z = 0;
    }
    // Taken before Finish can wipe act.
    const bool pending = act.action != Action::None && state.frame <= act.contact;
    if (act.action != Action::None && state.frame > act.end) {
        // Without this the served intent would start the same action again. A different one, or
        // one with a contact still to come, stays.
        if (intent.action == act.asked && intent.contactFrame <= state.frame) intent.action = Action::None;
        Finish(state, setup, man);
    }
    if (intent.action == Action::None) {
        // A withdrawn intent breaks off the run-up to a ball while he is on his feet. Falls and
        // motions without the ball play to their end, and so does everything after the contact.
        if (pending && KindOf(act.action).part != Part::None && !KindOf(act.action).falls)
            Finish(state, setup, man);
        return;
    }
    const bool same =
        act.contact == intent.contactFrame && act.action == ActionFor(intent);   // another wish, same motion
    // The second test is for late intents: if contact 98 is asked for in frame 100, act.contact is
    // 100 and `same` fails, yet the action is already under way. A contact moved to another frame
    // in the future is a new plan.
    const bool known = same || (act.asked == intent.action && intent.contactFrame < state.frame);
    if (known) {
        if (pending) TurnAim(act, intent, state.frame);
        return;
    }
    if (!player.onFeet) return;   // first he has to get up
    Begin(state, setup, man);
}

// Returns true if it has moved the root in this frame; with false the root is still to be moved by
// the caller. Here `left` is the number of frames to the contact, negative after it, while
// act.left is the side.
bool MoveByAct(State& state, int man) {
    Player& player = state.players[man];
    ActionProgress& act = player.body.act;
    if (act.action == Action::None) return false;
    const Kind kind = KindOf(act.action);
    const int frame = state.frame, left = act.contact - frame;
    if (kind.falls) player.onFeet = frame < act.contact + FirstFrame(ClipOf(act));

    // Has to come before the jump below: a dive sets act.landing too and would be taken for one.
    if (act.action == Action::Dive) {
        MoveInDive(player, frame);
        return true;
    }
    if (act.landing > 0 && frame > act.leaves && frame <= act.landing) {
        const float t = (frame - act.contact) * FrameTime;
        player.position += Raise(player.velocity.Flat() * FrameTime, 0);
        // A parabola with its top at the contact. PlanJump cuts the flight to whole frames, so the
        // last frame may still be a little above the ground and is set to 0.
        player.position.z = std::max(0.0f, act.jump - Gravity / 2 * t * t);
        if (frame == act.landing) player.position.z = 0;
        return true;
    }
    if (kind.part != Part::None && kind.steers > 0 && left >= 0 && left < kind.steers) {
        if (kind.part == Part::Foot || kind.part == Part::Hands)
            act.meet = MeetingPlace(
                act, kind, player.position.Flat() + player.velocity.Flat() * ((left + 1) * FrameTime));
        MeetPlace(player, act.meet, (left + 1) * FrameTime);
        TurnTo(player, FacingAngle(act.aim));
        player.position += Raise(player.velocity.Flat() * FrameTime, 0);
        const float speed = Length(player.velocity.Flat());
        Stride& stride = player.body.stride;
        stride.next = act.left ? 0 : 1;
        // A standing man has a negative phase and no rhythm to hurry.
        if (kind.part == Part::Foot && left > 0 && stride.phase >= 0)
            stride.hurry = RhythmFor(stride, speed, act.left, left * FrameTime).rate;
        return true;
    }
    // Outside the run-up the gait goes back to its natural rhythm.
    player.body.stride.hurry = 0;
    if (kind.falls && frame >= act.contact + FirstFrame(ClipOf(act))) {
        SlowDown(player, 6);
        player.position += player.velocity * FrameTime;
        return true;
    }
    if (act.action == Action::Stumble && left > -45) {
        SlowDown(player, 5, 1.2f);
        player.position += player.velocity * FrameTime;
        return true;
    }
    return false;
}

void ForeseeMeeting(Player& player, float height, int frame) {
    ActionProgress& act = player.body.act;
    if (act.action == Action::None || frame > act.contact) return;
    const float t = (act.contact - frame) * FrameTime;
    const bool flies = act.landing > 0 && frame > act.leaves;
    act.root = player.position.Flat() + player.velocity.Flat() * t;
    // A third and not half of t * t: the push is taken to fade evenly to nothing by the contact.
    // In the air there is no push.
    if (!flies) act.root += player.body.stride.push * (t * t / 3);
    if (KindOf(act.action).part != Part::Head || t > 0.14f) return;
    // Cleared first, since SkullAtContact would otherwise contain the nudge of the frame before.
    act.nudge = {};
    const Vec3 skull = SkullAtContact(player, height) + Raise(act.root, act.landing > 0 ? act.jump : 0);
    const Vec3 missing = SkullPlace(act) - skull;
    // Cuts the correction to 0.2 m and keeps its direction: of a missing 0.5 m, 0.4 is taken.
    act.nudge = missing * std::min(1.0f, 0.2f / std::max(Length(missing), 1e-4f));
}

// Moves the real feet while a Whole clip plays: targets hang from the hips, and a foot is either
// planted or gliding to its target. Returns false if no such clip is running, with the feet
// untouched.
bool MoveFeetByAct(Player& player, float height, int frame) {
    const ActionProgress& act = player.body.act;
    const Clip* clip = ClipOf(act);
    if (!clip || clip->kind != Clip::Whole || frame < act.contact + clip->first) return false;
    const float scale = height / RestHeight, facing = Radians(player.facing);
    const Posture posture = ShownPosture(player, height, frame);
    const Vec2 ahead = Ahead(facing), left = LeftOf(ahead);
    const Vec3 hips = player.position +
                      Raise(left * posture.side + ahead * posture.forward, HipHeight + posture.up) * scale;
    const int first = std::max(act.start, act.contact + clip->first);
    const bool inTrunk =
        act.action == Action::Dive && frame < act.risesAt;   // legs turn with the body in the air
    const Quat turned = inTrunk ? HipsTurned(posture, facing) : Rotation({0, 0, -facing});
    // 1 while the hips stand upright, 0 when he lies; the height of their upward axis says which.
    const float upright =
        inTrunk ? 0 : Smooth(((HipsTurned(posture, facing) * Vec3{0, 0, 1}).z - 0.3f) / 0.4f);
    for (int leg = 0; leg < 2; ++leg) {
        Foot& foot = player.body.stride.feet[leg];
        const FootPosture& wanted = posture.feet[leg];
        const float side = SideOf(leg == 0);
        Vec3 target = hips + turned * (Vec3{side * wanted.side, -wanted.forward, wanted.up} * scale);
        target.z = std::max(target.z, 0.06f);
        // The gap between where the foot is and where the clip wants it is kept and worn down, so
        // the foot does not jump.
        if (frame == first) foot.from = foot.ankle - target;
        const bool down = target.z < 0.105f && !inTrunk;
        // A planted foot comes loose when the clip lifts it or its target has slipped more than 15
        // cm away.
        if (foot.planted && (!down || Distance(foot.ankle.Flat(), target.Flat()) > 0.15f)) {
            if (inTrunk && frame < act.start + 12 && Distance(foot.ankle, hips) < 0.9f * scale)
                continue;   // pushes off
            foot.planted = false;
            foot.from = foot.ankle - target;
        } else if (!foot.planted && down && Length(foot.from) < 0.03f) {
            foot.planted = true;
            foot.from = {};
        }
        if (foot.planted) {
            foot.ankle.z = 0.09f;
        } else {
            // The gap shrinks by 2 percent in the first frame and by 14 percent from the seventh
            // on.
            foot.from *= 1 - 0.14f * Clamp01((frame - first + 1) / 7.0f);
            foot.ankle = target + foot.from;
        }
        foot.yaw = facing - side * wanted.yaw;
        foot.pitch = wanted.pitch;
        const float level = foot.planted ? 1 : Smooth((0.3f - target.z) / 0.2f);
        // Goes a fifth of the way each frame: to 0 for a low foot under an upright man, to 1 for a
        // raised foot or a man who lies.
        foot.hang += (1 - level * upright - foot.hang) * 0.2f;
    }
    return true;
}

// ActPosture plus what a Bridge has left. Right after a switch the rest is nearly whole, so the
// sum is close to the posture seen before.
Posture ShownPosture(const Player& player, float height, int frame) {
    Posture posture = ActPosture(player, height, frame);
    const Body& body = player.body;
    const float left = StillCarried(body, frame);
    if (left <= 0) return posture;
    for (int i = 0; i < Posture::Numbers; ++i) posture.begin()[i] += body.carried.begin()[i] * left;
    return posture;
}

/// A sliding or flying man's foot: the clip brings it near, the last bit is for the ball.
static void MeetWithLeg(const Player& player, const Clip& clip, float at, FootTarget& foot) {
    const ActionProgress& act = player.body.act;
    const float share = Smooth(1 - std::fabs(at) / 12), side = SideOf(act.left);
    if (share <= 0) return;
    const FootPosture touch = clip.At(0).feet[act.left ? 0 : 1];
    const float yaw = Radians(FacingAngle(act.aim)) - side * touch.yaw;
    const Vec3 contact = AnkleAtBall(act.ball, act.aim, yaw, touch.pitch);
    // The contact is reckoned for the foreseen root. Shifting it by the present distance from
    // there lets the foot travel with him and arrive when he does.
    foot.ankle = Mix(foot.ankle, contact + Raise(player.position.Flat() - act.root, 0), share);
    foot.yaw += WrapAngle(yaw - foot.yaw) * share;
    foot.pitch = Mix(foot.pitch, touch.pitch, share);
    foot.grip = Mix(foot.grip, 1, share);
}

/// The legs without what is left of the motion before.
static void ActFeet(const Player& player, const Posture& posture, float height, int frame,
                    FootTarget (&feet)[2]) {
    const Body& body = player.body;
    FeetTargets(body.stride, MotionOf(player, height), posture, feet);
    const ActionProgress& act = body.act;
    const Clip* clip = ClipOf(act);
    if (KindOf(act.action).part != Part::Foot || !clip) return;
    const float at = static_cast<float>(frame - act.contact);
    // Here the clip already moves the leg through the body, so just the frames around the contact
    // are corrected.
    if (clip->kind == Clip::Whole) return MeetWithLeg(player, *clip, at, feet[act.left ? 0 : 1]);
    const float share = Smooth((at - clip->first + 1) / 10) * Smooth((clip->last - at) / 14);
    if (share <= 0) return;

    const int leg = act.left ? 0 : 1;
    const float side = SideOf(act.left), aimed = Radians(FacingAngle(act.aim));
    const FootPosture now = clip->At(at).feet[leg], touch = clip->At(0).feet[leg];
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

void ShownFeet(const Player& player, const Posture& posture, float height, int frame, FootTarget (&feet)[2]) {
    ActFeet(player, posture, height, frame, feet);
    const float left = StillCarried(player.body, frame);
    if (left <= 0) return;
    for (int leg = 0; leg < 2; ++leg) {
        const FootTarget& rest = player.body.carriedFeet[leg];
        FootTarget& foot = feet[leg];
        foot.ankle += rest.ankle * left;
        // Two rests added up could press the ankle into the ground.
        foot.ankle.z = std::max(foot.ankle.z, 0.06f);
        foot.yaw += rest.yaw * left;
        foot.pitch += rest.pitch * left;
        foot.grip = Clamp01(foot.grip + rest.grip * left);
    }
}

// Relies on shin and foot following the thigh in the order of the bones.
static void LiftKnee(Pose& pose, const Joints& joints, Bone thigh) {
    constexpr float Lowest = 0.06f;
    const Vec3 hip = joints.at[thigh], knee = joints.at[thigh + 1], ankle = joints.at[thigh + 2];
    if (knee.z >= Lowest) return;
    const Vec3 axis = Unit(ankle - hip), middle = hip + axis * Dot(knee - hip, axis), off = knee - middle;
    const Vec3 up = Vec3{0, 0, 1} - axis * axis.z;
    // Hip and ankle fixed, the knee can move on a circle round `middle`; reach is how far this
    // takes it up or down.
    const float reach = Length(off) * Length(up);
    const float share = Smooth((reach - 0.05f) / 0.08f);   // a straight leg has no knee to lift
    if (share <= 0) return;
    // The knee swings round the line from hip to ankle, so that both stay where they are.
    const float now = std::atan2(Dot(Cross(up, off), axis), Dot(up, off)), fromBelow = Pi - std::fabs(now);
    // The largest angle from the top at which the knee is still high enough. With middle at 0.14
    // and reach 0.16 the cosine is -0.5, so 120 degrees; a knee at 140 degrees turns back by 20.
    // If the height cannot be had, it goes to the top.
    const float most = std::acos(std::clamp((Lowest - middle.z) / reach, -1.0f, 1.0f));
    // straight down, left and right are equally near: there it stays
    const float way = ((now < 0 ? -most : most) - now) * Smooth(fromBelow / 0.5f);
    const Quat turn = Rotation(axis * (share * way));
    const Quat parent = joints.turned[Hips], foot = joints.turned[thigh + 2];
    pose.bones[thigh] = parent.Inverse() * turn * joints.turned[thigh];
    // Takes the turn out of the foot again, which keeps its direction.
    pose.bones[thigh + 2] = (turn * joints.turned[thigh + 1]).Inverse() * foot;
}

static void LiftArm(Pose& pose, float height, Bone bone) {
    constexpr float Lowest = 0.05f;
    // Joints are made anew for each bone, as lifting the upper arm has moved the forearm.
    const Joints joints(pose, height);
    const Vec3 from = joints.at[bone], to = joints.at[bone + 1];
    if (to.z >= Lowest) return;
    // The bone keeps its length: what its end gains in height goes off its level way. From a
    // shoulder at 0.20 with length 0.3, up is -0.15 and the level part 0.26.
    const float length = Distance(from, to), up = std::clamp(Lowest - from.z, -length, length);
    const Vec2 flat = Unit((to - from).Flat()) * std::sqrt(length * length - up * up);
    const Quat parent = joints.turned[BoneParent[bone]];
    const Quat turn = RotationBetween(Unit(to - from), Unit(Raise(flat, up)));
    pose.bones[bone] = parent.Inverse() * turn * parent * pose.bones[bone];
}

void KeepAboveGround(Pose& pose, float height) {
    const Joints joints(pose, height);
    for (const Bone thigh : {LeftThigh, RightThigh}) LiftKnee(pose, joints, thigh);
    // Upper arm before forearm, since the forearm starts from the elbow as already lifted.
    for (const Bone arm : {LeftArm, LeftForearm, RightArm, RightForearm}) LiftArm(pose, height, arm);
}

Vec3 HeldBall(const Pose& pose, const Player& player, float height, int frame) {
    const Joints joints(pose, height);
    const auto before = [&](Bone elbow) {
        const Vec3 hand = joints.at[elbow + 1];
        return hand + Unit(hand - joints.at[elbow]) * 0.12f;
    };
    const ActionProgress& act = player.body.act;
    const Vec3 left = before(LeftForearm), right = before(RightForearm);
    if (act.action != Action::KeeperThrow) return (left + right) * 0.5f;
    // From 26 to 12 frames before the contact the ball goes from between the hands into the
    // throwing one. HandShares frees the other arm over the same frames, so the numbers belong
    // together.
    const float one = Smooth(static_cast<float>(frame - act.contact + 26) / 14) / 2;
    return Mix(left, right, act.left ? 0.5f - one : 0.5f + one);
}

/// How much each hand has to do with the ball now.
static std::array<float, 2> HandShares(const ActionProgress& act, int frame, bool holds) {
    if (KindOf(act.action).part != Part::Hands) return {holds ? 1.0f : 0.0f, holds ? 1.0f : 0.0f};
    const float at = static_cast<float>(frame - act.contact);
    const bool throws = act.action == Action::ThrowIn || act.action == Action::KeeperThrow;
    float share = 1;
    if (!holds && at > 0) share = 1 - Smooth(at / (throws ? 8 : 16));
    if (!holds && at <= 0)
        share = throws ? 0 : Smooth(1 + at / static_cast<float>(std::clamp(act.contact - act.start, 6, 16)));
    std::array<float, 2> shares{share, share};
    if (act.action == Action::KeeperThrow)
        shares[act.left ? 1 : 0] *= 1 - Smooth((at + 26) / 14);   // one arm throws
    return shares;
}

// Bends the arms of a solved pose to the ball. `held` may be null: then the hands go to the
// planned contact, and after it that place moves on with the player.
void PlaceHands(Pose& pose, const Player& player, float height, int frame, const Vec3* held) {
    const ActionProgress& act = player.body.act;
    const std::array<float, 2> shares = HandShares(act, frame, held);
    if (shares[0] <= 0 && shares[1] <= 0) return;
    const Vec3 ball =
        held ? *held : act.ball + Raise(frame > act.contact ? player.position.Flat() - act.root : Vec2{}, 0);
    const Joints joints(pose, height);
    const Vec3 shoulders = joints.at[LeftArm] - joints.at[RightArm];
    const Vec3 back = Unit((joints.at[LeftArm] + joints.at[RightArm]) * 0.5f - ball);
    const Vec3 across =
        Unit(shoulders - back * Dot(shoulders, back));   // to his left, square to the way to the ball
    // Each palm is 0.12 m nearer to him than the ball's centre and 0.135 m beside it, so 0.18 m
    // away; MissOf forgives up to 0.19.
    for (int arm = 0; arm < 2; ++arm)
        ReachWithArm(pose, height, arm, ball + back * 0.12f + across * (SideOf(arm == 0) * 0.135f),
                     shares[arm]);
}

bool TouchesBall(Action action) {
    return KindOf(action).part != Part::None;
}

// Distance in metres by which the acting part misses the ball. Head and foot also count when they
// are too deep in it; of the hands the nearer one is enough.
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
    // Nearest point on the line from ankle to toe tip, held between its ends.
    const float share = Clamp01(Dot(ball - ankle, line) / Dot(line, line));
    return std::fabs(Distance(ankle + line * share, ball) - FootToBall);
}

}   // namespace football
