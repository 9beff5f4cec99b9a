/*
 * Plays the career's levels with the bots and prints win rates and shot odds. CareerWins is the
 * common measure: it plays every level, after an optional change to its setup, and returns the
 * percentage won. PrintPlayers varies the habit with it and PrintBuffs the setup. PrintShots
 * instead sends a ShotTrier along, which tries shots in a second match at each decision and files
 * them by kind and distance in a Tally.
 */
#include <cmath>
#include <cstdio>
#include <memory>

#include "runtime/core/Format.h"
#include "tools/measure/football_bench/Career.h"
#include "tools/measure/football_bench/Measures.h"
#include "tools/measure/football_bench/Promises.h"
#include "tools/measure/football_bench/Tally.h"

// How often the bots win the career's levels: by habit, with buffs, and shot by shot.

using namespace football;
using bots::Habit;

namespace {

// Upper limits, in rising order. The last is longer than any distance on the pitch, so the search
// in ShotTrier always ends.
constexpr float Bands[] = {11.5f, 16, 20, 25, 30, 40, 50, 200};   // m from the goal, up to

struct ShotKind {
    const char* name;
    float far, height, curve;   // `far`: m from the middle towards the far post
    bool chip = false;
};
constexpr ShotKind ShotKinds[] = {
    {"middle", 0, 1.2f, 0},
    {"far post", 2.9f, 1, 0},
    {"far post, low", 3, 0.3f, 0},
    {"near top corner", -3, 1.9f, 0},
    {"the same, bend +1", -3, 1.9f, 1},
    {"far top corner, bend +1", 3, 1.9f, 1},
    {"chip under the bar", 1.5f, 2.1f, 0, true},
};

/// At each decision in front of the goal tries every kind of shot once, in a copy of the match.
struct ShotTrier : Onlooker {
    explicit ShotTrier(Tally& tally) : tally(tally) {}

    void Asked(const Match& match, const Reply&) override {
        const State& state = match.Now();
        const Vec2 ball = state.ball.position.Flat();
        // Leaves out decisions too far to the side for a shot: at x = 45 the ball may be 14 m from
        // the middle line, at x = 35 it may be 24 m.
        if (state.inHands >= 0 || !match.Settings().keys.goal_shootable || std::fabs(ball.y) > 59 - ball.x)
            return;
        // A ball 18 m from the goal is past 11.5 and 16, so it falls into band 2, up to 20 m.
        int band = 0;
        while (Distance(ball, {55, 0}) > Bands[band]) ++band;
        const auto head = std::make_unique<Match>();
        const auto copy = std::make_unique<State>(state);
        head->Start(match.Settings());
        const Play& play = head->Now().play;
        for (const ShotKind& kind : ShotKinds) {
            // Each kind starts from the same moment but with its own chance, which also differs
            // from that of the real round.
            ++copy->random;
            head->Restore(*copy);
            // The far post is on the other side from the ball: with the ball at y = 8, far = 2.9
            // aims at y = -2.9, and a negative `far` aims at the near side.
            const Vec3 aim{55, ball.y > 0 ? -kind.far : kind.far, kind.height};
            head->Answer({.kind = Reply::Shot, .aim = aim, .curve = kind.curve, .chip = kind.chip});
            while (!play.endFrame && play.cause == Cause::None && head->Step()) {
            }
            // The band's index ends the name, as in "middle2"; PrintShots must build the same
            // names.
            tally.Add(kind.name + std::to_string(band), play.won);
        }
    }

    Tally& tally;
};

void WeakenOpponents(Setup& setup) {
    // The opponents follow the own men in the list. The + 1 passes over the first of them, who
    // keeps his properties.
    for (std::size_t man = setup.playerCount[0] + 1; man < setup.players.size(); ++man)
        for (float& property : setup.players[man].properties) property -= 0.1f;
}

}   // namespace

double CareerWins(Habit habit, int rounds, void (*change)(Setup&)) {
    Tally tally;
    ForEachRound(CareerLevels(), rounds, [&](const CareerLevel& level, int seed) {
        // The change goes to a copy for this round, so it can't pile up or reach other rounds.
        CareerLevel changed = level;
        if (change) change(changed.setup);
        tally.Add("won", PlayRound(changed, seed, habit));
    });
    return tally.Of("won").Percent();
}

std::span<const Buff> Buffs() {
    static constexpr Buff buffs[] = {
        {"opponents weaker by 0.1", WeakenOpponents},
        {"stronger hero", [](Setup& setup) { setup.heroStrengthened = true; }},
        {"hero burst within 10 m",
         [](Setup& setup) {
             setup.keys.ai_skill_followup_shoot_radius = setup.keys.ai_skill_hero_tackle_radius = 10;
         }},
    };
    return buffs;
}

void PrintPlayers(int rounds) {
    std::printf("\nCareer levels won, %d rounds each\n", rounds);
    const auto print = [=](Habit habit, const std::string& target) {
        std::printf("%-8s %5.1f %%   %s\n", bots::NameOf(habit).data(), CareerWins(habit, rounds),
                    target.c_str());
    };
    print(Habit::Plain, "55-75");
    print(Habit::Sloppy, ">= 40");
    for (const auto& [habit, fewer] : ThoughtlessHabits())
        print(habit, rt::Format("{0:F0} below plain", fewer));
}

void PrintSkilful(int rounds) {
    std::printf("\nskilful  %5.1f %%   >= 75\n", CareerWins(Habit::Skilful, rounds));
}

void PrintBuffs(int rounds) {
    const double without = CareerWins(Habit::Plain, rounds);
    // Two standard deviations of the difference between two win rates. With 60 % won in 1000
    // rounds it is 2 * sqrt(2 * 60 * 40 / 1000), about 4.4 points; a smaller gain may be mere
    // chance.
    const double luck =
        2 * std::sqrt(2 * without * (100 - without) / static_cast<double>(rounds * CareerLevels().size()));
    std::printf(
        "\nWhat buffs are worth to the plain player, who wins %.1f %% without; right to %.1f points\n",
        without, luck);
    // The printed value is the gain in points over the same bot without the buff, not a win rate.
    for (const Buff& buff : Buffs())
        std::printf("%-26s %+5.1f   >= 4\n", buff.name,
                    CareerWins(Habit::Plain, rounds, buff.give) - without);
}

void PrintShots(int rounds) {
    Tally tally;
    ForEachRound(CareerLevels(), rounds, [&](const CareerLevel& level, int seed) {
        ShotTrier trier(tally);
        PlayRound(level, seed, Habit::Plain, &trier);
    });
    std::printf("\nGoals in 100 shots at the plain player's decisions\n%-24s", "up to m");
    for (const float band : Bands) std::printf("%6.0f", band);
    std::printf("\n%-24s", "shots");
    // The first kind's count stands for all, because each decision tries every kind once.
    for (std::size_t band = 0; band < std::size(Bands); ++band)
        std::printf("%6ld", tally.Of(ShotKinds[0].name + std::to_string(band)).cases);
    for (const ShotKind& kind : ShotKinds) {
        std::printf("\n%-24s", kind.name);
        for (std::size_t band = 0; band < std::size(Bands); ++band)
            std::printf("%6.0f", tally.Of(kind.name + std::to_string(band)).Percent());
    }
    std::printf("\nRows fall. At most 35 from 25 m on, 20 from 30 m, 10 from 40 m, 3 from 50 m.\n");
}
