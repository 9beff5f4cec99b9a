// What a ground costs without the men: to load and dress, and to draw.

#include <benchmark/benchmark.h>

#include "runtime/draw/Camera.h"
#include "runtime/draw/Quality.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "tools/look/scenes/Stage.h"

// Both benchmarks use their argument as an index here, so DenseRange(0, 4) must change with the
// number of entries.
static constexpr const char* Grounds[] = {"city_training", "s2", "s3", "s1_new", "beach"};

/// Up to its first picture, and unloading it again. The shaders are built before.
static void LoadGround(benchmark::State& state) {
    const auto gpu = rt::Gpu::Offscreen(720, 1280);
    if (!gpu) return state.SkipWithError("no OpenGL ES driver");
    const StagedGame game;
    // The stage is a temporary that dies at the end of the statement, so unloading falls within
    // the timed work.
    const auto load = [&] {
        Stage({.ground = Grounds[state.range(0)]})
            .Take(Towards({22.5f, 6.2f, 0}, {49.4f, 0, 0}, 50, {72, 128}))
            ->Read();
    };
    load();
    for (auto _ : state) load();
    state.SetLabel(Grounds[state.range(0)]);
}
// Counts the processor time of all the process's threads, so work on threads of the driver is
// included.
BENCHMARK(LoadGround)->DenseRange(0, 4)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

// One stage serves all iterations, so loading stays out of the time: an iteration is one render
// and one present.
static void DrawGround(benchmark::State& state) {
    const auto gpu = rt::Gpu::Offscreen(720, 1280);
    if (!gpu) return state.SkipWithError("no OpenGL ES driver");
    const StagedGame game;
    rt::Quality::SetLevel(1);
    Stage stage({.ground = Grounds[state.range(0)]});
    stage.Look(Towards({22.5f, 6.2f, 0}, {49.4f, 0, 0}, 50));
    const auto draw = [&] {
        stage.Lens().Render();
        gpu->Present();
    };
    // An untimed first frame keeps work that is done only once out of the result.
    draw();
    for (auto _ : state) draw();
    state.SetLabel(Grounds[state.range(0)]);
    state.counters["calls"] = stage.Lens().Drawn().calls;
    state.counters["triangles"] = stage.Lens().Drawn().triangles;
}
BENCHMARK(DrawGround)->DenseRange(0, 4)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
