// What menus cost while the player only looks at them. Needs the built content.

#include <benchmark/benchmark.h>

#include "game/foundation/windows/ViewManager.h"
#include "game/foundation/windows/WindowID.h"
#include "game/level/SceneHelper.h"
#include "runtime/draw/Presenter.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/ui/PointerEvents.h"
#include "tools/common/Timing.h"
#include "tools/look/scenes/Map.h"

namespace {

/// Three seconds of a menu that is opened from the map, with the graphics driver. Target: below 15 % of a
/// core where nothing moves, which is where no frame is shown.
void MenuAtRest(benchmark::State& run, void (*open)()) {
    constexpr int frames = 180;
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    if (!gpu) return run.SkipWithError("no OpenGL ES driver");
    rt::Presenter presenter(*gpu);
    gpu->isWatched = false;
    MapVisit visit({});
    visit.PlayUpTo(30);
    visit.ComeBack();
    visit.Wait(5);
    Common::ViewManager::Instance().CloseAllWindow(false);
    open();
    visit.Wait(5);
    gpu->isWatched = true;
    const auto show = [&](int count) {
        int shown = 0;
        for (; count > 0; --count) {
            visit.Wait(0.01f);
            shown += presenter.Present();
        }
        return shown;
    };
    show(20);
    const double before = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
    for (auto _ : run) run.counters["percent_shown"] = 100. * show(frames) / frames;
    run.counters["percent_of_a_core"] =
        100 * (Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - before) / (frames * 1000. / 60);
}

void OpenOverMap(const char* window) {
    Common::ViewManager::Instance().OpenWindow(window);
}

#define MENU_AT_REST(name, opening) \
    BENCHMARK_CAPTURE(MenuAtRest, name, [] { opening; })->Unit(benchmark::kMillisecond)->Iterations(1)
MENU_AT_REST(map, );
MENU_AT_REST(settings, OpenOverMap(Common::WindowID::Win_InGameSettingSimple));
MENU_AT_REST(store, OpenOverMap(Common::WindowID::Win_Store));
MENU_AT_REST(album, OpenOverMap(Common::WindowID::Win_CardCollection));
MENU_AT_REST(glory_room, SceneHelper::SwitchToGloryRoom());

/// What lies at a place of the map. Asked in every frame for three seconds after a press.
void FindWhatIsPressed(benchmark::State& run) {
    MapVisit visit({});
    visit.PlayUpTo(30);
    visit.ComeBack();
    visit.Wait(5);
    for (auto _ : run) benchmark::DoNotOptimize(rt::PointerEvents::HitsAt({270, 480}));
}
BENCHMARK(FindWhatIsPressed)->Unit(benchmark::kMicrosecond);

}   // namespace
