/*
 * Compares two ways to play the same pass: swiped at a mate's position, or with that mate picked
 * as the target. While PlayRound plays a career level, Picker stops at each question, chooses a
 * mate and tries both ways in a separate match. ReceiverOf tells who gets the ball, and PrintPicks
 * reads the shares back from the Tally.
 */
#include <cstdio>
#include <memory>
#include <vector>

#include "tools/measure/football_bench/Career.h"
#include "tools/measure/football_bench/Measures.h"
#include "tools/measure/football_bench/Tally.h"

using namespace football;

namespace {

constexpr const char* Ways[] = {"swiped", "picked"};

/// The first man to have that ball; -1 if it is lost.
int ReceiverOf(Match& head, const State& from, const Reply& pass) {
    // Restoring first makes each try start from the same moment, whatever the try before did to
    // `head`.
    head.Restore(from);
    head.Answer(pass);
    const Play& play = head.Now().play;
    while (play.phase != Phase::Halted && !play.endFrame && !play.lastDitchEnd && head.Step()) {
    }
    // Also -1 if the match stops stepping without a new question.
    return play.phase == Phase::Halted && !play.lastDitchEnd ? play.question.player : -1;
}

/// At each decision he passes to one of the mates in the sector, by a swipe onto him and by the boost.
struct Picker : Onlooker {
    Picker(Tally& tally, int seed) : tally(tally), dice(seed) {}

    void Asked(const Match& match, const Reply&) override {
        const State& state = match.Now();
        const bots::Sight sight = bots::SightOf(match);
        std::vector<int> mates;
        // Man 0 is never chosen. `offside` holds one bit for each man: with the value 8, mate 3 is
        // left out, since 8 >> 3 & 1 is 1.
        for (int mate = 1; mate < state.End(0); ++mate)
            if (mate != sight.question.player && sight.InSector(sight.mates[mate]) &&
                !(sight.question.offside >> mate & 1))
                mates.push_back(mate);
        if (mates.empty() || state.inHands >= 0) return;
        const int mate = mates[dice() % mates.size()];
        // The tries run in a match of their own with the same settings, so the round being watched
        // goes on undisturbed.
        const auto head = std::make_unique<Match>();
        const auto copy = std::make_unique<State>(state);
        head->Start(match.Settings());
        // Changed once, before both tries: they share the same chance, which differs from the real
        // round's, and only the target sets them apart.
        ++copy->random;
        for (const bool picked : {false, true}) {
            const Reply pass{.aim = Raise(sight.mates[mate], 0), .target = picked ? mate : -1};
            const bool reached = ReceiverOf(*head, *copy, pass) == mate;
            tally.Add(Ways[picked], reached);
            // Each try counts twice, under its way alone and with a suffix. PrintPicks builds the
            // same names, so the suffixes must match there.
            tally.Add(std::string(Ways[picked]) + (mate == sight.question.target ? " hinted" : " other"),
                      reached);
        }
    }
    bool SeesAftermath() const override { return false; }

    Tally& tally;
    bots::Dice dice;
};

}   // namespace

void PrintPicks(int rounds) {
    Tally tally;
    ForEachRound(CareerLevels(), rounds, [&](const CareerLevel& level, int seed) {
        Picker picker(tally, seed);
        PlayRound(level, seed, bots::Habit::Honest, &picker);
    });
    std::printf("\nPasses that reach the mate they are for, %%\n%-24s%8s%8s\n", "", Ways[0], Ways[1]);
    for (const auto& [title, kind] :
         {std::pair("any mate in the sector", ""), {"the hint's man", " hinted"}, {"another", " other"}}) {
        const Tally::Share swiped = tally.Of(std::string(Ways[0]) + kind),
                           picked = tally.Of(std::string(Ways[1]) + kind);
        // One count serves both columns, because every decision adds one try to each way.
        std::printf("%-24s%8.1f%8.1f   of %ld\n", title, swiped.Percent(), picked.Percent(), picked.cases);
    }
}
