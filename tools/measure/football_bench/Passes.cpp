/*
 * Measures passes in a practice that is built anew for each seed. Pass sets up one kick along the
 * x axis, answers the question at the kick and steps the match until the next question, the end of
 * the play or the step limit. Arrivals turns many such outcomes into a percentage, and PrintPasses
 * sets percentages and aiming errors beside their targets.
 */
#include <cmath>
#include <cstdio>

#include "football/Match.h"
#include "football/link/Samples.h"
#include "tools/measure/football_bench/Measures.h"

using namespace football;

namespace {

struct Trial {
    float distance = 20;
    float level = 0.6f;
    float opponent = -1;   // m beside the middle of the way; < 0: none
    bool lofted = false;
    bool toMan = true;
};

struct Outcome {
    bool arrived = false;
    Vec2 miss;   // where the ball passes the aim, along and across
};

/// He has been moving while the ball was placed: at the kick he stands where the trial wants him.
void PutOpponent(Match& match, Vec2 place) {
    // Now() gives a state that can't be written, so a copy is changed and restored. The opponent
    // is found as the last player, so Pass must add him after everyone else. His intent moves with
    // him, or it would still name the old place.
    State state = match.Now();
    Player& player = state.players[state.Count() - 1];
    player.position = player.intent.point = Raise(place, 0);
    player.velocity = {};
    match.Restore(state);
}

Outcome Pass(const Trial& trial, uint32_t seed) {
    // The ball starts here: a pass of 20 m aims at x = 10, and its middle, where the opponent
    // stands, is x = 0.
    const float x = -10;
    Practice practice(seed);
    const int passer = practice.Add(0, {x - 0.35f, 0}, trial.level);
    const Vec2 aim{x + trial.distance, 0};
    // Without a man to pass to, the mate waits far behind the ball, and the aim is an empty spot.
    const int receiver = practice.Add(0, trial.toMan ? aim : Vec2{-45, 25}, 0.6f);
    practice.Add(1, {54, 0}, 0.6f, 0);
    practice.Add(1, {50, 30}, 0.6f);
    if (trial.opponent >= 0) practice.Add(1, {x + trial.distance / 2, trial.opponent}, 0.6f);
    practice.setup.ballPosition = {x, 0, 0.11f};
    practice.setup.start = Setup::Start::FreeKickNoWall;
    Match match;
    match.Start(practice.Done());
    const State& state = match.Now();
    Outcome outcome;
    bool kicked = false;
    for (int step = 0; step < 800; ++step) {
        // The first halt is the question for the kick. A halt after the kick means that somebody
        // is asked again, and the pass has arrived if that isn't the passer himself.
        if (state.play.phase == Phase::Halted) {
            if (kicked) {
                outcome.arrived = state.play.question.player != passer;
                return outcome;
            }
            Reply reply;
            // Only a free mate is named as the target. With an opponent in the way, the pass goes
            // to the bare aim.
            reply.target = trial.toMan && trial.opponent < 0 ? receiver : -1;
            reply.aim = Raise(aim, 0);
            reply.toCamera = {-0.7f, 0, 0.7f};
            if (trial.opponent >= 0) reply.kind = Reply::PassBack;   // along the ground
            match.Answer(reply);
        }
        match.Step();
        // The first open flight marks the kick. The miss is read from the flight's own aim at that
        // moment, so nothing that happens later changes it. Only now is the opponent put in place.
        if (!kicked && state.play.flight.open) {
            kicked = true;
            outcome.miss = state.play.flight.aim.Flat() - aim;
            if (trial.opponent >= 0) PutOpponent(match, {x + trial.distance / 2, trial.opponent});
        }
        // Checked right after the step, so a play that has ended counts as not arrived before any
        // later halt is looked at.
        if (kicked && (state.play.cause != Cause::None || state.play.endFrame)) return outcome;
    }
    return outcome;
}

int Arrivals(const Trial& trial, int number) {
    int arrived = 0;
    for (int seed = 1; seed <= number; ++seed) arrived += Pass(trial, seed).arrived;
    // Whole percent, rounded down: 2 of 3 gives 66. `number` must be above 0.
    return 100 * arrived / number;
}

void PrintArrivals(const char* what, const Trial& trial, int number, const char* target) {
    std::printf("%-52s %3d %%   %s\n", what, Arrivals(trial, number), target);
}

}   // namespace

int PassesThatArrive(float opponentAside, int number) {
    return Arrivals({20, 0.6f, opponentAside}, number);
}

void PrintPasses(int number) {
    std::printf("\nPasses\n");
    for (float level : {0.0f, 0.6f, 1.0f})
        for (float distance : {10.0f, 20.0f, 30.0f}) {
            // Sum of squares, printed as a root mean square: misses of 0.3 and -0.4 m give 0.35 m.
            // The pass runs along x, so y is the error across.
            double across = 0;
            for (int seed = 1; seed <= number; ++seed) {
                const Vec2 miss = Pass({distance, level, -1, false, false}, seed).miss;
                across += miss.y * miss.y;
            }
            // The target for the distance, scaled by the property: at 20 m it is 1.2 for property
            // 0, 0.6 for 0.6 and 0.24 for 1.
            const float wanted = (distance == 10   ? 0.25f
                                  : distance == 20 ? 0.6f
                                                   : 1.1f) *
                                 (level == 0   ? 2
                                  : level == 1 ? 0.4f
                                               : 1);
            std::printf("error at %2.0f m, property %.1f: %.2f m   %.2f\n", distance, level,
                        std::sqrt(across / number), wanted);
        }
    PrintArrivals("free mate, 10 m", {10}, number, ">= 95");
    PrintArrivals("free mate, 18 m", {18}, number, ">= 95");
    PrintArrivals("free mate, 25 m", {25}, number, ">= 95");
    PrintArrivals("free mate, 40 m, lofted", {40}, number, ">= 90");
    PrintArrivals("20 m, an opponent 0.5 m beside the middle", {20, 0.6f, 0.5f}, number, "<= 35");
    PrintArrivals("20 m, an opponent 1.6 m beside the middle", {20, 0.6f, 1.6f}, number, ">= 95");
    PrintArrivals("20 m, an opponent 3 m beside the middle", {20, 0.6f, 3}, number, ">= 95");
}
