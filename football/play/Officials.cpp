#include "football/play/Officials.h"

namespace football {
namespace {

constexpr float LineY = 36.5f;

/// Where the ball will be played next: where somebody gets to it, or on the way of the man who has it.
Vec2 PlaceOfPlay(const State& state) {
    constexpr float Ahead = 0.6f;   // s
    const Play& play = state.play;
    if (play.owner >= 0) return (state.ball.position + state.players[play.owner].velocity * Ahead).Flat();
    const Flight& flight = play.flight;
    if (flight.open && flight.shot) return flight.start.Flat();   // he watches it from where he is
    if (flight.open && flight.arrives > state.frame) return flight.aim.Flat();
    int soonest = play.path.start + play.path.count;
    for (const TeamPlan& team : play.teams)
        if (team.chaser >= 0 && team.chaserFrame > state.frame) soonest = std::min(soonest, team.chaserFrame);
    const int point = soonest - play.path.start;
    return (point > 0 && point < play.path.count ? play.path.points[point] : state.ball.position).Flat();
}

/// Along which one looks over whoever plays the ball there. Until that is decided, to the goal, but from
/// beside it at those before it.
Vec2 LooksOver(const State& state, Vec2 ball) {
    constexpr Vec2 Goal{55, 0};
    constexpr float Softens = 6, ToBox = 3;   // m
    const Play& play = state.play;
    if (play.owner >= 0 && play.readySince > play.ownedSince) return play.looks;
    const Vec2 way = Goal - ball;
    const float ahead = std::hypot(way.x, Softens);
    return Unit(Vec2{ahead - ToBox * std::fabs(way.y) / ahead, way.y});
}

/// Well beside whoever plays the ball: neither where he aims nor before whoever looks over him. The referee
/// leaves that line by a short way, doesn't cross it, and stays out of the penalty area.
Vec2 RefereeSpot(Vec2 place, Vec2 play, Vec2 looks) {
    constexpr float Aside = 12, Sector = 0.8f, Crossing = 12;   // m; a tangent; m that it is worth
    constexpr float BeforeBox = 33, SideLine = 33;
    const float side = Cross(looks, place - play) < 0 ? -1.0f : 1.0f;
    Vec2 best;
    float least = 1e6f;
    for (const float ahead : {-10.0f, -5.0f, 0.0f, 5.0f})
        for (const float on : {side, -side}) {
            const float aside = Aside + Sector * std::max(ahead, 0.0f);
            const Vec2 spot = play + looks * ahead + LeftOf(looks) * (on * aside);
            const float outside =
                std::max(spot.x - BeforeBox, 0.0f) + 9 * std::max(std::fabs(spot.y) - SideLine, 0.0f);
            const float price = Distance(place, spot) + 2 * outside + (on == side ? 0 : Crossing);
            if (price < least) least = price, best = spot;
        }
    return best;
}

void Watch(Player& official, Vec3 ball) {
    official.intent.faces = true;
    official.intent.facing = FacingAngle((ball - official.position).Flat());
}

/// Beside whoever celebrates, on the side where he is already: the cameras look at the scorer along the
/// pitch.
Vec2 SpotAtCelebration(Vec2 referee, Vec2 scorer) {
    const float aside = scorer.y + (referee.y < scorer.y ? -17.0f : 17.0f);
    return {scorer.x - 8, std::clamp(aside, -34.0f, 34.0f)};
}

/// On his way he sees who is about to run into him, and lets him by.
void LetBy(const State& state, Player& referee) {
    constexpr float Room = 1.2f, Pace = 4;   // m, m/s
    float soonest = 0.8f;                    // s
    Vec2 aside;
    for (int man = 0; man < state.Count(); ++man) {
        const Vec2 off = (referee.position - state.players[man].position).Flat();
        const Vec2 comes = (state.players[man].velocity - referee.velocity).Flat();
        const float seconds = Dot(off, comes) / std::max(Dot(comes, comes), 0.1f);
        const Vec2 beside = off - comes * seconds;
        if (seconds < 0 || seconds > soonest || Length(beside) > Room) continue;
        soonest = seconds;
        aside = Unit(beside, LeftOf(Unit(comes)));
    }
    if (aside == Vec2{}) return;
    Intent& intent = referee.intent;
    const Vec2 way = (intent.point - referee.position).Flat();
    intent.point = referee.position + Raise((intent.speed > 0 ? Unit(way) : Vec2{}) + aside, 0) * 2;
    intent.speed = std::max(intent.speed, Pace);
}

void MoveReferee(const State& state, Player& referee) {
    const Vec2 place = referee.position.Flat();
    Watch(referee, state.ball.position);
    if (state.play.goalFrame) {
        const int scorer = std::max<int>(state.play.scorer, 0);
        referee.intent.point = Raise(SpotAtCelebration(place, state.players[scorer].position.Flat()), 0);
        referee.intent.speed = 8;
        return;
    }
    const Vec2 play = PlaceOfPlay(state), looks = LooksOver(state, play);
    const Vec2 spot = RefereeSpot(place, play, looks);
    const float way = Distance(spot, place);
    const bool runs = referee.intent.speed > 0 ? way > 0.8f : way > 2.5f;
    referee.intent.point = Raise(spot, 0);
    referee.intent.speed = runs ? std::clamp(1.5f * way, 1.2f, 8.0f) : 0;
}

/// Level with the last man but one, or with the ball if it is farther on. Who plays the ball at that line has
/// room: the assistant waits behind him, where the picture ends.
float PlaceOnLine(const State& state, int end) {
    constexpr float AtLine = 3, Behind = 10;      // m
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
    const Vec3 ball = state.ball.position;
    const float line = std::clamp(std::max(lastButOne, ball.x * side), 0.0f, 55.0f) * side;
    const bool isInWay = std::fabs(ball.y + LineY * side) < AtLine && std::fabs(line - ball.x) < Behind;
    return isInWay ? ball.x - Behind : line;
}

void MoveAssistant(const State& state, Player& assistant, int end) {
    assistant.intent.point = {PlaceOnLine(state, end), end == 0 ? -LineY : LineY, 0};
    const float way = std::fabs(assistant.intent.point.x - assistant.position.x);
    const bool runs = assistant.intent.speed > 0 ? way > 0.15f : way > 0.6f;
    assistant.intent.speed = runs ? std::clamp(2 * way, 0.8f, 7.5f) : 0;
    Watch(assistant, state.ball.position);
}

}   // namespace

void PlaceOfficials(State& state) {
    const Vec3 ball = state.ball.position;
    const Vec2 play = ball.Flat(), inside{play.x - 8, play.y - std::copysign(10.0f, play.y)};
    const Vec3 places[] = {Raise(RefereeSpot(inside, play, LooksOver(state, play)), 0),
                           {PlaceOnLine(state, 0), -LineY, 0},
                           {PlaceOnLine(state, 1), LineY, 0}};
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
    LetBy(state, state.officials[0]);
    MoveAssistant(state, state.officials[1], 0);
    MoveAssistant(state, state.officials[2], 1);
}

}   // namespace football
