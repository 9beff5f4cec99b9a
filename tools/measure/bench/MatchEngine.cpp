/*
 * Times the football engine without scenes or a graphics driver: steps of play, saving and
 * restoring a state, and starting a level. The two step benchmarks share one loop that calls back
 * after each step, so their difference is the cost of writing a frame.
 */
#include <benchmark/benchmark.h>

#include "football/Match.h"
#include "football/link/Frame.h"
#include "tools/common/ShippedMotions.h"
#include "tools/measure/football_bench/Bot.h"

namespace {

using namespace football;

/// Open play, eleven against eleven, one level after the other; the bot answers.
template <typename Each>
void PlayOn(benchmark::State& run, Each each) {
    UseShippedMotions();
    Match match;
    int seed = 0;
    for (auto _ : run) {
        const Phase phase = match.Now().play.phase;
        if (phase == Phase::Idle || phase == Phase::Over || match.Now().frame > 5000) {
            run.PauseTiming();
            // The samples come round again, but the seed keeps rising, so a repeated sample gets a
            // new seed.
            match.Start(MakeSample(Samples()[seed % OpenPlaySamples], seed));
            ++seed;
            run.ResumeTiming();
        }
        if (match.Now().play.phase == Phase::Halted) match.Answer(BotReply(match));
        match.Step();
        each(match);
    }
    run.SetItemsProcessed(run.iterations());
}

void MatchStep(benchmark::State& run) {
    PlayOn(run, [](const Match&) {});
}
BENCHMARK(MatchStep);

void MatchStepWithFrame(benchmark::State& run) {
    FrameWriter writer;
    const Setup* laidOut = nullptr;
    PlayOn(run, [&](const Match& match) {
        // Another level brings other settings, so the writer begins anew at frame 1; the null test
        // covers a first call at a later frame.
        if (match.Now().frame == 1 || !laidOut)
            writer.Begin(match.Now(), match.Settings()), laidOut = &match.Settings();
        benchmark::DoNotOptimize(writer.Write(match.Now(), match.Settings()).data());
    });
}
BENCHMARK(MatchStepWithFrame);

void Snapshot(benchmark::State& run) {
    UseShippedMotions();
    Match match;
    match.Start(MakeSample(Samples()[0], 1));
    for (int frame = 0; frame < 50; ++frame) match.Step();
    State saved;
    // Restoring what was just saved leaves the match unchanged, so each round copies the same
    // state.
    for (auto _ : run) {
        match.Save(saved);
        match.Restore(saved);
    }
    run.counters["bytes"] = sizeof(State);
}
BENCHMARK(Snapshot);

void StartLevel(benchmark::State& run) {
    UseShippedMotions();
    Match match;
    const Setup setup = MakeSample(Samples()[0], 1);
    for (auto _ : run) match.Start(setup);
}
BENCHMARK(StartLevel);

}   // namespace
