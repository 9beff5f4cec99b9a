// What happens beside the game in every frame, and what start-up reads.

#include <benchmark/benchmark.h>

#include "runtime/device/Input.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Object.h"
#include "runtime/tween/Tween.h"

// The motions loop without end, so they still run however many frames are measured. With 0 it
// gives the bare frame to compare with.
static void FrameWithMotions(benchmark::State& state) {
    for (int motion = 0; motion < state.range(0); ++motion)
        rt::MoveTo(rt::Object::Create("Moved"), {1, 0, 0}, 1).SetLoops(-1, rt::Tween::Loop::BackAndForth);
    for (auto _ : state) rt::Frame::Run(1 / 60.0);
    rt::Frame::End();
}
BENCHMARK(FrameWithMotions)->Arg(0)->Arg(100)->Arg(1000);

// Each motion is killed in the iteration that starts it, so they don't pile up.
static void StartMotion(benchmark::State& state) {
    rt::Object& object = rt::Object::Create("Moved");
    for (auto _ : state) rt::MoveTo(object, {1, 0, 0}, 1).Kill();
    rt::Frame::End();
}
BENCHMARK(StartMotion)->Iterations(100000);
