/*
 * Times GetShot and AlterBallTouch together from one fixed spot; the argument is the target's
 * third coordinate, 2 or -5, the latter below the ball's own 0.11.
 */
#include <benchmark/benchmark.h>

#include "game/trainmode/ShotSolver.h"

namespace {

/// A target that cannot be reached takes all 51 kicks.
void SolvePracticeShot(benchmark::State& state) {
    TrainMode::Ball ball;
    const TrainMode::Vec3 spot{37.4f, 0, 0.11f}, target{55, 2, static_cast<float>(state.range(0))};
    for (auto _ : state) {
        ball.SetPosition(spot);
        AlterBallTouch(ball, true, target, TrainMode::GetShot(target, spot, 0.3f));
        benchmark::DoNotOptimize(ball);
    }
}
BENCHMARK(SolvePracticeShot)->Arg(2)->Arg(-5)->Unit(benchmark::kMillisecond);

}   // namespace
