/*
 * Stages small duels between a few men, repeats each with seeds from 1 up, and prints how often a
 * tackler wins and how fast a hunter closes in. A trial sets its men up, starts a match of its own
 * and steps it until the duel is decided or time runs out. The order in which men are added
 * matters, as the trials look them up by that number.
 */
#include <algorithm>
#include <cstdio>
#include <vector>

#include "football/Match.h"
#include "football/link/Samples.h"
#include "tools/measure/football_bench/Measures.h"

using namespace football;

namespace {

/// One against one in the middle of nowhere: the man on the ball decides for himself. 1 won, 0 lost, -1
/// neither.
int Tackle(float tackler, float owner, uint32_t seed) {
    Practice practice(seed, false);
    practice.Add(0, {0, 0}, owner);
    practice.Add(1, {54, 0}, 0.6f, 0);
    practice.Add(1, {5, 0.5f}, tackler);
    practice.setup.ballPosition = {0.35f, 0, 0.11f};
    practice.setup.controlled = 21;   // nobody is asked here
    Match match;
    match.Start(practice.Done());
    const State& state = match.Now();
    for (int step = 0; step < 1500; ++step) {
        match.Step();
        // The tackler was added third, so he is man 2. His first contact decides: a ball that is
        // loose afterwards counts as lost.
        for (int i = 0; i < state.eventCount; ++i)
            if (state.events[i].kind == Event::Contact && state.events[i].player == 2)
                return state.play.owner == 2 ? 1 : 0;
    }
    return -1;
}

/// Frames until the hunter is within 2 m of a man 10 m away.
int HuntTime(bool dribbles, uint32_t seed) {
    Practice practice(seed, false);
    practice.Add(0, {0, 0}, 0.6f);
    practice.Add(1, {54, 0}, 0.6f, 0);
    // The root of 8.5² + 5² is about 9.9 m.
    practice.Add(1, {8.5f, 5}, 0.6f);
    practice.setup.ballPosition = {0.35f, 0, 0.11f};
    practice.setup.controlled = 21;
    if (!dribbles) practice.setup.start = Setup::Start::TestShot;
    Match match;
    match.Start(practice.Done());
    const State& state = match.Now();
    while (state.frame < 600) {
        match.Step();
        if (Distance(state.players[2].position.Flat(), state.players[0].position.Flat()) < 2) break;
    }
    // A hunt that never succeeds returns about 600 and so sorts among the slowest.
    return state.frame;
}

}   // namespace

int TacklesWon(float tackler, float owner, int number) {
    int won = 0, tackles = 0;
    for (int seed = 1; seed <= number; ++seed) {
        const int result = Tackle(tackler, owner, seed);
        if (result >= 0) ++tackles, won += result;
    }
    // Duels without a contact are left out. Whole percent, rounded down: 7 of 16 gives 43.
    return 100 * won / std::max(tackles, 1);
}

void PrintDuels(int number) {
    std::printf("\nDuels\n");
    const struct {
        const char* what;
        float tackler, owner;
        const char* target;
    } duels[] = {
        {"equal", 0.6f, 0.6f, "35-55"},
        {"tackler 0.3 better", 0.9f, 0.6f, "+10 to +25"},
        {"tackler 0.3 worse", 0.3f, 0.6f, ""},
    };
    for (const auto& duel : duels)
        std::printf("%-24s %3d %% of the tackles won   %s\n", duel.what,
                    TacklesWon(duel.tackler, duel.owner, number), duel.target);
    std::vector<int> times;
    for (int seed = 1; seed <= number; ++seed) times.push_back(HuntTime(true, seed));
    std::sort(times.begin(), times.end());
    // Of 50 sorted times this takes index 40. It needs at least one hunt.
    std::printf("hunter within 2 m of a dribbler 10 m away: 80 %% within %.2f s   3\n",
                times[times.size() * 8 / 10] * 0.01);
}
