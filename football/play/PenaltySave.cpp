/*
 * Runs a level in which man 0 keeps goal at a penalty. JudgePenaltySave halts play for a question,
 * StartPenaltyTaker or DiveFor resumes it, and ThinkPenaltySave then sends the taker to the ball.
 * His contact makes the judge call Shoot; if no swipe has come some frames later, play halts again
 * until DiveFor. The next think rolls the save and plans the keeper's hands to match, and the
 * judge turns a touch or the ball's course into a win or a loss. All of it is kept in
 * `state.play`, where a zero `shotFrame` or `endFrame` means not yet.
 */
#include "football/play/PenaltySave.h"

#include "football/play/Rules.h"
#include "football/play/Sense.h"
#include "football/play/SetPiece.h"
#include "football/play/ball/OnBall.h"
#include "football/play/ball/Touches.h"
#include "football/world/Random.h"

namespace football {
namespace {

constexpr int QuestionFrame = 60;
constexpr int HoldAfterKick = 12;                       // frames
constexpr int EndAfterGoal = 150, EndAfterSave = 300;   // time to enjoy it
constexpr float MiddleHeight = 1.25f;

/// Where the scripted shot goes. Heights count double, so that all directions are as far.
Vec3 ShotAim(const Setup& setup) {
    const float across = std::clamp(setup.shot[0], -3.4f, 3.4f),
                height = std::clamp(setup.shot[1], -2.2f, 2.2f);
    // Positive across becomes negative y, a flip that Dive repeats for the swipe. Height limits of
    // -2.2 and 2.2 give 0.15 and 2.35 m.
    return {-setup.keys.pitchHalfW, -across, std::max(0.12f, MiddleHeight + 0.5f * height)};
}

float SaveChance(const Setup& setup, Vec2 swipe) {
    const Vec2 shot{setup.shot[0], setup.shot[1]};
    const bool middle = Length(shot) < 0.7f;
    // Has to come before the divisions by the swipe's length.
    if (Length(swipe) < 1e-3f) return middle ? 0.94f : 0.1f;   // he stays
    // A swipe points from his chest to the ball's goal; a tap comes as the way from his feet to the finger.
    const Vec2 tapped{shot.x, ShotAim(setup).z};
    // The better of the two readings counts. A shot near the middle has hardly a direction of its
    // own, so there the second reading is measured against straight up.
    const float cosine = std::max(Dot(Unit(swipe), Unit(tapped)),
                                  middle ? swipe.y / Length(swipe) : Dot(Unit(swipe), Unit(shot)));
    // Rounding can carry the cosine just past 1, where acos gives NaN.
    const float angle = Degrees(std::acos(std::clamp(cosine, -1.0f, 1.0f)));
    // Up to about 14.7 degrees off gives the full 0.94, 30 degrees gives 0.6, and 57 or more gives
    // 0.
    return std::clamp((57 - angle) / 45, 0.0f, 0.94f);
}

void Shoot(State& state, const Setup& setup) {
    const Vec3 ball = state.ball.position, aim = ShotAim(setup);
    const float speed = 14 + 10 * Clamp01(setup.shot[3]);
    const float curve = std::clamp(setup.shot[2], -3.0f, 3.0f);
    const Kick kick =
        SolveKick(ball, aim, Distance(ball, aim) / speed, {0, 0, -58.3f * curve}, setup.ballRules);
    Play& play = state.play;
    // Ends the run-up in ThinkPenaltySave and opens the way for the dive.
    play.shotFrame = state.frame;
    play.setPiece = false;
    play.owner = -1;
    TouchBall(state, setup, play.taker, kick.velocity, kick.spin);
    play.Tell(Op::SoundShot);
}

/// Frame in which the ball passes half a metre before the line.
int FrameAtKeeper(State& state, const Setup& setup) {
    int frame = state.frame + 1;
    // The limit of 150 frames ends the search for a ball that never gets that far.
    while (frame < state.frame + 150 && BallAt(state, setup, frame).x > -setup.keys.pitchHalfW + 0.4f)
        ++frame;
    return frame;
}

// The roll comes first and the hands are placed to fit it, so the picture agrees with the outcome.
void Dive(State& state, const Setup& setup) {
    Play& play = state.play;
    Player& keeper = state.players[0];
    const Vec2 swipe{play.dive.y, play.dive.z};
    const bool saves = Chance(state.random) < SaveChance(setup, swipe);
    Save& save = play.save;
    save = {};
    // No longer -1, which keeps ThinkPenaltySave from planning a second dive.
    save.keeper = 0;
    save.frame = FrameAtKeeper(state, setup);
    save.outcome = saves ? Save::Parried : Save::Beaten;
    const Vec3 ball = BallAt(state, setup, save.frame);
    save.hands = ball;
    if (!saves) {   // where the swipe went, never at the ball
        const Vec2 way = Unit(swipe, {0, 0}) * 2.0f;
        save.hands = {ball.x, -way.x, std::clamp(MiddleHeight + 0.5f * way.y, 0.25f, 2.2f)};
        const Vec3 gap = save.hands - ball;
        // A good swipe can still lose the roll. Hands closer than 0.8 m are pushed out to that
        // distance, and if they are right on the ball, sideways towards the middle of the goal.
        if (Length(gap) < 0.8f) save.hands = ball + Unit(gap, {0, ball.y > 0 ? -1.0f : 1.0f, 0}) * 0.8f;
        keeper.ballPassesUntil = save.frame + 40;
    }
    const float way = Distance(save.hands.Flat(), keeper.position.Flat());
    keeper.intent.action = way < 0.7f ? Action::Parry : Action::Dive;
    keeper.intent.contactFrame = save.frame;
    keeper.intent.contact = save.hands;
    keeper.intent.aim = {1, 0, 0};
    keeper.mind.touch = {.kind = Touch::Save, .wins = saves};
}

// The first verdict stands; later calls change nothing.
void End(State& state, bool won) {
    Play& play = state.play;
    if (play.endFrame) return;
    play.won = won;
    play.cause = won ? Cause::None : Cause::Other;
    play.decidedFrame = state.frame;
    play.endFrame = state.frame + (won ? EndAfterSave : EndAfterGoal);
}

void AskForDive(State& state) {
    Play& play = state.play;
    play.question = {};
    play.question.ball = state.ball.position;
    play.question.frame = state.frame;
    play.Tell(Op::Question);
    play.phase = Phase::Halted;
}

}   // namespace

bool IsPenaltySave(const Setup& setup) {
    // The ball must lie in the half of the goal at negative x, the one ShotAim shoots at.
    return setup.mode == Setup::Mode::Level && setup.start == Setup::Start::Penalty &&
           setup.ballPosition.x < 0;
}

void StartPenaltyTaker(State& state) {
    Play& play = state.play;
    if (play.takerStarted || play.phase != Phase::Halted) return;
    play.takerStarted = true;
    play.phase = Phase::Playing;
    play.clipsDue = true;
    ++play.answers;
    play.answerFrame = state.frame;
}

void DiveFor(State& state, Vec2 swipe) {
    Play& play = state.play;
    if (play.diveGiven) return;
    play.diveGiven = true;
    // Dive reads the swipe back from y and z.
    play.dive = {0, swipe.x, swipe.y};
    // A swipe given at the question also starts the taker; one given later only releases the halt
    // after the kick.
    if (!play.takerStarted) return StartPenaltyTaker(state);
    if (play.phase == Phase::Halted) play.phase = Phase::Playing;
}

void ThinkPenaltySave(State& state, const Setup& setup, int man) {
    Play& play = state.play;
    Player& player = state.players[man];
    player.intent.faces = true;
    player.intent.facing = FacingAngle(state.ball.position.Flat() - player.position.Flat());
    // A keeper who is merely setting himself still counts as free, so the dive can replace that
    // action.
    const bool acts = player.intent.action != Action::None && player.intent.action != Action::KeeperSets;
    if (play.takerStarted && !play.shotFrame && play.taker >= 0) {
        if (man == 0) return FaceRunUp(state, setup, man, state.players[play.taker].intent.contactFrame);
        if (man == play.taker && !acts)
            return RunUpToBall(state, man, Action::Shot, Unit((ShotAim(setup) - state.ball.position).Flat()));
    }
    // Waits for a frame after the kick, because Dive plans from the path that the kick gave the
    // ball.
    if (man == 0 && play.shotFrame && play.diveGiven && play.save.keeper < 0 && !acts &&
        state.frame > play.shotFrame)
        return Dive(state, setup);
    if (!acts) player.intent.speed = 0;
    const bool cheers = play.endFrame && play.won && state.TeamOf(man) == 0;
    if (cheers && !acts && player.onFeet) Act(player, Action::CheerStand, state.frame + 1, {}, {});
}

void JudgePenaltySave(State& state, const Setup& setup) {
    Play& play = state.play;
    if (!play.takerStarted && state.frame >= QuestionFrame) return AskForDive(state);
    for (int i = 0; i < state.eventCount; ++i) {
        const Event& event = state.events[i];
        if (event.kind == Event::Contact && event.player == play.taker && !play.shotFrame) {
            play.lastToucher = play.taker;
            play.Tell(Op::LastTouch, {play.taker, setup.players[play.taker].id});
            Shoot(state, setup);
            play.Tell(Op::BallTouch);
        }
        const bool saved =
            event.kind == Event::Contact && event.player == 0 && play.save.outcome == Save::Parried;
        // Counts as a save even when the roll was lost.
        const bool blocked = event.kind == Event::BodyHit && event.player == 0;
        if (saved) {
            const Vec3 before = state.ball.velocity;
            const float wide = state.ball.position.y > 0 ? 1.0f : -1.0f;
            // Back into the pitch and out to the side where the ball already is: at y = 1 a
            // velocity of (-20, 0, 0) becomes (6, 6, 1.5).
            TouchBall(state, setup, 0, {0.3f * std::fabs(before.x), wide * 0.3f * Length(before), 1.5f}, {});
            // A further contact must not parry again; `saved` keeps its value for the block below.
            play.save.outcome = Save::None;
        }
        if (saved || blocked) {
            play.lastToucher = 0;
            play.Tell(Op::LastTouch, {0, setup.players[0].id});
            play.Tell(Op::BallTouch);
            play.Tell(Op::SoundKeeper);
            play.Tell(Op::KeeperParries);
            play.Tell(Op::CrowdSaved);
            End(state, true);
        }
    }
    if (!play.shotFrame || play.endFrame) return;
    const Vec3 ball = state.ball.position;
    // The ball's centre must be a radius beyond the line, so that the whole ball is over.
    const float line = setup.keys.pitchHalfW + 0.06f + setup.ballRules.radius;
    if (ball.x < -line) {
        const bool goal = std::fabs(ball.y) < setup.keys.goalHalfWidth && ball.z < setup.keys.goalHeight;
        if (!goal) play.Tell(Op::ShotOut), play.Tell(Op::ShotCloselyOut);
        return End(state, !goal);
    }
    // A ball just kicked gets a few frames to move before standing still counts as a miss.
    if (state.frame < play.shotFrame + 5) return;
    if (Length(ball - play.ballBefore) < 0.002f || ball.x > -30)
        return End(state, true);   // woodwork, and out
    // Holds the ball in flight until DiveFor sets the phase back to Playing.
    if (!play.diveGiven && state.frame >= play.shotFrame + HoldAfterKick) play.phase = Phase::Halted;
}

}   // namespace football
