#include <span>

#include "football/bodies/ActKinds.h"
#include "football/bodies/Acts.h"
#include "football/bodies/Goals.h"
#include "football/bodies/Steering.h"
#include "football/play/Cutscene.h"
#include "football/play/Officials.h"
#include "football/play/Sense.h"
#include "football/play/Team.h"

/// Men and officials: who moves where, who is in whose way, and what they look like.
namespace football {
namespace {

constexpr float ShownApart = 1.05f;                    // m from the root of him whom the next question shows
constexpr float LyingHalf = 0.7f, LyingRoom = 0.36f;   // a man on the ground: half his length, room round him
constexpr float Follow = 0.09f;                        // share of the way that smoothed values go in a frame

void LookAt(Player& player, Vec3 point, float height) {
    const Vec3 way = point - player.position - Vec3{0, 0, 0.93f * height};
    const float distance = std::max(Length(way.Flat()), 0.3f);
    const float yaw = WrapAngle(Radians(player.facing) - AngleOf(-way.x, -way.y));
    Stride& stride = player.body.stride;
    // What is behind him he follows over the shoulder he is looking over already.
    const bool behind = std::fabs(yaw) > 2.4f && yaw * stride.lookYaw < 0;
    stride.lookYaw += (std::clamp(behind ? -yaw : yaw, -1.25f, 1.25f) - stride.lookYaw) * Follow;
    const float down = -way.z / distance;   // near enough to the angle
    stride.lookPitch +=
        (std::clamp(down * (1 - 0.2f * std::fabs(down)), -0.7f, 0.6f) - stride.lookPitch) * Follow;
}

/// Keepers wait on bent knees, defenders crouch a little before the man with the ball.
float WantedCrouch(const State& state, const Setup& setup, int man) {
    const Player& player = state.players[man];
    if (!player.intent.faces && !setup.IsKeeper(man)) return 0;
    const float speed = Length(player.velocity.Flat());
    const float away = Distance(player.position.Flat(), state.ball.position.Flat());
    if (state.inHands == man || speed > 3 || player.body.act.jump > 0) return 0;
    if (setup.IsKeeper(man)) return away < 30 ? 1 : away < 45 ? 0.5f : 0;
    return away < 5 ? 0.35f : 0;
}

void LeanAndLook(Player& player, Vec3 ball, float height, float crouch) {
    Stride& stride = player.body.stride;
    stride.acceleration += (stride.push - stride.acceleration) * Follow;
    stride.crouch += (crouch - stride.crouch) * 0.05f;
    LookAt(player, ball, height);
}

/// The clip for his arms while he waits; none if they are free.
const char* HoldOf(const State& state, int man) {
    const Stance stance = state.players[man].intent.stance;
    if (stance == Stance::Wall) return "hold_wall";
    if (state.inHands != man) return nullptr;
    return stance == Stance::ThrowIn ? "hold_throw" : "hold_ball";
}

void Hold(Body& body, const char* clip) {
    if (clip && body.holds == 0) body.hold = static_cast<int16_t>(CurrentMotions().Find(clip));
    body.holds = Clamp01(body.holds + (clip ? 0.08f : -0.08f));
}

/// False if a recording or a motion has moved him instead.
bool RunsFreely(State& state, const Setup& setup, int man) {
    FollowIntent(state, setup, man);
    const bool isLed = setup.mode == Setup::Mode::Cutscene &&
                       FollowTrack(state.players[man], setup.players[man].cutscene, state.frame);
    return !isLed && !MoveByAct(state, man);
}

/// What he looks at: mostly the ball. After a goal his mates look at the scorer, and he up to the stands.
Vec3 SeenBy(const State& state, int man) {
    const Player& player = state.players[man];
    const Play& play = state.play;
    const bool celebrates = play.goalFrame && play.celebration >= 0 && state.TeamOf(man) == 0;
    if (celebrates && man != play.scorer && play.scorer >= 0)
        return state.players[play.scorer].position + Vec3{0, 0, 1.5f};
    if (state.inHands != man && !celebrates) return state.ball.position;
    return player.position + Raise(FacingDirection(player.facing) * 20, celebrates ? 2.5f : 1);
}

void HoldAndLook(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Hold(player.body, HoldOf(state, man));
    LeanAndLook(player, SeenBy(state, man), setup.players[man].height, WantedCrouch(state, setup, man));
}

/// Nobody runs on into the net while the ball is in play.
void BrakeBeforeNet(Player& player, const BallRules& rules) {
    constexpr float Room = 0.4f, Brakes = 9, Hardest = 0.25f;   // m, m/s², m/s in a frame
    const float side = player.position.x < 0 ? -1.0f : 1.0f;
    const float room = rules.goalLine - Room - player.position.x * side;
    if (room > 4 || std::fabs(player.position.y) > rules.goalHalfWidth + 0.4f) return;
    const float most = std::sqrt(2 * Brakes * std::max(room, 0.0f)), speed = player.velocity.x * side;
    if (speed > most) player.velocity.x = std::max(most, speed - Hardest) * side;
}

/// Each stage for all men before the next: within one man every number waits for the one before, while the
/// processor can work on several men at once.
void MoveMen(State& state, const Setup& setup) {
    std::array<int, MaxPlayers> found;
    std::size_t count = 0;
    for (int man = 0; man < state.Count(); ++man)
        if (RunsFreely(state, setup, man)) found[count++] = man;
    const std::span free(found.data(), count);
    std::array<float, MaxPlayers> facings;
    for (const int man : free) RunOn(state.players[man], 4 + 4 * setup.Level(man, Property::Acceleration));
    const bool inPlay = !state.play.ballOut && !state.play.inNet && setup.mode == Setup::Mode::Level;
    for (const int man : free)
        if (inPlay && !setup.IsKeeper(man)) BrakeBeforeNet(state.players[man], setup.ballRules);
    for (const int man : free) facings[man] = WantedFacing(state.players[man]);
    for (const int man : free) {
        Player& player = state.players[man];
        TurnTo(player, facings[man]);
        player.position += Raise(player.velocity.Flat() * FrameTime, 0);
        player.position.z = std::max(0.0f, player.position.z - 0.03f);   // called away in mid-air
    }
    for (int man = 0; man < state.Count(); ++man) HoldAndLook(state, setup, man);
}

void FollowRoot(Player& player) {
    Vec2& velocity = player.body.stride.velocity;
    velocity += Limit(player.velocity.Flat() - velocity, 0.3f);
}

/// Players run where they like; an official gets out of their way.
void GiveWay(const State& state, Player& official) {
    constexpr float Room = 0.9f;
    for (int man = 0; man < state.Count(); ++man) {
        const Vec2 way = (official.position - state.players[man].position).Flat();
        if (Dot(way, way) >= Room * Room) continue;
        official.position += Raise(Unit(way) * std::min(Room - Length(way), 0.05f), 0);
    }
}

void MoveOfficials(State& state, const Setup& setup) {
    DirectOfficials(state);
    for (std::size_t i = 0; i < state.officials.size(); ++i) {
        Player& official = state.officials[i];
        const bool isLed = i < setup.cutsceneOfficials.size() &&
                           FollowTrack(official, setup.cutsceneOfficials[i], state.frame);
        if (!isLed) {
            RunOn(official, 7);
            TurnTo(official, WantedFacing(official));
            official.position += official.velocity * FrameTime;
            GiveWay(state, official);
        }
        LeanAndLook(official, state.ball.position, RestHeight, 0);
        FollowRoot(official);
        StepFeet(official.body.stride, MotionOf(official, RestHeight));
    }
}

/// The direction in which a man is long while he is on the ground.
Vec2 LiesAlong(const Player& man) {
    if (man.onFeet) return {};
    const Vec2 ahead = FacingDirection(man.facing);
    return man.body.act.action == Action::Dive ? LeftOf(ahead) : ahead;
}

/// From one body to the other. A man on the ground is as long as he is.
Vec2 WayBetween(const Player& one, const Player& two) {
    Vec2 way = (two.position - one.position).Flat();
    for (const Player* man : {&one, &two}) {
        const Vec2 along = LiesAlong(*man);
        way -= along * std::clamp(Dot(way, along), -LyingHalf, LyingHalf);
    }
    return way;
}

float RoomOf(const Player& man) {
    return man.onFeet ? KindOf(man.body.act.action).room : LyingRoom;
}

/// Neither a wall nor a man on the ground gives way.
bool GivesWay(const Player& man) {
    return man.onFeet && man.intent.stance != Stance::Wall;
}

void PushApart(Player& one, Player& two) {
    const float yields = GivesWay(one), yieldsToo = GivesWay(two);
    if (yields + yieldsToo == 0) return;
    const Vec2 way = WayBetween(one, two);
    const float apart = RoomOf(one) + RoomOf(two), distance2 = Dot(way, way);
    if (distance2 >= apart * apart) return;
    const Vec2 normal = Unit(way);
    // those who begin too near part softly
    const float step = std::min((apart - std::sqrt(distance2)) / (yields + yieldsToo), 0.007f);
    one.position -= Raise(normal * (step * yields), 0);
    two.position += Raise(normal * (step * yieldsToo), 0);
    // Whoever runs into the other loses his speed; the other one is not thrown about.
    const float ahead = std::max(Dot(one.velocity.Flat(), normal), 0.0f);
    const float back = std::max(-Dot(two.velocity.Flat(), normal), 0.0f);
    const float closing = Dot((one.velocity - two.velocity).Flat(), normal);
    if (closing <= 0) return;
    const float own = ahead / std::max(ahead + back, 1e-3f);
    one.velocity -= Raise(normal * (closing * own * yields), 0);
    two.velocity += Raise(normal * (closing * (1 - own) * yieldsToo), 0);
}

/// Nobody stands in the man whom the next question shows.
void StepAside(Player& man, const Player& shown) {
    const Vec2 way = (man.position - shown.position).Flat();
    const float distance = Length(way);
    if (distance >= ShownApart || !man.onFeet) return;
    const Vec2 out = Unit(way);
    man.position += Raise(out * std::min(ShownApart - distance, 0.015f), 0);
    const float into = Dot((shown.velocity - man.velocity).Flat(), out);
    if (into > 0) man.velocity += Raise(out * std::min(into, 0.3f), 0);
}

/// A bump is heard where everybody looks.
bool IsHeard(const State& state, Vec2 place, float closing) {
    constexpr float NearBall = 2, Loud = 3;   // m, m/s
    const Play& play = state.play;
    return closing > Loud && !play.ballOut && !play.inNet && !play.goalFrame &&
           Distance(place, state.ball.position.Flat()) < NearBall;
}

/// Nobody runs through anybody. Pairs that are near are found once, then pushed apart in three rounds.
void KeepApart(State& state, const Setup& setup) {
    struct Pair {
        int8_t one, two;
    };
    constexpr float Near = 1.3f;   // m: one of them may lie
    std::array<Pair, 64> near;
    std::array<Vec2, MaxPlayers> at;
    const int men = state.Count();
    for (int man = 0; man < men; ++man) at[man] = state.players[man].position.Flat();
    int count = 0;
    for (int a = 0; a < men; ++a)
        for (int b = a + 1; b < men; ++b) {
            const Vec2 way = at[b] - at[a];
            if (Dot(way, way) >= Near * Near || count == static_cast<int>(near.size())) continue;
            near[count++] = {static_cast<int8_t>(a), static_cast<int8_t>(b)};
        }
    for (int i = 0; i < count; ++i) {
        const Player &one = state.players[near[i].one], &two = state.players[near[i].two];
        const Vec2 way = (two.position - one.position).Flat();
        const float closing = Dot((one.velocity - two.velocity).Flat(), Unit(way));
        if (Length(way) < RoomOf(one) + RoomOf(two) && IsHeard(state, one.position.Flat(), closing))
            state.Tell({Event::Collision, near[i].one, near[i].two, closing, 0, one.position});
    }
    for (int round = 0; round < 3; ++round)
        for (int i = 0; i < count; ++i) PushApart(state.players[near[i].one], state.players[near[i].two]);
    const int shown = NextAsked(state, setup);
    for (int man = 0; shown >= 0 && man < men; ++man)
        if (man != shown) StepAside(state.players[man], state.players[shown]);
}

Gait GaitOf(const Player& player, bool isKeeper) {
    const float speed = Length(player.velocity.Flat());
    if (isKeeper && player.body.stride.crouch > 0.4f)
        return speed < 0.3f ? Gait::KeeperStance : Gait::KeeperStep;
    if (speed < 0.3f) return std::fabs(player.body.turnRate) > 1.5f ? Gait::Turn : Gait::Idle;
    const float along = Dot(player.velocity.Flat(), FacingDirection(player.facing)) / speed;
    if (along < -0.6f) return Gait::Backwards;
    if (along < 0.5f) return Gait::Sideways;
    return speed < 2.2f ? Gait::Walk : speed < 4 ? Gait::Jog : speed < 6.5f ? Gait::Run : Gait::Sprint;
}

/// The game's recordings keep to a man's path if they hear of him at each change, and every half second.
void TellGait(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    const int since = state.frame - player.body.clipFrame;
    if (player.body.act.action != Action::None && player.body.clip >= int(Gait::Count) && since < 50) return;
    if (since < 15 && player.body.clip >= 0) return;
    const int gait = int(GaitOf(player, setup.IsKeeper(man)));
    if (player.body.clip == gait && since < 50) return;
    player.body.clip = static_cast<int16_t>(gait);
    player.body.clipFrame = state.frame;
    state.Tell({Event::Clip, static_cast<int8_t>(man), static_cast<int16_t>(gait)});
}

void MoveFeet(Player& player, float height, int frame) {
    ForeseeMeeting(player, height, frame);
    if (!MoveFeetByAct(player, height, frame)) StepFeet(player.body.stride, MotionOf(player, height));
}

}   // namespace

void MoveBodies(State& state, const Setup& setup) {
    MoveMen(state, setup);
    if (setup.mode == Setup::Mode::Level) KeepApart(state, setup);   // recorded men have been apart already
    KeepMenOffTools(state, setup);
    for (int man = 0; man < state.Count(); ++man)
        KeepOffGoal(state.players[man], LiesAlong(state.players[man]) * LyingHalf);
    for (int man = 0; man < state.Count(); ++man) FollowRoot(state.players[man]);
    for (int man = 0; man < state.Count(); ++man) {
        MoveFeet(state.players[man], setup.players[man].height, state.frame);
        TellGait(state, setup, man);
    }
    MoveOfficials(state, setup);
}

void PutInHands(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    state.inHands = static_cast<int8_t>(man);
    Hold(player.body, HoldOf(state, man));
    player.body.holds = 1;
    state.ball.position = BallInHands(player, setup.players[man].height, state.frame);
}

Pose PoseOfficial(const State& state, int number) {
    const Player& official = state.officials[number];
    const Posture posture = ShownPosture(official, RestHeight, state.frame);
    FootTarget feet[2];
    ShownFeet(official, posture, RestHeight, state.frame, feet);
    return SolvePose(posture, official.position, Radians(official.facing), RestHeight, feet);
}

Pose PosePlayer(const State& state, const Setup& setup, int man) {
    const Player& player = state.players[man];
    const float height = setup.players[man].height;
    const Posture posture = ShownPosture(player, height, state.frame);
    FootTarget feet[2];
    ShownFeet(player, posture, height, state.frame, feet);
    Pose pose = SolvePose(posture, player.position, Radians(player.facing), height, feet);
    PlaceHands(pose, player, height, state.frame, state.inHands == man ? &state.ball.position : nullptr);
    if (!player.onFeet) KeepAboveGround(pose, height);
    return pose;
}

}   // namespace football
