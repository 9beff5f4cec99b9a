// What the glory room and the pictures of the seasons cost. Needs the built content.

#include <benchmark/benchmark.h>

#include "game/level/SceneHelper.h"
#include "game/remoteconfig/ABTest.h"
#include "game/rewards/journey/GloryJourneyImageHelper.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/ui/ScrollView.h"
#include "runtime/ui/UiBox.h"
#include "tools/common/LongCareer.h"
#include "tools/common/Timing.h"
#include "tools/look/scenes/Map.h"

namespace {

void WaitForPictures(MapVisit& visit) {
    do visit.Wait(0.01f);
    while (GloryJourneyImageHelper::Instance().GetCurrentTaskCount() > 0);
}

/// Of a finished career, from the map until it is drawn; with the graphics driver. Target: below 300 ms.
void GloryRoomOpens(benchmark::State& run) {
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    if (!gpu) return run.SkipWithError("no OpenGL ES driver");
    gpu->isWatched = false;
    MapVisit visit({});
    visit.PlayUpTo(PZ::ABTest::MaxSceneId() + 1);
    for (auto _ : run) {
        run.PauseTiming();
        visit.ComeBack();
        visit.Wait(3);
        gpu->isWatched = true;
        visit.Wait(0.01f);
        gpu->Screen().Read();
        run.ResumeTiming();
        SceneHelper::SwitchToGloryRoom();
        while (!rt::Object::FindInScenes("GloryRoom")) visit.Wait(0.01f);
        visit.Wait(0.01f);
        gpu->Screen().Read();
        gpu->isWatched = false;
    }
}
BENCHMARK(GloryRoomOpens)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(3);

/// The only way to the journey leads through the main menu, which shows a poster of the same kind. There the
/// driver has built what every poster needs.
void PassThroughMenu(MapVisit& visit, rt::Gpu& gpu) {
    SceneHelper::SwitchToMainMenu();
    do visit.Wait(0.01f);
    while (SceneHelper::IsLoading());
    gpu.isWatched = true;
    visit.Wait(0.05f);
    gpu.Screen().Read();
    gpu.isWatched = false;
    SceneHelper::UnloadScnesExcept({});
    visit.Wait(0.05f);
}

/// Each season's picture, from the request until the driver has finished it: on the clock, in processor time
/// of all threads, and the main thread's share. Target: the longest below 100 ms on the clock.
void GloryPicture(benchmark::State& run) {
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    if (!gpu) return run.SkipWithError("no OpenGL ES driver");
    gpu->isWatched = false;
    MapVisit visit({.otherStyle = true});
    visit.PlayUpTo(PZ::ABTest::MaxSceneId());
    PassThroughMenu(visit, *gpu);
    std::vector<double> onClock, ofAll, ofMain;
    for (auto _ : run) {
        const double began = Milliseconds(CLOCK_MONOTONIC), all = Milliseconds(CLOCK_PROCESS_CPUTIME_ID),
                     main = ThreadMilliseconds();
        GloryJourneyImageHelper::Instance().GetTextureBySeason(static_cast<int>(onClock.size()) + 1, {});
        WaitForPictures(visit);
        gpu->Screen().Read();
        onClock.push_back(Milliseconds(CLOCK_MONOTONIC) - began);
        ofAll.push_back(Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - all);
        ofMain.push_back(ThreadMilliseconds() - main);
    }
    run.counters["ms_most"] = Quantile(onClock, 1);
    run.counters["all_threads_ms_most"] = Quantile(ofAll, 1);
    run.counters["main_ms_most"] = Quantile(ofMain, 1);
}
BENCHMARK(GloryPicture)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(10);

/// The journey of so many seasons, scrolled down to the first at 3000 units a second: at the first visit,
/// which renders the pictures, and at the second, which reads them. The main thread's share of each frame.
void GloryJourneyScrolls(benchmark::State& run) {
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    if (!gpu) return run.SkipWithError("no OpenGL ES driver");
    gpu->isWatched = false;
    const OwnContent content(rt::Folders::Data());
    LengthenCareer(content, static_cast<int>(run.range(0)));
    for (auto _ : run) {
        MapVisit visit({.content = content.folder});
        visit.PlayUpTo(PZ::ABTest::MaxSceneId());
        for (const std::string which : {"first", "second"}) {
            SceneHelper::SwitchToGloryJourney();
            visit.Wait(1);
            rt::UiBox& list = *rt::Object::FindInScenes("Journey/List")->Get<rt::ScrollView>()->content;
            std::vector<double> frameTimes;
            while (list.AnchoredPosition().y + list.ParentBox()->Size().y + 50 < list.Size().y) {
                const double began = ThreadMilliseconds();
                list.SetAnchoredPosition(list.AnchoredPosition() + rt::Vec2{0, 50});
                visit.Wait(0.01f);
                frameTimes.push_back(ThreadMilliseconds() - began);
            }
            run.counters[which + "_ms"] = Quantile(frameTimes, 0.5);
            run.counters[which + "_ms_95"] = Quantile(frameTimes, 0.95);
            run.counters[which + "_ms_most"] = Quantile(frameTimes, 1);
            WaitForPictures(visit);
            visit.ComeBack();
            visit.Wait(1);
        }
    }
}
BENCHMARK(GloryJourneyScrolls)->Unit(benchmark::kMillisecond)->Iterations(1)->Arg(10)->Arg(60);

}   // namespace
