// Speed of the design tables. They must ship: build the target `content` first.

#include <benchmark/benchmark.h>

#include "game/foundation/data/Csv.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/net/save/EasySave.h"
#include "game/remoteconfig/ABTest.h"
#include "tools/measure/bench/OwnSave.h"

namespace {

// The constructor body loads the tables once before a benchmark's loop begins, so a missing
// content build ends the run with a clear error and never shows up as a time.
struct TablesOfANewPlayer : OwnSave {
    TablesOfANewPlayer() {
        if (!Common::Util::IsCsvExist("gamedata/B/scenes.csv"))
            throw rt::Error("no tables: build the target `content`");
        PZ::ABTest::UsingDefaults();
        PZ::GameData::Init();
    }
};

void LoadAllTables(benchmark::State& state) {
    const TablesOfANewPlayer game;
    // The constructor has already called Init once, so each pass measures loading the tables
    // again, not the first load.
    for (auto _ : state) PZ::GameData::Init();
}
BENCHMARK(LoadAllTables)->Unit(benchmark::kMillisecond);

void PrepareAMatch(benchmark::State& state) {
    const TablesOfANewPlayer game;
    EasySave::SetString("season_club", "Club_Reserve_EnglishA_HarwickTown");
    PZ::GameData::ChooseSeasonClub(PZ::GameData::GetSeasonById(1), 0, 0);
    // The scenes go round from 1 to 20: scene 19 gives 20, and scene 20 starts again at 1. The
    // time is thus an average over twenty matches.
    int scene = 0;
    for (auto _ : state)
        if (!PZ::GameDataEffective::SetupForSeason(scene++ % 20 + 1))
            return state.SkipWithError("a match cannot be prepared");
}
BENCHMARK(PrepareAMatch)->Unit(benchmark::kMicrosecond);

void LookUpAText(benchmark::State& state) {
    const TablesOfANewPlayer game;
    const std::string id = "Str_National_Japan";
    // DoNotOptimize keeps the compiler from dropping a lookup whose result nobody reads.
    for (auto _ : state) benchmark::DoNotOptimize(PZ::GameData::GetString(id));
}
BENCHMARK(LookUpAText);

}   // namespace
