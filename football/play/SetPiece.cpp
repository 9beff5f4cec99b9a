#include "football/play/SetPiece.h"

#include "football/play/Sense.h"
#include "football/play/Team.h"

namespace football {
namespace {

constexpr float Distance915 = 9.15f;   // m that opponents stay away from the ball
constexpr float WallRange = 12;
constexpr int JumpDelay = 16;   // frames from the kick until the wall is on its way up
constexpr int WallHolds = 55;   // frames after the kick

bool IsInWay(const Setup& setup, int team, Vec2 ball, Vec2 place) {
    const Vec2 goal = GoalOf(setup, team), way = Unit(goal - ball);
    const float ahead = Dot(place - ball, way);
    return ahead > 2 && ahead < WallRange && std::fabs(Cross(way, place - ball)) < 3;
}

void KeepAway(const State& state, const Setup& setup, Player& player) {
    const Vec2 ball = state.ball.position.Flat(), way = player.intent.point.Flat() - ball;
    if (setup.start == Setup::Start::ThrowIn || Length(way) >= Distance915) return;
    player.intent.point = Raise(ball + Unit(way) * Distance915, 0);
}

}   // namespace

void PlaceWall(State& state, const Setup& setup) {
    if (setup.start != Setup::Start::FreeKick) return;
    const int team = setup.startTeam;
    for (int man = state.First(1 - team); man < state.End(1 - team); ++man) {
        Player& player = state.players[man];
        if (!setup.IsKeeper(man) && IsInWay(setup, team, state.ball.position.Flat(), player.position.Flat()))
            player.mind.job = Job::Wall;
    }
}

void WaitForSetPiece(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    const bool taken = state.play.answering >= 0;   // the taker runs up: now everybody moves
    if (player.mind.job == Job::Wall || setup.start == Setup::Start::Penalty ||
        (!taken && state.frame < 10)) {
        player.intent.speed = 0;
        player.intent.faces = true;
        player.intent.facing = FacingAngle(state.ball.position.Flat() - player.position.Flat());
        return;
    }
    if ((state.frame + man) % 10 == 0) ThinkOffBall(state, setup, man);
    if (!taken) player.intent.speed = std::min(player.intent.speed, 2.0f);
    StayOnside(state, setup, man);
    if (state.TeamOf(man) != setup.startTeam) KeepAway(state, setup, player);
}

bool HoldWall(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    const int since = state.frame - state.play.firstKick;
    if (player.mind.job != Job::Wall || since > WallHolds) return false;
    player.intent.speed = 0;
    const bool jumps = state.play.flight.shot && since == 1 && setup.start == Setup::Start::FreeKick;
    if (jumps) {
        player.intent.action = Action::WallJump;
        player.intent.contactFrame = state.frame + JumpDelay;
    }
    return true;
}

}   // namespace football
