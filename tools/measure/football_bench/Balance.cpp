/*
 * Shows how the bot's win rate in open play shifts when the strength of the teams or a single rule
 * changes. PrintBalance describes each variant as a function from a sample and a seed to a Setup,
 * and WinRate plays it over the same samples and seeds every time, so differences between the
 * lines come from the variant.
 */
#include <cstdio>
#include <functional>
#include <thread>

#include "football/link/Samples.h"
#include "tools/measure/football_bench/Levels.h"
#include "tools/measure/football_bench/Measures.h"

using namespace football;

namespace {

// `make` is called from two threads at once and must not change shared state.
double WinRate(int seeds, const std::function<Setup(const Sample&, int)>& make) {
    int won[2] = {};
    const auto play = [&](int half) {
        for (int sample = 0; sample < OpenPlaySamples; ++sample)
            for (int seed = 1 + half; seed <= seeds; seed += 2)
                won[half] += PlayLevel(make(Samples()[sample], seed)).won;
    };
    std::thread other(play, 1);
    // The calling thread plays the odd seeds and the other one the even: with 5 seeds, 1, 3, 5 and
    // 2, 4. Each adds to its own element of `won`, read only after the join.
    play(0);
    other.join();
    return 100.0 * (won[0] + won[1]) / (seeds * OpenPlaySamples);
}

}   // namespace

void PrintBalance(int number) {
    std::printf("\nBalance: open-play levels won by the bot\n");
    for (float opponents : {0.4f, 0.5f, 0.6f, 0.7f, 0.8f})
        std::printf("opponents at %.1f: %5.1f %%   each step costs 5-11\n", opponents,
                    WinRate(number, [&](const Sample& sample, int seed) {
                        return MakeSample(sample, seed, 0.6f, opponents);
                    }));
    for (float both : {0.3f, 0.9f})
        std::printf("both teams at %.1f: %5.1f %%\n", both,
                    WinRate(number, [&](const Sample& sample, int seed) {
                        return MakeSample(sample, seed, both, both);
                    }));
    const struct {
        const char* what;
        // A plain pointer is enough, as the lambdas below capture nothing.
        void (*change)(Setup&);
    } changes[] = {
        {"last-ditch 4.5 s", [](Setup& setup) { setup.lastDitchFrames = 450; }},
        {"no last-ditch", [](Setup& setup) { setup.keys.enable_last_ditch = false; }},
        {"one more marker", [](Setup& setup) { setup.keys.oppoManmarkingPlayerNum = 4; }},
        {"a second hunter", [](Setup& setup) { setup.keys.oppoHuntingPlayerNum = 2; }},
        {"opponents react 0.1 s later", [](Setup& setup) { setup.keys.ai_extra_reaction_time_ms = 100; }},
    };
    for (const auto& change : changes)
        std::printf("%s: %.1f %%\n", change.what, WinRate(number, [&](const Sample& sample, int seed) {
                        // Every change starts from a fresh setup, so they are measured one at a
                        // time and never add up.
                        Setup setup = MakeSample(sample, seed);
                        change.change(setup);
                        return setup;
                    }));
}
