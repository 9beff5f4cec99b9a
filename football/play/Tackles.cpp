#include "football/play/Sense.h"
#include "football/play/Team.h"
#include "football/play/ball/OnBall.h"
#include "football/play/ball/Touches.h"
#include "football/world/Random.h"

namespace football {
namespace {

/// He is out of it for a moment, and the ball gets past him.
void Beat(State& state, int loser, int frames) {
    Player& player = state.players[loser];
    player.mind.restsUntil = state.frame + frames;
    player.ballPassesUntil = state.frame + frames;
    player.mind.touch.kind = Touch::None;
    player.intent.action = Action::Stumble;
    player.intent.contactFrame = state.frame + 1;
}

/// The ball is off the opponent's feet but not yet his: he lies on the ground.
void PokeAway(State& state, const Setup& setup, int man) {
    state.play.owner = -1;
    const Vec2 away = Turn(state.players[man].intent.aim.Flat(), 0.6f * (Chance(state.random) - 0.5f));
    const Vec2 velocity = away * (3.5f + 2 * Chance(state.random));
    TouchBall(state, setup, man, Raise(velocity, 0), RollingSpin(velocity, setup.ballRules.radius));
}

/// The tackle that gets to the ball between two touches of its owner: on his feet if he can, else sliding.
struct TacklePlan {
    Action action = Action::None;
    Meeting meeting;
};

TacklePlan PlanTackle(State& state, const Setup& setup, int man) {
    const Player &player = state.players[man], &rival = state.players[state.play.owner];
    const int last = IsActing(state, rival) ? rival.intent.contactFrame - 1 : state.frame + 30;
    const float way = Distance(state.ball.position.Flat(), player.position.Flat());
    if (way > 4) return {};
    const Meeting standing = MeetBall(state, setup, man, state.frame + 14, {0.45f});
    if (way < 2.2f && standing.frame && standing.frame <= std::min(last, state.frame + 30))
        return {Action::StandingTackle, standing};
    // only where it matters, and at a run
    if (!state.play.lastDitchEnd || Length(player.velocity) < 4) return {};
    const float reach = 1.5f + 0.7f * setup.Level(man, Property::SlidingTackle);
    const Meeting sliding = MeetBall(state, setup, man, state.frame + 24, {reach});
    if (!sliding.frame || sliding.frame > std::min(last, state.frame + 40)) return {};
    return {Action::SlidingTackle, sliding};
}

}   // namespace

void FinishTackle(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    const int loser = state.play.owner;
    const bool slides = player.body.act.action == Action::SlidingTackle;
    const int rests = static_cast<int>(100 * (1.1f - 0.5f * setup.Level(man, Property::Resilience)));
    if (slides) player.mind.restsUntil = state.frame + rests + 30;
    if (!player.mind.touch.wins || loser < 0) {
        if (!slides) Beat(state, man, rests);
        return;
    }
    Beat(state, loser, static_cast<int>(100 * (1.0f - 0.5f * setup.Level(loser, Property::Resilience))));
    if (slides) return PokeAway(state, setup, man);
    const Vec2 away = Unit(state.ball.position.Flat() - state.players[loser].position.Flat(),
                           FacingDirection(player.facing));
    // past the loser on the goal's side, or he would stand in the way of the next pass
    const Vec2 toGoal = GoalOf(setup, state.TeamOf(man)) - state.ball.position.Flat();
    TakeOver(state, setup, man);
    TouchBall(state, setup, man, Raise(Turn(away, std::copysign(0.5f, Cross(away, toGoal))) * 2.5f, 0), {});
}

void TryTackle(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Mind& mind = player.mind;
    const int owner = state.play.owner;
    if (!MayTackle(state, setup, man) || IsActing(state, player) || mind.restsUntil > state.frame) return;
    if (mind.triesAgain > state.frame) return;
    const TacklePlan plan = PlanTackle(state, setup, man);
    if (plan.action == Action::None) return;
    const Vec3 ball = plan.meeting.ball;
    if (state.TeamOf(man) == 1 && setup.keys.ai_lesstackle && Chance(state.random) < 0.5f) {
        mind.triesAgain = state.frame + 80;
        return;
    }
    const float resists = (setup.Level(owner, Property::Dribble) + setup.Level(owner, Property::Balance)) / 2;
    const bool slides = plan.action == Action::SlidingTackle;
    const auto skill = slides ? Property::SlidingTackle : Property::StandingTackle;
    float chance = 0.45f + 0.55f * (setup.Level(man, skill) - resists);
    if (man == state.play.burst) chance += 0.4f;
    // opponents who begin with the ball lose it soon, so that the player gets his question
    if (state.play.answers == 0 && state.play.cause == Cause::None && state.TeamOf(man) == 0) chance = 1;
    mind.touch = {.kind = Touch::Tackle, .wins = Chance(state.random) < chance};
    const Vec3 contact =
        mind.touch.wins ? ball : ball - Raise(Unit((ball - player.position).Flat()) * 0.3f, 0);
    Act(player, plan.action, plan.meeting.frame, contact, (ball - player.position).Flat());
    if (slides) state.play.Tell(Op::SoundSlide, {man});
}

}   // namespace football
