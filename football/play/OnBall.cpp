/*
 * Lets a man win the ball, carry it and kick it. GoForBall, CarryBall and PrepareKick plan: they
 * pick the frame and place where foot and ball meet, store a Touch in his mind and start the
 * action with Act. PlayTouch carries the stored touch out, so it belongs at the moment of contact.
 * A control goes through TakeOver, which makes him the owner and cancels the touches of all
 * others; after that CarryBall plans one dribble after another. PrepareKick may replace a touch
 * already planned, even a control that is about to happen, and so makes it a first-time kick.
 */
#include "football/play/OnBall.h"

#include "football/play/Keeper.h"
#include "football/play/Sense.h"
#include "football/play/Team.h"
#include "football/play/Touches.h"
#include "football/world/Random.h"

namespace football {
namespace {

// CarryBall lets the taker wait up to this far from the ball and walks him closer when he is
// beyond it.
constexpr float LongestRunUp = 3;   // m, at a set piece
// A meeting farther off than this gets running but no action yet, so the plan can still change.
constexpr int TouchNotice = 38;     // frames in which the body brings the foot to the ball

/// Speed at the touch for a ball that shall roll so far in so many seconds.
float RollSpeed(const Setup& setup, float distance, float seconds) {
    // The mean speed plus half of what the ball loses on the way, with the braking taken at the
    // mean. For 4.2 m in 0.42 s the mean is 10 m/s; the part that grows with speed adds 5.5 *
    // 0.21, about 1.2 m/s, and friction its own share. The time must be above zero.
    const float mean = distance / seconds;
    return mean + (setup.ballRules.groundFriction + 0.055f * mean * mean) * seconds / 2;
}

/// Of seven directions the one with room, towards the goal, without sharp turns.
Vec2 FindHeading(const State& state, const Setup& setup, int man, const PassSense& sense) {
    // Rates a spot 4 m along each direction by the gap to opponents, the chance to score and how
    // little he has to turn.
    const int team = state.TeamOf(man);
    const Player& player = state.players[man];
    // While this lasts his heading is settled, and a new choice would break off what he is doing.
    if (player.mind.goesUntil > state.frame) return player.mind.heading;
    const Vec2 place = player.position.Flat();
    const Vec2 ahead =
        Length(player.velocity) > 1 ? Unit(player.velocity.Flat()) : FacingDirection(player.facing);
    const Keys& keys = setup.keys;
    float best = -100;
    Vec2 chosen = ahead;
    for (int i = -3; i <= 3; ++i) {
        const Vec2 heading = Turn(ahead, i * Radians(26));
        const Vec2 spot = place + heading * 4;
        // The gap counts up to 7 m, so open space brings at most 0.84 and can't drown a good
        // chance to score.
        float value = 0.12f * std::min(sense.Gap(spot), 7.0f) + 2.2f * GoalChance(setup, team, spot) +
                      0.15f * std::cos(i * Radians(26));
        // A heavy price and not a ban: if all seven lead off the pitch, one of them is still
        // chosen.
        if (std::fabs(spot.x) > keys.pitchHalfW - 2 || std::fabs(spot.y) > keys.pitchHalfH - 2) value -= 5;
        if (value > best) best = value, chosen = heading;
    }
    return chosen;
}

// The less room he has, the shorter the touches: 2.5 m/s with an opponent within 3 m, 4 m/s within
// 5 m, else 72 % of his top speed.
float CarryPace(const State& state, const Setup& setup, int man, const PassSense& sense) {
    const float top = TopSpeed(state, setup, man), gap = sense.Gap(state.players[man].position.Flat());
    if (state.players[man].mind.goesUntil > state.frame) return 0.8f * top;
    return gap < 3 ? 2.5f : gap < 5 ? 4 : 0.72f * top;
}

/// A touch that lets the ball roll to where he will be next. At a run he can neither stop nor turn sharply,
/// so the ball goes along with him.
void PushAhead(State& state, const Setup& setup, int man, Vec2 heading, float pace) {
    Player& player = state.players[man];
    // CarryBall hands this heading on as the aim of his next touch.
    player.mind.heading = heading;
    const float seconds = 0.42f;
    Runner runner = RunnerOf(state, setup, man);
    // He knows his own touch beforehand and loses no time in reacting to it.
    runner.reaction = 0;
    const Reach reach = ReachIn(runner, seconds);
    const Vec2 wanted = runner.place + heading * (pace * seconds);
    // The wish is held within 70 % of what he can reach around the point where his present run
    // takes him, so a sharp turn at full speed becomes a gentle one. The last 0.3 m put the ball
    // before his feet.
    Vec2 spot = reach.centre + Limit(wanted - reach.centre, 0.7f * reach.radius) + heading * 0.3f;
    const float endX = setup.keys.pitchHalfW - 0.6f, endY = setup.keys.pitchHalfH - 0.6f;
    spot = {std::clamp(spot.x, -endX, endX), std::clamp(spot.y, -endY, endY)};   // never over a line
    // From the ball, not from the man: it has to cover this way in the same time in which he gets
    // there.
    const Vec2 way = spot - state.ball.position.Flat();
    const Vec2 velocity = Unit(way, heading) * RollSpeed(setup, Length(way), seconds);
    TouchBall(state, setup, man, Raise(velocity, 0), RollingSpin(velocity, setup.ballRules.radius));
}

// Returns a frame of 0 when he can't get to the ball. The choice is kept in his mind together with
// the number of the ball's path, so a new path makes it void.
Meeting FindMeeting(State& state, const Setup& setup, int man) {
    Mind& mind = state.players[man].mind;
    const int number = state.play.path.number;
    // keep the point while it can be reached: whoever changes his mind runs in zigzag
    const bool known = mind.meetPath == number && mind.meetFrame > state.frame + 2;
    // Looks again on one frame in ten, and at different frames for different men.
    if (known && (state.frame + man) % 10 != 0) return {mind.meetFrame, BallAt(state, setup, mind.meetFrame)};
    Meeting meeting = MeetBall(state, setup, man, state.frame + 5, {0.35f, true});
    mind.hurries = true;
    if (!IsRival(state, man) && meeting.frame) {   // with time to spare he waits for the ball
        const Meeting calm = MeetBall(state, setup, man, meeting.frame, {0.2f, true, 0.65f});
        const int rival = state.play.teams[1 - state.TeamOf(man)].chaserFrame;
        // Waiting is allowed only if he would still be there more than 25 frames before the
        // opponents' chaser; otherwise the early meeting and the hurry stay.
        if (calm.frame && calm.frame + 25 < rival) meeting = calm, mind.hurries = false;
    }
    // A new result within 6 frames of the old one is not worth a change of course. The hurry found
    // above is kept all the same.
    if (known && meeting.frame && std::abs(meeting.frame - mind.meetFrame) <= 6)
        return {mind.meetFrame, BallAt(state, setup, mind.meetFrame)};
    mind.meetPath = number;
    // A failed search stores 0, which can't count as known, so the next call searches again.
    mind.meetFrame = meeting.frame;
    return meeting;
}

/// As fast as it takes. In a hurry the touch itself brings him to a stop, else he is there a little earlier.
void RunToMeet(Player& player, const Meeting& meeting, int now, bool hurries, float top) {
    const Vec2 way = meeting.ball.Flat() - player.position.Flat();
    // He stops 0.3 m short, since the foot meets the ball and not the middle of his body.
    const float distance = std::max(0.0f, Length(way) - 0.3f);
    // At least one frame, as the speed below is divided by it.
    const float seconds = std::max(1, meeting.frame - now) * FrameTime;
    player.intent.point = player.position + Raise(Unit(way) * distance, 0);
    // Faster than the mean speed needed, to make up for getting under way: 4 m in one second give
    // 4.6 m/s in a hurry and 6 m/s with time to spare, if his top speed allows it.
    player.intent.speed = std::clamp((hurries ? 1.15f : 1.5f) * distance / seconds, 0.5f, top);
    player.intent.arrives = !hurries;
    player.intent.faces = false;
}

/// Under pressure near his own goal a defender does not try to control the ball.
bool MustClear(const State& state, const Setup& setup, int man) {
    // Holds within 22 m of his own goal with an opponent closer than 2.5 m. A man who is being
    // asked is left out, because his next kick is decided by the answer.
    const int team = state.TeamOf(man);
    const Vec2 place = state.players[man].position.Flat();
    if (IsAsked(state, setup, man) || Distance(place, GoalOf(setup, 1 - team)) > 22) return false;
    for (int other = state.First(1 - team); other < state.End(1 - team); ++other)
        if (Distance(state.players[other].position.Flat(), place) < 2.5f) return true;
    return false;
}

// The ball comes off him away from his own goal, up to 0.6 radians to either side and at 2 to 6
// m/s, so it stays loose nearby.
void BlockBall(State& state, const Setup& setup, int man) {
    const Player& player = state.players[man];
    const Vec2 away = Turn(Unit(player.position.Flat() - GoalOf(setup, 1 - state.TeamOf(man))),
                           1.2f * (Chance(state.random) - 0.5f));
    const Vec2 velocity = away * (2 + 4 * Chance(state.random));
    TouchBall(state, setup, man, Raise(velocity, 0.5f), {});
}

void ClearBall(State& state, const Setup& setup, int man) {
    const int team = state.TeamOf(man);
    const Vec2 place = state.players[man].position.Flat();
    // Up the pitch and towards the nearer touchline, away from the middle before his own goal.
    const Vec2 wide{place.x + 30 * Side(team), place.y < 0 ? place.y - 8 : place.y + 8};
    const Vec2 way = Turn(Unit(wide - place), 0.5f * (Chance(state.random) - 0.5f));
    const float speed = 20 + 4 * Chance(state.random);
    state.play.flight = {};
    // The two factors are roughly the cosine and sine of 35 degrees, so the ball rises at that
    // angle with the speed drawn above.
    TouchBall(state, setup, man, Raise(way * speed * 0.82f, speed * 0.57f), {});
    state.play.Tell(Op::SoundHighPass);
    state.players[man].mind.triesAgain = state.frame + 60;
}

/// With the key set, a receiver may first go past an opponent who stands before him.
bool GoesPast(State& state, const Setup& setup, int man) {
    if (!setup.keys.enable_auto_dribble_past || !IsAsked(state, setup, man)) return false;
    const float gap = PassSense(state, setup, 0).Gap(state.players[man].position.Flat());
    // The better dribbler tries it more often, up to 70 % of the time. Chance is drawn only when
    // an opponent is near enough.
    return gap < 2.5f && Chance(state.random) < 0.7f * setup.Level(man, Property::Dribble);
}

}   // namespace

void TakeOver(State& state, const Setup&, int man) {
    Play& play = state.play;
    const int team = state.TeamOf(man);
    // A mate's pass still in flight, which is what makes him the receiver.
    const bool passed = play.flight.open && !play.flight.shot && play.flight.from != man &&
                        state.TeamOf(play.flight.from) == team;
    // Has to come before the new owner is set, as it asks who had the ball until now. The passer
    // gets the assist; a ball that stays within the team keeps the old one; a ball won from the
    // opponents has none.
    play.assist = passed                                                ? play.flight.from
                  : play.owner >= 0 && state.TeamOf(play.owner) == team ? play.assist
                                                                        : -1;
    play.owner = static_cast<int8_t>(man);
    play.side = static_cast<int8_t>(team);
    play.ownedSince = state.frame;
    play.asked = false;
    for (int other = 0; other < state.Count(); ++other) {   // too late for everybody else
        Player& late = state.players[other];
        if (other == man || late.mind.touch.kind == Touch::None) continue;
        late.mind.touch.kind = Touch::None;
        late.intent.action = Action::None;
    }
    Mind& mind = state.players[man].mind;
    mind.job = Job::Carry;
    mind.beats = -1;
    // Starts from where he faces, so that no heading from an earlier spell with the ball is left
    // over.
    mind.heading = FacingDirection(state.players[man].facing);
}

void CarryBall(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Mind& mind = player.mind;
    if (IsActing(state, player)) return;
    // He holds his side of the ball and faces it; no touch is planned here, so the ball rests
    // until a kick is prepared.
    if (state.play.setPiece || state.inHands == man) {   // waits beside the ball
        const Vec2 ball = state.ball.position.Flat(), off = player.position.Flat() - ball;
        player.intent.point = Raise(ball + Limit(off, LongestRunUp), 0);
        player.intent.speed = Length(off) > LongestRunUp ? 3 : 0;
        player.intent.faces = true;
        player.intent.facing = FacingAngle(state.ball.position.Flat() - player.position.Flat());
        return;
    }
    // Touches are 30 frames apart, but a new one needs at least 12 frames from now: 10 frames
    // after the last touch he looks from 20 frames ahead on, 25 frames after it from 12.
    const int sinceTouch = state.frame - state.play.touchFrame;
    const Meeting meeting =
        MeetBall(state, setup, man, std::max(state.frame + 12, state.frame + 30 - sinceTouch));
    // Without a meeting he still makes for where the ball will be in 30 frames, so he never stands
    // without a plan.
    const int frame = meeting.frame ? meeting.frame : state.frame + 30;
    const Vec3 ball = BallAt(state, setup, frame);
    RunToMeet(player, {frame, ball}, state.frame, true, TopSpeed(state, setup, man));
    if (frame > state.frame + TouchNotice) return;
    // Stores just the kind of touch. PlayTouch chooses direction and pace anew at the contact,
    // when the opponents stand elsewhere.
    mind.touch = {.kind = Touch::Dribble};
    Act(player, Action::Dribble, frame, ball, mind.heading);
}

void GoForBall(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Mind& mind = player.mind;
    if (IsActing(state, player) || mind.restsUntil > state.frame) return;
    const float reaction = RunnerOf(state, setup, man).reaction;
    // An opponent sees a new path of the ball only after his reaction time and until then keeps
    // the intent he has.
    if (IsRival(state, man) && state.frame < state.play.path.since + reaction * FramesPerSecond) return;
    mind.job = Job::Meet;
    const Meeting meeting = FindMeeting(state, setup, man);
    // Nothing within reach, so he runs at full speed after the place where the ball will be in 200
    // frames.
    if (!meeting.frame) {
        player.intent.faces = false;
        player.intent.arrives = false;
        player.intent.point = BallAt(state, setup, state.frame + 200);
        player.intent.speed = TopSpeed(state, setup, man);
        return;
    }
    const int left = meeting.frame - state.frame;
    const float way = Distance(meeting.ball.Flat(), player.position.Flat());
    RunToMeet(player, meeting, state.frame, mind.hurries, TopSpeed(state, setup, man));
    if (left > TouchNotice) return;
    const bool rival = IsRival(state, man);
    // Still more than 1.3 m away with no more than 38 frames left.
    const bool late = way > 1.3f && rival;   // only a leg gets there
    // Clearing goes before blocking, so a late defender under pressure near his goal still hits it
    // away.
    mind.touch = {.kind = MustClear(state, setup, man) ? Touch::Clear : late ? Touch::Block : Touch::Control};
    // To win or clear a ball he turns against its flight; a mate receiving it keeps looking the
    // way he runs.
    const Vec2 ahead =
        rival || mind.touch.kind == Touch::Clear
            ? Unit(state.ball.velocity.Flat() * -1.0f)
            : Unit(meeting.ball.Flat() - player.position.Flat(), FacingDirection(player.facing));
    // Height decides first: a high ball is headed even when it is to be cleared.
    const Action action = IsHeader(meeting.ball.z)          ? Action::Header
                          : mind.touch.kind == Touch::Clear ? Action::LongPass
                                                            : Action::Control;
    Act(player, action, meeting.frame, meeting.ball, ahead);
}

void PlayTouch(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Mind& mind = player.mind;
    const Touch touch = mind.touch;
    // Taken out before anything else happens, so that a touch is played once and whatever a step
    // below plans for him is not wiped out afterwards.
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
            // Ownership comes first, because TakeOver resets the heading that the following steps
            // then choose.
            TakeOver(state, setup, man);
            // the worse his control, the farther the ball jumps off
            const float off = 1.6f - 1.2f * setup.Level(man, Property::BallControl);
            const Vec2 heading = FindHeading(state, setup, man, PassSense(state, setup, team));
            if (IsHeader(state.ball.position.z)) {   // nods it down in front of him
                player.mind.heading = heading;
                return TouchBall(state, setup, man, Raise(player.velocity.Flat() + heading, -1), {});
            }
            if (GoesPast(state, setup, man)) return DribblePast(state, setup, man, heading);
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

int KickFrame(State& state, const Setup& setup, int man, Vec2 aim) {
    const Player& player = state.players[man];
    const int latest = state.frame + (state.play.setPiece ? 120 : 35);
    // The shorter way round, in degrees: from 10 to 350 is 20 and not 340.
    const float turn = std::fabs(std::remainder(FacingAngle(aim) - player.facing, 360.0f));
    // One frame more for each 9 degrees. A full half turn comes to 34 frames, just inside the 35
    // allowed in open play.
    const int earliest = state.frame + 14 + static_cast<int>(turn / 9);
    // a touch that he has begun already needs no new run-up
    const int planned = player.intent.contactFrame;
    if (IsActing(state, player) && planned >= earliest && planned <= latest) return planned;
    // The search has to begin a little before the latest frame even when he must turn far; without
    // a meeting in time the latest frame is used.
    const Meeting meeting = MeetBall(state, setup, man, std::min(earliest, latest - 2));
    return meeting.frame ? std::min(meeting.frame, latest) : latest;
}

void PrepareKick(State& state, const Setup& setup, int man, const Reply& reply) {
    Player& player = state.players[man];
    const Vec2 ball = state.ball.position.Flat();
    const Vec2 target = reply.target >= 0 ? state.players[reply.target].position.Flat() : reply.aim.Flat();
    const Vec2 aim = Unit(target - ball, FacingDirection(player.facing));
    // Must be read before the next line overwrites the touch.
    const bool firstTime = player.mind.touch.kind == Touch::Control && IsActing(state, player);
    player.mind.touch = {.kind = Touch::Kick, .reply = reply};

    // From the hands there is no ball to run to, so the throw comes a fixed 30 frames from now.
    if (state.inHands == man) {
        const bool throwsIn = setup.start == Setup::Start::ThrowIn && state.play.setPiece;
        Act(player, throwsIn ? Action::ThrowIn : Action::KeeperThrow, state.frame + 30, state.ball.position,
            aim);
        return;
    }
    const bool shot = reply.kind == Reply::Shot || reply.forceShot;
    // Contact frame and place stay as planned for the control; only the look of the action and the
    // aim change, and PlayTouch then finds a kick in its place.
    if (firstTime && player.intent.contactFrame <= state.frame + 4) {   // no time left to change the way
        const bool high = IsHeader(player.intent.contact.z);
        player.intent.action = high ? Action::Header : shot ? Action::Volley : Action::ShortPass;
        player.intent.aim = Raise(aim, 0);
        return;
    }
    const int frame = KickFrame(state, setup, man, aim);
    const float way = Distance(target, ball);
    // A shot goes before a chip, and a chip before the length of the pass, which counts as long
    // beyond 30 m.
    const Action action = shot         ? Action::Shot
                          : reply.chip ? Action::Chip
                          : way > 30   ? Action::LongPass
                                       : Action::ShortPass;
    Act(player, action, frame, BallAt(state, setup, frame), aim);
}

}   // namespace football
