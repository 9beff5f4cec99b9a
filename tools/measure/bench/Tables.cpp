// Speed of the design tables. They must ship: build the target `content` first.

#include <benchmark/benchmark.h>

#include <filesystem>

#include "game/foundation/data/Csv.h"
#include "game/gamedata/GameDataEffective.h"
#include "game/gamedata/career/SeasonClub.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/assets/Files.h"

namespace {

/// A new player, in a folder of his own.
bool StartGame(benchmark::State& state) {
    const std::string folder = std::filesystem::temp_directory_path() / "goalrush-bench-tables";
    rt::Folders::UseRoot(folder);
    rt::Folders::SupplySave(folder + "/save");
    if (!Common::Util::IsCsvExist("gamedata/B/scenes.csv")) {
        state.SkipWithError("no tables: build the target `content`");
        return false;
    }
    if (!PlayerSetting::Load()) return false;
    PZ::ABTest::UsingDefaults();
    PZ::GameData::Init();
    return true;
}

void LoadAllTables(benchmark::State& state) {
    if (!StartGame(state)) return;
    for (auto _ : state) PZ::GameData::Init();
}
BENCHMARK(LoadAllTables)->Unit(benchmark::kMillisecond);

void PrepareAMatch(benchmark::State& state) {
    if (!StartGame(state)) return;
    EasySave::SetString("season_club", "Club_Reserve_EnglishA_HarwickTown");
    PZ::GameData::ChooseSeasonClub(PZ::GameData::GetSeasonById(1), 0, 0);
    int scene = 0;
    for (auto _ : state)
        if (!PZ::GameDataEffective::SetupForSeason(scene++ % 20 + 1))
            return state.SkipWithError("a match cannot be prepared");
}
BENCHMARK(PrepareAMatch)->Unit(benchmark::kMicrosecond);

void LookUpAText(benchmark::State& state) {
    if (!StartGame(state)) return;
    const std::string id = "Str_National_Japan";
    for (auto _ : state) benchmark::DoNotOptimize(PZ::GameData::GetString(id));
}
BENCHMARK(LookUpAText);

}   // namespace
