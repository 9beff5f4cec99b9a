// What the career map costs. Needs the built content.

#include "tools/look/scenes/Map.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

#include "game/career/map/UI_LevelTour.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/match/controller/GameView.h"
#include "game/match/scene/Match.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Scene.h"
#include "tools/common/LongCareer.h"
#include "tools/common/Timing.h"

namespace {

double HeapMegabytes() {
    return static_cast<double>(mallinfo2().uordblks) / (1 << 20);
}

/// From leaving a match until the map is drawn and nothing covers it. Target: the processor's time, with the
/// graphics driver, and the frames together below 0.5 s.
void MapAfterAMatch(benchmark::State& run) {
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    if (!gpu) return run.SkipWithError("no OpenGL ES driver");
    MapVisit visit({});
    visit.PlayUpTo(12);
    PZ::UI_LevelTour& map = visit.ComeBack();
    int frames = 0;
    for (auto _ : run) {
        run.PauseTiming();
        gpu->isWatched = false;
        visit.Wait(3);
        (void)PZ::GameDataEffective::SetupForSeason(12);
        map.StartMatch();
        while (!PZ::Match::GetMatch() || !PZ::Match::GetMatch()->remoteMatch) visit.Wait(0.01f);
        visit.Wait(1);
        gpu->isWatched = true;
        run.ResumeTiming();
        PZ::Match::GetMatch()->gameView->Back2Levels(true, false);
        for (frames = 0; !map.IsHome() || Common::ViewManager::Instance().WindowCount() > 0; ++frames)
            visit.Wait(0.01f);
        visit.Wait(0.03f);   // the match's scenes go, and the map is drawn
        gpu->Screen().Read();
    }
    run.counters["frames"] = frames + 2;
}
BENCHMARK(MapAfterAMatch)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(3);

/// A career of so many seasons, at its last match: the map is opened, and scrolled down to the first one at
/// 9000 units a second. The main thread, without the driver. Targets: open below 300 ms, no frame above 16.
void MapOfALongCareer(benchmark::State& run) {
    const OwnContent content(rt::Folders::Data());
    LengthenCareer(content, static_cast<int>(run.range(0)));
    for (auto _ : run) {
        MapVisit visit({.content = content.folder});
        visit.PlayUpTo(PZ::ABTest::MaxSceneId());
        double began = ThreadMilliseconds();
        visit.ComeBack();
        visit.Wait(0.01f);
        run.counters["open_ms"] = ThreadMilliseconds() - began;
        visit.Wait(3);

        const double heap = HeapMegabytes();
        std::vector<double> frameTimes;
        for (float height = visit.ScrolledTo(); height > 0; height -= 150) {
            visit.ScrollTo(height);
            began = ThreadMilliseconds();
            visit.Wait(0.01f);
            frameTimes.push_back(ThreadMilliseconds() - began);
        }
        run.counters["frames"] = static_cast<double>(frameTimes.size());
        run.counters["frame_ms"] = Quantile(frameTimes, 0.5);
        run.counters["frame_ms_99"] = Quantile(frameTimes, 0.99);
        run.counters["frame_ms_most"] = Quantile(frameTimes, 1);
        run.counters["grown_MB"] = HeapMegabytes() - heap;
    }
}
BENCHMARK(MapOfALongCareer)->Unit(benchmark::kMillisecond)->Iterations(1)->Arg(10)->Arg(284);

/// Scrolling in a window of 547 x 972, with the graphics driver. Target: a frame below 16 ms on the clock.
void MapInItsWindow(benchmark::State& run) {
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    if (!gpu) return run.SkipWithError("no OpenGL ES driver");
    gpu->isWatched = false;
    MapVisit visit({});
    visit.PlayUpTo(58);
    visit.ComeBack();
    visit.Wait(3);
    gpu->isWatched = true;
    for (auto _ : run) {
        visit.ScrollTo(visit.ScrolledTo() - 50);
        visit.Wait(0.01f);
        gpu->Present();
    }
}
BENCHMARK(MapInItsWindow)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Iterations(120);

}   // namespace
