#include "football/play/ball/Options.h"

namespace football {
namespace {

constexpr float GoalRange = 30;   // m within which the player can always shoot
constexpr float PostLimit = Radians(SectorHalf - 1.5f);
constexpr float HintLimit = Radians(SectorHalf - 5);           // a thumb needs some room beside the hint
constexpr float UsualLean = Radians(SectorHalf - 11);          // of the sector from the hint
constexpr float Onwards = Radians(30), Across = Radians(45);   // that an attack looks away from the goal
constexpr float ShotLean = Radians(6);   // ... from the goal: at a shot the camera looks down its middle
constexpr float WideMouth = Radians(13);
constexpr float GoodChance = 0.6f;   // that a pass arrives; with a poorer one an attack has nobody to play to
constexpr float Paces[] = {3.7f, 5.2f};   // m/s at which a man may run into the space before him

float AngleFrom(Vec2 a, Vec2 b) {
    return AngleOf(Cross(a, b), Dot(a, b));
}

/// Also from beside it, where its mouth still looks wide enough to aim at.
bool IsBeforeGoal(const Setup& setup, Vec2 place) {
    const Vec2 way = GoalOf(setup, 0) - place, post{0, setup.keys.goalHalfWidth};
    return std::fabs(way.y) < way.x + 4 || std::fabs(AngleFrom(way - post, way + post)) > WideMouth;
}

/// Where an attack wants the ball: in the goal, or from beside it on the penalty spot.
Vec2 Destination(const Setup& setup, Vec2 from) {
    return GoalOf(setup, 0) - Vec2{IsBeforeGoal(setup, from) ? 0.0f : 11.0f, 0};
}

bool IsDirectFreeKick(const State& state, const Setup& setup) {
    return state.play.setPiece && setup.start == Setup::Start::FreeKick;
}

/// The goal: the direction between its posts, and how far a sector can turn from there and still hold both.
Outlook OutlookOnGoal(const Setup& setup, Vec2 from) {
    const Vec2 way = GoalOf(setup, 0) - from, post{0, setup.keys.goalHalfWidth};
    const Vec2 left = Unit(way + post), right = Unit(way - post);
    return {Unit(left + right), std::max(0.0f, PostLimit - std::fabs(AngleFrom(right, left)) / 2)};
}

/// How ready men are to shoot from there: 0 never, 1 whenever the way is open.
float ShotReadiness(const Keys& keys, float distance) {
    const float ideal = std::max(keys.idealShotDistance, 1.0f);
    if (distance > 2 * ideal) return 0;
    return Clamp01(Mix(keys.max_shot_odds, keys.min_shot_odds, Clamp01((distance / ideal - 1) / 0.5f)));
}

/// The best of the passes to a man's feet and into the space before him that the outlook has room for. He may
/// come into it from outside, unless he has to be seen.
void FindPass(const State& state, const Setup& setup, int man, const PassSense& sense, bool toSeenMan,
              float leastChance, Options& options) {
    const Vec2 from = options.from, goal = GoalOf(setup, 0);
    const Outlook& outlook = options.outlook;
    const float longest = LongestPass(state, setup, man);
    float best = 0;
    for (int mate = 0; mate < state.End(0); ++mate) {
        if (mate == man || setup.IsKeeper(mate) || IsOffsidePlace(state, setup, mate)) continue;
        const float liking = setup.keys.ai_passto_hero && mate == setup.hero ? 1.4f : 1;
        const Vec2 place = state.players[mate].position.Flat();
        const bool isSeen = std::fabs(AngleFrom(outlook.middle, place - from)) < outlook.slack + PostLimit;
        if (toSeenMan && !isSeen) continue;
        const auto fits = [&](Vec2 aim) {
            return std::fabs(AngleFrom(outlook.middle, aim - from)) < outlook.slack + HintLimit &&
                   Distance(from, aim) < longest && Distance(from, aim) > 3;
        };
        const auto consider = [&](const PassView& pass, float weight) {
            const float least = std::max(pass.cross ? 0 : leastChance, setup.KeysOf(man).ai_pass_minimum);
            if (pass.chance < least || pass.worth * weight <= best) return;
            best = pass.worth * weight;
            options.pass = pass;
            options.receiver = mate;
        };
        if (const PassView led = sense.To(from, mate); fits(led.aim)) consider(led, liking);
        const Vec2 onwards = Unit(Unit(goal - place) + Vec2{0.5f, 0});
        const float seconds = setup.passes->Ground(Distance(from, place + onwards * 6)).seconds;
        for (const float pace : Paces) {
            const Vec2 aim = place + onwards * std::max(pace * seconds, 4.5f);
            const float weight = liking * 1.25f;   // he takes it at a run
            if (aim.x < goal.x - 5 && fits(aim) && weight * Worth(setup, 0, aim) > best)
                consider(sense.Best(from, aim, mate), weight);
        }
    }
}

/// Whom the player can pass to in the sector with that middle.
int MatesIn(const State& state, const Setup& setup, Vec2 from, Vec2 middle) {
    int mates = 0;
    for (int mate = 0; mate < state.End(0); ++mate) {
        const Vec2 way = state.players[mate].position.Flat() - from;
        mates += Length(way) > 3 && !setup.IsKeeper(mate) && !IsOffsidePlace(state, setup, mate) &&
                 std::fabs(AngleFrom(middle, way)) < PostLimit;
    }
    return mates;
}

}   // namespace

Options FindOptions(const State& state, const Setup& setup, int man) {
    const Vec2 from = state.ball.position.Flat();
    Options options{.from = from};
    options.showsGoal = setup.keys.goal_shootable && state.inHands != man && IsBeforeGoal(setup, from) &&
                        Distance(from, GoalOf(setup, 0)) < GoalRange;
    options.outlook = OutlookOnGoal(setup, from);
    const PassSense sense(state, setup, 0);
    const auto find = [&](float slack, bool toSeenMan, float leastChance = 0) {
        options.outlook.slack = slack;
        FindPass(state, setup, man, sense, toSeenMan, leastChance, options);
        return options.receiver >= 0;
    };
    if (options.showsGoal) {   // rather to a man who is seen than into the way of one who comes from aside
        options.nobodyAhead = !find(options.outlook.slack, true) && !find(options.outlook.slack, false);
    } else {
        options.outlook.middle = Unit(Destination(setup, from) - from);
        options.nobodyAhead =
            setup.keys.goal_shootable && !find(Onwards, true, GoodChance) && !find(Across, false, GoodChance);
        if (options.receiver < 0 && !find(Across, false)) find(Pi, true);
    }
    const int before = sense.MenBeforeGoal(from);
    options.goalOpen = before == 0;
    if (before <= 1) options.shot = GoalChance(setup, 0, from) * (before ? 0.6f : 1.0f);
    return options;
}

bool SuggestsShot(const State& state, const Setup& setup, int man, const Options& options) {
    if (state.inHands == man || !setup.keys.goal_shootable) return false;
    const bool onlyChoice = options.receiver < 0 || setup.start == Setup::Start::Penalty;
    if (options.showsGoal && (onlyChoice || IsDirectFreeKick(state, setup))) return true;
    const Keys& keys = setup.KeysOf(man);
    const float ready = ShotReadiness(keys, Distance(options.from, GoalOf(setup, 0)));
    return options.shot >= 0.25f && ready > 0 &&
           options.shot * ready >= 1.6f * keys.ai_pass_weight * options.pass.worth * (1 - ready);
}

Vec3 Suggestion(const Setup& setup, const Options& options, bool shoot) {
    const Vec2 goal = GoalOf(setup, 0), from = options.from;
    const float corner = setup.keys.goalHalfWidth - 0.8f;
    if (shoot) return {goal.x, from.y > 0 ? -corner : corner, 1};   // inside the far post
    if (options.receiver >= 0) return Raise(options.pass.aim, 0);
    return Raise(from + Limit(Destination(setup, from) - from, 15), 0);
}

Vec2 SectorMiddle(const State& state, const Setup& setup, const Options& options, bool shoot) {
    const Vec2 from = options.from, hint = Unit(Suggestion(setup, options, shoot).Flat() - from);
    const Outlook outlook = shoot ? OutlookOnGoal(setup, from) : options.outlook;
    const float most = shoot ? std::min(outlook.slack, ShotLean) : outlook.slack;
    // turned so far that it offers the best pass as well, and shows the man it is for
    float low = -most, high = most;
    if (options.receiver >= 0) {
        const float pass = AngleFrom(outlook.middle, options.pass.aim - from);
        const float man = AngleFrom(outlook.middle, state.players[options.receiver].position.Flat() - from);
        low = std::clamp(std::max(pass - UsualLean, man - PostLimit), -most, most);
        high = std::clamp(std::min(pass + UsualLean, man + PostLimit), low, most);
    }
    // ... and farther if that shows a second one
    Vec2 middle;
    int shown = -1;
    for (const float turn : {0.0f, 0.2f, -0.2f, 0.4f, -0.4f, 0.6f, -0.6f}) {
        const Vec2 turned = Turn(outlook.middle, std::clamp(turn, low, high));
        const int mates = std::min(MatesIn(state, setup, from, turned), 2);
        if (mates > shown) shown = mates, middle = turned;
    }
    // at the goal's mouth no sector holds both posts
    return Turn(hint, std::clamp(AngleFrom(hint, middle), -PostLimit, PostLimit));
}

}   // namespace football
