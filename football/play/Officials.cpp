#include "football/play/Officials.h"

namespace football {
namespace {

constexpr float LineY = 36.5f;

/// Behind the play of team 0, where no pass to the front comes, and well beside the ball: straight behind it
/// he would stand before whoever looks along the attack.
Vec2 RefereeSpot(Vec2 ball, float side) {
    return ball + Vec2{ball.x < -40 ? 7.0f : -7.0f, 10 * side};
}

void Watch(Player& official, Vec3 ball) {
    official.intent.faces = true;
    official.intent.facing = FacingAngle((ball - official.position).Flat());
}

void MoveReferee(const State& state, Player& referee) {
    const Vec2 ball = state.ball.position.Flat(), place = referee.position.Flat();
    Watch(referee, state.ball.position);
    if (state.play.goalFrame) {   // back to the middle: the pitch belongs to the scorer
        referee.intent.point = Raise(place * 0.9f, 0);
        referee.intent.speed = 1.4f;
        return;
    }
    float side = place.y < ball.y ? -1.0f : 1.0f;
    if (std::fabs(ball.y) > 12) side = ball.y > 0 ? -1.0f : 1.0f;
    const Vec2 spot = RefereeSpot(ball, side);
    const float way = Distance(spot, place);
    const bool runs = referee.intent.speed > 0 ? way > 0.8f : way > 2.5f;
    referee.intent.point = Raise(spot, 0);
    referee.intent.speed = runs ? std::clamp(0.9f * way, 1.2f, 7.5f) : 0;
}

/// Level with the last man but one, or with the ball if it is farther on.
void MoveAssistant(const State& state, Player& assistant, int end) {
    const float side = end == 0 ? 1.0f : -1.0f;   // of the half he watches
    const int defenders = 1 - end;
    float last = 0, lastButOne = 0;
    for (int man = state.First(defenders); man < state.End(defenders); ++man) {
        const float x = state.players[man].position.x * side;
        if (x > last)
            lastButOne = last, last = x;
        else
            lastButOne = std::max(lastButOne, x);
    }
    const float line = std::clamp(std::max(lastButOne, state.ball.position.x * side), 0.0f, 55.0f);
    assistant.intent.point = {line * side, -LineY * side, 0};
    const float way = std::fabs(assistant.intent.point.x - assistant.position.x);
    const bool runs = assistant.intent.speed > 0 ? way > 0.15f : way > 0.6f;
    assistant.intent.speed = runs ? std::clamp(2 * way, 0.8f, 7.5f) : 0;
    Watch(assistant, state.ball.position);
}

}   // namespace

void PlaceOfficials(State& state) {
    const Vec3 ball = state.ball.position;
    const float side = ball.y > 0 ? -1.0f : 1.0f;
    const Vec3 places[] = {Raise(RefereeSpot(ball.Flat(), side), 0), {30, -LineY, 0}, {-30, LineY, 0}};
    for (int i = 0; i < 3; ++i) {
        Player& official = state.officials[i];
        official = {};
        official.position = places[i];
        official.facing = FacingAngle((ball - places[i]).Flat());
        official.intent.point = places[i];
    }
}

void DirectOfficials(State& state) {
    MoveReferee(state, state.officials[0]);
    MoveAssistant(state, state.officials[1], 0);
    MoveAssistant(state, state.officials[2], 1);
}

}   // namespace football
