/*
 * Replays single decisions of career rounds to compare the plain answer with a boosted one.
 * PlayRound plays a level as usual while a Booster looks on; at each question it checks which Rows
 * apply, and WinsFrom plays both answers to the end on a separate Match. The results go into a
 * Tally under the name of row and habit, with a "+" for the boosted ones, and PrintBoosts reads
 * them back by the same names.
 */
#include <cstdio>
#include <memory>

#include "football/play/Sense.h"
#include "tools/measure/football_bench/Career.h"
#include "tools/measure/football_bench/Measures.h"
#include "tools/measure/football_bench/Tally.h"

// What a boost on one kick is worth: the same decisions, played to the end with it and without.

using namespace football;
using bots::Habit;

namespace {

constexpr Habit Habits[] = {Habit::Honest, Habit::Plain};
constexpr Vec2 Goal{55, 0};

/// None: no feint is offered.
float ToManToBeat(const Match& match) {
    // With nobody to beat the answer is 1000, beyond the upper limit of every feint row, so those
    // rows are passed over.
    const State& state = match.Now();
    const Question& question = state.play.question;
    return question.toBeat < 0
               ? 1000
               : Distance(state.players[question.player].position, state.players[question.toBeat].position);
}

float ToGoal(const Match& match) {
    return Distance(match.Now().play.question.ball.Flat(), Goal);
}

Reply Feint(const Reply&, const bots::Sight&) {
    return {.aim = Raise(Goal, 0), .feint = true};
}

/// Past whomever he may, until he stands before the keeper.
Reply FeintAgain(const Reply& plain, const bots::Sight& sight) {
    constexpr float Sure = 11;   // m
    // Needs both a man to beat and more than 11 m to the goal; at 10 m, or with nobody in the way,
    // the plain answer stands.
    const bool goesOn = sight.question.toBeat >= 0 && Distance(sight.question.ball.Flat(), Goal) > Sure;
    return goesOn ? Feint(plain, sight) : plain;
}

// Aims across the goal, away from the side where the ball is: from y = 5 to -2.9, from y = -5 or
// the middle to 2.9.
Reply PowerShot(const Reply&, const bots::Sight& sight) {
    return {
        .kind = Reply::Shot, .aim = {Goal.x, sight.question.ball.y > 0 ? -2.9f : 2.9f, 1}, .forceShot = true};
}

/// On the same mate, who knows it now.
Reply PickedMate(const Reply& plain, const bots::Sight& sight) {
    Reply pass = plain;
    // Any other kind of answer stays as it was, and then both plays of the pair start with the
    // same kick.
    if (plain.kind == Reply::Pass) pass.target = sight.question.target;
    return pass;
}

/// A boost at decisions where `measure` lies between two values.
struct Row {
    const char* name;
    float (*measure)(const Match&);
    // `from` belongs to the range and `to` does not, so a man exactly 2.5 m away falls in the
    // second feint row and no distance counts in both.
    float from, to;
    Reply (*kick)(const Reply& plain, const bots::Sight&);
    bool isRepeated = false;   // at each of the next decisions, too
};
constexpr Row Rows[] = {
    {"Feint, man within 2.5 m", ToManToBeat, 0, 2.5f, Feint},
    {"... farther away", ToManToBeat, 2.5f, 100, Feint},
    {"Feints whenever he may", ToManToBeat, 0, 100, FeintAgain, true},
    {"Power shot, up to 20 m", ToGoal, 0, 20, PowerShot},
    {"... 20 to 28 m", ToGoal, 20, 28, PowerShot},
    {"... 28 to 40 m", ToGoal, 28, 40, PowerShot},
    {"Picked mate, from 22 m on", ToGoal, 22, 200, PickedMate},
};

/// Whether the bot wins from that decision on.
bool WinsFrom(Match& match, const State& decision, const Reply& first, Habit habit, unsigned luck,
              const Row* repeated) {
    constexpr int MostAnswers = 20;
    // Everything the earlier play did to this match is replaced by the decision before the first
    // answer is given.
    match.Restore(decision);
    match.Answer(first);
    bots::Dice dice(luck);
    const Play& play = match.Now().play;
    // `play` refers to the live state, so its count rises as the match goes on. The limit ends
    // plays that never come to a result, and they count as not won.
    const int last = play.answers + MostAnswers;
    while (!play.endFrame && play.answers < last) {
        if (play.phase == Phase::Halted) {
            const bots::Sight sight = bots::SightOf(match);
            const Reply plain = bots::Answer(habit, sight, dice);
            // Only a repeated boost touches later answers; otherwise the habit decides alone after
            // the first kick.
            match.Answer(repeated ? repeated->kick(plain, sight) : plain);
        }
        if (!match.Step()) break;
    }
    return play.won;
}

struct Booster : Onlooker {
    Booster(Tally& tally, Habit habit, int seed) : tally(tally), habit(habit), seed(seed) {}

    void Asked(const Match& match, const Reply& plain) override {
        const bots::Sight sight = bots::SightOf(match);
        // Boosts are compared in running play only: set pieces, throw-ins and first-time kicks are
        // left out.
        if (match.Now().play.setPiece || sight.throwsIn || sight.question.firstTime) return;
        // A copy, because the round goes on after this call and must not feel the trials. The
        // second match starts from the same settings, so that the copied state fits it.
        const auto decision = std::make_unique<State>(match.Now());
        const auto head = std::make_unique<Match>();
        head->Start(match.Settings());
        for (const Row& row : Rows) {
            const float measured = row.measure(match);
            if (measured < row.from || measured >= row.to) continue;
            const Reply boosted = row.kick(plain, sight);
            for (const bool isBoosted : {false, true}) {
                // Moves the match's luck on before each play, as `++seed` does for the bot's dice.
                // The two plays of a pair thus differ in luck as well, and only averages over many
                // decisions mean something.
                ++decision->random;
                const bool won = WinsFrom(*head, *decision, isBoosted ? boosted : plain, habit, ++seed,
                                          isBoosted && row.isRepeated ? &row : nullptr);
                tally.Add(std::string(row.name) + NameOf(habit).data() + (isBoosted ? "+" : ""), won);
            }
        }
    }
    bool SeesAftermath() const override { return false; }

    Tally& tally;
    Habit habit;
    unsigned seed;
};

}   // namespace

void PrintBoosts(int rounds) {
    Tally tally;
    for (const Habit habit : Habits)
        ForEachRound(CareerLevels(), rounds, [&](const CareerLevel& level, int seed) {
            // WinsFrom steps the match alone and does not count gates as PlayRound does, so a goal
            // that gates must open would stay as it was.
            if (level.isTraining || level.gates) return;
            Booster booster(tally, habit, seed);
            PlayRound(level, seed, habit, &booster);
        });
    std::printf("\nLevels won from the same decisions, %%, without a boost on that kick and with it\n%-30s",
                "");
    for (const Habit habit : Habits) std::printf("%9s   with  decisions", NameOf(habit).data());
    for (const Row& row : Rows) {
        std::printf("\n%-30s", row.name);
        for (const Habit habit : Habits) {
            const std::string name = std::string(row.name) + NameOf(habit).data();
            const Tally::Share without = tally.Of(name), with = tally.Of(name + "+");
            // Both answers are always played in pairs, so the number of cases with the boost is
            // also the number without.
            std::printf("%9.1f %6.1f %10ld", without.Percent(), with.Percent(), with.cases);
        }
    }
    std::printf("\n");
}
