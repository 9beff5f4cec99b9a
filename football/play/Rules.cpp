#include "football/play/Rules.h"

#include <utility>

#include "football/play/PenaltySave.h"
#include "football/play/Questions.h"
#include "football/play/Sense.h"
#include "football/play/Team.h"
#include "football/play/ball/OnBall.h"
#include "football/play/ball/Touches.h"

namespace football {
namespace {

constexpr int LongestPlay = 500;       // frames from an answer to the next question or the end
constexpr int LongestOpening = 1000;   // frames until the first question; then the ball is not coming
constexpr int Overtime = 400;          // frames that any clock waits for a ball that is about to be ours
constexpr int SpeedPause = 500;        // frames between two reports of the engine's speed
constexpr int ShortEnding = 45;        // of a level that runs out of time
constexpr int StillFrames = 300;       // a ball that nobody plays for so long is lost
constexpr int ReboundFrames = 30;      // without last-ditch: the ball may still fall to team 0
constexpr int AtOnce = 100;            // frames in which team 0 has a ball that was hardly kicked away
constexpr float ContactRoom = 0.6f;    // m; a foot farther from the ball has missed it
constexpr float KickRoom = 0.2f;       // ... the same for a kick that nobody waits for

/// Tells who touched the ball, if it is somebody new.
void TellTouch(State& state, const Setup& setup, int man) {
    Play& play = state.play;
    if (play.lastToucher != man) {
        play.lastToucher = static_cast<int8_t>(man);
        play.Tell(Op::LastTouch, {man, setup.players[man].id});
    }
    if (state.TeamOf(man) == 1) play.result.opponent = setup.players[man].id;
}

bool HasToolTask(const Setup& setup) {
    for (const ToolSetup& tool : setup.tools)
        if (tool.goalable || tool.task != ToolSetup::NoTask) return true;
    return false;
}

/// What is left to do when the play after an answer ends.
Cause ToolCause(const Setup& setup, Cause otherwise) {
    for (const ToolSetup& tool : setup.tools) {
        if (tool.task == ToolSetup::TouchAll || tool.goalable) return Cause::NotCollected;
        if (tool.task == ToolSetup::KnockDownAll) return Cause::NotKnockedDown;
    }
    return otherwise;
}

bool IsSaidToEnd(const Play& play) {
    return play.endFrame > 0;
}

/// Goal, out or whistled off: who touches the ball now is no news.
bool IsDead(const Play& play) {
    return play.ballOut || play.inNet || play.goalFrame || play.result.offside;
}

/// Team 0 has the ball or will be first to it, or it is on its way into the goal. No clock ends a level then.
bool IsBallOurs(State& state, const Setup& setup) {
    const Play& play = state.play;
    for (int man = 0; man < state.End(0); ++man) {
        const Touch& touch = state.players[man].mind.touch;
        if (touch.kind != Touch::None && touch.wins && IsActing(state, state.players[man])) return true;
    }
    if (play.owner >= 0) return state.TeamOf(play.owner) == 0;
    if (GoalFrame(state, setup, 1) || state.frame < play.path.since + 10) return true;   // nobody knows yet
    const TeamPlan& ours = play.teams[0];
    return ours.chaser >= 0 && ours.chaserFrame < std::min(play.teams[1].chaserFrame, state.frame + 300);
}

/// Lost unless team 0 wins the ball back in time.
void Trouble(State& state, const Setup& setup, Cause cause) {
    Play& play = state.play;
    if (IsSaidToEnd(play) || play.cause != Cause::None || play.answers == 0) return;
    play.cause = cause;
    play.causeFrame = state.frame;
    if (setup.keys.enable_last_ditch && !setup.training) {
        play.lastDitchEnd = state.frame + setup.lastDitchFrames;
        play.Tell(Op::LastDitchBegins);
    }
}

void EndLastDitch(State& state) {
    Play& play = state.play;
    if (!play.lastDitchEnd) return;
    play.Tell(Op::LastDitchEnds);
    play.lastDitchTime += state.frame - play.causeFrame;
    play.lastDitchEnd = 0;
}

void WinBack(State& state) {
    EndLastDitch(state);
    state.play.cause = Cause::None;
}

/// A pass to a mate whom the player had chosen is over, one way or the other.
void EndFlight(Play& play) {
    if (play.flight.open && play.flight.chosen) play.Tell(Op::PassToChosenDone);
    play.flight.open = false;
}

void Whistle(State& state, const Setup& setup, int man) {
    Play& play = state.play;
    TellTouch(state, setup, man);
    play.Tell(Op::Offside, {static_cast<int>(100 * play.flight.offsideLine)});
    play.Tell(Op::OffsideWhistle);
    play.result.offside = true;
    EndFlight(play);
    Lose(state, setup, Cause::Offside);
}

/// Somebody has the ball now who had it not before.
void JudgeNewOwner(State& state, const Setup& setup, int man, Touch::Kind touch, const Flight& flight) {
    Play& play = state.play;
    const bool parried = play.parried;
    play.parried = false;
    if (IsSaidToEnd(play)) return;
    if (state.TeamOf(man) == 0) {
        WinBack(state);
        const bool passed =
            flight.open && !flight.shot && flight.from != man && state.TeamOf(flight.from) == 0;
        if (passed) play.Tell(Op::PassArrived, {man, setup.players[man].id});
        return;
    }
    if (setup.IsKeeper(man) && state.inHands == man) {
        play.Tell(Op::SoundKeeper);
        play.Tell(Op::KeeperHolds);
        if (flight.shot) play.Tell(Op::CrowdSaved);
        if (play.answers > 0) Lose(state, setup, Cause::KeeperHolds);
        return;
    }
    if (play.cause != Cause::None || play.answers == 0) return;
    if (parried) return Trouble(state, setup, Cause::KeeperParries);
    const bool tackled = touch == Touch::Tackle;
    play.Tell(tackled ? Op::BallWon : Op::Intercepted);
    Trouble(state, setup, tackled ? Cause::Tackled : Cause::Intercepted);
}

/// The keeper has touched a shot, and it is still alive.
void TellParry(State& state, const Setup& setup) {
    Play& play = state.play;
    play.Tell(Op::SoundKeeper);
    if (GoalFrame(state, setup, 1)) return;   // it goes in all the same
    play.parried = true;
    play.Tell(Op::KeeperParries);
    play.Tell(Op::CrowdSaved);
}

/// A step too late. A kick is not given up: he goes after the ball and tries again.
void JudgeMiss(State& state, const Setup& setup, int man) {
    Mind& mind = state.players[man].mind;
    const Touch touch = std::exchange(mind.touch, {});
    mind.meetFrame = 0;
    if (touch.kind == Touch::Kick && state.play.owner == man)
        return PrepareKick(state, setup, man, touch.reply);
    mind.triesAgain = state.frame + 15;
}

/// A shot of team 0 is under way, or has only been turned by men on its way.
bool IsShotAlive(const State& state) {
    const Play& play = state.play;
    return play.shotTurned || (play.flight.open && play.flight.shot && state.TeamOf(play.flight.from) == 0);
}

/// He does with the ball what he had in mind.
void JudgeTouch(State& state, const Setup& setup, int man) {
    Play& play = state.play;
    const Touch touch = state.players[man].mind.touch;
    const bool misses = (touch.kind == Touch::Tackle || touch.kind == Touch::Save) && !touch.wins;
    if (misses) return PlayTouch(state, setup, man);
    if (play.flight.open && play.flight.offside & (1u << man) && state.TeamOf(man) == 0)
        return Whistle(state, setup, man);

    const Flight flight = play.flight;
    const int before = play.owner;
    play.clearedFrame = 0;
    play.shotTurned = touch.kind == Touch::Block && IsShotAlive(state);
    if (man != before || play.lastToucher != man) TellTouch(state, setup, man);
    PlayTouch(state, setup, man);
    play.Tell(Op::BallTouch);
    if (touch.kind != Touch::Kick) EndFlight(play);
    if (state.TeamOf(man) == 0 && touch.kind != Touch::Save)
        play.shooter = play.flight.shot ? play.flight.from : -1;
    if (touch.kind == Touch::Kick && flight.open && flight.chosen) play.Tell(Op::PassToChosenDone);
    if (play.owner == man && before != man) JudgeNewOwner(state, setup, man, touch.kind, flight);
    if (touch.kind == Touch::Clear && state.TeamOf(man) == 1) {
        play.owner = -1;
        play.clearedFrame = state.frame;
    }
    if (touch.kind == Touch::Save && state.inHands != man) {
        play.owner = -1;
        TellParry(state, setup);
    }
}

void JudgeContact(State& state, const Setup& setup, const Event& event) {
    const Play& play = state.play;
    const int man = event.player;
    Touch& touch = state.players[man].mind.touch;
    if (IsDead(play)) touch.kind = Touch::None;
    if (touch.kind == Touch::None) return;
    const bool meantToMiss = !touch.wins && touch.kind == Touch::Save;
    const bool promised = man == play.answering && play.question.firstTime;   // he was only asked when there
    const bool kicks = touch.kind == Touch::Kick || touch.kind == Touch::Clear;
    const float room = kicks && man != play.answering ? KickRoom : ContactRoom;
    if (event.miss > room && !meantToMiss && !promised) return JudgeMiss(state, setup, man);
    JudgeTouch(state, setup, man);
}

void JudgeBodyHit(State& state, const Setup& setup, const Event& event) {
    Play& play = state.play;
    const int man = event.player;
    ForgetPath(state);
    Player& player = state.players[man];
    const bool isPassed =
        PasserTo(state, man) >= 0 && !(play.flight.offside >> man & 1);   // to him or a mate
    const bool awaits = player.mind.touch.kind == Touch::Control || isPassed;
    if (awaits && player.onFeet && !play.endFrame && play.answering < 0) {
        player.intent.action = Action::None;   // it comes sooner than he thought: his body takes it
        player.mind.touch = {.kind = Touch::Control};
        return JudgeTouch(state, setup, man);
    }
    play.Tell(Op::SoundCollision);
    play.Tell(Op::BallTouch);
    if (IsDead(play) || play.answering >= 0) return;   // an answer is still kicked
    TellTouch(state, setup, man);
    play.shotTurned = !setup.IsKeeper(man) && IsShotAlive(state);
    if (play.flight.open && play.flight.shot && setup.IsKeeper(man)) TellParry(state, setup);
    EndFlight(play);
    if (play.owner < 0 || play.owner == man) return;
    DropTouch(state.players[play.owner]);
    play.owner = -1;
}

float DistanceToFrame(const Setup& setup, Vec3 ball) {
    const float across = std::max(0.0f, std::fabs(ball.y) - setup.keys.goalHalfWidth);
    const float above = std::max(0.0f, ball.z - setup.keys.goalHeight);
    return std::hypot(across, above);
}

void ScoreForTeam0(State& state, const Setup& setup) {
    Play& play = state.play;
    if (play.goalFrame || IsSaidToEnd(play)) return;
    int scorer = play.lastToucher;
    const bool deflected = scorer >= 0 && state.TeamOf(scorer) == 1;
    if (deflected && play.shooter >= 0 && play.shotOnTarget) scorer = play.shooter;
    const bool own = scorer < 0 || state.TeamOf(scorer) == 1;
    if (scorer < 0) scorer = 0;
    const int assist = own || play.assist < 0 || play.assist == scorer ? -1 : setup.players[play.assist].id;
    play.Tell(Op::ScoreChanged, {setup.players[scorer].id, assist, own ? 1 : 0});
    play.Tell(Op::SoundGoal);
    const Vec3 start = play.flight.start;
    const bool outside = std::fabs(start.x) < setup.keys.pitchHalfW - setup.keys.penaltyAreaH ||
                         std::fabs(start.y) > setup.keys.penaltyAreaHalfW;
    play.Tell(own ? Op::OwnGoal : play.flight.header ? Op::HeaderGoal : outside ? Op::LongGoal : Op::Goal);
    play.goalFrame = state.frame;
    play.scorer = static_cast<int8_t>(own ? -1 : scorer);
    EndLastDitch(state);
    // the celebration is cut short if the answer was long ago, but the replay needs 130 frames
    const int latest = play.answerFrame + play.lastDitchTime + LongestPlay;
    const int wanted = state.frame + (setup.novice ? 150 : 300);
    Win(state, std::max(std::min(wanted, latest), state.frame + 130));
}

void JudgeOut(State& state, const Setup& setup) {
    Play& play = state.play;
    play.ballOut = true;
    if (play.goalFrame || play.result.offside) return;   // a tool was the goal, or it is over anyway
    const bool shot = play.flight.open && play.flight.shot && state.TeamOf(play.flight.from) == 0;
    const bool isClose = state.ball.position.x > 0 && DistanceToFrame(setup, state.ball.position) <= 2;
    EndLastDitch(state);
    if (shot && !play.parried) {
        play.Tell(Op::ShotOut);
        play.Tell(isClose ? Op::ShotCloselyOut : Op::ShotFarOut);
    } else {
        if (play.shotTurned && isClose) play.Tell(Op::ShotOut);   // the crowd has seen it in
        play.Tell(Op::BallOut);
    }
    Cause cause = play.cause;
    if (cause == Cause::None && play.parried) cause = Cause::KeeperParries;
    if (cause == Cause::None && play.lastToucher >= 0 && state.TeamOf(play.lastToucher) == 1) {
        cause = Cause::KickedAway;
        play.Tell(Op::KickedAway);
    }
    if (cause == Cause::None) cause = play.owner >= 0 ? Cause::DribbledOut : Cause::OwnKickOut;
    play.owner = -1;
    EndFlight(play);
    Lose(state, setup, cause);
}

/// The whole ball must be over a line.
void JudgeLines(State& state, const Setup& setup, Vec3 before) {
    Play& play = state.play;
    if (play.ballOut || play.inNet || state.inHands >= 0) return;
    const Vec3 ball = state.ball.position;
    const float line = setup.keys.pitchHalfW + 0.06f + setup.ballRules.radius;
    if (std::fabs(ball.x) >= line) {
        const float way = std::fabs(ball.x) - std::fabs(before.x);
        const float share = way > 1e-5f ? Clamp01((line - std::fabs(before.x)) / way) : 0;
        const Vec3 crossing = Mix(before, ball, share);
        const bool goal =
            std::fabs(crossing.y) < setup.keys.goalHalfWidth && crossing.z < setup.keys.goalHeight;
        if (!goal) return JudgeOut(state, setup);
        play.inNet = true;
        EndFlight(play);
        if (ball.x > 0 && !HasToolTask(setup)) return ScoreForTeam0(state, setup);
        EndLastDitch(state);
        return Lose(state, setup, Cause::Other);
    }
    const float side = setup.keys.pitchHalfH + 0.06f + setup.ballRules.radius;
    if (std::fabs(ball.y) < side)
        play.ballIn = true;
    else if (play.ballIn)
        JudgeOut(state, setup);   // a throw-in begins outside
}

void JudgeTool(State& state, const Setup& setup, const Event& event) {
    Play& play = state.play;
    if (event.other < 0 || event.other >= std::min<int>(setup.tools.size(), 64)) return;
    const ToolSetup& tool = setup.tools[event.other];
    if (event.kind == Event::ToolGoal) {
        if (tool.goalable) ScoreForTeam0(state, setup);
        return;
    }
    if (event.kind == Event::ToolTouch) {
        ForgetPath(state);
        play.Tell(Op::SoundTool);
        if (!tool.touchable) return Lose(state, setup, Cause::ForbiddenTool);
    }
    const auto done = event.kind == Event::ToolTouch ? ToolSetup::TouchAll : ToolSetup::KnockDownAll;
    if (tool.task != done) return;
    play.toolsDone |= 1ull << event.other;
    for (std::size_t i = 0; i < setup.tools.size() && i < 64; ++i)
        if (setup.tools[i].task != ToolSetup::NoTask && !(play.toolsDone >> i & 1)) return;
    ScoreForTeam0(state, setup);
}

/// Only where the ball comes to rest counts.
void JudgeGolf(State& state, const Setup& setup) {
    const Play& play = state.play;
    if (play.answers == 0 || play.owner >= 0 || Length(state.ball.velocity) > 0.05f) return;
    if (state.frame < play.answerFrame + 60) return;
    const Vec2 target{setup.golfTarget[0], setup.golfTarget[1]};
    if (Distance(state.ball.position.Flat(), target) <= setup.golfTarget[3])
        return Win(state, state.frame + 100);
    Lose(state, setup, Cause::Other);
}

/// The ball lies still, or rolls where nobody gets to it.
void JudgeStandstill(State& state, const Setup& setup) {
    Play& play = state.play;
    const bool alive = play.owner >= 0 || state.inHands >= 0 || Length(state.ball.velocity) > 0.3f;
    if (alive || play.answers == 0) play.stillSince = state.frame;
    if (state.frame > play.stillSince + StillFrames) Lose(state, setup, Cause::Unreachable);
}

/// A ball kicked away is lost unless it falls to one of team 0 who stands near.
void JudgeClearance(State& state, const Setup& setup) {
    Play& play = state.play;
    if (!play.clearedFrame) return;
    const int end = play.clearedFrame + AtOnce;
    const TeamPlan &ours = play.teams[0], &theirs = play.teams[1];
    const bool isKnown = state.frame >= play.path.since + 10;
    const bool fallsToUs = ours.chaser >= 0 && ours.chaserFrame < std::min(theirs.chaserFrame, end);
    if (state.frame < end && (fallsToUs || !isKnown)) return;
    play.clearedFrame = 0;
    if (play.cause == Cause::None && play.answers > 0) play.Tell(Op::KickedAway);
    Trouble(state, setup, Cause::KickedAway);
}

void JudgeTime(State& state, const Setup& setup) {
    Play& play = state.play;
    if (setup.start == Setup::Start::Lively && state.frame >= LongestPlay) return Win(state, state.frame);
    const auto isUp = [&](int frame) {
        return state.frame >= frame && (state.frame >= frame + Overtime || !IsBallOurs(state, setup));
    };
    if (play.lastDitchEnd && isUp(play.lastDitchEnd)) {
        EndLastDitch(state);
        return Lose(state, setup, play.cause);
    }
    const bool regains = setup.keys.enable_last_ditch && !setup.training;
    if (play.cause != Cause::None && !regains && isUp(play.causeFrame + ReboundFrames))
        return Lose(state, setup, play.cause);
    if (play.answers > 0 && !play.lastDitchEnd) {
        const int left = play.answerFrame + play.lastDitchTime + LongestPlay - state.frame;
        if (left < 160) play.askSoon = true;
        if (isUp(state.frame + left - ShortEnding)) {
            Lose(state, setup, Cause::Unreachable);
            play.endFrame = state.frame + ShortEnding;
        }
    }
    if (play.answers == 0 && isUp(setup.startDelay + LongestOpening)) return Lose(state, setup, Cause::Other);
    const bool isShootOut = setup.start == Setup::Start::Penalty && setup.answerLimit == 1;   // no rebounds
    if (isShootOut && play.shooter >= 0 && !play.inNet && state.ball.velocity.x < 0)
        return Lose(state, setup, play.parried ? Cause::KeeperParries : Cause::OwnKickOut);
    if (setup.golfTarget.size() == 4) return JudgeGolf(state, setup);
    JudgeStandstill(state, setup);
}

/// The game's recordings need everybody's motion at each decision.
void TellClips(State& state) {
    Play& play = state.play;
    play.clipsDue = false;
    int kept = 0;   // those of this frame are told again, in order
    for (int i = 0; i < play.reportCount; ++i)
        if (play.reports[i].op != Op::Animation) play.reports[kept++] = play.reports[i];
    play.reportCount = kept;
    for (int man = 0; man < state.Count(); ++man)
        play.Tell(Op::Animation, {man, state.players[man].body.clip});
}

void EndLevel(State& state) {
    Play& play = state.play;
    play.result.won = play.won;
    play.result.reason = play.won ? 0 : static_cast<int>(play.cause);
    play.result.state = play.lastAnswer;
    play.Tell(Op::Speed);
    play.Tell(Op::GameOver);
    play.phase = Phase::Over;
}

}   // namespace

void TellEvent(State& state, const Setup& setup, const Event& event) {
    Play& play = state.play;
    switch (event.kind) {
        case Event::Contact:
        case Event::BodyHit:
            return;
        case Event::Collision:
            return play.Tell(Op::SoundCollision);
        case Event::Clip:
            return play.Tell(Op::Animation, {event.player, event.other});
        case Event::Bounce:
            if (event.speed > 2) play.Tell(Op::CrowdBounce, {static_cast<int>(event.speed * 100)});
            return;
        case Event::Woodwork:
            play.Tell(Op::SoundWoodwork);
            if (!IsDead(play)) {
                play.Tell(Op::Woodwork);
                play.Tell(Op::CrowdSaved);
            }
            return;
        case Event::Net:
            if (!play.netTouched) play.Tell(Op::SoundNet);
            play.netTouched = true;
            return;
        case Event::Board:
            return ForgetPath(state);
        case Event::ClosedGoal:
            ForgetPath(state);
            EndFlight(play);
            return play.Tell(Op::SoundClosedGoal);
        case Event::ToolTouch:
        case Event::ToolGoal:
        case Event::ToolFell:
            return JudgeTool(state, setup, event);
    }
}

void Lose(State& state, const Setup& setup, Cause cause) {
    Play& play = state.play;
    if (IsSaidToEnd(play)) return;
    EndLastDitch(state);
    play.cause = play.answers > 0 ? ToolCause(setup, cause) : cause;
    if (cause == Cause::ForbiddenTool) play.cause = cause;
    play.won = false;
    play.decidedFrame = state.frame;
    play.endFrame = state.frame + (setup.novice ? 40 : 100);
    if (play.answers == 0) return;
    const int latest = play.answerFrame + play.lastDitchTime + LongestPlay;
    play.endFrame = std::max(std::min(play.endFrame, latest), state.frame + 30);
}

void Win(State& state, int endFrame) {
    state.play.won = true;
    state.play.decidedFrame = state.frame;
    state.play.cause = Cause::None;
    state.play.endFrame = endFrame;
}

void Judge(State& state, const Setup& setup) {
    Play& play = state.play;
    const Vec3 before = play.ballBefore;
    for (int i = 0; i < state.eventCount; ++i) {
        const Event event = state.events[i];
        if (event.kind == Event::Contact && !IsPenaltySave(setup)) JudgeContact(state, setup, event);
        if (event.kind == Event::BodyHit && !IsPenaltySave(setup)) JudgeBodyHit(state, setup, event);
        TellEvent(state, setup, event);
    }
    if (play.clipsDue) TellClips(state);
    if (play.phase == Phase::Over) return;
    if (IsPenaltySave(setup)) {
        JudgePenaltySave(state, setup);
    } else {
        JudgeLines(state, setup, before);
        if (!IsSaidToEnd(play)) JudgeClearance(state, setup);
        if (!IsSaidToEnd(play)) JudgeTime(state, setup);
        if (!IsSaidToEnd(play)) AskIfReady(state, setup);
    }
    if (state.frame % SpeedPause == 0) play.Tell(Op::Speed);
    if (IsSaidToEnd(play) && state.frame >= play.endFrame) EndLevel(state);
}

}   // namespace football
