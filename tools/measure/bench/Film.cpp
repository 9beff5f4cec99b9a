// A goal's replay, and saving it as a video. Needs the built content.

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <fstream>
#include <thread>

#include "game/foundation/windows/ViewManager.h"
#include "game/match/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/replay/ReplayManager.h"
#include "game/match/scene/Match.h"
#include "game/match/show/MatchEnding.h"
#include "runtime/assets/Files.h"
#include "runtime/core/LockStep.h"
#include "runtime/services/Script.h"
#include "runtime/video/Film.h"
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
        const double began = Milliseconds(CLOCK_MONOTONIC);
        session.hand.Step();
        onClock.push_back(Milliseconds(CLOCK_MONOTONIC) - began);
        mostMegabytes = std::max(mostMegabytes, ResidentMegabytes());
        next = std::max(next + std::chrono::microseconds(16667), std::chrono::steady_clock::now());
        std::this_thread::sleep_until(next);
    }

    /// From the tap until the replay ends.
    void Save() {
        const int stops = rt::ServiceScript::Count("recorder.stop");
        player.TapOrFail("Save", 0);
        onClock.clear();
        mostMegabytes = 0;
        while (rt::ServiceScript::Count("recorder.stop") == stops) Step();
    }

    robot::Session& session;
    robot::Player& player;
    std::vector<double> onClock;   // ms of each frame
    double mostMegabytes = 0;
    std::chrono::steady_clock::time_point next = std::chrono::steady_clock::now();
};

const rt::Object& Recorder(const char* part) {
    return *Common::ViewManager::Instance()
                .GetWindow(Common::WindowID::Win_MatchRecorder)
                ->Owner()
                .Find(part);
}

double PicturesASecond(const std::string& path) {
    const auto film = rt::Films::Read(path);
    int pictures = 0;
    while (!film->Next().image.pixels.empty()) ++pictures;
    return pictures / film->Length();
}

/// Every second frame is filmed: what those take longer than their neighbours, however busy the machine is.
double CostOfAPicture(const std::vector<double>& frames) {
    std::vector<double> steps;
    for (size_t frame = 1; frame + 1 < frames.size(); frame += 2)
        steps.push_back(frames[frame] - (frames[frame - 1] + frames[frame + 1]) / 2);
    return std::abs(Quantile(steps, 0.5));
}

/// The replay is shown without the recorder, with it, and without it again. Targets: 3 ms more on the clock;
/// 60 MB, which are given back; the preview within 1 s of the replay's end.
void GoalVideo(benchmark::State& run) {
    robot::Session session({.scene = 11, .drawsEvery = 600});
    robot::Player player(session);
    player.ReachOfferOfVideo();
    session.drawsAll = true;
    rt::LockStep::SetOn(false);   // or the main thread would wait for the encoder
    GoalReplay replay(session, player);
    std::vector<double> plain;
    const auto showPlain = [&] {
        rt::ServiceScript::Change("recorder.start: started\nrecorder.stop: failed");
        replay.Save();
        plain.insert(plain.end(), replay.onClock.begin(), replay.onClock.end());
        for (int frame = 0; frame < 60; ++frame) replay.Step();
    };
    for (auto _ : run) {
        showPlain();
        malloc_trim(0);
        const double before = ResidentMegabytes();
        rt::ServiceScript::Change("recorder.start: local\nrecorder.stop: local");
        replay.Save();
        const std::vector<double> filmed = replay.onClock;
        const double ended = Milliseconds(CLOCK_MONOTONIC);
        while (!Recorder("Preview/Play").IsActive()) replay.Step();
        run.counters["ready_ms"] = Milliseconds(CLOCK_MONOTONIC) - ended;
        run.counters["added_MB"] = replay.mostMegabytes - before;
        run.counters["pictures_a_second"] = PicturesASecond(rt::Files::List(rt::Folders::Videos()).back());
        player.TapOrFail("Close", 0);
        for (int frame = 0; frame < 60; ++frame) replay.Step();
        malloc_trim(0);
        run.counters["left_MB"] = ResidentMegabytes() - before;
        showPlain();
        run.counters["frame_ms"] = Quantile(plain, 0.5);
        run.counters["added_ms"] = Quantile(filmed, 0.5) - Quantile(plain, 0.5);
        run.counters["picture_ms"] = CostOfAPicture(filmed);
        run.counters["added_ms_95"] = Quantile(filmed, 0.95) - Quantile(plain, 0.95);
    }
}
BENCHMARK(GoalVideo)->Unit(benchmark::kMillisecond)->Iterations(1);

/// What replays take of the main thread. Target: each frame below 16 ms, also the first one of another goal.
void ReplayFrames(benchmark::State& run) {
    robot::Session session({.scene = 12, .drawsEvery = 600});
    robot::Player player(session);
    player.ReachOfferOfVideo();
    session.drawsAll = true;
    PZ::Match& match = *PZ::Match::GetMatch();
    match.gameView->ending->GoToReplay();
    session.hand.Wait(0.5f);
    const auto timed = [](const auto& work) {
        const double began = ThreadMilliseconds();
        work();
        return ThreadMilliseconds() - began;
    };
    std::vector<double> first, others;
    for (auto _ : run) {
        first.push_back(timed([&] {
            match.remoteMatch->StartReplay(false);   // of the next goal
            session.hand.Step();
        }));
        for (int frame = 0; frame < 60; ++frame) others.push_back(timed([&] { session.hand.Step(); }));
    }
    run.counters["first_ms"] = Quantile(first, 0.5);
    run.counters["frame_ms"] = Quantile(others, 0.5);
    run.counters["frame_ms_99"] = Quantile(others, 0.99);

    const auto clip = ReplayManager::Instance().ChooseClip(true);
    const auto pose = [&](bool blends) {
        const double all = timed([&] {
            for (size_t at = 0; at + 1 < clip->frames.size(); ++at)
                match.UpdateFrame(clip->frames[at], blends ? clip->frames[at + 1] : EngineFrame(), 0.5f);
        });
        return all / static_cast<double>(clip->frames.size());
    };
    run.counters["pose_ms"] = pose(false);
    run.counters["blended_pose_ms"] = pose(true);
}
BENCHMARK(ReplayFrames)->Unit(benchmark::kMillisecond)->Iterations(6);

}   // namespace
