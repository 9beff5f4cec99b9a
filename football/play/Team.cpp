#include "football/play/Team.h"

#include <utility>

#include "football/play/Sense.h"
#include "football/play/ball/Touches.h"

namespace football {
namespace {

constexpr int HeadStart = 5;   // frames before the receiver that make it worth trying to cut out his pass

/// The block as the keys want it, with the ball or without.
struct BlockShape {
    float toBall, backMin, backMax;   // back line
    float length, frontMin, frontMax;
    float width, follows;
    float minX, maxX, minY, maxY;   // box that it keeps inside; min = max: none
};

BlockShape ShapeWithBall(const Keys& k) {
    return {k.formationOffDCToBall,  k.formationOffDCLineMin, k.formationOffDCLineMax, k.formationOffXLength,
            k.formationOffFCLineMin, k.formationOffFCLineMax, k.formationOffYLength,   k.formationOffYFactor,
            k.formationOffMinX,      k.formationOffMaxX,      k.formationOffMinY,      k.formationOffMaxY};
}

BlockShape ShapeWithoutBall(const Keys& k) {
    return {k.formationDefDCToBall,  k.formationDefDCLineMin, k.formationDefDCLineMax, k.formationDefXLength,
            k.formationDefFCLineMin, k.formationDefFCLineMax, k.formationDefYLength,   k.formationDefYFactor,
            k.formationDefMinX,      k.formationDefMaxX,      k.formationDefMinY,      k.formationDefMaxY};
}

float Within(float value, float low, float high) {
    return std::clamp(value, low, std::max(low, high));
}

/// How far a stretch has to move to lie within limits.
float Shift(float low, float high, float min, float max) {
    return max > min ? std::max(min - low, 0.0f) + std::min(max - high, 0.0f) : 0;
}

/// Where the ball will soon be for the lines: a pass moves the block before it arrives.
Vec2 BallForBlock(State& state, const Setup& setup) {
    const int ahead = setup.keys.ai_dynamic_formation ? 90 : 45;
    return state.inHands >= 0 ? state.ball.position.Flat() : BallAt(state, setup, state.frame + ahead).Flat();
}

void PlaceBlock(State& state, const Setup& setup, int team) {
    const Keys& keys = setup.keys;
    const Vec2 ball = BallForBlock(state, setup) * Side(team);
    TeamPlan& plan = state.play.teams[team];
    const bool attacks = state.play.side == team;
    const BlockShape shape = attacks ? ShapeWithBall(keys) : ShapeWithoutBall(keys);
    plan.backLine = Within(ball.x - shape.toBall, shape.backMin, shape.backMax);
    plan.frontLine = Within(plan.backLine + shape.length, shape.frontMin, shape.frontMax);
    plan.width = shape.width;
    if (attacks) {   // somebody is always ahead of the ball
        plan.frontLine = std::max(plan.frontLine, std::min(ball.x + 12, keys.pitchHalfW - 7));
    } else {   // narrow near the own goal
        const float high = Clamp01((plan.backLine + 42) / 35);
        plan.width = Mix(keys.formationDefYLengthMin, keys.formationDefYLength, high);
    }
    const float room = std::max(0.0f, keys.pitchHalfH - 2 - plan.width / 2);
    plan.centre = std::clamp(shape.follows * ball.y / 2, -room, room);
    // the whole block moves, so that men keep their distances
    const float along = Shift(plan.backLine, plan.frontLine, shape.minX, shape.maxX);
    plan.backLine += along;
    plan.frontLine += along;
    const float half = plan.width / 2;
    plan.centre += Shift(plan.centre - half, plan.centre + half, shape.minY, shape.maxY);
}

/// For the team's plans: the keeper and the wall have their own.
bool IsFree(const State& state, const Setup& setup, int man) {
    return !setup.IsKeeper(man) && state.players[man].mind.job != Job::Wall;
}

/// He stood offside as a mate shot: whoever touches that ball spoils the shot. Nor is a rebound his.
bool MustLeaveShot(const State& state, int man) {
    const Play& play = state.play;
    const bool isAlive = play.flight.open || play.parried || play.shotTurned;
    return isAlive && play.flight.shot && play.flight.offside >> man & 1;
}

/// Who goes for a ball that nobody has. The receiver of a pass gets half a second's credit.
void ChooseChaser(State& state, const Setup& setup, int team) {
    TeamPlan& plan = state.play.teams[team];
    const int before = std::exchange(plan.chaser, -1);
    plan.chaserFrame = state.frame + 1000;
    if (state.play.owner >= 0 || state.inHands >= 0) return;
    int best = 100000;
    for (int man = state.First(team); man < state.End(team); ++man) {
        if (!IsFree(state, setup, man) || MustLeaveShot(state, man) ||
            state.players[man].mind.triesAgain > state.frame)
            continue;
        Meeting meeting = MeetBall(state, setup, man, state.frame + 4,
                                   {.stretch = 0.5f, .heads = true, .until = best + 52});
        const Mind& mind = state.players[man].mind;
        const bool isOnHisWay =
            man == before && mind.meetPath == state.play.path.number && mind.meetFrame >= state.frame;
        if (isOnHisWay && (!meeting.frame || meeting.frame > mind.meetFrame)) meeting.frame = mind.meetFrame;
        int frame = meeting.frame ? meeting.frame : state.frame + 1000;
        if (!meeting.frame) {   // out of reach for now: the nearest goes after it
            const Vec3 later = BallAt(state, setup, state.frame + 150);
            frame += static_cast<int>(10 * Distance(state.players[man].position, later));
        }
        if (man == state.play.flight.to || man == state.play.flight.reader) frame -= 50;
        if (isOnHisWay) frame -= 12;   // or two mates leave it to each other in turn
        if (frame < best) {
            best = frame;
            plan.chaser = static_cast<int8_t>(man);
            plan.chaserFrame = meeting.frame ? meeting.frame : frame;
        }
    }
    // nobody leaves his man for a pass that its receiver gets first
    const TeamPlan& other = state.play.teams[1 - team];
    const Flight& flight = state.play.flight;
    const bool rival = flight.open && !flight.shot && state.TeamOf(flight.from) != team && other.chaser >= 0;
    if (rival && plan.chaser != flight.reader &&
        plan.chaserFrame > other.chaserFrame + (flight.cross ? 30 : -HeadStart))
        plan.chaser = -1;
}

int Hunters(const State& state, const Setup& setup, int team) {
    if (team == 0) return state.play.lastDitchEnd ? 3 : state.play.answers == 0 ? 2 : 1;
    if (!setup.keys.allowed_to_chase_ball) return 1;
    return std::clamp(setup.keys.oppoHuntingPlayerNum, 0, 5);
}

/// The men nearest to the ball hunt its owner; those who do already get a metre's credit.
void ChooseHunters(State& state, const Setup& setup, int team) {
    const Vec2 ball = HuntedPlace(state, setup, team);
    uint32_t before = 0;
    for (int man = state.First(team); man < state.End(team); ++man) {
        Mind& mind = state.players[man].mind;
        if (mind.job != Job::Hunt) continue;
        before |= 1u << man;
        mind.job = Job::Place;
    }
    for (int hunters = Hunters(state, setup, team); hunters > 0; --hunters) {
        int nearest = -1;
        float least = 1e6f;
        for (int man = state.First(team); man < state.End(team); ++man) {
            const Mind& mind = state.players[man].mind;
            if (!IsFree(state, setup, man) || mind.job == Job::Hunt || mind.restsUntil > state.frame)
                continue;
            const Vec2 place = state.players[man].position.Flat();
            float way = Distance(place, ball) - (before & (1u << man) ? 1.0f : 0.0f);
            way += 0.4f * std::max(0.0f, (place.x - ball.x) * Side(team));   // from behind it takes longer
            if (man == state.play.burst) way = 0;
            if (way < least) least = way, nearest = man;
        }
        if (nearest < 0) return;
        state.players[nearest].mind.job = Job::Hunt;
    }
}

/// The most dangerous opponents get a man each.
void ChooseMarks(State& state, const Setup& setup, int team) {
    std::array<int8_t, MaxPlayers> had;
    for (int man = state.First(team); man < state.End(team); ++man) {
        Mind& mind = state.players[man].mind;
        had[man] = mind.mark;
        mind.mark = -1;
        if (mind.job == Job::Mark) mind.job = Job::Place;
    }
    const Vec2 goal = GoalOf(setup, 1 - team);
    uint32_t marked = 0;
    for (int number = std::clamp(setup.keys.oppoManmarkingPlayerNum, 0, 10); number > 0; --number) {
        int target = -1;
        float danger = 0;
        for (int man = state.First(1 - team); man < state.End(1 - team); ++man) {
            if (marked & (1u << man) || man == state.play.owner || setup.IsKeeper(man)) continue;
            const float chance = GoalChance(setup, 1 - team, state.players[man].position.Flat());
            if (chance > danger) danger = chance, target = man;
        }
        if (target < 0) return;
        marked |= 1u << target;
        const Vec2 place = state.players[target].position.Flat();
        int marker = -1;
        float least = 25;
        for (int man = state.First(team); man < state.End(team); ++man) {
            const Mind& mind = state.players[man].mind;
            if (!IsFree(state, setup, man) || mind.job == Job::Hunt || mind.mark >= 0) continue;
            const Vec2 own = state.players[man].position.Flat();
            const float behind = std::max(0.0f, Distance(own, goal) - Distance(place, goal));
            float cost = Distance(own, place) + 2 * behind;
            if (had[man] == target) cost -= setup.keys.ai_new_mark_support ? 0.5f : 1.5f;
            if (cost < least) least = cost, marker = man;
        }
        if (marker < 0) continue;
        Mind& mind = state.players[marker].mind;
        if (had[marker] != target) mind.markedSince = state.frame;
        mind.mark = static_cast<int8_t>(target);
        mind.job = Job::Mark;
    }
}

}   // namespace

void FindOffsideLines(State& state, const Setup& setup) {
    for (int team = 0; team < 2; ++team) {
        // the second-last defender counts, keeper or not
        float last = -1e6f, second = -1e6f;
        for (int man = state.First(1 - team); man < state.End(1 - team); ++man) {
            const float x = state.players[man].position.x * Side(team);
            if (x > last)
                second = last, last = x;
            else if (x > second)
                second = x;
        }
        const float ball = state.ball.position.x * Side(team);
        state.play.teams[team].offsideLine = setup.keys.ai_offside ? std::max({second, ball, 0.0f}) : 1000;
    }
}

void PlanTeam(State& state, const Setup& setup, int team) {
    PlaceBlock(state, setup, team);
    ChooseChaser(state, setup, team);
    if (state.play.side == team) {
        for (int man = state.First(team); man < state.End(team); ++man) {
            Mind& mind = state.players[man].mind;
            mind.mark = -1;
            if (mind.job == Job::Mark || mind.job == Job::Hunt) mind.job = Job::Place;
        }
    } else {
        ChooseHunters(state, setup, team);
        ChooseMarks(state, setup, team);
    }
}

Vec2 HuntedPlace(State& state, const Setup& setup, int hunters) {
    const bool passed =
        hunters == 0 && state.play.owner < 0 && state.play.flight.open && !state.play.flight.shot;
    return (passed ? BallAt(state, setup, state.frame + 60) : state.ball.position).Flat();
}

Vec2 Home(const State& state, const Setup& setup, int man) {
    const int team = state.TeamOf(man);
    const Play& play = state.play;
    // at a corner or free kick men are where the level wants them, until the first ball has been played out
    const bool placed = setup.start == Setup::Start::Corner || setup.start == Setup::Start::FreeKick ||
                        setup.start == Setup::Start::FreeKickNoWall;
    if (placed && (play.setPiece || state.frame < play.firstKick + 250))
        return setup.players[man].start.Flat();
    const TeamPlan& plan = state.play.teams[team];
    const Vec2 inBlock = setup.players[man].inBlock;
    return Vec2{Mix(plan.backLine, plan.frontLine, inBlock.x), plan.centre + inBlock.y * plan.width} *
           Side(team);
}

bool IsAsked(const State& state, const Setup& setup, int man) {
    return state.TeamOf(man) == 0 && (setup.controlled < 0 || setup.controlled == man) &&
           setup.start != Setup::Start::Lively && setup.start != Setup::Start::TestShot;
}

int NextAsked(const State& state, const Setup& setup) {
    const Play& play = state.play;
    if (play.setPiece || play.endFrame) return -1;
    if (play.owner >= 0) return IsAsked(state, setup, play.owner) ? play.owner : -1;
    const int man = play.teams[0].chaser;
    const bool receives = man >= 0 && state.players[man].mind.touch.kind == Touch::Control &&
                          IsActing(state, state.players[man]);
    return receives && IsAsked(state, setup, man) ? man : -1;
}

bool ComesSecond(const State& state, const Setup& setup, int man, int frame) {
    constexpr int AtOnce = 2;   // frames: nobody sees who was first
    const int next = state.play.owner < 0 ? NextAsked(state, setup) : -1;
    return next >= 0 && next != man && state.players[next].intent.contactFrame <= frame + AtOnce;
}

bool MayTackle(const State& state, const Setup& setup, int man) {
    const Play& play = state.play;
    if (play.owner < 0 || state.TeamOf(play.owner) == state.TeamOf(man) || state.inHands >= 0) return false;
    return state.TeamOf(man) == 0 || play.cause != Cause::None || !IsAsked(state, setup, play.owner);
}

}   // namespace football
