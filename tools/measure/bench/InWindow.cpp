// The game as a process of its own, in a real window. Needs the built content and a display.

#include "tools/measure/bench/InWindow.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>

#include "game/app/Program.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/TemporaryFolder.h"
#include "runtime/core/Format.h"
#include "runtime/scene/Object.h"
#include "tools/common/Timing.h"
#include "tools/robot/Player.h"

int RunAsGame(const char* folder) {
    constexpr double settling = 2000, resting = 3000, longestStart = 30000;   // ms
    const double began = Milliseconds(CLOCK_MONOTONIC);
    double arrived = 0, settled = 0, usedToStart = 0, usedToSettle = 0;
    rt::Folders::UseRoot(folder);
    RunProgram({.frames = 1, .width = 547, .height = 972, .hasScreen = true}, [&] {
        const double now = Milliseconds(CLOCK_MONOTONIC), used = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
        if (arrived == 0 && !rt::Object::FindInScenes("StartPage")) return now > began + longestStart;
        if (arrived == 0) arrived = now, usedToStart = used;
        if (now < arrived + settling) settled = now, usedToSettle = used;
        if (now < settled + resting) return false;
        std::printf("%f %f %f\n", arrived, usedToStart, 100 * (used - usedToSettle) / (now - settled));
        return true;
    });
    return 0;
}

namespace {

/// From the start of the process until the start page is shown, with a career of four matches; then the page
/// is left alone. Targets: 500 ms; below 15 % of a core.
void ProcessToStartPage(benchmark::State& run) {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return run.SkipWithError("no display");
    const rt::TemporaryFolder folder;
    {
        robot::Session session({.save = folder.path});
        robot::Player(session).PlayCareer(4);
    }
    const std::string command = rt::Format("exec /proc/{0}/exe {1} '{2}'", getpid(), asGameWord, folder.path);
    std::vector<double> onClock, used, atRest;
    for (auto _ : run) {
        const double began = Milliseconds(CLOCK_MONOTONIC);
        std::FILE* game = popen(command.c_str(), "r");
        double arrived = 0;
        const bool hasTold = game && std::fscanf(game, "%lf %lf %lf", &arrived, &used.emplace_back(),
                                                 &atRest.emplace_back()) == 3;
        if (!game || pclose(game) != 0 || !hasTold) {
            run.SkipWithError("the game did not reach its start page");
            break;
        }
        run.SetIterationTime(onClock.emplace_back(arrived - began) / 1000);
    }
    run.counters["ms"] = Quantile(onClock, 0.5);
    run.counters["all_threads_ms"] = Quantile(used, 0.5);
    run.counters["percent_at_rest"] = Quantile(atRest, 0.5);
}
BENCHMARK(ProcessToStartPage)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(3);

}   // namespace
