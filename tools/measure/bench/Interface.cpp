// What the start of the game and a frame of its first page cost, without the graphics driver. Needs the built
// content.

#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>

#include "game/app/Start.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/device/Profile.h"
#include "runtime/draw/Batch.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Object.h"
#include "runtime/ui/Canvas.h"

namespace {

/// A game of its own, in a folder of its own.
struct Opened {
    explicit Opened() : folder(std::filesystem::temp_directory_path() / "goalrush-bench") {
        std::filesystem::remove_all(folder);
        rt::Folders::UseRoot(folder);
        rt::Profile::Current().screenWidth = 1080;
        rt::Profile::Current().screenHeight = 1920;
        OpenGame();
        while (!rt::Object::FindInScenes("StartPage")) rt::Frame::Run();
    }
    ~Opened() {
        rt::Frame::End();
        std::filesystem::remove_all(folder);
    }
    std::string folder;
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
