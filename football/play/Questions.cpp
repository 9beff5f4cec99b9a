#include "football/play/Questions.h"

#include "football/play/Rules.h"
#include "football/play/Scripts.h"
#include "football/play/Team.h"
#include "football/play/ball/OnBall.h"
#include "football/play/ball/Options.h"
#include "football/play/ball/Touches.h"

namespace football {
namespace {

constexpr int SetPieceWait = 20;   // frames, so that the picture lives
constexpr int LongestWait = 80;    // frames with the ball until any sense in a pass is enough
constexpr int ViewWait = 40;       // more while somebody hides him; they make room as soon as he has the ball
constexpr float PowerShotRange = 28;           // m; from farther off a pass wins more
constexpr float GoodShot = 20, FarShot = 25;   // m from which nobody shoots while he has time
constexpr int FirstTimeNotice = 2;
constexpr float FirstTimeRoom = 0.65f;   // m that he may be late by: his touch still counts
constexpr float ClosePressure = 2.6f;
constexpr float AtBall = 0.8f;   // m; farther off the picture shows a ball that is nobody's
constexpr float Knee = 0.4f;   // m; from higher up the ball would drop past him, or through him, to his foot

/// The man whom he goes past lies behind him, or he has run long enough.
bool HasBeatenHisMan(const State& state, int man) {
    constexpr int Shortest = 70;   // frames
    constexpr float Behind = 3;    // m
    const Player& player = state.players[man];
    const Mind& mind = player.mind;
    if (mind.beats < 0 || state.frame >= mind.goesUntil) return true;
    const Vec2 gone = (player.position - state.players[mind.beats].position).Flat();
    return state.frame >= state.play.ownedSince + Shortest && Dot(gone, mind.heading) > Behind;
}

/// He is seen at the ball, and his foot must be at it soon after the answer.
bool CanBeAsked(State& state, const Setup& setup, int man) {
    const Play& play = state.play;
    if (play.setPiece) return state.frame >= SetPieceWait;
    if (state.inHands == man) return state.frame > play.ownedSince + 60;
    const Mind& mind = state.players[man].mind;
    if (!play.askSoon) {
        const int waited = state.frame - play.ownedSince;
        if (waited % 8 != 0 || waited < 8 || !HasBeatenHisMan(state, man)) return false;
        if (mind.shieldsUntil && setup.keys.enable_auto_dribble_past) return false;
    }
    if (Distance(state.players[man].position.Flat(), state.ball.position.Flat()) > AtBall) return false;
    const Meeting touch = MeetBall(state, setup, man, state.frame + 12);
    const Vec3 latest = BallAt(state, setup, state.frame + 35);
    if (std::max({state.ball.position.z, touch.ball.z, latest.z}) > Knee) return false;
    const bool staysIn =
        std::fabs(latest.x) < setup.keys.pitchHalfW && std::fabs(latest.y) < setup.keys.pitchHalfH;
    return touch.frame && touch.frame <= state.frame + 32 && staysIn;
}

bool IsTimeToAsk(const State& state, const Setup& setup, int man, const Options& options) {
    const Play& play = state.play;
    const int waited = state.frame - play.ownedSince;
    if (play.setPiece || state.inHands == man) return true;
    const PassSense sense(state, setup, 0);
    const Vec2 place = state.players[man].position.Flat();
    const bool isPressed = sense.Gap(place) < ClosePressure;
    const float distance = Distance(options.from, GoalOf(setup, 0));
    // with nobody to play to he carries the ball on: until mates have come along, or to a good shot
    const bool isThrough = sense.IsThrough(place);
    const int runs = isThrough ? 5 : isPressed ? 1 : 2;
    if (options.nobodyAhead && distance > (isThrough ? GoodShot : FarShot) && waited < runs * LongestWait)
        return false;
    if (isPressed || play.askSoon || waited >= LongestWait) return true;
    const bool shotIsBest = options.goalOpen || options.nobodyAhead;
    if (shotIsBest && !isThrough && distance < GoodShot) return true;   // before somebody is in its way
    if (options.goalOpen && distance < 30) return distance < 15;        // he runs on towards the open goal
    const float bar = 1.7f - 0.8f * waited / LongestWait;
    return options.pass.worth / Worth(setup, 0, options.from) > bar;
}

/// Somebody stands in him, or between him and the camera, which looks down the sector's middle.
bool IsViewBlocked(const State& state, int man) {
    const Vec2 place = state.players[man].position.Flat(), ball = state.ball.position.Flat();
    for (int other = 0; other < state.Count(); ++other)
        if (other != man && HidesMan(place, ball, state.play.looks, state.players[other].position.Flat()))
            return true;
    return false;
}

/// Nobody snatches the ball from a man who has been asked.
void StopRivals(State& state, int man) {
    for (int other = 0; other < state.Count(); ++other) {
        Player& rival = state.players[other];
        if (other == man || rival.mind.touch.kind == Touch::None) continue;
        DropTouch(rival);
        rival.mind.triesAgain = state.players[man].intent.contactFrame + 10;
    }
}

/// Whom a feint would beat: the player sees him before him. One feint is all until somebody else has had the
/// ball, or he would dribble through everybody.
int ManInHisWay(const State& state, const Setup& setup, int man, Vec2 ahead) {
    constexpr float Beside = 2;   // m; farther out the picture often ends
    const bool hasFeinted = state.players[man].mind.beats >= 0;
    const int rival = hasFeinted ? -1 : ManToBeat(state, setup, man, ahead);
    if (rival < 0) return -1;
    const Vec2 way = (state.players[rival].position - state.ball.position).Flat();
    return Dot(way, ahead) > 0 && std::fabs(Cross(ahead, way)) < Beside ? rival : -1;
}

Question MakeQuestion(const State& state, const Setup& setup, int man, const Options& options) {
    const Play& play = state.play;
    const bool inHands = state.inHands == man;
    Question question;
    question.sequence = play.answers - play.ownAnswers;
    question.frame = state.frame;
    question.player = man;
    question.ball = state.ball.position;
    question.firstTime = play.owner != man;
    question.shoot = question.firstTime || SuggestsShot(state, setup, man, options);
    if (!question.shoot) question.target = options.receiver;
    question.suggestion = Suggestion(setup, options, question.shoot) - state.ball.position;
    const Vec2 middle = SectorMiddle(state, setup, options, question.shoot);
    question.angle = Degrees(std::atan2(-middle.y, middle.x));
    if (!play.setPiece && !inHands && !question.firstTime)
        question.toBeat = ManInHisWay(state, setup, man, middle);
    question.mayForceShot = Distance(options.from, GoalOf(setup, 0)) < PowerShotRange && !inHands;
    question.distanceLimit = LongestPass(state, setup, man);
    question.offside = OffsideMates(state, setup, man);
    return question;
}

/// The man of the hint has seen it too, and sets off before the ball does.
void PromisePass(State& state, const Setup& setup, const Options& options) {
    if (setup.training) return;   // mates wait for the pass
    Mind& mind = state.players[options.receiver].mind;
    const int untilKick = state.play.setPiece && state.inHands < 0 ? 100 : 25;
    mind.job = Job::Run;
    mind.target = options.pass.aim;
    mind.runsSince = state.frame;
    mind.dueFrame = state.frame + untilKick + static_cast<int>(options.pass.seconds * FramesPerSecond);
}

void Ask(State& state, const Setup& setup, int man, const Options& options) {
    Play& play = state.play;
    if (setup.answerLimit > 0 && play.answers >= setup.answerLimit) return Lose(state, setup, Cause::Other);
    play.question = MakeQuestion(state, setup, man, options);
    play.askSoon = false;
    if (play.question.target >= 0) PromisePass(state, setup, options);
    if (play.question.firstTime) StopRivals(state, man);
    if (play.ownAnswers < setup.ownAnswers) {
        ++play.ownAnswers;
        return TakeAnswer(state, setup, OwnChoice(state, setup, man));
    }
    if (play.lastToucher != man) {   // also for a man about to play it first time
        play.lastToucher = static_cast<int8_t>(man);
        play.Tell(Op::LastTouch, {man, setup.players[man].id});
    }
    if (play.question.firstTime) play.Tell(Op::FirstTime, {man, setup.players[man].id});
    play.Tell(Op::Question);
    play.phase = Phase::Halted;
}

/// The man whose foot or head is sure to meet a ball in a moment that nobody has; else -1.
int NextReceiver(const State& state, const Setup& setup) {
    const Play& play = state.play;
    if (play.owner >= 0) return -1;
    for (int man = 0; man < state.End(0); ++man) {
        const Player& player = state.players[man];
        const bool touches = player.mind.touch.kind == Touch::Control && IsActing(state, player);
        if (!touches || player.intent.contactFrame != state.frame + FirstTimeNotice) continue;
        const bool there = Distance(player.position.Flat(), player.body.act.meet) < FirstTimeRoom;
        if (there && IsAsked(state, setup, man) && !(play.flight.offside >> man & 1)) return man;
    }
    return -1;
}

/// He looks towards the goal, and the ball's way there does not lead through himself.
bool CanVolley(const Player& player, Vec2 toGoal) {
    constexpr float HalfBody = 0.3f;   // m
    const Vec2 ball = (player.intent.contact - player.position).Flat();
    const bool isInWay = Dot(ball, toGoal) < 0 && std::fabs(Cross(ball, toGoal)) < HalfBody;
    return !isInWay && Dot(FacingDirection(player.facing), toGoal) > 0;
}

/// Until he had it under control he would be beside the goal, or in it.
bool RunsPastGoal(const Setup& setup, const Player& player) {
    constexpr float Stops = 0.6f;   // s
    return player.position.x + Stops * player.velocity.x > setup.keys.pitchHalfW;
}

/// A shot straight from the flight: at a cross, and when there will be no time to control the ball.
void AskFirstTime(State& state, const Setup& setup, int man) {
    const Player& player = state.players[man];
    const Vec2 from = player.intent.contact.Flat();
    if (!setup.keys.goal_shootable || GoalChance(setup, 0, from) < 0.3f) return;
    if (player.position.x > setup.keys.pitchHalfW) return;   // he has run on into the net
    const Vec2 toGoal = Unit(GoalOf(setup, 0) - from);
    if (!IsHeader(player.intent.contact.z) && !CanVolley(player, toGoal)) return;   // he controls it first
    const Options options = FindOptions(state, setup, man);
    const Flight& flight = state.play.flight;
    const bool isOurs = flight.open && state.TeamOf(flight.from) == 0;
    const bool pressed = isOurs && options.shot > 0.4f && PassSense(state, setup, 0).Gap(from) < 2.2f;
    if (player.mind.touch.finishes || pressed || RunsPastGoal(setup, player)) Ask(state, setup, man, options);
}

}   // namespace

void TakeAnswer(State& state, const Setup& setup, const Reply& reply) {
    Play& play = state.play;
    play.asked = true;
    play.answering = static_cast<int8_t>(play.question.player);
    play.answerFrame = state.frame;
    play.lastDitchTime = 0;
    play.lastAnswer = reply.feint ? 3 : reply.kind == Reply::Shot || reply.forceShot ? 2 : 1;
    ++play.answers;
    Reply understood = reply;
    understood.meant = MateUnder(state, reply, play.question.player);   // now, while he is where he was seen
    PrepareKick(state, setup, play.question.player, understood);
}

void AskIfReady(State& state, const Setup& setup) {
    Play& play = state.play;
    if (state.frame < setup.startDelay) return;
    if (const int receiver = NextReceiver(state, setup); receiver >= 0)
        return AskFirstTime(state, setup, receiver);
    const int man = play.owner;
    if (man < 0 || play.asked || !IsAsked(state, setup, man)) return;
    if (state.players[man].mind.restsUntil > state.frame || HasBallScript(state, setup, man)) return;
    if (!CanBeAsked(state, setup, man)) return;
    const Options options = FindOptions(state, setup, man);
    if (!IsTimeToAsk(state, setup, man, options)) return;
    if (play.readySince <= play.ownedSince) play.readySince = state.frame;
    const bool isBehindLine = state.players[man].position.x > setup.keys.pitchHalfW;
    const bool mayWait = !play.setPiece && state.frame < play.readySince + (isBehindLine ? 4 : 1) * ViewWait;
    play.looks = SectorMiddle(state, setup, options, SuggestsShot(state, setup, man, options));
    if (mayWait && (isBehindLine || IsViewBlocked(state, man))) return;
    Ask(state, setup, man, options);
}

}   // namespace football
