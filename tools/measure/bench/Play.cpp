// What a match costs the main thread, without the graphics driver and without the engine's own work. Needs
// the built content.

#include <GLES3/gl31.h>
#include <benchmark/benchmark.h>
#include <malloc.h>
#include <unistd.h>

#include <algorithm>

#include "game/app/DirectMatch.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/level/SceneHelper.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "game/match/WindowID.h"
#include "game/match/controller/GameView.h"
#include "game/match/driver/RemoteMatch.h"
#include "game/match/input/BallDestInput.h"
#include "game/match/input/Framing.h"
#include "game/match/scene/Match.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/graphics/AutoGraphicQuality.h"
#include "game/ui/graphics/MeasureFrameTime.h"
#include "runtime/core/Clock.h"
#include "runtime/core/LockStep.h"
#include "runtime/device/AppLife.h"
#include "runtime/device/Profile.h"
#include "runtime/device/Window.h"
#include "runtime/draw/Presenter.h"
#include "runtime/draw/Quality.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "tools/common/Timing.h"
#include "tools/measure/bench/OwnGame.h"
#include "tools/measure/football_bench/Allocations.h"
#include "tools/robot/Footballer.h"
#include "tools/robot/Player.h"

namespace {

/// A league match with eleven a side, played by the robot's swipes, level after level.
struct LeagueMatch : OwnGame {
    /// `runFrame`: at the player's pace; none: exact frames, one after the other.
    explicit LeagueMatch(int width = 1080, int height = 1920, std::function<void()> runFrame = {})
        : OwnGame(DirectMatch{.scene = 12}, width, height), runFrame(std::move(runFrame)) {
        if (!this->runFrame) {
            this->runFrame = [] { rt::Frame::Run(1.0 / 60); };
            rt::LockStep::SetOn(true);
            rt::ClockDriver::UseManualTime(rt::Clock::UtcMilliseconds());
        }
        while (!PZ::Match::GetMatch() || PZ::Match::GetMatch()->FrameCount == 0) Step();
    }

    void Step() {
        if (LevelTimelineLoader::Instance().IsBusy()) LevelTimelineLoader::Instance().StopTimeLine(false);
        const PZ::Match* match = PZ::Match::GetMatch();
        const int shown = match ? match->FrameCount : 0;
        const bool wasAsked = robot::Footballer::IsAsked();
        const double began = ThreadMilliseconds();
        const long allocated = Allocations();
        runFrame();
        const double took = ThreadMilliseconds() - began;
        const auto allocations = static_cast<double>(Allocations() - allocated);
        if (!match || wasAsked || match->FrameCount == shown) return;
        frameTimes.push_back(took);
        frameAllocations.push_back(allocations);
    }

    /// Up to a goal or a miss.
    void PlayLevel() {
        PZ::Match& match = *PZ::Match::GetMatch();
        Common::ViewManager::Instance().CloseAllWindow(false);
        match.gameView->RestartGame(false);
        while (match.FrameCount > 5) Step();   // behind a fade
        const int refused = footballer.refused;
        while (!match.remoteMatch->goalScored && !match.remoteMatch->GameOverReceived() &&
               footballer.refused < refused + 3) {
            if (!robot::Footballer::IsAsked()) {
                Step();
                continue;
            }
            const int halted = match.FrameCount;
            footballer.Answer();   // ends with the frame in which the finger is lifted
            if (robot::Footballer::IsAsked()) continue;
            int frames = 0;
            for (; match.FrameCount == halted; ++frames) Step();
            mostFramesToMove = std::max(mostFramesToMove, frames);
        }
    }

    std::function<void()> runFrame;
    robot::Hand hand{[this] { Step(); }};
    robot::Footballer footballer{hand, bots::Habit::Plain, 1};
    std::vector<double> frameTimes, frameAllocations;   // of those in which play moved
    int mostFramesToMove = 0;
};

/// Targets: a frame below 1 ms and without new memory; play moves at most 2 frames after the swipe.
void MatchFrames(benchmark::State& run) {
    LeagueMatch game;
    game.PlayLevel();   // fills the pools
    game.frameTimes.clear();
    game.frameAllocations.clear();
    for (auto _ : run) game.PlayLevel();
    run.counters["frame_ms"] = Quantile(game.frameTimes, 0.5);
    run.counters["frame_ms_99"] = Quantile(game.frameTimes, 0.99);
    run.counters["allocations"] = Quantile(game.frameAllocations, 0.5);
    run.counters["allocations_90"] = Quantile(game.frameAllocations, 0.9);
    run.counters["frames_to_move"] = game.mostFramesToMove;
}
BENCHMARK(MatchFrames)->Unit(benchmark::kMillisecond)->Iterations(8);

/// Targets: from the end of a level to the first frame of the next below 300 ms, without the wipe; no frame
/// above 50 ms, also the one that sends every pass of the difficulty.
void MatchLevelChange(benchmark::State& run) {
    LeagueMatch game;
    for (const auto& [flag, value] : {std::pair{"level_difficulty_team_AI", "6|7"},
                                      {"adjust_difficulty_by_fail", "true"},
                                      {"auto_difficulty_rewind_avaliable", "1,1,1,1,0"},
                                      {"gk_ability_modifier", "2"}})
        PZ::ABTest::SetRemoteValue(flag, value);
    EasySave::SetInt(saveKey::difficultyLevel, 1);
    PZ::Match& match = *PZ::Match::GetMatch();
    const auto timedStep = [&] {
        const double began = ThreadMilliseconds();
        game.Step();
        return ThreadMilliseconds() - began;
    };
    double change = 0, longestFrame = 0;
    for (auto _ : run) {
        while (!robot::Footballer::IsAsked()) game.Step();
        PZ::MatchLevels::GoToEntry(0);
        match.gameView->NextLevel();
        double took = 0;
        while (PZ::MatchLevels::LevelIndex() == 0 || match.PreFrame != match.FrameCount) took += timedStep();
        change = std::max(change, took);
        while (!robot::Footballer::IsAsked()) longestFrame = std::max(longestFrame, timedStep());
    }
    run.counters["change_ms"] = change;
    run.counters["longest_frame_ms"] = longestFrame;
}
BENCHMARK(MatchLevelChange)->Unit(benchmark::kMillisecond)->Iterations(5);

/// A frame of all threads with the graphics driver: a decision, and the same under a sheet and under a whole
/// page. Target: they cost no more than a quarter on top.
void WindowOverMatch(benchmark::State& run) {
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    if (!gpu) return run.SkipWithError("no OpenGL ES driver");
    gpu->isWatched = false;
    rt::Presenter presenter(*gpu);
    LeagueMatch game;
    while (!robot::Footballer::IsAsked()) game.Step();
    const auto timeFrames = [&] {
        for (const rt::Camera* camera : rt::Camera::All())   // or the game would raise its quality
            if (auto* timer = camera->Get<MeasureFrameTime>()) timer->SetEnabled(false);
        std::vector<double> times;
        for (int frame = 0; frame < 160; ++frame) {
            gpu->isWatched = frame >= 80;   // it stands still by then
            const double began = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
            game.Step();
            presenter.Present();
            if (frame >= 100) times.push_back(Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - began);
        }
        return Quantile(times, 0.5);
    };
    auto& windows = Common::ViewManager::Instance();
    for (auto _ : run) {
        run.counters["play_ms"] = timeFrames();
        PZ::Match::GetMatch()->gameView->QuitGame();
        run.counters["pause_ms"] = timeFrames();
        windows.CloseAllWindow(false);
        windows.OpenWindow(Common::WindowID::Win_InGameStore);
        run.counters["store_ms"] = timeFrames();
        windows.CloseAllWindow(false);
    }
}
BENCHMARK(WindowOverMatch)->Unit(benchmark::kMillisecond)->Iterations(1);

/// The view of a decision, once before each. Target: below 3 ms.
void MatchFraming(benchmark::State& run) {
    PZ::Motif motif{.ball = {34, 0, 6}, .yaw = 10, .goal = 16, .shot = 0.4f, .kicker = {33.5f, 0, 6}};
    for (int man = 0; man < 24; ++man) {   // some in the sector, most round it
        const float turn = static_cast<float>(man) * 15;
        const rt::Vec3 place = motif.ball + rt::Quat::Euler(0, turn, 0) * rt::Vec3{4 + turn / 15, 0, 0};
        motif.men.push_back(place);
        if (man % 4 == 0) motif.places.push_back({place, man == 0 ? 8.f : 0.3f, man == 0 ? 1.f : 0});
    }
    for (auto _ : run) benchmark::DoNotOptimize(PZ::FramingOf(motif, 9.f / 16));
}
BENCHMARK(MatchFraming)->Unit(benchmark::kMillisecond);

/// From the request for the scenes until their first picture is drawn, with the graphics driver and nothing
/// cached. Target: below 1 s.
void MatchFirstPicture(benchmark::State& run) {
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    for (auto _ : run) {
        run.PauseTiming();
        {
            const OwnGame game(DirectMatch{.scene = static_cast<int>(run.range(0))});
            while (!SceneHelper::IsLoading()) rt::Frame::Run(1.0 / 60);
            run.ResumeTiming();
            while (!PZ::Match::GetMatch() || !PZ::Match::GetMatch()->remoteMatch) rt::Frame::Run(1.0 / 60);
            if (gpu) gpu->Screen().Read();
            run.PauseTiming();
        }
        run.ResumeTiming();
    }
}
BENCHMARK(MatchFirstPicture)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->Iterations(2)
    ->Arg(1)
    ->Arg(12);

/// From the tap on the poster's button until the loading window has gone from before the match, every frame
/// drawn. The match before it was played without pictures, so no shader of a match is built yet. Target:
/// below 1 s on the clock.
void MatchFromItsButton(benchmark::State& run) {
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    if (!gpu) return run.SkipWithError("no OpenGL ES driver");
    gpu->isWatched = false;
    robot::Session session({.scene = static_cast<int>(run.range(0)) - 1});
    robot::Player(session).PlayCareer(1);
    const auto controls = robot::Pressables();
    const auto button = std::ranges::find_if(controls, &robot::Pressable::isWished);
    if (button == controls.end()) return run.SkipWithError("no match is offered");
    gpu->isWatched = true;
    session.hand.Step();
    gpu->Present();

    const double began = session.Seconds(), before = ThreadMilliseconds();
    for (auto _ : run) {
        session.hand.Tap(button->place);
        while (!PZ::Match::GetMatch() || robot::WindowName().starts_with("Loading")) session.hand.Step();
        session.hand.Step();
        gpu->Present();
    }
    run.counters["frames"] = (session.Seconds() - began) * 60;
    run.counters["main_thread_ms"] = ThreadMilliseconds() - before;
}
BENCHMARK(MatchFromItsButton)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Iterations(1)
    ->Arg(4)
    ->Arg(12);

/// All that the driver holds, with mips and targets, as it tells itself.
double TextureMegabytes() {
    const rt::TextureWork aside;
    const auto newest = rt::GpuObject::Create(rt::GpuObject::Kind::Texture);
    double bits = 0;
    for (GLuint name = 1; name < newest.Name() + 10'000; ++name) {   // names are used again
        if (!glIsTexture(name)) continue;
        glBindTexture(GL_TEXTURE_2D, name);
        for (int level = 0; level < 13; ++level) {
            const auto ask = [level](GLenum what) {
                GLint value = 0;
                glGetTexLevelParameteriv(GL_TEXTURE_2D, level, what, &value);
                return static_cast<double>(value);
            };
            for (const GLenum channel :
                 {GL_TEXTURE_RED_SIZE, GL_TEXTURE_GREEN_SIZE, GL_TEXTURE_BLUE_SIZE, GL_TEXTURE_ALPHA_SIZE,
                  GL_TEXTURE_DEPTH_SIZE, GL_TEXTURE_STENCIL_SIZE})
                bits += ask(GL_TEXTURE_WIDTH) * ask(GL_TEXTURE_HEIGHT) * ask(channel);
        }
    }
    return bits / 8 / (1 << 20);
}

/// A match with its interface in a window of that size, at the quality that this machine starts with.
/// Targets: a frame below 18 ms on the clock, where the quality would step down; textures below 200 MB.
void MatchInItsWindow(benchmark::State& run) {
    const auto width = static_cast<int>(run.range(0)), height = static_cast<int>(run.range(1));
    const auto gpu = rt::Gpu::Offscreen(width, height);
    if (!gpu) return run.SkipWithError("no OpenGL ES driver");
    LeagueMatch game(width, height);
    run.counters["quality"] = rt::Quality::Level();
    run.counters["sharpness"] = rt::Quality::Sharpness();
    run.counters["texture_MB_at_start"] = TextureMegabytes();
    while (!robot::Footballer::IsAsked()) game.Step();
    for (auto _ : run) {
        game.Step();
        gpu->Present();
    }
    run.counters["quality_at_end"] = rt::Quality::Level();
    game.PlayLevel();
    run.counters["texture_MB"] = TextureMegabytes();
}
BENCHMARK(MatchInItsWindow)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Iterations(120)
    ->Args({547, 972})
    ->Args({1280, 800})
    ->Args({1920, 1080});

/// With a quality that stays: the level, and the sharpness in percent.
void FixQuality(int level, int sharpness) {
    for (const rt::Camera* camera : rt::Camera::All())
        if (auto* automatic = camera->Get<Common::AutoGraphicQuality>()) {
            automatic->AutomaticQuality = false;
            automatic->OnGraphicLevelChanged(level, true);
        }
    rt::Quality::SetSharpness(static_cast<float>(sharpness) / 100);
    rt::AppLife::SetTargetFrameRate(100);   // to see what could be spared
}

/// What a player has who opens the game in a window of that size: pictures a second and the speed of play, at
/// the qualities that the game chooses, or at one of them. Needs a display. Targets: 60; 1.
void PlayInAWindow(benchmark::State& run) {
    const auto width = static_cast<int>(run.range(0)), height = static_cast<int>(run.range(1));
    const bool isFixed = run.range(2) >= 0;
    const double longEnough = isFixed ? 10'000 : 60'000;   // ms of running play
    std::string whyNot;
    const auto window = rt::Window::Open({.width = width, .height = height}, whyNot);
    const auto gpu = window ? rt::Gpu::ForWindow(window->Handle()) : nullptr;
    if (!gpu) return run.SkipWithError(("there is no window: " + whyNot).c_str());
    if (const char* threads = std::getenv("LP_NUM_THREADS"))
        rt::Profile::Current().cores = std::atoi(threads);   // as on a machine that has no more
    alarm(0);   // the window before was closed, which its watch takes for the death of the display
    rt::Presenter presenter(*gpu);
    rt::Frame::On(rt::Step::EndOfFrame, [&] { presenter.Present(); });

    double played = 0, engineTime = 0, busy = 0;   // ms
    std::vector<double> pictures;                  // ms each
    std::string qualities;
    std::pair<int, float> lastQuality;
    LeagueMatch game(width, height, [&] {
        const PZ::Match* match = PZ::Match::GetMatch();
        const int shown = match ? match->FrameCount : 0;
        const double began = Milliseconds(CLOCK_MONOTONIC), used = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
        rt::AppLife::RunFrame(window.get());
        if (!match || match != PZ::Match::GetMatch() || match->FrameCount <= shown || shown == 0) return;
        pictures.push_back(Milliseconds(CLOCK_MONOTONIC) - began);
        busy += Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - used;
        const std::pair quality{rt::Quality::Level(), rt::Quality::Sharpness()};
        if (std::exchange(lastQuality, quality) != quality)
            qualities += rt::Format(" {0:F0} s: {1}, {2:F2};", played / 1000, quality.first, quality.second);
        played += pictures.back();
        engineTime += (match->FrameCount - shown) * 10 / match->remoteMatch->TimeScale();
    });
    if (isFixed) FixQuality(static_cast<int>(run.range(2)), static_cast<int>(run.range(3)));
    for (auto _ : run)
        while (played < longEnough) game.PlayLevel();
    run.SetLabel(qualities);
    run.counters["pictures_a_second"] = 1000 * static_cast<double>(pictures.size()) / played;
    run.counters["ms"] = Quantile(pictures, 0.5);
    run.counters["ms_95"] = Quantile(pictures, 0.95);
    run.counters["ms_of_all_threads"] = busy / static_cast<double>(pictures.size());
    run.counters["speed"] = engineTime / played;
}
BENCHMARK(PlayInAWindow)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(1)->Apply([](auto* bench) {
    for (const auto& [width, height] : {std::pair{547, 972}, {1280, 800}, {1920, 1080}}) {
        bench->Args({width, height, -1, 100});
        for (const int level : {3, 2, 1, 0}) bench->Args({width, height, level, 100});
        bench->Args({width, height, 0, 50});
    }
});

/// Target: the heap does not grow once the pools have their size.
void MatchMemoryOver50Levels(benchmark::State& run) {
    LeagueMatch game;
    const auto megabytesAfter = [&](int levels) {
        for (int level = 0; level < levels; ++level) game.PlayLevel();
        game.frameTimes = game.frameAllocations = std::vector<double>();
        return static_cast<double>(mallinfo2().uordblks) / (1 << 20);
    };
    for (auto _ : run) {
        run.counters["MB_after_10"] = megabytesAfter(10);
        run.counters["MB_after_35"] = megabytesAfter(25);
        run.counters["MB_after_60"] = megabytesAfter(25);
    }
}
BENCHMARK(MatchMemoryOver50Levels)->Unit(benchmark::kMillisecond)->Iterations(1);

}   // namespace
