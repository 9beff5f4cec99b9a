#include "football/play/Sense.h"

namespace football {
namespace {

constexpr float WideGap = 3, NoGap = -1.8f;   // m; passes are certain beyond these
constexpr float Level = 0.15f;                // m; nobody sees less from the side line
constexpr float FootReach = 0.6f;             // height of the ball's centre, m
constexpr float HeadLow = 1.45f;
constexpr int HeaderNotice = 22;     // frames to get under the ball and off the ground
constexpr int HeaderPatience = 35;   // frames that he rather waits for a ball to his feet

float Sigmoid(float x) {
    return 1 / (1 + std::exp(-x));
}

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
    const float most = std::max(0.4f, stretch) + 2.6f * seconds * seconds;
    return Distance(runner.place + runner.velocity * seconds, ball) < most;
}

/// An opponent stops a passing ball with a stretched leg: a fast one less well, and hardly past the receiver.
float BlockReach(State& state, const Setup& setup, int frame, Vec3 ball) {
    const float speed = Distance(BallAt(state, setup, frame + 1), ball) / FrameTime;
    const float reach = std::max(1.25f - 0.03f * speed, 0.2f);
    const int to = state.play.flight.to;
    if (to < 0) return reach;
    const Mind& mind = state.players[to].mind;
    const bool comes = mind.meetPath == state.play.path.number && mind.meetFrame > 0;
    const Vec2 place =
        comes ? BallAt(state, setup, mind.meetFrame).Flat() : state.players[to].position.Flat();
    return Distance(place, ball.Flat()) < 1.3f ? reach / 3 : reach;
}

}   // namespace

float TopSpeed(const State& state, const Setup& setup, int man) {
    const Mind& mind = state.players[man].mind;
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
    runner.tau = runner.top / runner.acceleration;
    if (state.TeamOf(man) == 1) runner.reaction += setup.keys.ai_extra_reaction_time_ms / 1000;
    if (man == state.play.burst) runner.reaction = 0;
    if (player.mind.restsUntil > state.frame)
        runner.reaction += (player.mind.restsUntil - state.frame) * FrameTime;
    return runner;
}

void ForgetPath(State& state) {
    BallPath& path = state.play.path;
    ++path.number;
    path.since = state.frame;
    StartPath(state);
}

void LookFarther(State& state) {
    if (state.frame > state.play.path.start + BallPath::Longest / 2) StartPath(state);
}

Vec3 BallAt(State& state, const Setup& setup, int frame) {
    BallPath& path = state.play.path;
    const int wanted = std::clamp(frame - path.start, 0, BallPath::Longest - 1);
    while (path.count <= wanted) {
        MoveBall(path.last, setup.ballRules);
        path.points[path.count++] = path.last.position;
    }
    return path.points[wanted];
}

Meeting MeetBall(State& state, const Setup& setup, int man, int notBefore, Effort effort) {
    Runner runner = RunnerOf(state, setup, man);
    runner.top *= effort.share;
    runner.acceleration *= effort.share;
    // he has seen the last touch already, at least in part
    const float seen = (state.frame - state.play.path.since) * FrameTime;
    runner.reaction = man == state.play.owner ? 0 : std::max(0.0f, runner.reaction - seen);
    const float jump = 2.05f + 0.2f * setup.Level(man, Property::Header);
    const bool rival = IsRival(state, man);
    const float pace = std::max(runner.top, Length(runner.velocity));
    Meeting header;
    const int end = std::min(state.play.path.start + BallPath::Longest, effort.until);
    for (int frame = notBefore; frame < end; frame += 2) {
        if (header.frame && frame > header.frame + HeaderPatience) return header;
        const Vec3 ball = BallAt(state, setup, frame);
        const bool high = ball.z > FootReach;
        const bool heads = effort.heads && !header.frame && frame >= state.frame + HeaderNotice;
        if (high && (!heads || ball.z < HeadLow || ball.z > jump)) continue;
        const float seconds = (frame - state.frame) * FrameTime;
        const Vec2 off = ball.Flat() - runner.place;
        const float farthest = pace * seconds + 1.3f;
        if (Dot(off, off) > farthest * farthest) continue;
        const Reach reach = ReachIn(runner, seconds);
        const Vec2 way = ball.Flat() - reach.centre;
        float most = reach.radius + (high ? std::min(effort.stretch, 0.1f) : effort.stretch);
        if (rival && Dot(way, way) < (most + 1) * (most + 1))
            most = reach.radius + BlockReach(state, setup, frame, ball);
        if (Dot(way, way) > most * most || !CanTouch(runner, ball.Flat(), seconds, effort.stretch)) continue;
        if (!high) return {frame, ball};
        header = {frame, ball};
    }
    return header;
}

float GoalChance(const Setup& setup, int team, Vec2 place) {
    const Vec2 way = GoalOf(setup, team) - place;
    const float distance = Length(way);
    const float straight = distance > 0.1f ? std::max(0.0f, way.x * Side(team)) / distance : 1;
    const float far = distance / 20;
    return 0.9f / (1 + far * far * far) * (0.4f + 0.6f * straight);
}

float Worth(const Setup& setup, int team, Vec2 place) {
    return 0.05f + 0.95f * GoalChance(setup, team, place);
}

PassSense::PassSense(const State& state, const Setup& setup, int team)
    : state(state), setup(setup), team(team) {
    for (int man = state.First(1 - team); man < state.End(1 - team); ++man) {
        if (setup.IsKeeper(man)) keeper = opponents;
        runners[opponents++] = RunnerOf(state, setup, man);
    }
}

float PassSense::Chance(Vec2 from, Vec2 aim, int receiver, const PassKick& kick, bool lofted) const {
    const Vec2 way = aim - from;
    const float distance = Length(way);
    const Vec2 direction = Unit(way);
    std::array<Vec2, PassKick::Points> balls;
    std::array<float, PassKick::Points> times;
    int points = 0;   // low enough to be cut out
    for (int point = 0; point < PassKick::Points; ++point) {
        if (kick.height[point] > 2.1f) continue;
        balls[points] = from + direction * kick.way[point];
        times[points++] = kick.seconds * static_cast<float>(point + 1) / PassKick::Points;
    }
    float gap = WideGap;
    for (int i = 0; i < opponents; ++i) {
        const Runner& runner = runners[i];
        // most opponents are too far from the whole way to matter
        const float along = std::clamp(Dot(runner.place - from, direction), 0.0f, distance);
        const float most = runner.top * kick.seconds + 0.7f + gap;
        const Vec2 off = runner.place - from - direction * along;
        if (Dot(off, off) > most * most) continue;
        const auto meets = [&](Vec2 ball, float seconds) {
            const Reach reach = ReachIn(runner, seconds);
            const Vec2 there = ball - reach.centre;
            const float far = Dot(there, there), needed = std::max(0.0f, reach.radius + 0.7f + gap);
            if (far < needed * needed) gap = std::sqrt(far) - reach.radius - 0.7f;
        };
        for (int point = 0; point < points; ++point) meets(balls[point], times[point]);
        if (along > 0.3f && along < distance) {   // right past him, between two of the points
            const auto [seconds, height] = kick.At(along);
            if (height < 2.1f) meets(from + direction * along, seconds);
        }
        if (gap < NoGap) return 0;
    }
    float chance = Sigmoid((gap - 0.1f) / 0.45f) * (lofted ? 0.88f : 1);
    if (receiver >= 0) {
        const Reach reach = ReachIn(RunnerOf(state, setup, receiver), kick.seconds);
        const float room = reach.radius + 0.8f - Distance(reach.centre, aim);
        chance *= Sigmoid((room + 0.3f) / 0.4f);
    }
    return chance;
}

PassView PassSense::Best(Vec2 from, Vec2 aim, int receiver) const {
    const float distance = Distance(from, aim);
    PassView view;
    view.aim = aim;
    if (distance < 34) view.chance = Chance(from, aim, receiver, setup.passes->Ground(distance), false);
    if (view.chance < 0.8f && distance > 8) {
        const float lofted = Chance(from, aim, receiver, setup.passes->Lofted(distance), true);
        if (lofted > view.chance + 0.05f) {
            view.chance = lofted;
            view.lofted = true;
        }
    }
    const float back = Clamp01((from.x - aim.x) * Side(team) / 20);
    view.worth = view.chance * view.chance * Worth(setup, team, aim) * (1 - 0.5f * back);
    return view;
}

PassView PassSense::To(Vec2 from, int receiver) const {
    const Keys& keys = setup.keys;
    const auto lead = [&](bool lofted) {
        Vec2 aim = state.players[receiver].position.Flat();
        for (int round = 0; round < 3; ++round) {
            const float distance = Distance(from, aim);
            const PassKick kick = lofted ? setup.passes->Lofted(distance) : setup.passes->Ground(distance);
            aim = PlaceIn(state, setup, receiver, kick.seconds);
        }
        aim.x = std::clamp(aim.x, 1 - keys.pitchHalfW, keys.pitchHalfW - 1);
        aim.y = std::clamp(aim.y, 1 - keys.pitchHalfH, keys.pitchHalfH - 1);
        return aim;
    };
    const PassView ground = Best(from, lead(false), receiver);
    if (!ground.lofted) return ground;
    return Best(from, lead(true), receiver);
}

int PassSense::MenBeforeGoal(Vec2 from) const {
    const Vec2 goal = GoalOf(setup, team);
    const float half = setup.keys.goalHalfWidth;
    const float depth = std::fabs(goal.x - from.x);
    int men = 0;
    for (int i = 0; i < opponents; ++i) {
        if (i == keeper) continue;
        const float ahead = (runners[i].place.x - from.x) * Side(team);
        if (ahead < 0.3f || ahead > depth) continue;
        const float share = ahead / depth;
        const float left = Mix(from.y, -half, share) - 0.4f, right = Mix(from.y, half, share) + 0.4f;
        if (runners[i].place.y > left && runners[i].place.y < right) ++men;
    }
    return men;
}

float PassSense::Gap(Vec2 place) const {
    float gap = 99;
    for (int i = 0; i < opponents; ++i) gap = std::min(gap, Distance(runners[i].place, place));
    return gap;
}

Vec2 PlaceIn(const State& state, const Setup& setup, int man, float seconds) {
    const Player& player = state.players[man];
    const Vec2 place = player.position.Flat(), velocity = player.velocity.Flat();
    const Vec2 way = player.intent.point.Flat() - place;
    const float distance = Length(way);
    // he turns towards his point and runs there, but no farther
    const float speed = std::min(player.intent.speed, TopSpeed(state, setup, man));
    const Vec2 wanted = Unit(way, {0, 0}) * speed;
    const float turning = std::min(seconds, Distance(wanted, velocity) / 7);
    const Vec2 gone = (velocity + wanted) * (turning / 2) + wanted * (seconds - turning);
    const float length = Length(gone);
    return length > distance && player.intent.arrives ? player.intent.point.Flat() : place + gone;
}

bool IsOffsidePlace(const State& state, const Setup& setup, int man) {
    const int team = state.TeamOf(man);
    return setup.keys.ai_offside && !setup.IsKeeper(man) &&
           state.players[man].position.x * Side(team) > state.play.teams[team].offsideLine + Level;
}

}   // namespace football
