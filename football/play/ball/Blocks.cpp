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

/// The point of the shot's way that is nearest to him, if he is near enough to matter.
std::optional<Vec2> PlaceInShot(const Player& player, Vec2 from, Vec2 aim) {
    const Vec2 way = Unit(aim - from), off = player.position.Flat() - from;
    const float along = Dot(off, way);
    if (along < 0.5f || along > BlocksAhead || std::fabs(Cross(way, off)) > BlocksBeside) return {};
    return from + way * along;
}

}   // namespace

bool StepIntoShot(State& state, const Setup& setup, int man) {
    const Play& play = state.play;
    if (play.answering < 0 || state.TeamOf(man) == 0) return false;
    const Player& shooter = state.players[play.answering];
    const Touch& touch = shooter.mind.touch;
    if (touch.kind != Touch::Kick || touch.reply.kind != Reply::Shot) return false;
    if (state.frame - play.answerFrame < SlowestReading * (1 - ReadsShooter(setup, man, play.answering)))
        return false;
    Player& player = state.players[man];
    const auto place = PlaceInShot(player, shooter.intent.contact.Flat(), touch.reply.aim.Flat());
    if (!place) return false;
    player.intent.point = Raise(*place, 0);
    player.intent.speed = TopSpeed(state, setup, man);
    player.intent.arrives = player.intent.faces = true;
    player.intent.facing = FacingAngle((state.ball.position - player.position).Flat());
    return true;
}

void WrongFootBlockers(State& state, const Setup& setup) {
    const Flight& flight = state.play.flight;
    const int team = 1 - state.TeamOf(flight.from);
    for (int man = state.First(team); man < state.End(team); ++man) {
        Player& player = state.players[man];
        if (setup.IsKeeper(man) || !PlaceInShot(player, flight.start.Flat(), flight.aim.Flat())) continue;
        if (Chance(state.random) < ReadsShooter(setup, man, flight.from)) continue;
        player.ballPassesUntil = player.mind.triesAgain = state.frame + WrongFooted;
    }
}

}   // namespace football
