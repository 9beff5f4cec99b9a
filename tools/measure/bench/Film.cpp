// Saving the goal of a won match as a video. Needs the built content.

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <thread>

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "runtime/core/LockStep.h"
#include "runtime/services/Script.h"
#include "tools/common/Timing.h"
#include "tools/robot/Player.h"

namespace {

double ResidentMegabytes() {
    long all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return static_cast<double>(resident * getpagesize()) / (1 << 20);
}

/// The replay of a goal behind the recorder's window, at 60 frames a second as in a real one.
struct GoalReplay {
    GoalReplay(robot::Session& session, robot::Player& player) : session(session), player(player) {}

    void Step() {
        const double began = Milliseconds(CLOCK_MONOTONIC), used = ThreadMilliseconds();
        session.hand.Step();
        onClock.push_back(Milliseconds(CLOCK_MONOTONIC) - began);
        ofThread.push_back(ThreadMilliseconds() - used);
        mostMegabytes = std::max(mostMegabytes, ResidentMegabytes());
        next = std::max(next + std::chrono::microseconds(16667), std::chrono::steady_clock::now());
        std::this_thread::sleep_until(next);
    }

    /// From the tap until the replay ends.
    void Save() {
        const int stops = rt::ServiceScript::Count("recorder.stop");
        player.TapOrFail("Save", 0);
        onClock.clear(), ofThread.clear();
        mostMegabytes = 0;
        while (rt::ServiceScript::Count("recorder.stop") == stops) Step();
    }

    robot::Session& session;
    robot::Player& player;
    std::vector<double> onClock, ofThread;   // ms of each frame
    double mostMegabytes = 0;
    std::chrono::steady_clock::time_point next = std::chrono::steady_clock::now();
};

const rt::Object& Recorder(const char* part) {
    return *Common::ViewManager::Instance()
                .GetWindow(Common::WindowID::Win_MatchRecorder)
                ->Owner()
                .Find(part);
}

/// Each replay is shown twice, without the recorder and with it. Targets: 3 ms more on the clock; 60 MB,
/// which are given back; the preview within 1 s of the replay's end.
void GoalVideo(benchmark::State& run) {
    robot::Session session({.scene = 11, .drawsEvery = 600});
    robot::Player player(session);
    player.ReachOfferOfVideo();
    session.drawsAll = true;
    rt::LockStep::SetOn(false);   // or the main thread would wait for the encoder
    GoalReplay replay(session, player);
    std::vector<double> plain, filmed, plainThread, filmedThread;
    double added = 0, ready = 0, left = 0;
    for (auto _ : run) {
        rt::ServiceScript::Change("recorder.start: started\nrecorder.stop: failed");
        replay.Save();
        for (int frame = 0; frame < 60; ++frame) replay.Step();
        plain.insert(plain.end(), replay.onClock.begin(), replay.onClock.end());
        plainThread.insert(plainThread.end(), replay.ofThread.begin(), replay.ofThread.end());
        malloc_trim(0);
        const double before = ResidentMegabytes();

        rt::ServiceScript::Change("recorder.start: local\nrecorder.stop: local");
        replay.Save();
        filmed.insert(filmed.end(), replay.onClock.begin(), replay.onClock.end());
        filmedThread.insert(filmedThread.end(), replay.ofThread.begin(), replay.ofThread.end());
        const double ended = Milliseconds(CLOCK_MONOTONIC);
        while (!Recorder("Preview/Play").IsActive()) replay.Step();
        ready = std::max(ready, Milliseconds(CLOCK_MONOTONIC) - ended);
        added = std::max(added, replay.mostMegabytes - before);
        player.TapOrFail("Close", 0);
        for (int frame = 0; frame < 60; ++frame) replay.Step();
        malloc_trim(0);
        left = ResidentMegabytes() - before;
    }
    run.counters["frame_ms"] = Quantile(plain, 0.5);
    run.counters["added_ms"] = Quantile(filmed, 0.5) - Quantile(plain, 0.5);
    run.counters["added_ms_95"] = Quantile(filmed, 0.95) - Quantile(plain, 0.95);
    run.counters["added_thread_ms"] = Quantile(filmedThread, 0.5) - Quantile(plainThread, 0.5);
    run.counters["added_MB"] = added;
    run.counters["left_MB"] = left;
    run.counters["ready_ms"] = ready;
    run.counters["replay_s"] =
        static_cast<double>(filmed.size()) / 60 / static_cast<double>(run.iterations());
}
BENCHMARK(GoalVideo)->Unit(benchmark::kMillisecond)->Iterations(2);

}   // namespace
