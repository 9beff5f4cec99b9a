/*
 * Measures what a large save costs to encode, to hash and parse, and to store, and what reading a
 * single flag costs. LongCareer fills the process-wide settings and hands out a reference to them,
 * so the benchmarks work on the same record. SaveAtAWin needs a copy of it, because it puts the
 * career back into the settings after its OwnSave has been made.
 */
#include <benchmark/benchmark.h>

#include "game/net/save/GameProgress.h"
#include "game/net/save/LocalDataBase.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveFile.h"
#include "game/protocol/Record.h"
#include "game/protocol/message.pb.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "tools/measure/bench/OwnSave.h"

namespace {

/// A player far into the career: 44 KB.
Srv::AllSettings& LongCareer() {
    Srv::AllSettings& save = PlayerSetting::setting();
    // The record outlives a benchmark, and each may be run several times. Without this return,
    // every call would append another 2000 scenes.
    if (save.has_localdata()) return save;
    rt::Log::SetFilter(rt::Log::Level::Error);
    Srv::LocalSave& local = *save.mutable_localdata();
    Srv::SyncData& sync = *save.mutable_syncdata();
    PZ::ABTest::UsingDefaults();
    const int scenes = 2000;
    // The remainders vary the values: scene 7 gets 3 stars, 2 goals and 1 assist.
    for (int scene = 0; scene < scenes; ++scene) {
        local.add_level_star_records(scene % 4);
        local.add_hero_goal_records(scene % 5);
        local.add_hero_assist_records(scene % 3);
        local.add_timeline_prized_scenes(scene);
    }
    for (int id = 0; id < 300; ++id) {
        sync.add_unlockedavatars(10000 + id);
        (*local.mutable_avatar_jigsaws())[10000 + id] = id % 7;
        (*local.mutable_easyint())["feature_counter_" + std::to_string(id)] = id;
        (*local.mutable_easystring())["feature_date_" + std::to_string(id)] = "2026-6-1";
    }
    return save;
}

void SaveEncode(benchmark::State& run) {
    const Srv::AllSettings& save = LongCareer();
    size_t bytes = 0;
    for (auto _ : run) bytes = Record::Encode(save).size();
    run.counters["bytes"] = static_cast<double>(bytes);
}
BENCHMARK(SaveEncode)->Unit(benchmark::kMicrosecond);

/// From the bytes of the file to the record.
void SaveLoad(benchmark::State& run) {
    const std::string payload = Record::Encode(LongCareer());
    Srv::AllSettings save;
    for (auto _ : run) {
        benchmark::DoNotOptimize(SaveFile::HashBuffer(payload));
        if (!Record::Parse(payload, save)) run.SkipWithError("not read");
    }
}
BENCHMARK(SaveLoad)->Unit(benchmark::kMicrosecond);

/// What a win costs the frame that it comes in; with 1 also what the disk takes behind it.
void SaveAtAWin(benchmark::State& run) {
    const Srv::AllSettings career = LongCareer();
    const OwnSave save;
    PlayerSetting::setting() = career;
    for (auto _ : run) {
        PlayerSetting::Save();
        // With 0 the write is awaited only while the clock is paused, so that it can't run on into
        // the next round's time. With 1 this wait is timed, and the later one finds nothing left
        // from this round.
        if (run.range(0)) PlayerSetting::FinishWriting();
        run.PauseTiming();
        PlayerSetting::FinishWriting();
        run.ResumeTiming();
    }
}
BENCHMARK(SaveAtAWin)->ArgName("waits")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->UseRealTime();

// The reader is a template argument, so the loop calls it directly and no function pointer adds to
// the few nanoseconds measured.
template <auto Reader>
void FlagRead(benchmark::State& run) {
    LongCareer();
    for (auto _ : run) benchmark::DoNotOptimize(Reader());
}
BENCHMARK(FlagRead<PZ::ABTest::NewStarRule>)->Name("FlagRead/bool");
BENCHMARK(FlagRead<PZ::ABTest::LevelsVariant>)->Name("FlagRead/int");
BENCHMARK(FlagRead<PZ::ABTest::TimeScale>)->Name("FlagRead/float");
BENCHMARK(FlagRead<PZ::ABTest::ABPlan>)->Name("FlagRead/text");
BENCHMARK(FlagRead<PZ::ABTest::LevelRedirectADPlan>)->Name("FlagRead/part");

}   // namespace
