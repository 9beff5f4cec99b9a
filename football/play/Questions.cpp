#include "football/play/Questions.h"

#include "football/play/OnBall.h"
#include "football/play/Rules.h"
#include "football/play/Scripts.h"
#include "football/play/Sense.h"
#include "football/play/Team.h"

namespace football {
namespace {

constexpr int SetPieceWait = 20;   // frames, so that the picture lives
constexpr int LongestWait = 80;    // frames with the ball until he is asked in any case
constexpr float ClosePressure = 2.6f;

/// How ready men are to shoot from there: 0 never, 1 whenever the way is open.
float ShotReadiness(const Keys& keys, float distance) {
    const float ideal = std::max(keys.idealShotDistance, 1.0f);
    if (distance > 2 * ideal) return 0;
    return Clamp01(Mix(keys.max_shot_odds, keys.min_shot_odds, Clamp01((distance / ideal - 1) / 0.5f)));
}

struct Options {
    PassView pass;   // the best one
    int receiver = -1;
    float shot = 0;   // chance of a goal from here; 0 with more than one man in the way
    bool goalOpen = false;
};

/// The player can aim up to 35 degrees beside the suggestion: one with other mates near it leaves him a
/// choice.
int MatesBeside(const State& state, int man, int receiver, Vec2 from, Vec2 aim) {
    const Vec2 way = Unit(aim - from);
    int mates = 0;
    for (int mate = 1; mate < state.End(0); ++mate) {
        const Vec2 other = Unit(state.players[mate].position.Flat() - from);
        if (mate != man && mate != receiver && Dot(way, other) > 0.82f) ++mates;
    }
    return mates;
}

Options FindOptions(const State& state, const Setup& setup, int man, Vec2 from) {
    Options options;
    const PassSense sense(state, setup, 0);
    for (int mate = 0; mate < state.End(0); ++mate) {
        if (mate == man || setup.IsKeeper(mate) || IsOffsidePlace(state, setup, mate)) continue;
        PassView view = sense.To(from, mate);
        const bool corner = IsCornerKick(state, setup);
        if (!corner && view.chance < setup.KeysOf(man).ai_pass_minimum) continue;
        if (setup.keys.ai_passto_hero && mate == setup.hero) view.worth *= 1.5f;
        if (corner)   // everybody is marked: half a metre must do
            view.worth =
                GoalChance(setup, 0, view.aim) * (0.5f + 0.25f * std::min(sense.Gap(view.aim), 2.0f));
        if (MatesBeside(state, man, mate, from, view.aim) == 0) view.worth *= 0.85f;
        if (options.receiver < 0 || view.worth > options.pass.worth)
            options.pass = view, options.receiver = mate;
    }
    const int before = sense.MenBeforeGoal(from);
    options.goalOpen = before == 0;
    if (before <= 1) options.shot = GoalChance(setup, 0, from) * (before ? 0.6f : 1.0f);
    return options;
}

bool SuggestsShot(const Setup& setup, int man, const Options& options, Vec2 from) {
    const Keys& keys = setup.KeysOf(man);
    const float ready = ShotReadiness(keys, Distance(from, GoalOf(setup, 0)));
    return options.shot >= 0.25f && ready > 0 &&
           options.shot * ready >= 1.6f * keys.ai_pass_weight * options.pass.worth * (1 - ready);
}

bool IsTimeToAsk(State& state, const Setup& setup, int man, const Options& options, Vec2 from) {
    const Play& play = state.play;
    if (play.setPiece) return state.frame >= SetPieceWait;
    if (state.inHands == man) return state.frame > play.ownedSince + 60;
    const int waited = state.frame - play.ownedSince;
    // his foot must be at the ball soon after the answer
    const Meeting touch = MeetBall(state, setup, man, state.frame + 12);
    if (!touch.frame || touch.frame > state.frame + 32) return false;
    if (play.askSoon || waited >= LongestWait) return true;
    if (waited < (state.players[man].mind.beats >= 0 ? 70 : 8)) return false;
    const PassSense sense(state, setup, 0);
    if (sense.Gap(state.players[man].position.Flat()) < ClosePressure) return true;
    const float distance = Distance(from, GoalOf(setup, 0));
    if (options.goalOpen && distance < 30) return distance < 15;   // he runs on towards the open goal
    const float bar = 1.5f - 0.8f * waited / LongestWait;
    return options.pass.worth / Worth(setup, 0, from) > bar;
}

/// Nobody snatches the ball from a man who has been asked.
void StopRivals(State& state, int man) {
    for (int other = state.First(1); other < state.End(1); ++other) {
        Player& rival = state.players[other];
        const Touch::Kind touch = rival.mind.touch.kind;
        if (touch == Touch::None || touch == Touch::Save) continue;
        rival.mind.touch.kind = Touch::None;
        rival.intent.action = Action::None;
        rival.mind.triesAgain = state.players[man].intent.contactFrame + 10;
    }
}

/// What he would do in the player's place, as a point to aim at.
Vec3 Suggest(const Setup& setup, const Options& options, Vec2 from, bool shoot) {
    const Vec2 goal = GoalOf(setup, 0);
    const float corner = setup.keys.goalHalfWidth - 0.8f;
    if (shoot) return {goal.x, from.y > 0 ? -corner : corner, 1};   // inside the far post
    if (options.receiver >= 0) return Raise(options.pass.aim, 0);
    return Raise(from + Unit(goal - from) * 15, 0);
}

Question MakeQuestion(const State& state, const Setup& setup, int man, const Options& options, Vec2 from) {
    const Play& play = state.play;
    const bool inHands = state.inHands == man;
    Question question;
    question.sequence = play.answers - play.ownAnswers;
    question.frame = state.frame;
    question.player = man;
    question.ball = state.ball.position;
    question.shoot = SuggestsShot(setup, man, options, from) && !inHands;
    if (!question.shoot) question.target = options.receiver;
    const Vec3 suggestion = Suggest(setup, options, from, question.shoot);
    question.suggestion = suggestion - state.ball.position;
    const Vec2 way = (question.shoot ? GoalOf(setup, 0) : suggestion.Flat()) - from;
    question.angle = Degrees(std::atan2(-way.y, way.x));
    question.mayFeint = !play.setPiece && !inHands;
    question.mayForceShot = Distance(from, GoalOf(setup, 0)) < 40 && !inHands;
    question.distanceLimit = inHands ? 25 : 35 + 25 * setup.Level(man, Property::HighPass);
    for (int mate = 0; mate < state.End(0); ++mate)
        if (IsOffsidePlace(state, setup, mate)) question.offside |= 1u << mate;
    return question;
}

void Ask(State& state, const Setup& setup, int man, const Options& options, Vec2 from, bool firstTime) {
    Play& play = state.play;
    play.question = MakeQuestion(state, setup, man, options, from);
    if (play.lastToucher != man) {   // also for a man about to play it first time
        play.lastToucher = static_cast<int8_t>(man);
        play.Tell(Op::LastTouch, {man, setup.players[man].id});
    }
    if (firstTime) {
        play.question.firstTime = true;
        play.question.mayFeint = false;
        play.Tell(Op::FirstTime, {man, setup.players[man].id});
        StopRivals(state, man);
    }
    play.askSoon = false;
    play.Tell(Op::Question);
    play.phase = Phase::Halted;
}

/// A shot or a pass straight from the flight is better when there will be no time to control the ball.
int FirstTimePlayer(const State& state) {
    const Play& play = state.play;
    const int man = play.teams[0].chaser;
    if (play.owner >= 0 || man < 0 || !play.flight.open || state.TeamOf(play.flight.from) != 0) return -1;
    const Player& player = state.players[man];
    const bool touches = player.mind.touch.kind == Touch::Control && player.intent.action != Action::None;
    return touches && player.intent.contactFrame == state.frame + 2 ? man : -1;
}

}   // namespace

void AskIfReady(State& state, const Setup& setup) {
    Play& play = state.play;
    if (play.cause != Cause::None && play.owner < 0) return;
    if (state.frame < setup.startDelay) return;
    const int first = FirstTimePlayer(state);
    if (first >= 0 && IsAsked(state, setup, first)) {
        const Vec2 from = state.players[first].intent.contact.Flat();
        const PassSense sense(state, setup, 0);
        const Options options = FindOptions(state, setup, first, from);
        if (options.shot > 0.4f && sense.Gap(from) < 2.2f && !(play.flight.offside & (1u << first)))
            return Ask(state, setup, first, options, from, true);
    }
    const int man = play.owner;
    if (man < 0 || play.asked || !IsAsked(state, setup, man)) return;
    if (state.players[man].mind.restsUntil > state.frame || HasBallScript(state, setup, man)) return;
    if (!play.askSoon && !play.setPiece && (state.frame - play.ownedSince) % 8 != 0) return;
    const Vec2 from = state.ball.position.Flat();
    const Options options = FindOptions(state, setup, man, from);
    if (!IsTimeToAsk(state, setup, man, options, from)) return;
    if (setup.answerLimit > 0 && play.answers >= setup.answerLimit) return Lose(state, setup, Cause::Other);
    if (play.ownAnswers < setup.ownAnswers) {
        ++play.ownAnswers;
        ++play.answers;
        play.answerFrame = state.frame;
        play.asked = true;
        play.answering = static_cast<int8_t>(man);
        return PrepareKick(state, setup, man, OwnChoice(state, setup, man));
    }
    Ask(state, setup, man, options, from, false);
}

}   // namespace football
