/*
 * Plans how a man gets to the ball and what he does with it when he arrives. Planning and playing
 * are separate steps: GoForBall, CarryBall and PrepareKick leave a Touch in his mind and an action
 * with a contact frame for his body, and PlayTouch later takes that Touch out and carries it out.
 * A ball brought under control goes through TakeOver, after which CarryBall plans each dribbling
 * touch and DribbleOn plays it. All of them share State, above all the play's owner, flight and
 * path and each man's mind and intent.
 */
#include "football/play/ball/OnBall.h"

#include "football/play/Keeper.h"
#include "football/play/Sense.h"
#include "football/play/SetPiece.h"
#include "football/play/Team.h"
#include "football/play/ball/Crosses.h"
#include "football/play/ball/Touches.h"
#include "football/world/Random.h"

namespace football {
namespace {

constexpr int GameDelay = 42;          // frames until the game has seen a touch and can have answered to it
constexpr int TouchNotice = 38;        // frames in which the body brings the foot to the ball
constexpr float VolleyHeight = 0.3f;   // m; a lower ball takes no other swing than one on the grass
constexpr float KeeperRange = 25;      // m from the goal: he would be first at a ball knocked far ahead

/// Speed at the touch for a ball that shall roll so far in so many seconds.
float RollSpeed(const Setup& setup, float distance, float seconds) {
    // Friction and drag are reckoned at the mean speed, and half of what they take in that time is
    // added to the start. For 4 m in 0.5 s the mean is 8, drag is 0.055 * 64 = 3.52, and a quarter
    // of that plus a quarter of the friction goes on top. The seconds must not be zero.
    const float mean = distance / seconds;
    return mean + (setup.ballRules.groundFriction + 0.055f * mean * mean) * seconds / 2;
}

/// Near a line he takes from a touch what would carry the ball over it.
Vec2 KeptInPlay(const State& state, const Setup& setup, Vec2 velocity) {
    // Works on each axis alone, so a ball near the side line loses its speed across the line but
    // keeps what it has along it.
    const auto kept = [](float half, float place, float speed) {
        // The room is measured to the line the ball is moving to: the sign of place * speed tells
        // outwards from inwards. With half 34, place 30 and speed 10 outwards there are 3.8 m left
        // and the speed is cut to 0.45 * 3.8 * 3.8, about 6.5. On or beyond the line the room is 0
        // and so is the speed outwards.
        const float room = std::max(half - 0.2f - std::copysign(place, place * speed), 0.0f);
        return std::copysign(std::min(std::fabs(speed), 0.45f * room * room), speed);
    };
    const Vec3 ball = state.ball.position;
    return {kept(setup.keys.pitchHalfW, ball.x, velocity.x), kept(setup.keys.pitchHalfH, ball.y, velocity.y)};
}

/// Of seven directions the one with room, towards the goal, without sharp turns.
Vec2 FindHeading(const State& state, const Setup& setup, int man, const PassSense& sense) {
    const int team = state.TeamOf(man);
    const Player& player = state.players[man];
    // A heading that was fixed for some time holds until goesUntil, whatever opens up beside it.
    if (player.mind.goesUntil > state.frame) return player.mind.heading;
    const Vec2 place = player.position.Flat();
    const Vec2 ahead =
        Length(player.velocity) > 1 ? Unit(player.velocity.Flat()) : FacingDirection(player.facing);
    const Keys& keys = setup.keys;
    float best = -100;
    Vec2 chosen = ahead;
    // Steps of 26 degrees reach 78 to either side, so he can never be told to turn back.
    for (int i = -3; i <= 3; ++i) {
        const Vec2 heading = Turn(ahead, i * Radians(26));
        const Vec2 spot = place + heading * 4;
        // Space counts up to 7 m only, so that an empty wing does not outweigh the way to the
        // goal. The cosine is a small bonus for going straight on.
        float value = 0.12f * std::min(sense.Gap(spot), 7.0f) + 2.2f * GoalChance(setup, team, spot) +
                      0.15f * std::cos(i * Radians(26)) +
                      0.3f * Dot(heading, Unit(GoalOf(setup, team) - place));
        // The penalty does not forbid a spot near the line. If all seven lie there, the best of
        // them is still taken.
        if (std::fabs(spot.x) > keys.pitchHalfW - 2 || std::fabs(spot.y) > keys.pitchHalfH - 2) value -= 5;
        if (value > best) best = value, chosen = heading;
    }
    return chosen;
}

// The nearer an opponent, the shorter the touch: with a gap of 4 m he goes at 4 m/s, below 3 m at
// 2.5, and with 5 m or more at 72 percent of his top speed. A heading fixed by goesUntil overrides
// the gap.
float CarryPace(const State& state, const Setup& setup, int man, const PassSense& sense) {
    const float top = TopSpeed(state, setup, man), gap = sense.Gap(state.players[man].position.Flat());
    if (state.players[man].mind.goesUntil > state.frame) return 0.8f * top;
    return gap < 3 ? 2.5f : gap < 5 ? 4 : 0.72f * top;
}

/// A pass is taken where it was meant to be, unless an opponent would be there in time: only then does a
/// receiver come back to the ball.
Meeting LetBallRun(State& state, const Setup& setup, int man, const Meeting& first) {
    constexpr int Safety = 14;   // frames before the opponent
    const Flight& flight = state.play.flight;
    // For a cross the opponent's chaser is left out and the bound comes from the arrival itself,
    // which lets him search up to 14 frames after it.
    const int rival =
        flight.cross ? flight.arrives + 2 * Safety : state.play.teams[1 - state.TeamOf(man)].chaserFrame;
    // If the pass arrives in frame 100 and the opponent's chaser in 110, this is min(94, 90) = 90,
    // and the search may run to 96. When his first chance is in frame 90 or later there is nothing
    // to gain by waiting.
    const int wanted = std::min(flight.arrives - 6, rival - Safety - 6);
    if (wanted <= first.frame) return first;
    const Meeting later = MeetBall(state, setup, man, wanted, {.heads = true, .until = rival - Safety});
    const Keys& keys = setup.keys;
    const bool inPlay =
        std::fabs(later.ball.x) < keys.pitchHalfW - 2 && std::fabs(later.ball.y) < keys.pitchHalfH - 1;
    return later.frame && inPlay ? later : first;
}

/// A man who times his run needs more of his legs at its end than `MeetBall` reckons with.
bool IsOnTime(const State& state, const Setup& setup, int man, const Meeting& meeting) {
    const Runner runner = RunnerOf(state, setup, man);
    const float seconds = (meeting.frame - state.frame) * FrameTime;
    // Where he would drift without any effort must be near enough to be put right by his
    // acceleration alone. With 6 m/s2 and half a second left that is 0.4 + 0.75 = 1.15 m. The
    // second test keeps the whole way within his top speed.
    const float off = Distance(runner.place + runner.velocity * seconds, meeting.ball.Flat());
    return off < 0.4f + runner.acceleration * seconds * seconds / 2 &&
           Distance(runner.place, meeting.ball.Flat()) < 0.4f + runner.top * seconds;
}

// Keeps the planned frame in the mind together with the number of the ball's path. A new path
// makes the plan void at once; otherwise a new search has to be clearly better before it replaces
// the old one.
Meeting FindMeeting(State& state, const Setup& setup, int man) {
    Mind& mind = state.players[man].mind;
    const int number = state.play.path.number;
    // keep the point while it can be reached: whoever changes his mind runs in zigzag
    const bool known = mind.meetPath == number && mind.meetFrame > state.frame + 2;
    // A known plan is tested again only every tenth frame, and adding the man spreads the searches
    // over the frames: man 7 has his turn in frames 3, 13, 23. The ball's place is still read
    // afresh.
    if (known && (state.frame + man) % 10 != 0) return {mind.meetFrame, BallAt(state, setup, mind.meetFrame)};
    Meeting meeting = MeetBall(state, setup, man, state.frame + 5, {0.35f, true});
    mind.hurries = true;
    if (meeting.frame && PasserTo(state, man) >= 0) {
        meeting = LetBallRun(state, setup, man, meeting);
    } else if (meeting.frame && !IsRival(state, man) &&
               Length(state.ball.velocity) > 4) {   // with time to spare he waits for the ball
        const Meeting calm = MeetBall(state, setup, man, meeting.frame, {0.2f, true, 0.65f});
        const int rival = state.play.teams[1 - state.TeamOf(man)].chaserFrame;
        // The later, easier meeting is taken only if it leaves 25 frames before the opponent's
        // chaser. Otherwise he keeps the first one and goes on hurrying.
        if (calm.frame && calm.frame + 25 < rival) meeting = calm, mind.hurries = false;
    }
    if (known) {
        const Meeting planned{mind.meetFrame, BallAt(state, setup, mind.meetFrame)};
        // With a plan for frame 200 a new result from 194 to 206 changes nothing. A receiver also
        // holds on to his plan when the search finds a later meeting or none, as long as he is on
        // time for it.
        const bool same = meeting.frame && std::abs(meeting.frame - planned.frame) <= 6;
        const bool sooner = meeting.frame && meeting.frame < planned.frame;
        if (same || (!sooner && PasserTo(state, man) >= 0 && IsOnTime(state, setup, man, planned)))
            return planned;
    }
    mind.meetPath = number;
    // Without a meeting this stores 0, which never counts as known, so that the next frame
    // searches again.
    mind.meetFrame = meeting.frame;
    return meeting;
}

/// As fast as it takes. In a hurry the touch itself brings him to a stop, else he is there a little earlier.
void RunToMeet(Player& player, const Meeting& meeting, int now, bool hurries, float top) {
    const Vec2 way = meeting.ball.Flat() - player.position.Flat();
    // He stops 0.3 m short, because the ball should be at his foot and not under his body.
    const float distance = std::max(0.0f, Length(way) - 0.3f);
    const float seconds = std::max(1, meeting.frame - now) * FrameTime;
    player.intent.point = player.position + Raise(Unit(way) * distance, 0);
    // For 3 m in one second he runs at 3.45 m/s in a hurry and at 4.5 otherwise, which brings him
    // there after two thirds of the time. At least one frame is assumed above, so a meeting that
    // is due now does not divide by zero.
    player.intent.speed = std::clamp((hurries ? 1.15f : 1.5f) * distance / seconds, 0.5f, top);
    player.intent.arrives = !hurries;
    player.intent.faces = false;
}

/// Up the pitch and towards the nearer side line.
Vec2 ClearingWay(const State& state, int man) {
    return Unit(Vec2{30 * Side(state.TeamOf(man)), state.players[man].position.y < 0 ? -12.0f : 12.0f});
}

/// Where he looks at his first touch: on along his run, else as far round to the goal as he can with the ball
/// still in sight.
Vec2 ReceivingDirection(const State& state, const Setup& setup, int man, const Meeting& meeting) {
    const Player& player = state.players[man];
    const Vec2 way = meeting.ball.Flat() - player.position.Flat();
    const Vec2 toBall = Unit(-state.ball.velocity.Flat(), Unit(way, FacingDirection(player.facing)));
    if (player.mind.touch.kind == Touch::Clear) return ClearingWay(state, man);
    if (IsRival(state, man)) return toBall;
    const bool finishes = player.mind.touch.finishes;
    // A long way to go, or a ball slower than 4 m/s, leaves him no reason to turn to the goal
    // during the touch. A man who finishes first time skips this and always turns.
    if (!finishes && (Length(way) > 1.3f || Length(state.ball.velocity) < 4)) return Unit(way, toBall);
    const Vec2 toGoal = GoalOf(setup, state.TeamOf(man)) - meeting.ball.Flat();
    const bool drops = state.ball.position.z > 1;
    // The limit is how far he may look away from the direction the ball comes from. With the goal
    // 140 degrees round, a ball on the grass lets him turn 110, a dropping one 55, and a finish
    // 75.
    const float most = Radians(finishes ? 75 : drops ? 55 : 110);
    return Turn(toBall, std::clamp(AngleOf(Cross(toBall, toGoal), Dot(toBall, toGoal)), -most, most));
}

/// Under pressure near his own goal a defender does not try to control the ball.
bool MustClear(const State& state, const Setup& setup, int man, Vec3 ball) {
    const int team = state.TeamOf(man);
    const Vec2 place = state.players[man].position.Flat();
    // GoalOf takes the attacking team, so 1 - team gives the goal that he defends. Beyond 22 m
    // from it he may always try to control the ball.
    if (IsAsked(state, setup, man) || Distance(place, GoalOf(setup, 1 - team)) > 22) return false;
    if (IsHeader(ball.z)) return true;
    for (int other = state.First(1 - team); other < state.End(1 - team); ++other)
        if (Distance(state.players[other].position.Flat(), place) < 2.5f) return true;
    return false;
}

void BlockBall(State& state, const Setup& setup, int man) {
    const Player& player = state.players[man];
    // The ball goes roughly away from his own goal. A draw of 0.5 sends it straight, others up to
    // 0.6 radians to either side.
    const Vec2 away = Turn(Unit(player.position.Flat() - GoalOf(setup, 1 - state.TeamOf(man))),
                           1.2f * (Chance(state.random) - 0.5f));
    const Vec2 velocity = away * (2 + 4 * Chance(state.random));
    TouchBall(state, setup, man, Raise(velocity, 0.5f), {});
}

void ClearBall(State& state, const Setup& setup, int man) {
    const Vec2 way = Turn(state.players[man].body.act.aim, 0.5f * (Chance(state.random) - 0.5f));
    const bool header = IsHeader(state.ball.position.z);
    const float speed = (header ? 11 : 20) + 4 * Chance(state.random);
    // The old pass ends here. Left in place, its arrival frame and reader would still steer
    // LetBallRun and GoForBall for a ball that is no pass any more.
    state.play.flight = {};
    // The two factors split the speed into a climb of about 35 degrees without changing it
    // noticeably: 22 m/s become 18 along the grass and 12.5 upwards.
    TouchBall(state, setup, man, Raise(way * speed * 0.82f, speed * 0.57f), {});
    state.play.Tell(header ? Op::SoundHeader : Op::SoundHighPass);
    state.players[man].mind.triesAgain = state.frame + 60;
}

/// With the key set, a receiver first goes past an opponent who is near, unless he can shoot.
bool MayGoPast(const State& state, const Setup& setup, int man) {
    if (!setup.keys.enable_auto_dribble_past || !IsAsked(state, setup, man)) return false;
    const Vec2 place = state.players[man].position.Flat();
    return PassSense(state, setup, 0).Gap(place) < 3 && GoalChance(setup, 0, place) < 0.45f;
}

/// The opponent who has read this pass is there as it arrives.
bool LosesItAtOnce(const State& state, int man) {
    constexpr float Close = 5;   // m
    const int reader = state.play.flight.reader;
    // The reader is tested first because it is used as an index in the distance.
    return reader >= 0 && PasserTo(state, man) >= 0 &&
           Distance(state.players[reader].position, state.players[man].position) < Close;
}

/// The ball jumps off his foot, to the man who has been waiting for it.
void LetSlip(State& state, const Setup& setup, int man, int rival) {
    constexpr float Seconds = 0.45f;
    Player& player = state.players[man];
    // Aims at where the opponent will be in 0.45 s and gives the ball the speed to be there at the
    // same time, so he can take it in his stride.
    const Vec2 way = PlaceIn(state, setup, rival, Seconds) - state.ball.position.Flat();
    const Vec2 velocity = KeptInPlay(state, setup, Unit(way) * RollSpeed(setup, Length(way), Seconds));
    player.mind.job = Job::Place;
    // GoForBall does nothing for a man who rests, so he cannot win the ball straight back within
    // these 50 frames.
    player.mind.triesAgain = player.mind.restsUntil = state.frame + 50;
    player.intent.action = Action::Stumble;
    player.intent.contactFrame = state.frame + 1;
    TouchBall(state, setup, man, Raise(velocity, 0), RollingSpin(velocity, setup.ballRules.radius));
}

void ControlBall(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    // Has to come before TakeOver: a man who loses the ball at once must not become its owner or
    // drop the touches of the others.
    if (LosesItAtOnce(state, man)) return LetSlip(state, setup, man, state.play.flight.reader);
    TakeOver(state, setup, man);
    const Vec2 heading = FindHeading(state, setup, man, PassSense(state, setup, state.TeamOf(man)));
    // Replaces the facing direction that TakeOver has just put there.
    player.mind.heading = heading;
    if (state.ball.position.z > 0.8f) {   // off his head or chest it drops beside him
        const ActionProgress& act = player.body.act;
        const bool nods = act.action == Action::Header && act.contact == state.frame;
        const Vec2 away = nods ? act.aim : Unit((state.ball.position - player.position).Flat(), heading);
        const Vec2 velocity = KeptInPlay(state, setup, player.velocity.Flat() + away * 2.2f);
        return TouchBall(state, setup, man, Raise(velocity, nods ? 0 : -2), {});
    }
    // the game decides when it sees this touch whether he may: he waits for that
    if (MayGoPast(state, setup, man)) player.mind.shieldsUntil = state.frame + GameDelay;
    // the worse his control, the farther the ball jumps off
    const float off = 1.6f - 1.2f * setup.Level(man, Property::BallControl);
    const float stride = Dot(player.velocity.Flat(), heading);
    PushAhead(state, setup, man, heading, std::max(stride, 1.2f + 1.5f * off * Chance(state.random)));
}

void DribbleOn(State& state, const Setup& setup, int man) {
    const int team = state.TeamOf(man);
    const PassSense sense(state, setup, team);
    const Vec2 heading = FindHeading(state, setup, man, sense);
    int& shieldsUntil = state.players[man].mind.shieldsUntil;
    // Zero means that no question is open. It is cleared before the test, so going past is
    // considered once for each reception and he dribbles on normally if the answer is no.
    if (shieldsUntil && state.frame >= shieldsUntil) {
        shieldsUntil = 0;
        if (MayGoPast(state, setup, man))
            return DribblePast(state, setup, man, heading, ManToBeat(state, setup, man, heading));
    }
    const Vec2 place = state.players[man].position.Flat(), toGoal = GoalOf(setup, team) - place;
    if (state.players[man].mind.beats >= 0)
        SprintPast(state, setup, man, heading, 0.6f);
    else if (Length(toGoal) > KeeperRange && Dot(heading, Unit(toGoal)) > 0.8f && sense.IsThrough(place))
        PushAhead(state, setup, man, heading, TopSpeed(state, setup, man), 1);   // far ahead, and after it
    else
        PushAhead(state, setup, man, heading, CarryPace(state, setup, man, sense));
    if (team == 0 && !setup.IsKeeper(man))
        state.play.Tell(Op::SoundDribble, {man});
    else
        state.play.Tell(Op::SoundDribble);
}

}   // namespace

void PushAhead(State& state, const Setup& setup, int man, Vec2 heading, float pace, float seconds) {
    Player& player = state.players[man];
    player.mind.heading = heading;
    Runner runner = RunnerOf(state, setup, man);
    // The touch is his own, so he needs no time to react to it.
    runner.reaction = 0;
    const Reach reach = ReachIn(runner, seconds);
    const Vec2 wanted = runner.place + heading * (pace * seconds);
    // The wanted spot is pulled back to 70 percent of what his legs can reach, which keeps the
    // ball playable when the heading turns sharply. The last 0.3 m put it in front of his body. At
    // a pace of 5 for 0.42 s he gets 2.1 m, so the ball goes about 2.4 m on if the reach allows
    // it.
    Vec2 spot = reach.centre + Limit(wanted - reach.centre, 0.7f * reach.radius) + heading * 0.3f;
    const float endX = setup.keys.pitchHalfW - 0.6f, endY = setup.keys.pitchHalfH - 0.6f;
    spot = {std::clamp(spot.x, -endX, endX), std::clamp(spot.y, -endY, endY)};   // never over a line
    const Vec2 way = spot - state.ball.position.Flat();
    // The spot alone is not enough near a line, since the ball still rolls when it gets there.
    // That is why the speed is cut as well.
    const Vec2 velocity =
        KeptInPlay(state, setup, Unit(way, heading) * RollSpeed(setup, Length(way), seconds));
    TouchBall(state, setup, man, Raise(velocity, 0), RollingSpin(velocity, setup.ballRules.radius));
}

// Needs a man in mind.beats, since that is used as an index without a test.
void SprintPast(State& state, const Setup& setup, int man, Vec2 heading, float seconds) {
    constexpr float Room = 1;   // m
    Mind& mind = state.players[man].mind;
    const Vec2 way = (state.players[mind.beats].position - state.players[man].position).Flat();
    // The distance counts as at least Room, which keeps the quotient in the arcsine below at 1 or
    // less even when the two men touch.
    const float far = std::max(Length(way), Room), beside = Cross(heading, way);
    // The angle that clears the opponent by 1 m, less the angle at which he already stands aside.
    // At 2 m away and 0.5 m to the side that is 30 - 14.5, so he turns 15.5 degrees, to the side
    // where the opponent is not.
    const float turn = std::asin(Room / far) - std::asin(std::min(std::fabs(beside) / far, 1.0f));
    const bool isInTheWay = Dot(way, heading) > 0 && turn > 0;
    const Vec2 round = isInTheWay ? Turn(heading, beside > 0 ? -turn : turn) : heading;
    PushAhead(state, setup, man, round, TopSpeed(state, setup, man), seconds);
    // PushAhead has stored the way round as his heading, so this must come after it.
    mind.heading = heading;   // from there he goes on as he wanted
}

void TakeOver(State& state, const Setup&, int man) {
    Play& play = state.play;
    const int team = state.TeamOf(man);
    const bool keeps = play.owner >= 0 && state.TeamOf(play.owner) == team;
    // The assist is settled only when the ball comes to this team from the other or from nobody.
    // While it stays in the team the earlier value remains. The old owner must be read before the
    // next line overwrites him.
    if (!keeps) play.assist = static_cast<int8_t>(PasserTo(state, man));
    play.owner = static_cast<int8_t>(man);
    play.side = static_cast<int8_t>(team);
    play.ownedSince = state.frame;
    play.asked = false;
    for (int other = 0; other < state.Count(); ++other) {   // too late for everybody else
        Player& late = state.players[other];
        if (other != man && late.mind.touch.kind != Touch::None) DropTouch(late);
    }
    Mind& mind = state.players[man].mind;
    mind.job = Job::Carry;
    mind.beats = -1;
    mind.shieldsUntil = 0;
    mind.heading = FacingDirection(state.players[man].facing);
}

void CarryBall(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Mind& mind = player.mind;
    // While his body is busy with a touch no new one is planned, so the stored Touch stays the one
    // that belongs to the contact.
    if (IsActing(state, player)) return;
    if (state.play.setPiece || state.inHands == man) return WaitAtBall(state, setup, man);
    const int sinceTouch = state.frame - state.play.touchFrame;
    // Touches come about 30 frames apart, but never sooner than 12 frames from now: 10 frames
    // after the last one he looks from 20 frames ahead, 25 frames after it from 12.
    const Meeting meeting =
        MeetBall(state, setup, man, std::max(state.frame + 12, state.frame + 30 - sinceTouch));
    const int frame = meeting.frame ? meeting.frame : state.frame + 30;
    const Vec3 ball = BallAt(state, setup, frame);
    RunToMeet(player, {frame, ball}, state.frame, true, TopSpeed(state, setup, man));
    // Until then he only runs, and the meeting is worked out anew each frame.
    if (frame > state.frame + TouchNotice) return;
    mind.touch = {.kind = Touch::Dribble};
    Act(player, Action::Dribble, frame, ball, mind.heading);
}

void GoForBall(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Mind& mind = player.mind;
    if (IsActing(state, player) || mind.restsUntil > state.frame) return;
    const float reaction = RunnerOf(state, setup, man).reaction;
    const Flight& flight = state.play.flight;
    // A receiver is ready if the pass was chosen for him or if his own run was leading to within 4
    // m of its aim.
    const bool expects =
        flight.chosen || (mind.dueFrame > state.frame && Distance(mind.target, flight.aim.Flat()) < 4);
    const bool outrun = state.play.burst >= 0 && state.TeamOf(man) == 1;
    const bool surprised = (IsRival(state, man) && man != flight.reader) || outrun ||
                           (PasserTo(state, man) >= 0 && flight.answered && !expects);
    // The delay counts from the start of the ball's present path. Until it is over he returns
    // before anything is changed, so he carries on with his earlier intent.
    if (surprised && state.frame < state.play.path.since + reaction * FramesPerSecond) return;
    mind.job = Job::Meet;
    if (LoseAirDuel(state, setup, man)) return;
    const Meeting meeting = FindMeeting(state, setup, man);
    if (!meeting.frame) {
        player.intent.faces = false;
        player.intent.arrives = false;
        // With no meeting in sight he runs flat out to where the ball will be 200 frames from now,
        // and tries again next frame.
        player.intent.point = BallAt(state, setup, state.frame + 200);
        player.intent.speed = TopSpeed(state, setup, man);
        return;
    }
    const int left = meeting.frame - state.frame;
    const float way = Distance(meeting.ball.Flat(), player.position.Flat());
    RunToMeet(player, meeting, state.frame, mind.hurries, TopSpeed(state, setup, man));
    if (PasserTo(state, man) >= 0 && way > 0.6f) {
        const Vec2 place = player.intent.point.Flat();
        // Replaces the speed that RunToMeet has set, so the order matters. The last 0.6 m are left
        // to RunToMeet.
        player.intent.speed = TimedSpeed(state, setup, man, place, left * FrameTime);
        RunRound(state, man);
    }
    // The comparison is exact so that this is not tried in every frame of the approach. It stands
    // before the next return so as to be reached even if AcrobatNotice is the longer notice.
    if (left == AcrobatNotice && TryAcrobatics(state, setup, man, meeting)) return;
    if (left > TouchNotice) return;
    if (ComesSecond(state, setup, man, meeting.frame)) return MakeRoom(state, setup, man);
    const bool late =
        way > 1.3f && IsRival(state, man) && !IsHeader(meeting.ball.z);   // only a leg gets there
    const bool clears = MustClear(state, setup, man, meeting.ball);
    // Clearing goes before blocking, and blocking before control. The touch must be stored before
    // ReceivingDirection is called, which reads its kind and whether it finishes.
    mind.touch = {.kind = clears ? Touch::Clear
                          : late ? Touch::Block
                                 : Touch::Control,
                  .finishes = FinishesFirstTime(state, setup, man, meeting.ball)};
    const Vec2 ahead = ReceivingDirection(state, setup, man, meeting);
    const bool volleys = mind.touch.finishes && meeting.ball.z > VolleyHeight;
    // Height decides first: a ball at head height is headed even when it is to be cleared. A
    // first-time finish on a ball no higher than 0.3 m keeps the Control action.
    const Action action = IsHeader(meeting.ball.z)          ? Action::Header
                          : mind.touch.kind == Touch::Clear ? Action::LongPass
                          : volleys                         ? Action::Volley
                                                            : Action::Control;
    Act(player, action, meeting.frame, meeting.ball, ahead);
    if (!mind.touch.finishes)   // else he gets his head behind the ball, wherever it comes from
        player.intent.incoming = Unit(meeting.ball - BallAt(state, setup, meeting.frame - 1), {});
}

void PlayTouch(State& state, const Setup& setup, int man) {
    Player& player = state.players[man];
    Mind& mind = player.mind;
    const Touch touch = mind.touch;
    // Cleared before the touch is played, on a copy, so that the same touch cannot be played twice
    // and a plan made during it is not wiped out afterwards.
    mind.touch.kind = Touch::None;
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
        case Touch::Control:
            return ControlBall(state, setup, man);
        case Touch::Dribble:
            return DribbleOn(state, setup, man);
    }
}

int KickFrame(State& state, const Setup& setup, int man, Vec2 aim) {
    const Player& player = state.players[man];
    const int latest = state.frame + 35;
    // The remainder gives the shorter way round: from 350 to 10 degrees he turns 20 and not 340.
    const float turn = std::fabs(std::remainder(FacingAngle(aim) - player.facing, 360.0f));
    // He needs 14 frames and one more for every 9 degrees: 24 for a quarter turn and 34 for a half
    // turn, just within the latest frame.
    const int earliest = state.frame + 14 + static_cast<int>(turn / 9);
    // a touch that he has begun already needs no new run-up
    const int planned = player.intent.contactFrame;
    if (IsActing(state, player) && planned >= earliest && planned <= latest) return planned;
    // Leaves the search at least two frames before the latest one. After a half turn it begins at
    // 33 instead of 34.
    const Meeting meeting = MeetBall(state, setup, man, std::min(earliest, latest - 2));
    return meeting.frame ? std::min(meeting.frame, latest) : latest;
}

void PrepareKick(State& state, const Setup& setup, int man, const Reply& reply) {
    Player& player = state.players[man];
    const Vec2 ball = state.ball.position.Flat();
    // A man as target goes before the aim of the answer, and his present place is used, for the
    // direction of the body only.
    const Vec2 target = reply.target >= 0 ? state.players[reply.target].position.Flat() : reply.aim.Flat();
    const Vec2 aim = Unit(target - ball, FacingDirection(player.facing));
    // Must be read before the next line replaces the touch that he was about to make.
    const bool firstTime = player.mind.touch.kind == Touch::Control && IsActing(state, player);
    player.mind.touch = {.kind = Touch::Kick, .reply = reply};

    if (state.inHands == man) {
        if (state.play.setPiece) return StepIntoThrow(state, man, aim);
        return Act(player, Action::KeeperThrow, state.frame + 30, state.ball.position, aim);
    }
    const bool shot = reply.kind == Reply::Shot || reply.forceShot;
    // With the contact 3 frames away a new plan would need at least 14, so the frame and place of
    // the contact stay and only the swing and the aim change.
    if (firstTime && player.intent.contactFrame <= state.frame + 4) {      // no time left to change the way
        // His body keeps the movement it has begun, but the stored touch is already the kick, so
        // PlayTouch strikes the ball with this answer.
        if (!player.onFeet || IsHeader(player.intent.contact.z)) return;   // in the air: a glance must do
        player.intent.action = shot ? Action::Volley : Action::ShortPass;
        player.intent.aim = Raise(aim, 0);
        return;
    }
    const float way = Distance(target, ball);
    // A chip wins over a shot, and only what is neither is split by distance into long passes
    // beyond 25 m and short ones.
    const Action action = reply.chip ? Action::Chip
                          : shot     ? Action::Shot
                          : way > 25 ? Action::LongPass
                                     : Action::ShortPass;
    if (state.play.setPiece) return RunUpToBall(state, man, action, aim);
    const int frame = KickFrame(state, setup, man, aim);
    Act(player, action, frame, BallAt(state, setup, frame), aim);
}

}   // namespace football
