#include "football/play/ball/Blocks.h"

#include <optional>

#include "football/play/Sense.h"
#include "football/world/Random.h"

namespace football {
namespace {

constexpr float BlocksBeside = 1.5f, BlocksAhead = 9;   // m from the shot's way, and along it
constexpr float SlowestReading = 40;                    // frames after the answer
constexpr int WrongFooted = 45;                         // frames

/// 0 to 1.
float ReadsShooter(const Setup& setup, int man, int shooter) {
    return Edge(setup.Level(man, Property::DefensivePositioning), setup.Level(shooter, Property::Calmness));
}

/// One draw for each answer, when he sees the backswing.
bool ReadsShot(State& state, const Setup& setup, int man, int shooter) {
    Mind& mind = state.players[man].mind;
    if (mind.judgedAnswer != state.play.answerFrame) {
        mind.judgedAnswer = state.play.answerFrame;
        mind.readsShot = Chance(state.random) < ReadsShooter(setup, man, shooter);
    }
    return mind.readsShot;
}

/// The point of the shot's way that is nearest to him, if he is near enough to matter.
std::optional<Vec2> PlaceInShot(const Player& player, Vec2 from, Vec2 aim, float ahead) {
    const Vec2 way = Unit(aim - from), off = player.position.Flat() - from;
    const float along = Dot(off, way);
    if (along < 0.5f || along > ahead || std::fabs(Cross(way, off)) > BlocksBeside) return {};
    return from + way * along;
}

struct Shot {
    int from = -1;   // man; -1: nobody shoots
    Vec2 start, aim;
};

/// The answer is a shot, and the foot is on its way to the ball.
Shot ShotToCome(const State& state) {
    const int man = state.play.answering;
    if (man < 0) return {};
    const Touch& touch = state.players[man].mind.touch;
    if (touch.kind != Touch::Kick || touch.reply.kind != Reply::Shot) return {};
    return {man, state.players[man].intent.contact.Flat(), touch.reply.aim.Flat()};
}

/// Until it has come back from somewhere.
Shot ShotUnderWay(const State& state) {
    constexpr float Slowest = 5;   // m/s
    const Flight& flight = state.play.flight;
    const bool flies =
        flight.open && flight.shot && state.ball.velocity.x * Side(state.TeamOf(flight.from)) > Slowest;
    return flies ? Shot{flight.from, state.ball.position.Flat(), flight.aim.Flat()} : Shot{};
}

/// With his eyes on the ball.
void HurryTo(State& state, const Setup& setup, int man, Vec2 place) {
    Player& player = state.players[man];
    player.intent.point = Raise(place, 0);
    player.intent.speed = TopSpeed(state, setup, man);
    player.intent.arrives = player.intent.faces = true;
    player.intent.facing = FacingAngle((state.ball.position - player.position).Flat());
}

/// Away from `place` in its way. Whoever runs across it goes on.
void StepOut(State& state, const Setup& setup, int man, const Shot& shot, Vec2 place) {
    constexpr float Soon = 0.3f, Step = 2;   // s, m
    const Player& player = state.players[man];
    const Vec2 left = LeftOf(Unit(shot.aim - shot.start));
    const float beside = Dot((player.position + player.velocity * Soon).Flat() - place, left);
    HurryTo(state, setup, man, player.position.Flat() + left * std::copysign(Step, beside));
}

}   // namespace

bool StepIntoShot(State& state, const Setup& setup, int man) {
    const Shot shot = ShotToCome(state);
    if (shot.from < 0 || state.TeamOf(man) == 0) return false;
    const auto place = PlaceInShot(state.players[man], shot.start, shot.aim, BlocksAhead);
    if (!place) return false;
    if (!ReadsShot(state, setup, man, shot.from)) {
        StepOut(state, setup, man, shot, *place);
        return true;
    }
    if (state.frame - state.play.answerFrame < SlowestReading * (1 - ReadsShooter(setup, man, shot.from)))
        return false;
    HurryTo(state, setup, man, *place);
    return true;
}

bool ClearShot(State& state, const Setup& setup, int man) {
    constexpr float SeenFrom = 25;   // m
    Shot shot = ShotToCome(state);
    if (shot.from < 0) shot = ShotUnderWay(state);
    if (shot.from < 0 || shot.from == man || state.TeamOf(shot.from) != state.TeamOf(man)) return false;
    const auto place = PlaceInShot(state.players[man], shot.start, shot.aim, SeenFrom);
    if (place) StepOut(state, setup, man, shot, *place);
    return place.has_value();
}

void WrongFootBlockers(State& state, const Setup& setup) {
    const Flight& flight = state.play.flight;
    for (int man = 0; man < state.Count(); ++man) {
        Player& player = state.players[man];
        if (setup.IsKeeper(man) || !PlaceInShot(player, flight.start.Flat(), flight.aim.Flat(), BlocksAhead))
            continue;
        const bool isMate = !IsRival(state, man);   // he lifts his foot
        if (!isMate && ReadsShot(state, setup, man, flight.from)) continue;
        player.ballPassesUntil = state.frame + WrongFooted;
        if (!isMate) player.mind.triesAgain = player.ballPassesUntil;
    }
}

}   // namespace football
