/*
 * Sets the intents of players around a dead ball: where they stand, how fast they move and which
 * way they look. The wall is picked once by giving men the Wall job, which the jump and the hold
 * then read. Until the kick, the other functions rewrite intents frame by frame, and the run-up or
 * throw fixes a contact frame ahead of time. Which phase it is comes from state.play, so the calls
 * must follow that state.
 */
#include "football/play/SetPiece.h"

#include "football/play/Sense.h"
#include "football/play/Team.h"
#include "football/play/ball/Touches.h"

namespace football {
namespace {

constexpr float Distance915 = 9.15f;   // m that opponents stay away from the ball
constexpr float WallRange = 12;
constexpr int WallHolds = 75;          // frames after the kick
constexpr int JumpNotice = 30;         // frames that a jump takes from the crouch to its top
constexpr float LongestRunUp = 3.5f;   // m
constexpr float RunUpPush = 7;         // m/s² of his first step
constexpr int ThrowFrames = 48;
constexpr int KeeperSetsFor = 80;   // frames

// Leaves his point alone and only stops him, so a caller that wants him to move must set the speed
// afterwards.
void StandAndWatch(const State& state, Player& player) {
    player.intent.speed = 0;
    player.intent.faces = true;
    player.intent.facing = FacingAngle(state.ball.position.Flat() - player.position.Flat());
}

bool IsInWay(const Setup& setup, int team, Vec2 ball, Vec2 place) {
    const Vec2 goal = GoalOf(setup, team), way = Unit(goal - ball);
    const float ahead = Dot(place - ball, way);
    // From 2 to 12 m in front of the ball, and less than 3 m to either side of its line to the
    // goal.
    return ahead > 2 && ahead < WallRange && std::fabs(Cross(way, place - ball)) < 3;
}

/// Opponents go round the ball, on a circle that the rule leaves them.
void KeepAway(const State& state, const Setup& setup, Player& player) {
    // On a circle of 9.5 m, a straight step of 0.5 radians comes no nearer than 9.5 * cos(0.25),
    // about 9.2 m, still outside 9.15.
    constexpr float Room = Distance915 + 0.35f, Step = 0.5f;   // m, radians: the chord keeps the distance
    if (setup.start == Setup::Start::ThrowIn) return;
    const Vec2 ball = state.ball.position.Flat(), off = player.position.Flat() - ball;
    const Vec2 wanted = player.intent.point.Flat() - ball, way = wanted - off;
    // The spot on his straight way that comes closest to the ball; the 1e-3 avoids dividing by
    // zero when he is already at his point.
    const Vec2 nearest = off + way * Clamp01(-Dot(off, way) / std::max(Dot(way, way), 1e-3f));
    if (Length(nearest) >= Room) return;
    const float turn = std::clamp(AngleOf(Cross(off, wanted), Dot(off, wanted)), -Step, Step);
    player.intent.point = Raise(ball + Turn(Unit(off, {-1, 0}), turn) * Room, 0);
    player.intent.speed = std::clamp(player.intent.speed, 1.0f, 3.0f);
    player.intent.arrives = true;
}

}   // namespace

void PlaceWall(State& state, const Setup& setup) {
    if (setup.start != Setup::Start::FreeKick) return;
    const int team = setup.startTeam;
    for (int man = state.First(1 - team); man < state.End(1 - team); ++man) {
        Player& player = state.players[man];
        const Vec2 ball = state.ball.position.Flat();
        if (setup.IsKeeper(man) || !IsInWay(setup, team, ball, player.position.Flat())) continue;
        // This job keeps him out of the team's chasing, hunting and marking until HoldWall gives
        // him back.
        player.mind.job = Job::Wall;
        player.intent.stance = Stance::Wall;
    }
}

void WaitAtBall(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    if (state.inHands == man) {   // he looks into the field
        player.intent.speed = 0;
        player.intent.faces = true;
        player.intent.facing =
            state.play.setPiece ? setup.players[man].facing : FacingAngle(-player.position.Flat());
        return;
    }
    StandAndWatch(state, player);
    const Vec2 ball = state.ball.position.Flat(), off = player.position.Flat() - ball;
    // Within 3.5 m he stays where he is; from 5 m he walks straight in to 3.5 m.
    player.intent.point = Raise(ball + Limit(off, LongestRunUp), 0);
    if (Length(off) > LongestRunUp) player.intent.speed = 3;
}

void RunUpToBall(State& state, int man, Action kick, Vec2 aim) {
    Player& player = state.players[man];
    const float way = std::max(Distance(player.position.Flat(), state.ball.position.Flat()) - 0.3f, 0.0f);
    // The root is the time for a push that fades evenly to nothing: 3.2 m takes sqrt(9.6 / 7),
    // about 1.17 s. Beyond roughly 6.9 m the average of 4 m/s decides, and very near the ball the
    // 0.4 s.
    const float seconds = std::max({std::sqrt(3 * way / RunUpPush), way / 4, 0.4f});
    Act(player, kick, state.frame + static_cast<int>(seconds * FramesPerSecond), state.ball.position, aim);
    player.intent.runsUp = true;
    player.intent.point = Raise(state.ball.position.Flat() + aim * 1.5f, 0);   // he follows through
    player.intent.speed = 2;
    player.intent.arrives = true;
    player.intent.faces = false;
}

void StepIntoThrow(State& state, int man, Vec2 aim) {
    Player& player = state.players[man];
    Act(player, Action::ThrowIn, state.frame + ThrowFrames, state.ball.position, aim);
    player.intent.point = player.position + Raise(aim * 0.55f, 0);
    player.intent.speed = 1.2f;
    player.intent.arrives = player.intent.faces = true;
    player.intent.facing = FacingAngle(aim);
}

void FaceRunUp(State& state, const Setup& setup, int keeper, int kickFrame) {
    Player& player = state.players[keeper];
    const int left = kickFrame - state.frame;
    StandAndWatch(state, player);
    // The parity of the kick frame picks one side for the whole run-up; for the last 55 frames he
    // is back in the middle.
    const float sway = left > 55 ? (kickFrame % 2 ? 0.4f : -0.4f) : 0;
    player.intent.point = setup.players[keeper].start + Vec3{0, sway, 0};
    player.intent.speed = 1.2f;
    player.intent.arrives = true;
    // An exact match starts the action once, so no frame may be skipped.
    if (left != KeeperSetsFor) return;
    player.intent.action = Action::KeeperSets;
    player.intent.contactFrame = state.frame;
}

void JumpInWall(State& state, Vec3 ball) {
    for (int man = 0; man < state.Count(); ++man) {
        Player& player = state.players[man];
        const Vec2 way = (player.position - state.ball.position).Flat();
        const float speed = Length(ball.Flat());
        if (player.mind.job != Job::Wall || speed < 12 || Dot(Unit(ball.Flat()), Unit(way)) < 0.7f) continue;
        // Time for the ball to reach him, with 8% added. A ball due in 20 frames still gets a jump
        // that peaks after 30, and man % 3 spreads the jumps by 0, 2 or 4 frames.
        const int passes = static_cast<int>(1.08f * Length(way) / speed * FramesPerSecond);
        Act(player, Action::WallJump, state.frame + std::max(passes, JumpNotice) + man % 3 * 2, {}, -way);
    }
}

void WaitForSetPiece(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    const bool taken = state.play.answering >= 0;   // the taker runs up: now everybody moves
    if (setup.start == Setup::Start::Penalty || (!taken && state.frame < 10))
        return StandAndWatch(state, player);
    // Adding his number spreads the thinking over ten frames; in between, the lines below keep
    // correcting the same intent.
    if ((state.frame + man) % 10 == 0) ThinkOffBall(state, setup, man);
    if (!taken) player.intent.speed = std::min(player.intent.speed, 2.0f);
    StayOnside(state, setup, man);
    if (state.TeamOf(man) != setup.startTeam) KeepAway(state, setup, player);
}

bool HoldWall(State& state, int man) {
    Player& player = state.players[man];
    if (player.mind.job != Job::Wall) return false;
    if (!state.play.setPiece && state.frame > state.play.firstKick + WallHolds) {
        player.mind.job = Job::Place;
        player.intent.stance = Stance::Free;
        return false;
    }
    // Only before the kick, so that the intent of his jump is not overwritten while he holds.
    if (state.play.setPiece) StandAndWatch(state, player);
    return true;
}

}   // namespace football
