// What the start of the game and a frame of its first page cost, without the graphics driver. Needs the built
// content.

#include <benchmark/benchmark.h>

#include <chrono>

#include "runtime/core/Clock.h"
#include "runtime/draw/Batch.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Object.h"
#include "runtime/ui/Canvas.h"
#include "tools/measure/bench/OwnGame.h"

namespace {

/// Up to its start page.
struct Opened : OwnGame {
    Opened() {
        while (!rt::Object::FindInScenes("StartPage")) rt::Frame::Run();
    }
};

}   // namespace

static void StartGameUpToItsFirstPage(benchmark::State& state) {
    for (auto _ : state) Opened game;
}
BENCHMARK(StartGameUpToItsFirstPage)->Unit(benchmark::kMillisecond)->Iterations(3);

static void FrameOfTheStartPage(benchmark::State& state) {
    Opened game;
    for (int frame = 0; frame < 200; ++frame) rt::Frame::Run(1.0 / 60);
    rt::Batch batch;
    for (auto _ : state) {
        rt::Frame::Run(1.0 / 60);
        for (const rt::Canvas* canvas : rt::Canvas::All()) canvas->Paint(batch);
        batch.Clear();
    }
}
BENCHMARK(FrameOfTheStartPage)->Unit(benchmark::kMicrosecond);
