/*
 * Drives the play of a level: BeginLevel sets up who has the ball, and Think then runs once a
 * frame. Think first renews what the men share, such as offside lines and team plans, and then
 * lets each man react to it in ThinkMan. That is a chain of early returns, so the order of its
 * tests is their priority. What men decide is left in their mind and intent and in state.play,
 * where men later in the loop already see it. A penalty save has a branch of its own until it is
 * over.
 */
#include "football/play/Level.h"

#include "football/play/Aftermath.h"
#include "football/play/HeroBurst.h"
#include "football/play/Keeper.h"
#include "football/play/PenaltySave.h"
#include "football/play/Scripts.h"
#include "football/play/Sense.h"
#include "football/play/SetPiece.h"
#include "football/play/Team.h"
#include "football/play/ball/Blocks.h"
#include "football/play/ball/Crosses.h"
#include "football/play/ball/OnBall.h"
#include "football/play/ball/Touches.h"

namespace football {
namespace {

constexpr int ThinkingPause = 10;   // frames between two thoughts of a man
constexpr int TestShotFrame = 20;

// Gives -1 if no man qualifies; at equal distance the lower index wins.
int NearestToBall(const State& state, const Setup& setup, int team, bool keepers) {
    int nearest = -1;
    float least = 1e6f;
    for (int man = state.First(team); man < state.End(team); ++man) {
        if (setup.IsKeeper(man) && !keepers) continue;
        const float way = Distance(state.players[man].position.Flat(), state.ball.position.Flat());
        if (way < least) least = way, nearest = man;
    }
    return nearest;
}

// A TestShot counts as a set piece too, so BeginLevel gives it an owner even if the ball is not at
// his feet.
bool IsSetPiece(const Setup& setup) {
    using Start = Setup::Start;
    return setup.start != Start::OpenPlay && setup.start != Start::Lively;
}

/// Sprints tire, less so with stamina; trotting lets him recover.
void Tire(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    // Measured against his own top speed: with a Velocity of 0.6 that is 8 m/s, and he tires above
    // 6.4 m/s.
    const float share = Length(player.velocity) / (6.5f + 2.5f * setup.Level(man, Property::Velocity));
    // A fresh man is exhausted after about 830 frames of sprinting and needs twice as long to
    // recover.
    const float change = share > 0.8f ? 0.0012f : -0.0006f;
    player.mind.tiredness = Clamp01(player.mind.tiredness + change);
}

void ThinkWithBall(State& state, const Setup& setup, int man) {
    const bool scripted = !state.play.setPiece && PlayByScript(state, setup, man);
    // Adding the index spreads the men over the frames: man 3 decides at frames 7, 17, 27. A
    // script or a question to him takes precedence, but he carries the ball in each case.
    if (!scripted && !IsAsked(state, setup, man) && (state.frame + man) % ThinkingPause == 0)
        DecideAlone(state, setup, man);
    CarryBall(state, setup, man);
}

/// Somebody else has touched the ball, so that it will not come where he expects it; or is there first.
void DropStaleTouch(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Mind& mind = player.mind;
    const Touch::Kind kind = mind.touch.kind;
    const bool waits = kind == Touch::Control || kind == Touch::Clear || kind == Touch::Block;
    if (!waits) return;
    // The touch was planned for a numbered path of the ball; another number means that the ball
    // now moves differently.
    if (mind.meetPath != state.play.path.number || ComesSecond(state, setup, man, player.intent.contactFrame))
        DropTouch(player);
}

/// Twice as often for who follows an opponent, half as often far from the ball.
bool IsTimeToThink(const State& state, int man) {
    // Man 3 thinks at frames 2, 7, 12 while he hunts or marks, at 7, 17, 27 otherwise, and at 17,
    // 37 when more than 30 m from the ball.
    const int turn = state.frame + man;
    if (turn % (ThinkingPause / 2) != 0) return false;
    const Player& player = state.players[man];
    if (player.mind.job == Job::Hunt || player.mind.job == Job::Mark) return true;
    const bool far = Distance(player.position.Flat(), state.ball.position.Flat()) > 30;
    return turn % (far ? 2 * ThinkingPause : ThinkingPause) == 0;
}

void ThinkMan(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Play& play = state.play;
    if (IsOverFor(state, setup, man)) return ThinkAfterwards(state, setup, man);
    if (player.mind.restsUntil > state.frame) {
        // He slows to at most 1 instead of stopping dead, and a slower intent is kept.
        player.intent.speed = std::min(player.intent.speed, 1.0f);
        return;
    }
    // Comes before the keeper's branch, so a keeper who owns the ball plays it like any other man.
    if (man == play.owner) return ThinkWithBall(state, setup, man);
    if (setup.IsKeeper(man)) return ThinkKeeper(state, setup, man);
    // Must precede the next test: a stale touch with its contact still ahead would otherwise hold
    // him back from thinking.
    DropStaleTouch(state, setup, man);
    if (player.intent.action != Action::None && player.intent.contactFrame >= state.frame) return;
    if (HoldWall(state, man)) return;
    if (play.setPiece) return WaitForSetPiece(state, setup, man);
    const bool loose = play.owner < 0 && state.inHands < 0 && !play.inNet && !play.ballOut &&
                       state.frame >= setup.startDelay && setup.golfTarget.empty();
    // If team 0 began, team 1 leaves a loose ball alone until the first answer has been given.
    const bool waits = state.TeamOf(man) == 1 && play.answers == 0 && play.side == 0;
    if (ClearShot(state, setup, man)) return;
    if (loose && !waits && man == play.teams[state.TeamOf(man)].chaser) return GoForBall(state, setup, man);
    if (StepIntoShot(state, setup, man) || RunByScript(state, setup, man)) return;
    if (player.mind.job == Job::Hunt) TryTackle(state, setup, man);
    if (IsTimeToThink(state, man)) {
        // Meet and Carry belong to a ball that he no longer goes for or has, so he starts afresh
        // from his place.
        if (player.mind.job == Job::Meet || player.mind.job == Job::Carry) player.mind.job = Job::Place;
        ThinkOffBall(state, setup, man);
    }
    // These corrections run in each frame that gets this far, not just when he thinks, because the
    // line and his neighbours move in between.
    StayOnside(state, setup, man);
    if (player.mind.job == Job::Run) RunRound(state, man);
    MakeRoom(state, setup, man);
}

/// A test shot goes where the game says.
void ShootByScript(State& state, const Setup& setup) {
    if (state.play.owner < 0) return;
    Reply reply;
    reply.kind = Reply::Shot;
    const float side = Side(setup.startTeam);
    // The side mirrors length and width, so the same numbers mean the same shot for both teams. A
    // shot[1] of 0 aims 1.25 m high, a 1 aims 1.75 m high.
    reply.aim = {setup.keys.pitchHalfW * side, -setup.shot[0] * side, 1.25f + 0.5f * setup.shot[1]};
    reply.curve = std::clamp(setup.shot[2], -3.0f, 3.0f);
    PrepareKick(state, setup, state.play.owner, reply);
}

/// Nobody loses the ball by chance before he has been asked, nor until his foot is at the ball.
void ProtectOwner(State& state, const Setup& setup) {
    const int owner = state.play.owner;
    if (owner < 0 || !IsAsked(state, setup, owner)) return;
    for (int man = 0; man < state.Count(); ++man) {
        int& until = state.players[man].ballPassesUntil;
        // Reaches just to the present frame, so the protection has to be renewed each time; a
        // longer one that is already running is kept.
        until = std::max(until, state.frame);
    }
}

}   // namespace

void BeginLevel(State& state, const Setup& setup) {
    Play& play = state.play;
    play.phase = Phase::Playing;
    play.side = static_cast<int8_t>(setup.startTeam);
    play.setPiece = IsSetPiece(setup);
    play.touchFrame = -30;   // the man on the ball need not wait for his first touch
    ForgetPath(state);
    for (int man = 0; man < state.Count(); ++man) {
        Intent& intent = state.players[man].intent;
        // Each man's goal is where he stands, so nobody sets off before his first thought.
        intent.point = state.players[man].position;
        state.players[man].mind.heading = FacingDirection(state.players[man].facing);
    }
    const int nearest = NearestToBall(state, setup, setup.startTeam, true);
    if (nearest < 0) return;
    const bool atFeet = Distance(state.players[nearest].position.Flat(), state.ball.position.Flat()) < 1.6f &&
                        Length(state.ball.velocity) < 1;
    // In open play a ball that rolls or lies apart starts without an owner, and the chasers go for
    // it.
    if (!play.setPiece && !atFeet) return;
    // The taker comes from team 1 and is no keeper. Returning here leaves play.owner unset.
    if (IsPenaltySave(setup)) {
        play.taker = static_cast<int8_t>(NearestToBall(state, setup, 1, false));
        return;
    }
    PlaceWall(state, setup);
    play.owner = static_cast<int8_t>(nearest);
    state.players[nearest].mind.job = Job::Carry;
    if (setup.start != Setup::Start::ThrowIn) return;
    state.players[nearest].intent.stance = Stance::ThrowIn;
    PutInHands(state, setup, nearest);
}

void Think(State& state, const Setup& setup) {
    LookFarther(state);
    state.play.ballBefore = state.ball.position;
    if (IsPenaltySave(setup) && state.play.phase != Phase::Over) {
        for (int man = 0; man < state.Count(); ++man) ThinkPenaltySave(state, setup, man);
        return;
    }
    FindOffsideLines(state, setup);
    LookForHeroBurst(state, setup);
    if (setup.start == Setup::Start::TestShot && state.frame == TestShotFrame) ShootByScript(state, setup);
    // Team 0 plans at frames 10, 20, 30 and team 1 at 5, 15, 25, which shares out the work. Both
    // also plan at frame 1, so that the men have a chaser from the start.
    for (int team = 0; team < 2; ++team)
        if ((state.frame + 5 * team) % ThinkingPause == 0 || state.frame == 1) PlanTeam(state, setup, team);
    SettleAirDuel(state, setup);
    for (int man = 0; man < state.Count(); ++man) {
        Tire(state, setup, man);
        ThinkMan(state, setup, man);
    }
    // Comes last, because the thoughts of the men may have changed the owner or the question.
    ProtectOwner(state, setup);
}

}   // namespace football
