/*
 * Turns what a player sees into one kick, according to his habit. SightOf gathers the sight from a
 * halted match, and Answer hands it to the function for that habit; most of these build on Plain
 * or Honest and change their reply. Skilful instead plays his ideas out in a second Match,
 * restored from the real state for each try, so the real match is not touched. Chance comes from
 * the caller's dice.
 */
#include "tools/common/bots/Bots.h"

#include <algorithm>
#include <memory>

#include "football/Match.h"
#include "football/play/Sense.h"

using namespace football;

namespace bots {
namespace {

// The middle of the goal, 55 m along x; shots vary only y and height.
constexpr Vec2 Goal{55, 0};
// NameOf indexes this by the enum's value, so the order must be that of Habit.
constexpr std::string_view Names[] = {"skilful",  "plain", "sloppy", "cheap",   "blind", "honest",
                                      "careless", "rash",  "novice", "lobbing", "greedy"};

// A fresh distribution on each call holds no spare value back, so the result depends on the dice
// alone.
float Normal(Dice& dice) {
    return std::normal_distribution<float>()(dice);
}

Vec2 BallOf(const Sight& sight) {
    return sight.question.ball.Flat();
}
Vec2 Middle(const Sight& sight) {
    return Turn({1, 0}, -Radians(sight.question.angle));
}
// The side of the goal away from the ball; a ball at y = 0 counts as being on the negative side.
float FarSide(const Sight& sight) {
    return BallOf(sight).y > 0 ? -1.0f : 1.0f;
}

Reply PassTo(Vec2 aim) {
    return {.aim = Raise(aim, 0)};
}
Reply ShotAt(float y, float z, float curve = 0) {
    return {.kind = Reply::Shot, .aim = {Goal.x, y, z}, .curve = curve};
}
Reply Hint(const Sight& sight) {
    return PassTo(BallOf(sight) + sight.question.suggestion.Flat());
}

/// That shot if the game suggests one, or if the goal is near and the sector allows it; else the hint.
Reply ShootWithin(float metres, const Reply& shot, const Sight& sight) {
    const bool may = !sight.throwsIn && sight.InSector(shot.aim.Flat());
    return sight.question.shoot || (may && Distance(BallOf(sight), Goal) < metres) ? shot : Hint(sight);
}

/// To the mate who carries the nearest gate in the sector, or through it to whoever waits behind it.
std::optional<Reply> ThroughGate(const Sight& sight) {
    const Vec2 ball = BallOf(sight);
    std::optional<Vec2> nearest;
    for (const Vec2 gate : sight.gates)
        if (sight.InSector(gate) && (!nearest || Distance(ball, gate) < Distance(ball, *nearest)))
            nearest = gate;
    if (!nearest) return {};
    // A carried gate has the very position of its mate, as SeeGates copies it; the 0.1 m only
    // allows for rounding.
    const auto carries = [&](Vec2 mate) { return Distance(mate, *nearest) < 0.1f; };
    if (std::ranges::any_of(sight.mates, carries)) return PassTo(*nearest);
    const Vec2 way = Unit(*nearest - ball);
    // The pass reaches at least the gate. From (0, 0) through a gate at (10, 0), a mate at (18, 2)
    // is 2 m off the line and 8.2 m from the gate, so the ball goes on to (18, 0).
    float length = Distance(ball, *nearest);
    for (const Vec2 mate : sight.mates)
        if (std::fabs(Cross(way, mate - ball)) < 3 && Distance(mate, *nearest) < 12)
            length = std::max(length, Dot(way, mate - ball));
    return PassTo(ball + way * length);
}

Reply Careful(const Sight& sight) {
    // From (40, 5) the goal is 15.8 m away, so he may shoot, at y = -3.
    return ShootWithin(20, ShotAt(3 * FarSide(sight), 1.9f), sight);
}

/// A thumb: 4 degrees and 12 % off on passes, 0.8 m by 0.4 m on shots.
Reply Shaken(Reply reply, const Sight& sight, Dice& dice) {
    const float across = Normal(dice), along = Normal(dice);
    if (reply.kind == Reply::Shot) {
        reply.aim += Vec3{0, 0.8f * across, 0.4f * along};
        return reply;
    }
    const Vec2 way = Turn(reply.aim.Flat() - BallOf(sight), Radians(4 * across)) * (1 + 0.12f * along);
    // A shaken pass that would leave the sector is replaced by the steady one. Shots get no such
    // check.
    return sight.InSector(BallOf(sight) + way) ? PassTo(BallOf(sight) + way) : reply;
}

Reply Sloppy(const Sight& sight, Dice& dice) {
    Reply reply = Plain(sight);
    if (reply.kind == Reply::Shot) {
        // Plain aims 2.9 m from the middle; this brings it to about 2.47 m before the shake is
        // added.
        reply.aim.y *= 0.85f;   // he knows his thumb
    } else if (dice() % 5 == 0) {
        std::vector<Vec2> seen;
        // Index 0 is the keeper, whom he does not pick. Mates marked as offside may be picked,
        // unlike in MatesIn.
        for (int mate = 1; mate < static_cast<int>(sight.mates.size()); ++mate)
            if (mate != sight.question.player && sight.InSector(sight.mates[mate]))
                seen.push_back(sight.mates[mate]);
        if (!seen.empty()) reply = PassTo(seen[dice() % seen.size()]);
    }
    return Shaken(reply, sight, dice);
}

Reply Cheap(const Sight& sight) {
    const Vec2 ball = BallOf(sight);
    // Beyond 38 m he shoots straight at the middle, nearer at the near corner with a bend.
    const Reply shot = Distance(ball, Goal) > 38 ? ShotAt(0, 1.6f) : ShotAt(-3 * FarSide(sight), 1.9f, 1);
    // At x = 40 the ball may lie up to 19 m to either side. Otherwise the range of 0 leaves only
    // shots that the game suggests.
    const bool inFront = std::fabs(ball.y) < Goal.x + 4 - ball.x;
    return ShootWithin(inFront ? 80 : 0, shot, sight);
}

Reply Blind(const Sight& sight) {
    const Reply reply = Plain(sight);
    return reply.kind == Reply::Shot ? reply : PassTo(BallOf(sight) + Middle(sight) * 14);
}

/// The mates he may play to: in the sector, and not marked as offside.
std::vector<int> MatesIn(const Sight& sight) {
    std::vector<int> seen;
    // Bit `mate` of `offside` marks the mate with that index.
    for (int mate = 1; mate < static_cast<int>(sight.mates.size()); ++mate)
        if (mate != sight.question.player && !(sight.question.offside >> mate & 1) &&
            sight.InSector(sight.mates[mate]))
            seen.push_back(mate);
    return seen;
}

/// He knows nothing of the engine: neither where a run will end nor what a pass is worth.
Reply Honest(const Sight& sight, Dice& dice, bool toAnybody) {
    constexpr float Range = 20;                  // m from which he tries his luck
    constexpr float Across = 0.35f, Up = 0.5f;   // m that his thumb is off
    if (!sight.gates.empty())
        if (const auto through = ThroughGate(sight)) return *through;
    const bool sees = !sight.throwsIn && sight.InSector(Goal);
    if (sees && (sight.question.shoot || Distance(BallOf(sight), Goal) < Range))
        return ShotAt(2.9f * FarSide(sight) + Across * Normal(dice),
                      std::max(1.1f + Up * Normal(dice), 0.1f));
    int mate = sight.question.target;
    // With nobody in the sector he falls back on the man of the hint, and without such a man on
    // the hint itself.
    const std::vector<int> others = toAnybody ? MatesIn(sight) : std::vector<int>{};
    if (!others.empty()) mate = others[dice() % others.size()];
    if (mate < 0) return Hint(sight);
    return PassTo(sight.mates.at(mate) + Vec2{Across * Normal(dice), Across * Normal(dice)});
}

Reply Rash(const Sight& sight, Dice& dice) {
    // The first offside mate in the sector gets the ball, 2 m ahead of him; this comes before any
    // shot.
    for (int mate = 1; mate < static_cast<int>(sight.mates.size()); ++mate)
        if (sight.question.offside >> mate & 1 && sight.InSector(sight.mates[mate]))
            return PassTo(sight.mates[mate] + Vec2{2, 0});
    if (!sight.throwsIn && sight.InSector(Goal) && Distance(BallOf(sight), Goal) < 35)
        return ShotAt(3.5f * Normal(dice), std::fabs(2 * Normal(dice)));
    return Honest(sight, dice, true);
}

Reply Novice(const Sight& sight, Dice& dice) {
    const Reply reply = Plain(sight);
    const int third = static_cast<int>(dice() % 3);
    // Passes and the first third of shots stay plain. The second third goes close to the middle,
    // the last anywhere within 2 m of it.
    if (reply.kind != Reply::Shot || third == 0) return reply;
    constexpr float Ankle = 0.1f, Bar = 2.3f;   // the keeper stands before the goal's middle
    const float across = third == 1 ? 0.3f * Normal(dice) : std::uniform_real_distribution(-2.0f, 2.0f)(dice);
    return ShotAt(across, std::uniform_real_distribution(Ankle, Bar)(dice));
}

Reply Lobbing(const Sight& sight) {
    Reply reply = Plain(sight);
    // Set for passes only, so that his shots stay as Plain chose them.
    reply.chip = reply.kind == Reply::Pass;
    return reply;
}

Reply Greedy(const Sight& sight, Dice& dice) {
    const Vec2 ball = BallOf(sight);
    const bool sees = !sight.throwsIn && sight.InSector(Goal);
    if (sees && Distance(ball, Goal) < 25)
        return ShotAt(std::uniform_real_distribution(-3.0f, 3.0f)(dice),
                      std::uniform_real_distribution(0.1f, 2.0f)(dice));
    for (const Vec2 star : sight.stars)
        if (sight.InSector(star) && star.x < Goal.x - 2) return PassTo(star);
    return Honest(sight, dice, false);
}

/// The five passes that look best, the hint, and shots into both top corners.
std::vector<Reply> Ideas(const Sight& sight) {
    const Vec2 ball = BallOf(sight);
    const PassSense sense(sight.match->Now(), sight.match->Settings(), 0);
    std::vector<std::pair<float, Vec2>> passes;
    for (int mate = 1; mate < static_cast<int>(sight.mates.size()); ++mate) {
        if (mate == sight.question.player || sight.question.offside >> mate & 1) continue;
        const Vec2 place = sight.mates[mate];
        // Three aims for each mate: where the sense would play it, 4 m from him towards the goal,
        // and 8 m ahead of him.
        for (const Vec2 aim : {sense.To(ball, mate).aim, place + Unit(Goal - place) * 4, place + Vec2{8, 0}})
            if (sight.InSector(aim) && aim.x < 53) passes.push_back({sense.Best(ball, aim, mate).worth, aim});
    }
    std::ranges::sort(passes, [](const auto& a, const auto& b) { return a.first > b.first; });
    std::vector<Reply> ideas;
    // When the game suggests a shot, the hint is no candidate. With it there are at most ten
    // ideas: the hint, five passes and four shots.
    if (!sight.question.shoot) ideas.push_back(Hint(sight));
    for (std::size_t i = 0; i < passes.size() && i < 5; ++i) ideas.push_back(PassTo(passes[i].second));
    if (sight.throwsIn || Distance(ball, Goal) > 36) return ideas;
    for (const float corner : {3.0f, -3.0f})
        for (const float curve : {1.0f, -1.0f})
            if (sight.InSector({Goal.x, corner})) ideas.push_back(ShotAt(corner, 1.9f, curve));
    return ideas;
}

/// Whether the level is won after that answer and a few careful ones.
bool Wins(Match& head, const State& from, Reply answer, Dice& dice) {
    const auto copy = std::make_unique<State>(from);
    // New luck for each try; otherwise the tries of one idea would all run alike.
    copy->random = dice();
    head.Restore(*copy);
    const Play& play = head.Now().play;
    // The idea comes first, then up to six careful answers. A try that is not won by then counts
    // as lost.
    for (int answers = 0; answers < 7 && play.phase == Phase::Halted; ++answers) {
        head.Answer(answers == 0 ? answer : Careful(SightOf(head)));
        // Runs until Step returns false or the end frame is set; the outer loop goes on only if
        // play has halted again.
        while (!play.endFrame && head.Step()) {
        }
    }
    return play.won;
}

/// Three rounds of four tries; after each only the better ideas stay.
Reply Skilful(const Sight& sight, Dice& dice) {
    if (!sight.gates.empty()) return Plain(sight);
    if (!sight.match) return Careful(sight);
    std::vector<std::pair<int, Reply>> left;
    for (const Reply& idea : Ideas(sight)) left.push_back({0, idea});
    if (left.empty()) return Careful(sight);
    const auto head = std::make_unique<Match>();
    head->Start(sight.match->Settings());
    for (const std::size_t keep : {4, 2, 1}) {
        if (left.size() == 1) break;
        for (auto& [won, idea] : left)
            for (int i = 0; i < 4; ++i) won += Wins(*head, sight.match->Now(), idea, dice);
        // Stable, so ideas with equal wins keep the order of Ideas, with the hint before the
        // passes and these before the shots.
        std::ranges::stable_sort(left, [](const auto& a, const auto& b) { return a.first > b.first; });
        left.resize(std::min(left.size(), keep));
    }
    return left.front().second;
}

}   // namespace

std::string_view NameOf(Habit habit) {
    return Names[static_cast<int>(habit)];
}

std::optional<Habit> HabitNamed(std::string_view name) {
    for (const Habit habit : Habits)
        if (NameOf(habit) == name) return habit;
    return {};
}

bool Sight::InSector(Vec2 aim) const {
    // Compares cosines: the smaller the angle off the middle, the greater the product. Distance
    // does not matter.
    return Dot(Unit(aim - BallOf(*this)), Middle(*this)) >= std::cos(Radians(SectorHalf));
}

Sight SightOf(const Match& match) {
    const State& state = match.Now();
    // Keeps a pointer to the match, which must outlive the sight. Gates and stars stay empty for
    // the caller to fill.
    Sight sight{.question = state.play.question, .throwsIn = state.inHands >= 0, .match = &match};
    sight.mates.reserve(state.End(0));
    for (int mate = 0; mate < state.End(0); ++mate)
        sight.mates.push_back(state.players[mate].position.Flat());
    return sight;
}

Reply Plain(const Sight& sight) {
    // While gates are left he does not shoot, but plays to a gate or follows the hint.
    if (!sight.gates.empty()) return ThroughGate(sight).value_or(Hint(sight));
    return ShootWithin(22, ShotAt(2.9f * FarSide(sight), 1), sight);
}

Reply Answer(Habit habit, const Sight& sight, Dice& dice) {
    switch (habit) {
        case Habit::Skilful:
            return Skilful(sight, dice);
        case Habit::Sloppy:
            return Sloppy(sight, dice);
        case Habit::Cheap:
            return Cheap(sight);
        case Habit::Blind:
            return Blind(sight);
        case Habit::Honest:
        case Habit::Careless:
            return Honest(sight, dice, habit == Habit::Careless);
        case Habit::Rash:
            return Rash(sight, dice);
        case Habit::Novice:
            return Novice(sight, dice);
        case Habit::Lobbing:
            return Lobbing(sight);
        case Habit::Greedy:
            return Greedy(sight, dice);
        case Habit::Plain:
            break;
    }
    return Plain(sight);
}

}   // namespace bots
