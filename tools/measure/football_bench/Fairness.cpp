/*
 * Plays the career levels with two habits of passing and prints how often they win, which passes
 * are kept and where shots go in. An onlooker sits in each round: one follows the passes as they
 * are played, the other tries shots in a copy and leaves the round alone. Both write to one tally
 * under names put together from a text and a number. The printing builds the same names again, so
 * a change to a name has to be made on both sides.
 */
#include <cstdio>
#include <memory>
#include <set>
#include <utility>

#include "football/play/Sense.h"
#include "runtime/core/Format.h"
#include "tools/measure/football_bench/Career.h"
#include "tools/measure/football_bench/Measures.h"
#include "tools/measure/football_bench/Tally.h"

// Whether the match is fair to somebody who aims by what he sees: a good pass must be worth more than any
// pass, a shot must go about where it was aimed, and no spot of the goal may be open to every shot.

using namespace football;
using bots::Habit;

namespace {

// Ascending, as the search takes the first bound that isn't exceeded: 12 m falls into band 2, up
// to 16.
constexpr float ShotBands[] = {8, 11.5f, 16, 21, 25};   // m from the goal, up to

/// Where the shots go. Across the goal, and how high.
struct Spot {
    const char* name;
    // The result's x is the place across the goal and its y the height.
    Vec2 (*place)(const State& state, bots::Dice& dice);
};

float FarSide(const State& state) {
    return state.ball.position.y > 0 ? -1.0f : 1.0f;
}

/// Across, on the goal line, behind the keeper as the shooter sees him.
float BehindKeeper(const State& state) {
    const Vec2 ball = state.ball.position.Flat(), keeper = state.players[state.First(1)].position.Flat();
    // Extends the line from ball to keeper as far as the goal line at x = 55. With the ball at
    // (35, 4) and the keeper at (53, 1) that is 4 - 3 * 20 / 18, about 0.67. The lower bound of 1
    // m keeps the division sound when the keeper is level with the ball or behind it.
    const float across = ball.y + (keeper.y - ball.y) * (55 - ball.x) / std::max(keeper.x - ball.x, 1.0f);
    return std::clamp(across, -3.3f, 3.3f);
}

constexpr Spot Spots[] = {
    {"over the keeper's head, 2 m",
     [](const State& s, bots::Dice&) {
         return Vec2{BehindKeeper(s), 2};
     }},
    {"at his chest",
     [](const State& s, bots::Dice&) {
         return Vec2{BehindKeeper(s), 1.2f};
     }},
    {"far corner",
     [](const State& s, bots::Dice&) {
         return Vec2{3 * FarSide(s), 1};
     }},
    {"far corner, low",
     [](const State& s, bots::Dice&) {
         return Vec2{3 * FarSide(s), 0.3f};
     }},
    {"far corner, high",
     [](const State& s, bots::Dice&) {
         return Vec2{3 * FarSide(s), 2};
     }},
    {"near corner",
     [](const State& s, bots::Dice&) {
         return Vec2{-3 * FarSide(s), 1};
     }},
    {"anywhere in the frame",
     [](const State&, bots::Dice& dice) {
         const auto share = [&] { return static_cast<float>(dice() % 1000) / 1000; };
         return Vec2{6.6f * share() - 3.3f, 0.2f + 1.9f * share()};
     }},
};

enum class End { Goal, Frame, Wide, Stopped };

/// What comes of a shot that nobody but the keeper touches.
End Shoot(Match& head, const State& from, Vec2 spot) {
    // Every shot begins from the given state, so one match serves for all spots.
    head.Restore(from);
    head.Answer({.kind = Reply::Shot, .aim = {55, spot.x, spot.y}});
    const Play& play = head.Now().play;
    bool frame = false;
    while (!play.endFrame && play.cause == Cause::None && head.Step())
        for (const Report& report : head.Events()) {
            const bool touched = play.lastToucher >= 0 && head.Now().TeamOf(play.lastToucher) == 1;
            // Woodwork counts only before an opponent has touched the ball; after his touch it's a
            // stopped shot, unless it goes in.
            frame |= report.op == Op::Woodwork && !touched;
            if (report.op == Op::ShotOut && !touched && !frame) return End::Wide;
        }
    // The goal comes first: in off the post is a goal. Off the post and out is Frame, since the
    // loop returns Wide only while the frame is untouched.
    return play.won ? End::Goal : frame ? End::Frame : End::Stopped;
}

// The last bound is there to catch everything, so that the search for a room ends.
constexpr float Rooms[] = {1.5f, 2.5f, 4, 6, 99};   // m between the receiver and the nearest opponent, up to

/// Whether a pass is kept, by the room that its receiver had when it was aimed, and who touches it first.
struct PassWatcher : Onlooker {
    PassWatcher(Tally& tally, Habit habit) : tally(tally), name(bots::NameOf(habit)) {}

    void Asked(const Match& match, const Reply& reply) override {
        // Being asked again means that the pass before was kept. Without a pass under way this
        // does nothing.
        Count(true);
        const State& state = match.Now();
        if (reply.kind == Reply::Shot) return;
        receiver = -1;
        passer = state.play.question.player;
        const auto away = [&](int man) {
            return Distance(state.players[man].position.Flat(), reply.aim.Flat());
        };
        // Takes the mate nearest to the aim. Man 0 of the own team is never considered.
        for (int mate = 1; mate < state.End(0); ++mate)
            if (mate != passer && (receiver < 0 || away(mate) < away(receiver))) receiver = mate;
        // With nobody within 1.5 m of the aim it's a pass into space, which is left out of these
        // counts.
        if (receiver >= 0 && away(receiver) > 1.5f) receiver = -1;
        if (receiver < 0) return;
        const float gap = PassSense(state, match.Settings(), 0).Gap(state.players[receiver].position.Flat());
        // A gap of 3 m gives room 2, the one up to 4 m.
        room = 0;
        while (gap > Rooms[room]) ++room;
    }
    void Stepped(const Match& match) override {
        const Play& play = match.Now().play;
        // The first touch by anybody but the passer settles it. Both shares get a case each time,
        // so an opponent's touch is a miss in both, and they needn't add up to 100.
        if (receiver >= 0 && play.lastToucher >= 0 && play.lastToucher != passer) {
            tally.Add(name + " to him", play.lastToucher == receiver);
            tally.Add(name + " to another",
                      play.lastToucher != receiver && play.lastToucher < match.Now().End(0));
            receiver = -1;
        }
        // No further question may come after the end, so the pass under way is judged by whether
        // the round was won.
        if (play.lastDitchEnd || play.endFrame) Count(play.won);
    }
    bool SeesAftermath() const override { return false; }

    void Count(bool kept) {
        // Taking the room out as it is counted makes sure that a pass counts once, however often
        // this is called.
        if (room >= 0) tally.Add(name + " room" + std::to_string(std::exchange(room, -1)), kept);
    }

    Tally& tally;
    std::string name;
    int room = -1;   // of the pass under way
    int passer = -1, receiver = -1;
};

/// At each decision before the goal he shoots at every spot once, in a copy of the match.
struct Shooter : Onlooker {
    Shooter(Tally& tally, int seed) : tally(tally), dice(seed) {}

    void Asked(const Match& match, const Reply&) override {
        const State& state = match.Now();
        const Vec2 ball = state.ball.position.Flat();
        const float far = Distance(ball, {55, 0});
        // Leaves out balls in hands, goals that can't be shot at, and angles too sharp: at x = 45
        // the ball may be up to 14 m off the middle. The limit on distance also keeps the search
        // for the band below within its array.
        if (state.inHands >= 0 || !match.Settings().keys.goal_shootable || std::fabs(ball.y) > 59 - ball.x ||
            far > std::end(ShotBands)[-1] || !bots::SightOf(match).InSector({55, 0}))
            return;
        int band = 0;
        while (far > ShotBands[band]) ++band;
        const auto head = std::make_unique<Match>();
        const auto copy = std::make_unique<State>(state);
        head->Start(match.Settings());
        for (const Spot& spot : Spots) {
            // A different random state for each spot, with the men and the ball where they were.
            // The round's own state stays as it is.
            ++copy->random;
            const End end = Shoot(*head, *copy, spot.place(state, dice));
            const std::string name = spot.name + std::to_string(band);
            tally.Add(name, end == End::Goal);
            // A stopped shot is a miss in both shares, so what is missing to 100 between them was
            // stopped.
            tally.Add("off " + name, end == End::Frame || end == End::Wide);
        }
    }
    bool SeesAftermath() const override { return false; }

    Tally& tally;
    bots::Dice dice;
};

void PrintBands(const Tally& tally, const char* title, const std::string& kind) {
    std::printf("\n%-30s", title);
    for (const float band : ShotBands) std::printf("%7.1f", band);
    for (const Spot& spot : Spots) {
        std::printf("\n%-30s", spot.name);
        long cases = 0, hits = 0;
        for (std::size_t band = 0; band < std::size(ShotBands); ++band) {
            const Tally::Share share = tally.Of(kind + spot.name + std::to_string(band));
            cases += share.cases, hits += share.hits;
            std::printf("%7.0f", share.Percent());
        }
        // Pools the shots instead of averaging the bands: 10 of 20 and 10 of 80 make 20 %, not 31.
        std::printf("   all %4.1f of %ld", 100.0 * hits / std::max(cases, 1L), cases);
    }
    std::printf("\n");
}

}   // namespace

void PrintFairness(int rounds) {
    Tally tally;
    std::set<int> seasons{0};   // all
    for (const CareerLevel& level : CareerLevels()) seasons.insert(level.season);
    for (const Habit habit : {Habit::Honest, Habit::Careless})
        ForEachRound(CareerLevels(), rounds, [&](const CareerLevel& level, int seed) {
            Shooter shooter(tally, seed);
            PassWatcher watcher(tally, habit);
            // Rounds with a shooter have no pass watcher, so their passes are missing from the
            // tables below, while their result still counts for the levels won.
            const bool shoots = habit == Habit::Honest && seed % 100 <= 2;   // shots need fewer rounds
            const bool won =
                PlayRound(level, seed, habit, shoots ? static_cast<Onlooker*>(&shooter) : &watcher);
            // Counted twice, for its own season and for 0, which stands for all of them.
            for (const int season : {level.season, 0})
                tally.Add(rt::Format("{0} {1}", std::string(bots::NameOf(habit)), season), won);
        });
    std::printf(
        "\nLevels won by whoever passes to the man of the hint, or to any mate in the sector, %%\n"
        "season   hint    any   more\n");
    for (const int season : seasons) {
        // These words must be what NameOf gives for the two habits, or the shares come out empty.
        const Tally::Share hint = tally.Of(rt::Format("honest {0}", season)),
                           any = tally.Of(rt::Format("careless {0}", season));
        // The difference is in percentage points. The bound is only printed beside it, not
        // checked.
        std::printf("%6s %6.1f %6.1f %6.1f   >= 8   of %ld\n",
                    season ? std::to_string(season).c_str() : "all", hint.Percent(), any.Percent(),
                    hint.Percent() - any.Percent(), hint.cases);
    }
    std::printf("\nPasses kept, %%, by the room that the receiver had, up to m\n");
    for (const Habit habit : {Habit::Honest, Habit::Careless}) {
        std::printf("%-9s", bots::NameOf(habit).data());
        for (std::size_t room = 0; room < std::size(Rooms); ++room) {
            const Tally::Share share =
                tally.Of(rt::Format("{0} room{1}", std::string(bots::NameOf(habit)), int(room)));
            std::printf("  %4.1f: %3.0f of %5ld", Rooms[room], share.Percent(), share.cases);
        }
        std::printf("\n");
    }
    std::printf("\nPasses onto a mate that he touches first, and those that another mate gets, %%\n");
    for (const Habit habit : {Habit::Honest, Habit::Careless}) {
        const std::string name(bots::NameOf(habit));
        const Tally::Share him = tally.Of(name + " to him"), other = tally.Of(name + " to another");
        // One number of cases does for both shares, as they are always added to together.
        std::printf("%-9s  %4.1f  %4.1f of %ld\n", name.c_str(), him.Percent(), other.Percent(), him.cases);
    }
    PrintBands(tally, "Goals in 100 shots, up to m", "");
    PrintBands(tally, "Wide or on the frame", "off ");
}
