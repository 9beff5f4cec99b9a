// The way between the game and its match engine. Levels must ship: build the target `content` first.

#include <benchmark/benchmark.h>

#include "game/engine/Connection.h"
#include "game/engine/LoadLevelData.h"
#include "game/engine/MatchData.h"
#include "game/protocol/game.pb.h"
#include "runtime/core/Log.h"
#include "tools/measure/football_bench/Allocations.h"

namespace {

using Common::Connection;

constexpr int messages = 10'000;

struct Counter : rt::Referable {
    void Hear(const Common::GameMessage& message) { bytes += message.Body().size(); }
    size_t bytes = 0;
};

/// What a stalled game finds waiting. Target: below 2 ms, without new memory.
void DrainEngineMessages(benchmark::State& run) {
    Counter counter;
    Connection& connection = Connection::Instance();
    connection.AddListener({&counter, &Counter::Hear});
    const std::string body(64, 'x');
    long allocated = 0;
    const auto fill = [&] {
        for (int i = 0; i < messages; ++i)
            connection.Receive(static_cast<uint16_t>(OpCode::ScSfxShortPass), body.data(),
                               static_cast<int>(body.size()));
    };
    for (int warm = 0; warm < 2; ++warm) {   // both lists have their size from then on
        fill();
        connection.OnUpdate();
    }
    for (auto _ : run) {
        run.PauseTiming();
        fill();
        const long before = Allocations();
        run.ResumeTiming();
        connection.OnUpdate();
        allocated += Allocations() - before;
    }
    run.counters["allocations"] = static_cast<double>(allocated);
    connection.RemoveListener({&counter, &Counter::Hear});
}
BENCHMARK(DrainEngineMessages)->Unit(benchmark::kMillisecond);

/// From the level's record to the engine's text. Target: below 1 ms.
void BuildMatchConfig(benchmark::State& run) {
    rt::Log::SetFilter(rt::Log::Level::Error);
    try {
        Common::MatchData::Load();
        LoadLevelData::InitFlatBuffCache();
    } catch (const std::exception&) {
        run.SkipWithError("no levels: build the target `content`");
        return;
    }
    for (auto _ : run) {
        const LevelView level = LoadLevelData::LoadLevel(11000);
        const auto config =
            LoadLevelData::LevelConfig2MatchConfig(*level.Level(), 0, {105, 0}, true, 11000, {});
        benchmark::DoNotOptimize(config.SerializeAsString());
    }
}
BENCHMARK(BuildMatchConfig)->Unit(benchmark::kMicrosecond);

}   // namespace
