/*
 * Decides how a man handles the ball: running to it, tackling, carrying and kicking. CarryBall,
 * GoForBall, TryTackle and PrepareKick plan a touch in two halves: what it shall do goes into
 * mind.touch, when and where it happens into the intent. PlayTouch later clears the plan and
 * carries it out, and the helpers here move the ball through TouchBall. TakeOver changes the owner
 * and runs before the new owner's first push.
 */
#include "football/OnBall.h"

#include "football/Keeper.h"
#include "football/Random.h"
#include "football/Sense.h"
#include "football/Team.h"

namespace football {
namespace {

constexpr int TouchNotice = 22;   // frames in which World brings the foot to the ball

// True up to and including the contact frame; afterwards a leftover action no longer blocks new
// plans.
bool IsActing(const State& state, const Player& player) {
    return player.intent.action != Action::None && player.intent.contactFrame >= state.frame;
}

Vec3 RollingSpin(Vec2 velocity, float radius) {
    // Spin of a ball that rolls without sliding: 2.2 m/s along x with a radius of 0.11 m gives 20
    // rad/s about y.
    return {-velocity.y / radius, velocity.x / radius, 0};
}

/// Speed at the touch for a ball that shall roll so far in so many seconds.
float RollSpeed(const Setup& setup, float distance, float seconds) {
    const float mean = distance / seconds;
    // Adds half of the speed lost on the way to the mean. For 2 m in 0.5 s with friction 1.6 the
    // mean is 4, the loss 2.48 per second and the result 4.62 m/s.
    return mean + (setup.ballRules.groundFriction + 0.055f * mean * mean) * seconds / 2;
}

void Act(Player& player, Action action, int frame, Vec3 contact, Vec2 aim) {
    player.intent.action = action;
    player.intent.contactFrame = frame;
    player.intent.contact = contact;
    player.intent.aim = Raise(Unit(aim, FacingDirection(player.facing)), 0);
}

/// Of seven directions the one with room, towards the goal, without sharp turns.
Vec2 FindHeading(const State& state, const Setup& setup, int man, const PassSense& sense) {
    const int team = state.TeamOf(man);
    const Player& player = state.players[man];
    const Vec2 place = player.position.Flat();
    const Vec2 ahead =
        Length(player.velocity) > 1 ? Unit(player.velocity.Flat()) : FacingDirection(player.facing);
    const Keys& keys = setup.keys;
    float best = -100;
    Vec2 chosen = ahead;
    for (int i = -3; i <= 3; ++i) {
        const Vec2 heading = Turn(ahead, i * Radians(26));
        const Vec2 spot = place + heading * 4;
        // Room counts up to 7 m, worth 0.84 at most; going straight on earns 0.15 and the sharpest
        // turn about 0.03, so direction mainly settles near ties.
        float value = 0.12f * std::min(sense.Gap(spot), 7.0f) + 2.2f * GoalChance(setup, team, spot) +
                      0.15f * std::cos(i * Radians(26));
        // The penalty outweighs room and direction together, yet a man in a corner still gets the
        // best of bad headings, since best starts at -100.
        if (std::fabs(spot.x) > keys.pitchHalfW - 2 || std::fabs(spot.y) > keys.pitchHalfH - 2) value -= 5;
        if (value > best) best = value, chosen = heading;
    }
    return chosen;
}

float CarryPace(const State& state, const Setup& setup, int man, const PassSense& sense) {
    const float top = TopSpeed(state, setup, man), gap = sense.Gap(state.players[man].position.Flat());
    // With beats set he keeps up his speed however small the gap is; TakeOver resets it to -1.
    if (state.players[man].mind.beats >= 0) return 0.85f * top;
    return gap < 3 ? 2.5f : gap < 5 ? 4 : 0.72f * top;
}

/// A touch that lets the ball roll on in front of him until the next one.
void PushAhead(State& state, const Setup& setup, int man, Vec2 heading, float pace) {
    Player& player = state.players[man];
    player.mind.heading = heading;
    player.mind.pace = pace;
    const float seconds = pace > 3.5f ? 0.34f : 0.42f;
    Runner runner = RunnerOf(state, setup, man);
    runner.reaction = 0;
    const Reach reach = ReachIn(runner, seconds);
    // How far along the heading he can get himself in that time, with a tenth of the radius held
    // back. Apart from the 0.2 m minimum below, the ball is not meant to roll beyond it.
    const float most = Dot(reach.centre - runner.place, heading) + reach.radius * 0.9f;
    // The upper bound is at least 0.2 because clamp needs it no lower than 0.15. A pace of 4 gives
    // 4 * 0.34 = 1.36 m if he can get there.
    const float distance = std::clamp(pace * seconds, 0.15f, std::max(most, 0.2f));
    const Vec2 velocity = heading * RollSpeed(setup, distance, seconds);
    TouchBall(state, setup, man, Raise(velocity, 0), RollingSpin(velocity, setup.ballRules.radius));
}

/// An opponent reaches a passing ball with a stretched leg, a fast one less well, and hardly past the
/// receiver.
float BlockReach(const State& state, int man, Vec3 ball, float speed) {
    float reach = std::max(1.25f - 0.03f * speed, 0.2f);
    const int to = state.play.flight.to;
    if (to >= 0 && state.TeamOf(to) != state.TeamOf(man) &&
        Distance(state.players[to].position.Flat(), ball.Flat()) < 1.3f)
        reach /= 3;
    return reach;
}

bool IsRival(const State& state, int man) {
    return state.play.flight.open && state.TeamOf(state.play.flight.from) != state.TeamOf(man);
}

Meeting FindMeeting(State& state, const Setup& setup, int man) {
    Mind& mind = state.players[man].mind;
    const int number = state.play.path.number;
    // keep the point while it can be reached: whoever changes his mind runs in zigzag
    const bool known = mind.meetPath == number && mind.meetFrame > state.frame + 2;
    // Rechecks in every tenth frame, shifted by the man's index so that the searches spread over
    // the frames; in between just the ball's place is looked up anew.
    if (known && (state.frame + man) % 10 != 0) return {mind.meetFrame, BallAt(state, setup, mind.meetFrame)};
    float stretch = 0.35f;
    if (IsRival(state, man))
        stretch = BlockReach(state, man, state.ball.position, Length(state.ball.velocity)) - 0.1f;
    const Meeting meeting = MeetBall(state, setup, man, state.frame + 5, stretch);
    // The kept frame wins over an earlier one too; it gives way when the search finds a meeting
    // more than 3 frames later or none at all.
    if (known && meeting.frame && meeting.frame <= mind.meetFrame + 3)
        return {mind.meetFrame, BallAt(state, setup, mind.meetFrame)};
    mind.meetPath = number;
    // A frame of 0 stands for no meeting, so known is false next time and the search runs again at
    // once.
    mind.meetFrame = meeting.frame;
    return meeting;
}

/// Under pressure near his own goal a defender does not try to control the ball.
bool MustClear(const State& state, const Setup& setup, int man) {
    const int team = state.TeamOf(man);
    const Vec2 place = state.players[man].position.Flat();
    if (IsAsked(state, setup, man) || Distance(place, GoalOf(setup, 1 - team)) > 22) return false;
    for (int other = state.First(1 - team); other < state.End(1 - team); ++other)
        if (Distance(state.players[other].position.Flat(), place) < 2.5f) return true;
    return false;
}

void BlockBall(State& state, const Setup& setup, int man) {
    const Player& player = state.players[man];
    // Away from his own goal, up to 0.6 radians to either side.
    const Vec2 away = Turn(Unit(player.position.Flat() - GoalOf(setup, 1 - state.TeamOf(man))),
                           1.2f * (Chance(state.random) - 0.5f));
    const Vec2 velocity = away * (2 + 4 * Chance(state.random));
    TouchBall(state, setup, man, Raise(velocity, 0.5f), {});
}

void ClearBall(State& state, const Setup& setup, int man) {
    const int team = state.TeamOf(man);
    const Vec2 place = state.players[man].position.Flat();
    // Aims 30 m up the pitch and 8 m further out on the side where he stands, away from the
    // middle.
    const Vec2 wide{place.x + 30 * Side(team), place.y < 0 ? place.y - 8 : place.y + 8};
    const Vec2 way = Turn(Unit(wide - place), 0.5f * (Chance(state.random) - 0.5f));
    const float speed = 20 + 4 * Chance(state.random);
    state.play.flight = {};
    // 0.82 and 0.57 split the speed into along and up, a rise of about 35 degrees with the total
    // nearly unchanged.
    TouchBall(state, setup, man, Raise(way * speed * 0.82f, speed * 0.57f), {});
    state.play.Tell(Op::SoundHighPass);
    state.players[man].mind.triesAgain = state.frame + 60;
}

void Beat(State& state, int loser, int frames) {
    Player& player = state.players[loser];
    // Until then GoForBall and TryTackle turn him away.
    player.mind.restsUntil = state.frame + frames;
    player.ballPassesUntil = state.frame + frames;
    // Otherwise a touch planned before could still be played.
    player.mind.touch.kind = Touch::None;
    player.intent.action = Action::Stumble;
    player.intent.contactFrame = state.frame + 1;
}

void FinishTackle(State& state, const Setup& setup, int man) {
    // Read before TakeOver puts the tackler in his place.
    const int loser = state.play.owner;
    if (!state.players[man].mind.touch.wins || loser < 0) {
        // Frames of rest for the failed tackler: 110 at resilience 0, 60 at 1. The robbed man
        // below gets 100 down to 50.
        Beat(state, man, static_cast<int>(100 * (1.1f - 0.5f * setup.Level(man, Property::Resilience))));
        return;
    }
    Beat(state, loser, static_cast<int>(100 * (1.0f - 0.5f * setup.Level(loser, Property::Resilience))));
    const Vec2 away = Unit(state.ball.position.Flat() - state.players[loser].position.Flat(),
                           FacingDirection(state.players[man].facing));
    TakeOver(state, setup, man);
    TouchBall(state, setup, man, Raise(Turn(away, 0.5f) * 2.5f, 0), {});
}

}   // namespace

void TakeOver(State& state, const Setup&, int man) {
    Play& play = state.play;
    const int team = state.TeamOf(man);
    const bool passed = play.flight.open && !play.flight.shot && play.flight.from != man &&
                        state.TeamOf(play.flight.from) == team;
    // A fresh pass credits its passer, a team that keeps the ball keeps its earlier assist, and
    // anything else clears it. This needs the old owner, so owner is set afterwards.
    play.assist = passed                                                ? play.flight.from
                  : play.owner >= 0 && state.TeamOf(play.owner) == team ? play.assist
                                                                        : -1;
    play.owner = static_cast<int8_t>(man);
    play.side = static_cast<int8_t>(team);
    play.ownedSince = state.frame;
    play.asked = false;
    Mind& mind = state.players[man].mind;
    mind.job = Job::Carry;
    mind.beats = -1;
    mind.heading = FacingDirection(state.players[man].facing);
}

void CarryBall(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Mind& mind = player.mind;
    if (IsActing(state, player)) return;
    if (state.play.setPiece) {   // waits beside the ball
        player.intent.speed = 0;
        player.intent.faces = true;
        player.intent.facing = FacingAngle(state.ball.position.Flat() - player.position.Flat());
        return;
    }
    const int sinceTouch = state.frame - state.play.touchFrame;
    // Looks at the earliest 30 frames after the last touch and 12 from now: if he touched it 10
    // frames ago, the search starts 20 frames ahead.
    const Meeting meeting =
        MeetBall(state, setup, man, std::max(state.frame + 12, state.frame + 30 - sinceTouch), 0.1f);
    const int frame = meeting.frame ? meeting.frame : state.frame + 30;
    const Vec3 ball = BallAt(state, setup, frame);
    player.intent.point = ball;
    player.intent.speed = std::max(mind.pace, 2.5f) * 1.2f;
    player.intent.arrives = true;
    player.intent.faces = false;
    // Until the touch is 30 frames away he just runs, and the point is worked out anew.
    if (frame > state.frame + TouchNotice + 8) return;
    mind.touch = {Touch::Dribble, true, {}};
    Act(player, Action::Dribble, frame, ball, mind.heading);
}

void GoForBall(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Mind& mind = player.mind;
    if (IsActing(state, player) || mind.restsUntil > state.frame) return;
    mind.job = Job::Meet;
    const Meeting meeting = FindMeeting(state, setup, man);
    player.intent.faces = false;
    player.intent.arrives = true;
    if (!meeting.frame) {
        player.intent.point = BallAt(state, setup, state.frame + 200);
        player.intent.speed = TopSpeed(state, setup, man);
        return;
    }
    const int left = meeting.frame - state.frame;
    const float way = Distance(meeting.ball.Flat(), player.position.Flat());
    player.intent.point = meeting.ball;
    // left is not 0 here: a search starts 5 frames ahead and a kept meeting is at least 3 away.
    // Going 1.5 times the mean speed leaves time for starting and slowing.
    player.intent.speed = std::clamp(1.5f * way / (left * FrameTime), 1.5f, TopSpeed(state, setup, man));
    if (left > TouchNotice) return;
    const bool rival = IsRival(state, man);
    const bool late = way > 1.3f && rival;   // only a leg gets there
    // Clearing comes before blocking, so a defender in danger hits the ball away even when he is
    // late.
    mind.touch = {MustClear(state, setup, man) ? Touch::Clear
                  : late                       ? Touch::Block
                                               : Touch::Control,
                  true,
                  {}};
    const Vec2 ahead =
        rival || mind.touch.kind == Touch::Clear
            ? Unit(state.ball.velocity.Flat() * -1.0f)
            : Unit(meeting.ball.Flat() - player.position.Flat(), FacingDirection(player.facing));
    Act(player, mind.touch.kind == Touch::Clear ? Action::LongPass : Action::Control, meeting.frame,
        meeting.ball, ahead);
}

void TryTackle(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Mind& mind = player.mind;
    const int owner = state.play.owner;
    if (!MayTackle(state, setup, man) || IsActing(state, player) || mind.restsUntil > state.frame) return;
    if (mind.triesAgain > state.frame) return;
    // The foot arrives 12 frames from now, so the ball's place then counts, not its present one.
    const Vec3 ball = BallAt(state, setup, state.frame + 12);
    if (Distance(ball.Flat(), player.position.Flat()) > 1.25f) return;
    if (state.TeamOf(man) == 1 && setup.keys.ai_lesstackle && Chance(state.random) < 0.5f) {
        mind.triesAgain = state.frame + 80;
        return;
    }
    const float resists = (setup.Level(owner, Property::Dribble) + setup.Level(owner, Property::Balance)) / 2;
    // Equal levels give 0.45; a tackle level of 1 against a resistance of 0.5 gives 0.725.
    float chance = 0.45f + 0.55f * (setup.Level(man, Property::StandingTackle) - resists);
    if (man == state.play.burst) chance += 0.3f;
    // opponents who begin with the ball lose it soon, so that the player gets his question
    if (state.play.answers == 0 && state.play.cause == Cause::None && state.TeamOf(man) == 0) chance = 1;
    // The outcome is drawn here and kept in wins, which FinishTackle reads at the contact; a lost
    // one aims 0.3 m short of the ball.
    mind.touch = {Touch::Tackle, Chance(state.random) < chance, {}};
    const Vec3 contact =
        mind.touch.wins ? ball : ball - Raise(Unit((ball - player.position).Flat()) * 0.3f, 0);
    Act(player, Action::StandingTackle, state.frame + 12, contact, (ball - player.position).Flat());
}

void PlayTouch(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Mind& mind = player.mind;
    // Copied because kind is cleared next, which keeps the touch from being played twice. wins
    // stays in mind for FinishTackle.
    const Touch touch = mind.touch;
    mind.touch.kind = Touch::None;
    const int team = state.TeamOf(man);
    switch (touch.kind) {
        case Touch::None:
            return;
        case Touch::Kick:
            return Strike(state, setup, man, touch.reply);
        case Touch::Clear:
            return ClearBall(state, setup, man);
        case Touch::Block:
            return BlockBall(state, setup, man);
        case Touch::Tackle:
            return FinishTackle(state, setup, man);
        case Touch::Save:
            return FinishSave(state, setup, man);
        case Touch::Control: {
            TakeOver(state, setup, man);
            // the worse his control, the farther the ball jumps off
            const float off = 1.6f - 1.2f * setup.Level(man, Property::BallControl);
            const Vec2 heading = FindHeading(state, setup, man, PassSense(state, setup, team));
            // Full control gives 1.2 to 1.8 m/s, a level of 0 gives 1.2 to 3.6.
            PushAhead(state, setup, man, heading, 1.2f + 1.5f * off * Chance(state.random));
            return;
        }
        case Touch::Dribble: {
            const PassSense sense(state, setup, team);
            PushAhead(state, setup, man, FindHeading(state, setup, man, sense),
                      CarryPace(state, setup, man, sense));
            if (team == 0 && !setup.IsKeeper(man))
                state.play.Tell(Op::SoundDribble, {man});
            else
                state.play.Tell(Op::SoundDribble);
            return;
        }
    }
}

void PrepareKick(State& state, const Setup& setup, int man, const Reply& reply) {
    Player& player = state.players[man];
    const Vec2 ball = state.ball.position.Flat();
    const Vec2 target = reply.target >= 0 ? state.players[reply.target].position.Flat() : reply.aim.Flat();
    const Vec2 aim = Unit(target - ball, FacingDirection(player.facing));
    // Must be asked before the next line replaces the planned touch.
    const bool firstTime = player.mind.touch.kind == Touch::Control && IsActing(state, player);
    player.mind.touch = {Touch::Kick, true, reply};

    if (state.inHands == man) {
        const bool throwsIn = setup.start == Setup::Start::ThrowIn && state.play.setPiece;
        Act(player, throwsIn ? Action::ThrowIn : Action::KeeperThrow, state.frame + 30, state.ball.position,
            aim);
        return;
    }
    const bool shot = reply.kind == Reply::Shot || reply.forceShot;
    if (firstTime && player.intent.contactFrame <= state.frame + 4) {   // no time left to change the way
        const bool high = player.intent.contact.z > 1.3f;
        // Frame and place of the planned contact stay as they are; just action and aim change.
        player.intent.action = high ? Action::Header : shot ? Action::Volley : Action::ShortPass;
        player.intent.aim = Raise(aim, 0);
        return;
    }
    const float turn = std::fabs(std::remainder(FacingAngle(aim) - player.facing, 360.0f));
    // A turn of 90 degrees asks for 21 frames, a full about-turn for 30.
    const int notice = 12 + static_cast<int>(turn / 10);
    const Meeting meeting = MeetBall(state, setup, man, state.frame + notice, 0.1f);
    const int latest = state.frame + (state.play.setPiece ? 120 : 34);
    // Without a meeting he kicks at the latest frame, 34 frames on or 120 at a set piece; a
    // meeting can bring the kick forward but not delay it.
    const int frame = meeting.frame ? std::min(meeting.frame, latest) : latest;
    const float way = Distance(target, ball);
    const Action action = shot         ? Action::Shot
                          : reply.chip ? Action::Chip
                          : way > 30   ? Action::LongPass
                                       : Action::ShortPass;
    Act(player, action, frame, BallAt(state, setup, frame), aim);
}

}   // namespace football
