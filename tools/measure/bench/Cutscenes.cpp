// Cutscenes that dress their own figures.

#include <benchmark/benchmark.h>

#include "game/level/timeline/LevelTimeLineConfig.h"
#include "game/level/timeline/LevelTimelineLoader.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "tools/common/Timing.h"
#include "tools/look/scenes/Stage.h"

/// From the request to the first picture at 547 x 972, dressed. "CPU" counts all threads of the
/// driver.
static void CutsceneStart(benchmark::State& state, const char* name) {
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    if (!gpu) return state.SkipWithError("no OpenGL ES driver");
    const StagedGame game;
    const Stage stage({});
    // The stage's own camera is off, so that its view doesn't add to the cost of the cutscene.
    stage.Lens().SetEnabled(false);
    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    const auto frame = [&] {
        rt::Frame::Run(1 / 60.f);
        gpu->Present();
    };
    // The request and one whole frame belong together: Load alone would leave out the first
    // picture.
    const auto start = [&](const char* scene) {
        loader.Load({LevelTimeLineConfig::FullPath(scene)}, nullptr);
        frame();
    };
    start("headliner_reveal");   // builds the shaders, as the start page has done before any of them
    // Ends the warm-up scene and runs a frame without it, so that its end isn't charged to the
    // measured start.
    loader.StopTimeLine(true);
    frame();

    // Summed over the loop, so it is the cost of one start only because the macro asks for one
    // iteration.
    const double before = ThreadMilliseconds();
    for (auto _ : state) start(name);
    state.counters["main_thread_ms"] = ThreadMilliseconds() - before;
    // std::clock counts the processor time of the whole process, so work of other threads is in
    // this figure, unlike in main_thread_ms.
    const std::clock_t second = std::clock();
    frame();
    state.counters["next_frame_ms"] = 1000.0 * static_cast<double>(std::clock() - second) / CLOCKS_PER_SEC;
}
// The name serves twice: as the benchmark's name and, turned into a string, as the scene that
// FullPath looks up.
#define CUTSCENE_START(name)                      \
    BENCHMARK_CAPTURE(CutsceneStart, name, #name) \
        ->Iterations(1)                           \
        ->Unit(benchmark::kMillisecond)           \
        ->MeasureProcessCPUTime()
CUTSCENE_START(transfer_player);
CUTSCENE_START(transfer_return);
CUTSCENE_START(prize_1);
CUTSCENE_START(pvp_post_match);
CUTSCENE_START(menu_season1);

/// Frames spread over a whole cutscene, at the size and quality of `DrawMatch/close/quality:1`. Target: at
/// most 1.3 times that.
static void CutsceneFrames(benchmark::State& state, const char* path) {
    const auto gpu = rt::Gpu::Offscreen(720, 1280);
    if (!gpu) return state.SkipWithError("no OpenGL ES driver");
    const StagedGame game;
    // Set before the stage is built, so that everything on it is made at this quality.
    StagedGame::SetQuality(1);
    const Stage stage({});
    stage.Lens().SetEnabled(false);
    LevelTimelineLoader& loader = LevelTimelineLoader::Instance();
    // Looped, because the warm-up alone already runs through its whole length.
    loader.Load({path}, std::make_shared<TimeLineLoadParameter>(
                            TimeLineLoadParameter{.DirectorWrapMode = rt::Director::Wrap::Loop}));
    // A frame of no length, after which the loader is busy only if the path led to a cutscene.
    rt::Frame::Run(0);
    if (!loader.IsBusy()) return state.SkipWithError("no such cutscene");
    // Spreads the frames evenly: a cutscene of 10 s in 20 iterations moves on by 0.5 s each time.
    const double step = loader.CurrentDirector()->Duration() / static_cast<double>(state.max_iterations);
    const auto frame = [&] {
        rt::Frame::Run(step);
        gpu->Present();
    };
    // A full round, so that the measured one meets the same moments with their shaders built.
    for (int shown = 0; shown < state.max_iterations; ++shown) frame();   // builds the shaders
    for (auto _ : state) frame();
    if (!loader.IsBusy()) state.SkipWithError("it has ended, so nothing was drawn");
}
// The count is fixed because the step is worked out from it.
#define CUTSCENE_FRAMES(name, path)               \
    BENCHMARK_CAPTURE(CutsceneFrames, name, path) \
        ->Iterations(20)                          \
        ->Unit(benchmark::kMillisecond)           \
        ->MeasureProcessCPUTime()
CUTSCENE_FRAMES(pile_on, "TimeLineResources/Timeline/celebration/excited/pile_on/pile_on");
CUTSCENE_FRAMES(endleague, "TimeLineResources/Timeline/after/endleague/endleague");
CUTSCENE_FRAMES(cup_enter_field_walk,
                "TimeLineResources/Timeline/before/cup_enter_field_walk/cup_enter_field_walk");
