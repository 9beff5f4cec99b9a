// What compression, braids and depth of field cost, and how true the encoders are. "CPU" counts all threads.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>
#include <set>

#include "game/avatar/compression/MatchAvatarCompression.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/hair/BraidManager.h"
#include "game/avatar/hair/MatchHair.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/model/PlayerRenderers.h"
#include "game/gamedata/GameData.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Template.h"
#include "tools/look/scenes/Likeness.h"
#include "tools/look/scenes/Scenes.h"

static void InAllThreads(benchmark::internal::Benchmark* measured) {
    // CPU time is taken for the whole process, since work handed to other threads would be missing
    // from the main thread's own time. Real time steers the number of iterations where none is
    // fixed.
    measured->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
}

/// 25 men with their hair atlases, as a match begins.
static void CompressMatch(benchmark::State& state) {
    // Declared before the game and therefore destroyed after it. Without a driver the benchmark is
    // skipped with a message and the others still run.
    const auto gpu = rt::Gpu::Offscreen(64, 64);
    if (!gpu) return state.SkipWithError("no OpenGL ES driver");
    const StagedGame game;
    StagedGame::CompressTextures(static_cast<int>(state.range(0)));
    auto& hair = rt::Object::Create("Match").Add<PZ::MatchHair>();
    std::vector<rt::Object*> men;
    // The copies are made once and dressed again in every pass, so loading the template and
    // copying the men stay out of the time.
    for (int man = 0; man < 25; ++man)
        men.push_back(&rt::Template::Load("Assets/GameData/Player/skin")->Copy(hair.Owner()));
    // One pass opens the hair, dresses all three groups and only then completes it. The spans
    // cover the 25 men without overlap: 0 to 10, 11 to 21, and the last three, 22 to 24.
    const auto dress = [&] {
        hair.Open();
        hair.Begin(false);
        TeamAvatarHelper::Apply(std::span(men).first(11), 1001, {}, false, {}, -1, true);
        TeamAvatarHelper::Apply(std::span(men).subspan(11, 11), 11002, {}, false, {}, -1, true);
        TeamAvatarHelper::Apply(std::span(men).last(3), 1001, {}, true, {}, -1, true);
        hair.Complete();
        gpu->Present();
    };
    dress();   // builds the shaders
    for (auto _ : state) dress();
}
BENCHMARK(CompressMatch)->ArgName("mode")->DenseRange(0, 2)->Iterations(3)->Apply(InAllThreads);

/// Peak signal-to-noise ratios over a man in the home kit of each club and nation.
static void CompressAllKits(benchmark::State& state) {
    using RuntimeTextureCompression::MatchAvatarCompression;
    const auto gpu = rt::Gpu::Offscreen(64, 64);
    if (!gpu) return state.SkipWithError("no OpenGL ES driver");
    const StagedGame game;
    StagedGame::CompressTextures(static_cast<int>(state.range(0)));
    // A set, because clubs may share an AvatarId and each kit should weigh once in the median.
    std::set<int> kits;
    for (const auto& club : PZ::GameData::Loaded().Clubs) kits.insert(club.AvatarId);
    // Filled inside the timed loop, so a second iteration would enter every kit twice. That is why
    // the benchmark is registered with exactly one.
    std::vector<double> ratios;
    for (auto _ : state)
        for (const int id : kits) {
            MatchAvatarCompression::BeginBatch();
            // The id also picks the man, which varies the rows without chance: 1001 % 11 is row 0,
            // 11002 % 11 is row 2. Each team needs at least 11 rows.
            const auto [kit, look] = TeamAvatarHelper::ParsePlayerInfo(
                TeamAvatarHelper::ReadTeamRows(id)[id % 11], TeamAvatarHelper::GetApproximateNumberColor(id),
                false, -1, 1);
            const auto plain = PlayerAppearanceTool::GetUniformSkinTex(&kit, &look, true);
            const auto small = MatchAvatarCompression::Compress(plain);
            // Decoding and comparing lie within the timed loop as well, so the time here is not
            // that of compression alone; CompressMatch is the one to read for speed.
            const rt::Image pixels = Decoded(*small, MatchAvatarCompression::UVScale(small));
            ratios.push_back(SignalToNoise(Decoded(*plain), pixels));
        }
    // A low ratio means a large error, so after sorting the worst kit is at the front. With an
    // even number of kits the median is the upper of the middle two: index 2 of 4.
    std::ranges::sort(ratios);
    state.counters = {{"kits", double(ratios.size())},
                      {"worst dB", ratios.front()},
                      {"median dB", ratios[ratios.size() / 2]}};
}
// Starts at mode 1, whereas CompressMatch also runs mode 0.
BENCHMARK(CompressAllKits)->ArgName("mode")->DenseRange(1, 2)->Iterations(1)->Apply(InAllThreads);

/// One step of six heads of hair.
static void SwingBraids(benchmark::State& state) {
    const auto gpu = rt::Gpu::Offscreen(64, 64);
    if (!gpu) return state.SkipWithError("no OpenGL ES driver");
    const StagedGame game;
    for (const char* cut :
         {"hair_horsetail", "hair_horsetail", "hair_braid", "hair_braid", "hair_plaits", "hair_locks"})
        rt::Template::Load("Assets/GameData/Player/skin")
            ->Copy()
            .Get<PlayerRenderers>()
            ->checkHair(cut, false);
    // One whole frame runs before the braids are stepped by hand; the timed steps then leave the
    // rest of the frame out.
    rt::Frame::Run(1.0 / 60);
    const auto step = [&] {
        BraidManager::Instance().Refresh();
        BraidManager::Instance().Step();
        gpu->Present();
    };
    // A first step outside the loop keeps one-time work out of the average.
    step();
    for (auto _ : state) step();
}
BENCHMARK(SwingBraids)->Apply(InAllThreads);

/// Sharp and soft frames in turn, so that a busy machine slows both alike.
static void DepthOfField(benchmark::State& state) {
    const auto gpu = rt::Gpu::Offscreen(720, 1280);
    if (!gpu) return state.SkipWithError("no OpenGL ES driver");
    const StagedGame game;
    StagedGame::SetQuality(3);
    Moment moment("close");
    Common::FastDepthOfField& blur = moment.FocusOnHero();
    moment.stage.Lens().SetEnabled(true);
    const auto frame = [&](bool isSoft) {
        blur.SetEnabled(isSoft);
        // std::clock counts the CPU time of the process, not the time that passes, so waiting
        // costs nothing here. The ticks need no conversion, as only a ratio of them is reported.
        const std::clock_t before = std::clock();
        rt::Frame::Run(1.0 / 60);
        gpu->Present();
        return double(std::clock() - before);
    };
    frame(true);   // builds the shaders
    double sharp = 0, soft = 0;
    for (auto _ : state) {
        sharp += frame(false);
        soft += frame(true);
    }
    // Sums are divided, not single frames, which evens out outliers: 40 sharp frames of 10 ms and
    // 40 soft ones of 15 ms give 600 / 400 = 1.5.
    state.counters["times the close-up"] = soft / sharp;
}
BENCHMARK(DepthOfField)->Iterations(40)->Apply(InAllThreads);
