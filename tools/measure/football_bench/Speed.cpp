/*
 * Plays sample levels with the bot from start to end and prints speed, allocations, snapshot size
 * and start time, with a fixed figure beside the measured one. Measure sums over all its levels
 * into one Run, and PrintSpeed divides those sums, once without and once with the writing of
 * frames.
 */
#include <cstdio>
#include <ctime>
#include <memory>

#include "football/link/Frame.h"
#include "tools/measure/football_bench/Allocations.h"
#include "tools/measure/football_bench/Bot.h"
#include "tools/measure/football_bench/Measures.h"

using namespace football;

namespace {

struct Run {
    long steps = 0, allocations = 0;
    double seconds = 0, start = 0;
};

Run Measure(int levels, bool withFrames) {
    const auto since = [](std::clock_t from) {   // processor time: other programs do not count
        return static_cast<double>(std::clock() - from) / CLOCKS_PER_SEC;
    };
    Run run;
    auto match = std::make_unique<Match>();
    FrameWriter frames;
    for (int level = 0; level < levels; ++level) {
        const auto begin = std::clock();
        match->Start(MakeSample(Samples()[level % OpenPlaySamples], level + 1));
        frames.Begin(match->Now(), match->Settings());
        // Making up the sample and beginning the frames count as start, not as play.
        run.start += since(begin);
        long before = Allocations();
        const auto playing = std::clock();
        while (match->Now().play.phase != Phase::Over) {
            if (match->Now().play.phase == Phase::Halted) {
                const long engines = Allocations();
                const Reply reply = BotReply(*match);
                // With 100 before and 7 during the reply the mark moves to 107, so a final count
                // of 107 leaves 0. The bot's time, though, stays in `seconds`.
                before += Allocations() - engines;   // the bot's own do not count
                match->Answer(reply);
            }
            match->Step();
            if (withFrames) frames.Write(match->Now(), match->Settings());
            ++run.steps;
        }
        run.seconds += since(playing);
        run.allocations += Allocations() - before;
    }
    return run;
}

}   // namespace

void PrintSpeed(int number) {
    // The result is dropped: what is set up once, on first use, then doesn't burden the two runs
    // that are printed.
    Measure(8, true);   // warm
    const Run steps = Measure(number, false), frames = Measure(number, true);
    std::printf("\nSpeed on one core, %d levels\n", number);
    std::printf("steps a second:             %8.0f   100000\n", steps.steps / steps.seconds);
    std::printf("... with full frames:       %8.0f   20000\n", frames.steps / frames.seconds);
    std::printf("allocations while playing:  %8ld   0\n", steps.allocations + frames.allocations);
    std::printf("size of a snapshot:         %8zu   <= 65536\n", sizeof(State));
    std::printf("start of a level, ms:       %8.2f   <= 2 (with making up the line-up)\n",
                1000 * steps.start / number);
}
