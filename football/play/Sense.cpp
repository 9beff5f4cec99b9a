/*
 * Foresees where the ball and the men can be, and derives from it who meets a ball, which passes
 * arrive and what a place is worth. The ball's path is worked out frame by frame on demand and
 * kept in the state; it must be forgotten after each touch and renewed in time while nobody
 * touches it, or the answers go stale. Men are reduced to runners, whose reach grows as a circle
 * with time, and are compared with the points of that path or of a planned kick. The judge of
 * passes copies the opponents as runners when it is made, so it holds good for that moment alone.
 */
#include "football/play/Sense.h"

namespace football {
namespace {

// Chance() turns the gap into a probability: 3 m gives 0.998 and -1.8 m about 0.015, so beyond
// these limits a closer look changes nothing.
constexpr float WideGap = 3, NoGap = -1.8f;   // m; passes are certain beyond these
constexpr float Level = 0.15f;                // m; nobody sees less from the side line
constexpr float FootReach = 0.6f;             // height of the ball's centre, m
constexpr int HeaderNotice = 22;              // frames to get under the ball and off the ground
constexpr int HeaderPatience = 60;    // frames that he rather waits for a ball to his feet, far from goal
constexpr float StridePace = 5.2f;    // m/s at which a runner likes to take the ball
constexpr float ShortestCross = 14;   // m

float Sigmoid(float x) {
    return 1 / (1 + std::exp(-x));
}

// Leaves `number` and `since` as they are: the ball still flies as foreseen, so meetings worked
// out for this path stay valid.
void StartPath(State& state) {
    BallPath& path = state.play.path;
    path.start = state.frame;
    path.count = 1;
    path.last = state.ball;
    path.points[0] = state.ball.position;
}

/// In the last steps a man can only correct his way: he is steered to the ball from 0.4 s before the contact.
bool CanTouch(const Runner& runner, Vec2 ball, float seconds, float stretch) {
    if (seconds > 0.45f) return true;
    // Measured from where his present speed carries him. With 0.3 s left and a stretch of 0.35 he
    // can be off by 0.4 + 0.23 = 0.63 m.
    const float most = std::max(0.4f, stretch) + 2.6f * seconds * seconds;
    return Distance(runner.place + runner.velocity * seconds, ball) < most;
}

/// An opponent stops a passing ball with a stretched leg: a fast one less well, and hardly past the receiver.
float BlockReach(State& state, const Setup& setup, int man, int frame, Vec3 ball) {
    // Needs an open flight, as `from` is used as an index; MeetBall() asks for rivals only. The
    // speed comes from two neighbouring points of the path.
    const float speed = Distance(BallAt(state, setup, frame + 1), ball) / FrameTime;
    const float reads = Edge(setup.Level(man, Property::DefensivePositioning),
                             setup.Level(state.play.flight.from, Property::Vision));
    // At 10 m/s the leg covers 0.95 m, from 35 m/s on 0.2 m. Between equals the factor is 0.8, so
    // 0.76 m remain at 10 m/s.
    const float reach = std::max(1.25f - 0.03f * speed, 0.2f) * Mix(0.4f, 1.2f, reads);
    const int to = state.play.flight.to;
    if (man == state.play.flight.reader) return std::max(reach, 0.7f);
    if (to < 0) return reach;
    const Mind& mind = state.players[to].mind;
    // A meeting counts only if it was found for the present path. After another touch its frame
    // means nothing, and the place where the receiver stands is used.
    const bool comes = mind.meetPath == state.play.path.number && mind.meetFrame > 0;
    const Vec2 place =
        comes ? BallAt(state, setup, mind.meetFrame).Flat() : state.players[to].position.Flat();
    return Distance(place, ball.Flat()) < 1.3f ? reach / 3 : reach;
}

/// m that he lacks to get his leg to a ball which is there after so many seconds.
inline float GapAt(const Runner& runner, Vec2 ball, float seconds) {
    // 0.7 m is the length of the leg. Below zero he gets there with that much to spare.
    const Reach reach = ReachIn(runner, seconds);
    return Distance(ball, reach.centre) - reach.radius - 0.7f;
}

/// The points of a pass that are low enough to be cut out; the others lie far away. Laid out so that the
/// compiler can try four at once: a tenth of the engine's time goes here.
class LowPoints {
public:
    LowPoints(Vec2 from, Vec2 direction, const PassKick& kick, float cutOutWithin) {
        const float farthest = kick.toHead ? cutOutWithin : 1e6f;
        for (int point = 0; point < PassKick::Points; ++point) {
            // A ball meant for a head counts only as far as it can be cut out. The single `|`
            // evaluates both sides, which avoids a branch in the loop.
            const bool isSafe = (kick.height[point] > 2.1f) | (kick.way[point] > farthest);
            const Vec2 ball = from + direction * (isSafe ? 1e6f : kick.way[point]);
            x[point] = ball.x;
            y[point] = ball.y;
            // The points are evenly spaced in time, not in metres; the last one is reached after
            // the whole `kick.seconds`.
            seconds[point] = kick.seconds * static_cast<float>(point + 1) / PassKick::Points;
        }
    }

    float GapTo(const Runner runner) const {
        float gaps[PassKick::Points];
        for (int point = 0; point < PassKick::Points; ++point)
            gaps[point] = GapAt(runner, {x[point], y[point]}, seconds[point]);
        return std::ranges::min(gaps);
    }

private:
    float x[PassKick::Points], y[PassKick::Points], seconds[PassKick::Points];
};

}   // namespace

float TopSpeed(const State& state, const Setup& setup, int man) {
    const Mind& mind = state.players[man].mind;
    // With all levels at 0.5 he runs 7.75 m/s; full tiredness takes a tenth of it, and a burst
    // then adds 15 %.
    float top = 6.5f + 2.5f * setup.Level(man, Property::Velocity);
    top *= 1 - 0.2f * mind.tiredness * (1 - setup.Level(man, Property::Stamina));
    if (man == state.play.burst) top *= 1.15f;
    return top;
}

Runner RunnerOf(const State& state, const Setup& setup, int man) {
    const Player& player = state.players[man];
    Runner runner{player.position.Flat(), player.velocity.Flat(), TopSpeed(state, setup, man),
                  4 + 4 * setup.Level(man, Property::Acceleration),
                  0.45f - 0.30f * setup.Level(man, Property::Reaction)};
    // Has to follow from the other two, or ReachIn() would use the default and get the way during
    // speeding up wrong.
    runner.tau = runner.top / runner.acceleration;
    if (state.TeamOf(man) == 1) runner.reaction += setup.keys.ai_extra_reaction_time_ms / 1000;
    // The order matters: this wipes out the reaction so far, team 1's extra time included, while
    // what is added below still counts.
    if (man == state.play.burst || (state.play.flight.open && man == state.play.flight.reader))
        runner.reaction = 0;
    if (state.play.burst >= 0 && state.TeamOf(man) == 1) runner.reaction += 0.5f;   // caught flat-footed
    // Rest is treated as a longer reaction: until it ends he just keeps his velocity.
    if (player.mind.restsUntil > state.frame)
        runner.reaction += (player.mind.restsUntil - state.frame) * FrameTime;
    return runner;
}

// The new number makes meetings found on the old path recognisable as outdated, and `since` tells
// MeetBall() how long men have had to react to this touch.
void ForgetPath(State& state) {
    BallPath& path = state.play.path;
    ++path.number;
    path.since = state.frame;
    StartPath(state);
}

void LookFarther(State& state) {
    // Starting again after half the length keeps at least about the other half ahead, if this is
    // called in each frame.
    if (state.frame > state.play.path.start + BallPath::Longest / 2) StartPath(state);
}

Vec3 BallAt(State& state, const Setup& setup, int frame) {
    BallPath& path = state.play.path;
    // Frames before the start give the first point, frames past the end the last one, as if the
    // ball stopped there. Callers that search ahead therefore have to end at `start + Longest`.
    const int wanted = std::clamp(frame - path.start, 0, BallPath::Longest - 1);
    // Each point builds on the one before, so gaps are filled in order. What is there already
    // costs nothing, however many men ask.
    while (path.count <= wanted) {
        MoveBallUnturned(path.last, setup.ballRules);
        path.points[path.count++] = path.last.position;
    }
    return path.points[wanted];
}

// Searches the path in steps of two frames. A ball at his feet is taken at once; a header is kept
// in reserve, and returned if nothing lower turns up in the next 60 frames or before the end. The
// frame stays 0 if he reaches nothing.
Meeting MeetBall(State& state, const Setup& setup, int man, int notBefore, Effort effort) {
    Runner runner = RunnerOf(state, setup, man);
    runner.top *= effort.share;
    // Both shrink by the same share, so `tau` remains right.
    runner.acceleration *= effort.share;
    // he has seen the last touch already, at least in part
    const float seen = (state.frame - state.play.path.since) * FrameTime;
    // With a reaction of 0.3 s and a touch 20 frames ago, 0.1 s is left. The owner needs none,
    // since the ball is his.
    runner.reaction = man == state.play.owner ? 0 : std::max(0.0f, runner.reaction - seen);
    const float jump =
        effort.highest > 0 ? effort.highest : 2.05f + 0.2f * setup.Level(man, Property::Header);
    const bool rival = IsRival(state, man);
    // He may be faster just now than his top allows, for instance when a burst has ended; the
    // quick test below must not rule him out for that.
    const float pace = std::max(runner.top, Length(runner.velocity));
    Meeting header;
    const int end = std::min(state.play.path.start + BallPath::Longest, effort.until);
    for (int frame = notBefore; frame < end; frame += 2) {
        if (header.frame && frame > header.frame + HeaderPatience) return header;
        const Vec3 ball = BallAt(state, setup, frame);
        const bool high = ball.z > FootReach;
        const bool heads = effort.heads && !header.frame && frame >= state.frame + HeaderNotice;
        // `lowest` and `highest` limit balls in the air only; one below foot height is never
        // skipped here.
        if (high && (!heads || ball.z < effort.lowest || ball.z > jump)) continue;
        const float seconds = (frame - state.frame) * FrameTime;
        const Vec2 off = ball.Flat() - runner.place;
        const float farthest = pace * seconds + 1.3f;
        // A cheap test before the reach is worked out. At 8 m/s and 0.5 s, a ball more than 5.3 m
        // away is dismissed.
        if (Dot(off, off) > farthest * farthest) continue;
        const Reach reach = ReachIn(runner, seconds);
        const Vec2 way = ball.Flat() - reach.centre;
        float most = reach.radius + (high ? effort.airStretch : effort.stretch);
        // Against a rival's pass the blocking leg replaces the usual stretch. It is worked out
        // only within a metre of the normal reach, since it has to look up path and levels.
        if (rival && !high && Dot(way, way) < (most + 1) * (most + 1))
            most = reach.radius + BlockReach(state, setup, man, frame, ball);
        if (Dot(way, way) > most * most || !CanTouch(runner, ball.Flat(), seconds, effort.stretch)) continue;
        // The sign of x picks the nearer goal, so a high ball before either goal is headed at
        // once, by attackers and defenders alike.
        if (!high || IsHeadingRange(setup, ball.x > 0 ? 0 : 1, ball.Flat())) return {frame, ball};
        // From here on `heads` is false, so this first header is not replaced by a later one.
        header = {frame, ball};
    }
    return header;
}

int FrameAtGoal(State& state, const Setup& setup, int defenders, const GoalZone& zone) {
    // `side` points towards the goal of the defenders, the opposite of the way they attack.
    const float line = setup.keys.pitchHalfW - zone.before, side = -Side(defenders);
    if (state.ball.velocity.x * side <= 0.5f) return 0;
    for (int frame = state.frame + 1; frame < state.play.path.start + BallPath::Longest; ++frame) {
        const Vec3 ball = BallAt(state, setup, frame);
        if (ball.x * side < line) continue;
        const bool inside = std::fabs(ball.y) < setup.keys.goalHalfWidth + zone.beside &&
                            ball.z < setup.keys.goalHeight + zone.over;
        // The first frame past the line decides. A ball that is wide or too high there gives 0,
        // even if it would come within the zone later.
        return inside ? frame : 0;
    }
    return 0;
}

int GoalFrame(State& state, const Setup& setup, int defenders) {
    return FrameAtGoal(state, setup, defenders, {0, 0.2f, 0.2f});
}

bool IsHeadingRange(const Setup& setup, int team, Vec2 place) {
    const Vec2 way = GoalOf(setup, team) - place;
    // Within 15 m, and in a wedge that opens from 5 m beside the centre of the goal: 4 m before
    // the line, up to 9 m sideways.
    return Dot(way, way) < 15 * 15 && std::fabs(way.y) < way.x * Side(team) + 5;
}

float GoalChance(const Setup& setup, int team, Vec2 place) {
    const Vec2 way = GoalOf(setup, team) - place;
    const float distance = Length(way);
    // The cosine of the angle to the goal: 1 straight in front, 0 on the goal line. Right at its
    // centre there is no direction to divide by, so 1 is taken.
    const float straight = distance > 0.1f ? std::max(0.0f, way.x * Side(team)) / distance : 1;
    const float far = distance / 20;
    // Straight in front this gives 0.8 from 10 m and 0.45 from 20 m; from 20 m along the goal line
    // a quarter of that, 0.11.
    return 0.9f / (1 + far * far * far) * (0.25f + 0.75f * straight);
}

float Worth(const Setup& setup, int team, Vec2 place) {
    const float ground =
        0.02f + 0.001f * (setup.keys.pitchHalfW + place.x * Side(team));   // every metre counts
    // The chance of a goal fills what the ground leaves up to 1. With a half length of 55, a place
    // 20 m straight before the goal has 0.11 by ground and 0.45 by chance, so about 0.51.
    return Mix(ground, 1, GoalChance(setup, team, place));
}

PassSense::PassSense(const State& state, const Setup& setup, int team)
    : state(state), setup(setup), team(team) {
    for (int man = state.First(1 - team); man < state.End(1 - team); ++man) {
        // Taken before the count goes up, so it is the keeper's place in `runners`. It stays -1 if
        // the other team has none.
        if (setup.IsKeeper(man)) keeper = opponents;
        runners[opponents++] = RunnerOf(state, setup, man);
    }
}

// The opponent with the smallest gap to any point of the pass decides, not the sum of all. That
// gap becomes a chance, which is multiplied by the chance that the receiver gets there himself.
float PassSense::Chance(Vec2 from, Vec2 aim, int receiver, const PassKick& kick, bool lofted) const {
    const Vec2 way = aim - from;
    const float distance = Length(way) * (kick.toHead ? 0.5f : 1);   // as far as it can be cut out
    const Vec2 direction = Unit(way);
    const LowPoints low(from, direction, kick, distance);
    const float perMetre = 1 / std::max(kick.way.back(), 0.1f);
    float gap = WideGap;
    for (int i = 0; i < opponents; ++i) {
        const Runner& runner = runners[i];
        // most opponents are too far from the whole way to matter
        const float along = std::clamp(Dot(runner.place - from, direction), 0.0f, distance);
        // Shrinks with `gap`: once one opponent is close, others matter only if they can come
        // closer still.
        const float most = runner.top * kick.seconds + 0.7f + gap;
        const Vec2 off = runner.place - from - direction * along;
        if (Dot(off, off) > most * most) continue;
        gap = std::min(gap, low.GapTo(runner));
        // right past him, between two of the points; a ball slows down, so it is there by its mean speed
        const float near = most - runner.top * kick.seconds * (1 - along * perMetre);
        // Needed because a fast ball covers metres between two points and could slip past a man
        // who stands right beside its way. `near` is what he covers until the ball is level with
        // him, plus leg and gap.
        if ((along > 0.3f) & (along < distance) & (Dot(off, off) < near * near)) {
            const auto [seconds, height] = kick.At(along);
            if (height < 2.1f) gap = std::min(gap, GapAt(runner, from + direction * along, seconds));
        }
        if (gap < NoGap) return 0;
    }
    // A gap of 0.1 m is an even chance, 0.55 m gives 0.73. Balls through the air lose another 12
    // %.
    float chance = Sigmoid((gap - 0.1f) / 0.45f) * (lofted ? 0.88f : 1);
    if (receiver >= 0) {
        const Reach reach = ReachIn(RunnerOf(state, setup, receiver), kick.seconds);
        // With the foot he plays a ball 0.8 m outside his reach; for a header he must be 0.3 m
        // inside it. Lacking 0.3 m beyond that still leaves an even chance.
        const float room = reach.radius + (kick.toHead ? -0.3f : 0.8f) - Distance(reach.centre, aim);
        chance *= Sigmoid((room + 0.3f) / 0.4f);
    }
    return chance;
}

/// Everybody is marked in the box: a yard of room must do, away from the keeper's hands.
float PassSense::CrossChance(Vec2 from, Vec2 aim, int receiver, const PassKick& kick) const {
    const float gap =
        receiver < 0 ? Gap(aim) : std::min(Gap(aim), Gap(state.players[receiver].position.Flat()));
    const float room = Mix(0.7f, 0.95f, Clamp01(gap / 5));
    const float clear = keeper < 0 ? 1 : Smooth((Distance(runners[keeper].place, aim) - 3) / 4);
    return Chance(from, aim, receiver, kick, true) * room * clear;
}

PassView PassSense::Best(Vec2 from, Vec2 aim, int receiver) const {
    const float distance = Distance(from, aim);
    const bool fromWing = std::fabs(from.y - aim.y) > 0.6f * distance && std::fabs(from.y) > 12;
    const bool crosses = distance > ShortestCross && fromWing && IsHeadingRange(setup, team, aim);
    // A corner kick that can be crossed is never judged as a ground pass.
    const bool corner = crosses && state.play.setPiece;
    PassView view;
    view.aim = aim;
    if (distance < 34 && !corner) {
        const PassKick kick = setup.passes->Ground(distance);
        view.chance = Chance(from, aim, receiver, kick, false);
        view.seconds = kick.seconds;
    }
    // The way through the air is looked at only if the ground pass is doubtful and the mate is not
    // close by.
    if (view.chance < 0.8f && distance > 8) {
        const PassKick kick = crosses ? setup.passes->Cross(distance) : setup.passes->Lofted(distance);
        const float chance =
            crosses ? CrossChance(from, aim, receiver, kick) : Chance(from, aim, receiver, kick, true);
        // The ball stays on the ground unless the air is better by more than 0.05. No seconds
        // means that no ground pass was judged, so the lofted one is taken whatever its chance.
        if (chance > view.chance + 0.05f || view.seconds == 0)
            view = {.chance = chance, .lofted = true, .cross = crosses, .seconds = kick.seconds, .aim = aim};
    }
    // 0 for a pass forwards or square, 1 from 20 m backwards on, where half of the worth is lost.
    // The chance counts twice in a pass: 0.8 to a place worth 0.1 gives 0.064.
    const float back = Clamp01((from.x - aim.x) * Side(team) / 20);
    // a lost ball costs more than the pass would have gained; a header is a poorer chance than a shot
    view.worth =
        view.chance * Worth(setup, team, aim) * (view.cross ? 0.8f : view.chance * (1 - 0.5f * back));
    return view;
}

PassView PassSense::To(Vec2 from, int receiver) const {
    const Keys& keys = setup.keys;
    // The flight time depends on the aim, and the aim on how far he runs in that time. Three
    // rounds from his present place bring the two close together.
    const auto lead = [&](PassKick (PassTable::*kick)(float) const) {
        Vec2 aim = state.players[receiver].position.Flat();
        for (int round = 0; round < 3; ++round)
            aim = PlaceIn(state, setup, receiver, (*setup.passes.*kick)(Distance(from, aim)).seconds);
        // Kept a metre inside the lines, so that a lead never points off the pitch.
        aim.x = std::clamp(aim.x, 1 - keys.pitchHalfW, keys.pitchHalfW - 1);
        aim.y = std::clamp(aim.y, 1 - keys.pitchHalfH, keys.pitchHalfH - 1);
        return aim;
    };
    const PassView ground = Best(from, lead(&PassTable::Ground), receiver);
    if (!ground.lofted) return ground;
    // The first aim was timed for a ball on the ground. A lofted one takes another time, so the
    // lead is worked out again; Best() chooses anew and may still return a ground pass.
    return Best(from, lead(ground.cross ? &PassTable::Cross : &PassTable::Lofted), receiver);
}

int PassSense::Interceptor(Vec2 from, Vec2 aim, const PassKick& kick) const {
    const LowPoints low(from, Unit(aim - from), kick, Distance(from, aim));
    int nearest = -1;
    float least = WideGap;
    for (int i = 0; i < opponents; ++i) {
        // The keeper gets the least gap so far, which is never below itself, so he cannot be
        // chosen.
        const float gap = i == keeper ? least : low.GapTo(runners[i]);
        // Runners lie in the order of the men, so adding the first index of that team gives the
        // player.
        if (gap < least) least = gap, nearest = state.First(1 - team) + i;
    }
    return nearest;
}

int PassSense::MenBeforeGoal(Vec2 from) const {
    const Vec2 goal = GoalOf(setup, team);
    const float half = setup.keys.goalHalfWidth;
    const float depth = std::fabs(goal.x - from.x);
    int men = 0;
    for (int i = 0; i < opponents; ++i) {
        if (i == keeper) continue;
        const float ahead = (runners[i].place.x - from.x) * Side(team);
        // Also keeps the division below sound: whoever passes has at least 0.3 m of depth.
        if (ahead < 0.3f || ahead > depth) continue;
        const float share = ahead / depth;
        // The triangle from the place to both posts, cut at his depth and widened by 0.4 m for his
        // body. Halfway to a goal with a half width of 3.6 m, from its centre line, it spans 2.2 m
        // to each side.
        const float left = Mix(from.y, -half, share) - 0.4f, right = Mix(from.y, half, share) + 0.4f;
        if (runners[i].place.y > left && runners[i].place.y < right) ++men;
    }
    return men;
}

bool PassSense::IsThrough(Vec2 from) const {
    constexpr float Alongside = 1;   // m
    const Vec2 goal = GoalOf(setup, team);
    const float distance = Distance(from, goal);
    for (int i = 0; i < opponents; ++i)
        if (i != keeper && Distance(runners[i].place, goal) < distance - Alongside) return false;
    return true;
}

float PassSense::Gap(Vec2 place) const {
    float gap = 99;
    for (int i = 0; i < opponents; ++i) gap = std::min(gap, Distance(runners[i].place, place));
    return gap;
}

// Away from the goal, in a hurry or in the last 0.3 s he just runs, 15 % faster than the mean so
// as not to be late. Otherwise the speed follows a curve that covers the way in time and ends at a
// good pace.
float TimedSpeed(const State& state, const Setup& setup, int man, Vec2 place, float seconds) {
    const Player& player = state.players[man];
    const Vec2 way = place - player.position.Flat();
    const float top = TopSpeed(state, setup, man), mean = Length(way) / std::max(seconds, FrameTime);
    const bool onwards = Dot(Unit(way), Unit(GoalOf(setup, state.TeamOf(man)) - place)) > 0.2f;
    if (!onwards || mean > StridePace || seconds < 0.3f) return std::min(1.15f * mean, top);
    // the smoothest way from his speed now to that pace then
    const float now = Dot(player.velocity.Flat(), Unit(way)), then = std::min(StridePace, 2.6f * mean);
    // The acceleration at the start of a cubic curve with given way, time and both end speeds. For
    // 4 m in 2 s at 2 m/s now, ending at 5.2, it is -3.2: he slows to about 1.6 m/s first and
    // speeds up later.
    const float acceleration = (6 * mean - 4 * now - 2 * then) / seconds;
    return std::clamp(now + 0.13f * acceleration, 0.0f, top);
}

Vec2 PlaceIn(const State& state, const Setup& setup, int man, float seconds) {
    const Player& player = state.players[man];
    const Vec2 place = player.position.Flat(), velocity = player.velocity.Flat();
    const Vec2 way = player.intent.point.Flat() - place;
    const float distance = Length(way);
    // he turns towards his point and runs there, but no farther
    const float speed = std::min(player.intent.speed, TopSpeed(state, setup, man));
    const Vec2 wanted = Unit(way, {0, 0}) * speed;
    // His velocity changes by 7 m/s each second, and during that time he moves at the mean of the
    // old and the new one. From standing to 7 m/s, 2 s bring him 3.5 + 7 = 10.5 m.
    const float turning = std::min(seconds, Distance(wanted, velocity) / 7);
    const Vec2 gone = (velocity + wanted) * (turning / 2) + wanted * (seconds - turning);
    const float length = Length(gone);
    // One who does not mean to stop at his point is allowed to run past it.
    return length > distance && player.intent.arrives ? player.intent.point.Flat() : place + gone;
}

float LongestPass(const State& state, const Setup& setup, int man) {
    return state.inHands == man ? 25 : 35 + 25 * setup.Level(man, Property::HighPass);
}

bool HasOffside(const State& state, const Setup& setup) {
    // Applies while the set piece lasts; once it is over, the offside rule is back in the same
    // level.
    const bool without = setup.start == Setup::Start::GoalKick || setup.start == Setup::Start::ThrowIn ||
                         setup.start == Setup::Start::Corner;
    return setup.keys.ai_offside && !(without && state.play.setPiece);
}

uint32_t OffsideMates(const State& state, const Setup& setup, int man) {
    uint32_t mates = 0;
    const int team = state.TeamOf(man);
    for (int mate = state.First(team); mate < state.End(team); ++mate)
        if (mate != man && IsOffsidePlace(state, setup, mate)) mates |= 1u << mate;
    return mates;
}

bool IsOffsidePlace(const State& state, const Setup& setup, int man) {
    const int team = state.TeamOf(man);
    return HasOffside(state, setup) && !setup.IsKeeper(man) &&
           state.players[man].position.x * Side(team) > state.play.teams[team].offsideLine + Level;
}

}   // namespace football
