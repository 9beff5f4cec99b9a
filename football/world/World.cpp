#include "football/world/World.h"

#include <span>

#include "football/bodies/Acts.h"
#include "football/play/Officials.h"

namespace football {
namespace {

constexpr float HeardBounce = 0.5f;   // m/s; softer ones are a ball that lies

/// A part of a body that the ball bounces off.
struct Limb {
    Bone from, to;
    float radius;
};
constexpr std::size_t TrunkLimbs = 2;   // the first ones
constexpr Limb Limbs[] = {{Hips, Head, 0.15f},          {Head, Head, 0.11f},
                          {LeftThigh, LeftShin, 0.09f}, {RightThigh, RightShin, 0.09f},
                          {LeftShin, LeftFoot, 0.06f},  {RightShin, RightFoot, 0.06f}};

Vec3 NearestOn(Vec3 a, Vec3 b, Vec3 point) {
    const Vec3 way = b - a;
    return a + way * Clamp01(Dot(point - a, way) / std::max(Dot(way, way), 1e-6f));
}

/// What of a man stops the ball now.
struct Solid {
    std::span<const Limb> limbs;
    bool isBeaten = false;   // the ball gets past his legs, but not straight through one
};

/// Bounces off the first limb on the ball's way; the body gives a little.
bool HitMan(State& state, const Setup& setup, int man, Vec3 before, const Solid& solid) {
    Ball& ball = state.ball;
    const Player& player = state.players[man];
    const Joints joints(PosePlayer(state, setup, man), setup.players[man].height);
    const Vec3 way = ball.position - before, ahead = Unit(way);
    const int steps = 1 + static_cast<int>(Length(way) / 0.05f);
    for (int step = 1; step <= steps; ++step) {
        const Vec3 at = before + way * (static_cast<float>(step) / steps);
        for (const Limb& limb : solid.limbs) {
            const Vec3 end = limb.to == Head && limb.from == Head ? joints.Skull() : joints.at[limb.to];
            const Vec3 near = NearestOn(joints.at[limb.from], end, at);
            const float reach = limb.radius + setup.ballRules.radius;
            if (Dot(at - near, at - near) >= reach * reach) continue;
            if (solid.isBeaten && &limb >= Limbs + TrunkLimbs) {
                const Vec3 nearest = at + ahead * Dot(near - at, ahead);
                if (Distance(nearest, NearestOn(joints.at[limb.from], end, nearest)) > limb.radius) continue;
            }
            const Vec3 normal = Unit(at - near, Unit(before - near));
            const float speed = -Dot(ball.velocity - player.velocity, normal);
            if (speed <= 0) continue;   // it is on its way out already
            ball.position = at + normal * std::min(reach - Distance(at, near), 0.02f);
            ball.position.z = std::max(ball.position.z, setup.ballRules.radius);
            ball.velocity = (ball.velocity + normal * (1.45f * speed)) * 0.75f;
            ball.spin *= 0.5f;
            state.Tell({Event::BodyHit, static_cast<int8_t>(man), -1, speed, 0, ball.position});
            return true;
        }
    }
    return false;
}

/// Legs let the ball by when he is playing it or has been beaten; trunk and head only for the moment in which
/// head or hands are at it.
Solid SolidLimbs(const Player& player, int frame, float speed) {
    constexpr float Fast = 10;       // m/s; a slower one is at somebody's feet
    constexpr int FollowsHim = 25;   // frames after his touch
    const ActionProgress& act = player.body.act;
    const int toContact = act.contact - frame;
    const bool plays = TouchesBall(act.action) && std::abs(toContact) < 22;
    if (frame <= player.touchFrame + 4 || (plays && toContact >= 0 && toContact < 4)) return {};
    const bool isHis = frame <= player.touchFrame + FollowsHim;
    const bool isBeaten = plays || player.ballPassesUntil >= frame;
    if (isHis || (isBeaten && speed < Fast)) return {std::span(Limbs).first(TrunkLimbs)};
    return {Limbs, isBeaten};
}

void HitMen(State& state, const Setup& setup, Vec3 before) {
    const Vec3 way = state.ball.position - before;
    if (state.ball.position.z > 2.6f || Dot(way, way) < 1e-8f) return;
    const float farthest = Length(way) + 1.4f;
    for (int man = 0; man < state.Count(); ++man) {
        const Player& player = state.players[man];
        const Vec2 off = (player.position - before).Flat();
        if (Dot(off, off) > farthest * farthest) continue;
        const Vec2 near =
            NearestOn(before, state.ball.position, player.position).Flat() - player.position.Flat();
        const float reach = player.onFeet ? 0.75f : 1.3f;
        if (Dot(near, near) > reach * reach) continue;
        const Solid solid = SolidLimbs(player, state.frame, Length(state.ball.velocity));
        const bool below = solid.limbs.size() <= TrunkLimbs && player.onFeet && state.ball.position.z < 0.5f;
        if (!solid.limbs.empty() && !below && HitMan(state, setup, man, before, solid)) return;
    }
}

/// The ball goes with the hands, and from where it was caught softly to where it is held.
void CarryInHands(State& state, const Setup& setup) {
    const int man = state.inHands;
    Ball& ball = state.ball;
    const Vec3 before = ball.position;
    const Player& player = state.players[man];
    Vec3 held = BallInHands(player, setup.players[man].height, state.frame);
    held.z = std::max(held.z, setup.ballRules.radius);
    const Vec3 moved = before + player.velocity * FrameTime;
    const Action action = player.body.act.action;
    const bool throws = action == Action::ThrowIn || action == Action::KeeperThrow;
    ball.position = Mix(moved, held, throws ? 0.35f : 0.16f);
    ball.velocity = (ball.position - before) / FrameTime;
    ball.spin = {};
    ball.net = NetSide::Outside;
}

void TellBall(State& state, const BallStep& step) {
    const Vec3 where = state.ball.position;
    if (step.landing > HeardBounce) state.Tell({Event::Bounce, -1, -1, step.landing, 0, where});
    if (step.woodwork > 0) state.Tell({Event::Woodwork, -1, -1, step.woodwork, 0, where});
    if (step.net)
        state.Tell({Event::Net, -1, static_cast<int16_t>(where.x > 0 ? 0 : 1), Length(state.ball.velocity), 0,
                    where});
}

/// Boards behind the lines: the end ones, the side ones, cut corners between them.
void HitBoards(State& state, const Setup& setup) {
    const Setup::Boards& boards = setup.boards;
    Ball& ball = state.ball;
    if (boards.endX <= 0 || boards.sideY <= 0 || ball.position.z > boards.height + 0.1f) return;
    const float x = std::fabs(ball.position.x), y = std::fabs(ball.position.y), r = setup.ballRules.radius;
    const Vec2 sign{ball.position.x < 0 ? -1.0f : 1.0f, ball.position.y < 0 ? -1.0f : 1.0f};
    const Vec2 corner = Unit(Vec2{boards.sideY - boards.endHalfWidth, boards.endX - boards.sideHalfLength});
    const struct {
        Vec2 normal;
        float out;
    } walls[] = {
        {{1, 0}, x + r - boards.endX},
        {{0, 1}, y + r - boards.sideY},
        {corner, Dot(corner, Vec2{x, y} - Vec2{boards.endX, boards.endHalfWidth}) + r},
    };
    for (const auto& wall : walls) {
        if (wall.out <= 0) continue;
        const Vec2 normal{wall.normal.x * sign.x, wall.normal.y * sign.y};
        const float speed = Dot(ball.velocity.Flat(), normal);
        if (wall.out > std::max(speed, 0.f) * FrameTime + r) continue;   // it has come down behind them
        ball.position -= Raise(normal * wall.out, 0);
        if (speed <= 0) continue;
        ball.velocity -= Raise(normal * (1.5f * speed), 0);
        state.Tell({Event::Board, -1, -1, speed, 0, ball.position});
    }
}

/// While the goal at +x is closed, its mouth is a wall.
bool HitClosedGoal(State& state, const Setup& setup, Vec3 before) {
    Ball& ball = state.ball;
    const BallRules& rules = setup.ballRules;
    const float wall = rules.goalLine - 0.06f - rules.radius;
    if (setup.keys.goal_shootable || before.x > wall || ball.position.x <= wall) return false;
    const Vec3 at = Mix(before, ball.position, (wall - before.x) / (ball.position.x - before.x));
    if (std::fabs(at.y) > rules.goalHalfWidth || at.z > rules.goalHeight) return false;
    state.Tell({Event::ClosedGoal, -1, -1, ball.velocity.x, 0, at});
    ball.position = {wall - (ball.position.x - wall) * 0.6f, ball.position.y, ball.position.z};
    ball.velocity.x *= -0.6f;
    ball.net = NetSide::Outside;
    return true;
}

void FlyOn(State& state, const Setup& setup) {
    const Vec3 before = state.ball.position;
    const BallStep step = MoveBall(state.ball, setup.ballRules);
    if (setup.mode == Setup::Mode::Level) HitMen(state, setup, before);
    HitClosedGoal(state, setup, before);
    HitBoards(state, setup);
    TellBall(state, step);
    MoveNets(state.nets, state.ball, step, state.frame);
    MoveTools(state, setup, before);
}

/// Foot, head or hands are at the ball: football decides what comes of it.
void TellContacts(State& state, const Setup& setup) {
    for (int man = 0; man < state.Count(); ++man) {
        Player& player = state.players[man];
        ActionProgress& act = player.body.act;
        if (act.contact != state.frame || !TouchesBall(act.action)) continue;
        if (Distance(state.ball.position, act.ball) < 0.25f || state.inHands == man)
            act.ball = state.ball.position;
        ForeseeMeeting(player, setup.players[man].height,
                       state.frame);   // a head follows the ball to where it is now
        const float miss =
            MissOf(PosePlayer(state, setup, man), player, setup.players[man].height, state.ball.position);
        state.Tell({Event::Contact, static_cast<int8_t>(man), -1, Length(state.ball.velocity), miss,
                    state.ball.position});
        const bool kicks = act.action < Action::StandingTackle && act.action != Action::Control &&
                           act.action != Action::Dribble;
        if (kicks && state.tools.kicked < 0) state.tools.kicked = state.frame;
        if (player.onFeet) player.intent.action = Action::None;   // what follows is only for the eye
    }
}

/// m/s of a man who begins the level in one of these gaits.
float StartSpeed(const PlayerSetup& man) {
    constexpr std::pair<std::string_view, float> gaits[] = {
        {"walk", 1.4f}, {"jog", 3}, {"run", 5}, {"sprint", 7}};
    for (const std::string& clip : man.startClips)
        for (const auto& [name, speed] : gaits)
            if (clip == name) return speed;
    return 0;
}

/// He stands there, or has been running for a second and is just passing the place.
void PlaceMan(Player& player, Vec3 place, float facing, float height, int number, float speed = 0) {
    constexpr int RunUp = 100;   // frames
    player = {};
    player.velocity = Raise(FacingDirection(facing) * speed, 0);
    player.facing = facing;
    player.intent.point = player.position = Raise(place.Flat(), 0);
    player.intent.facing = facing;
    Stride& stride = player.body.stride;
    StandStill(stride, MotionOf(player, height));
    stride.velocity = player.velocity.Flat();
    stride.habit = std::fmod(0.618f * static_cast<float>(number + 1), 1.0f);
    for (int frame = speed > 0 ? RunUp : 0; frame >= 0; --frame) {
        player.position = Raise(place.Flat(), 0) - player.velocity * (FrameTime * static_cast<float>(frame));
        if (speed > 0) StepFeet(stride, MotionOf(player, height));
    }
}

}   // namespace

void PlaceWorld(State& state, const Setup& setup) {
    for (int man = 0; man < state.Count(); ++man)
        PlaceMan(state.players[man], setup.players[man].start, setup.players[man].facing,
                 setup.players[man].height, man, StartSpeed(setup.players[man]));
    state.ball = {};
    state.ball.position = setup.ballPosition;
    state.ball.position.z = std::max(state.ball.position.z, setup.ballRules.radius);
    state.ball.velocity = setup.ballVelocity;
    state.nets = {};
    PlaceOfficials(state);
    for (Player& official : state.officials) StandStill(official.body.stride, MotionOf(official, RestHeight));
    PlaceTools(state, setup);
}

void MoveBall(State& state, const Setup& setup) {
    if (state.inHands >= 0) {
        CarryInHands(state, setup);
        MoveNets(state.nets, state.ball, {}, state.frame);
        MoveTools(state, setup, state.ball.position);
    } else {
        FlyOn(state, setup);
    }
    TellContacts(state, setup);
}

}   // namespace football
