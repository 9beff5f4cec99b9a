// Speed of drawing and text. Whole pictures need OpenGL ES; LP_NUM_THREADS sets the threads of the software
// driver.

#include <benchmark/benchmark.h>

#include "game/avatar/dressing/HairTextureAtlas.h"
#include "game/avatar/dressing/PlayerAppearanceTool.h"
#include "game/avatar/kits/TeamAvatarHelper.h"
#include "game/avatar/kits/TexturePool.h"
#include "game/stadium/stands/Crowd.h"
#include "game/ui/Inks.h"
#include "game/ui/graphics/AutoGraphicQuality.h"
#include "runtime/draw/Camera.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/scene/Frame.h"
#include "runtime/scene/Template.h"
#include "runtime/text/TextDraw.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Register.h"
#include "runtime/ui/UiText.h"
#include "tools/look/scenes/Scenes.h"

// Lays the text out anew each time; DoNotOptimize keeps the compiler from dropping a result that
// nobody uses.
static void MeasureLabel(benchmark::State& state) {
    const rt::TextStyle style;
    for (auto _ : state)
        benchmark::DoNotOptimize(rt::TextLayout("Your win streak of 2 ends here.", style, {600, 200}));
}
BENCHMARK(MeasureLabel);

/// 5,000 labels on a page, of which so many get another text each frame.
static void PageOfLabels(benchmark::State& state) {
    rt::RegisterUi();
    auto& page = rt::Object::Create("Page");
    page.Add<rt::UiBox>();
    page.Add<rt::Canvas>();
    std::vector<rt::UiText*> labels;
    for (int i = 0; i < 5000; ++i) {
        auto& object = rt::Object::Create("Label", page);
        object.Add<rt::UiBox>().SetSize({400, 80});
        labels.push_back(&object.Add<rt::UiText>());
        labels.back()->SetText("Your win streak ends here.");
    }
    int turn = 0;
    // Two texts take turns, so that each SetText brings a real change and not the text the label
    // already has.
    for (auto _ : state) {
        ++turn;
        for (int i = 0; i < state.range(0); ++i)
            labels[i]->SetText(turn % 2 ? "Win three in a row." : "Say hello.");
        // Asks all 5,000 for their layout, so that changed labels are laid out within the measured
        // time and the others show what asking costs.
        for (const rt::UiText* label : labels) benchmark::DoNotOptimize(label->LaidOut().Size());
    }
    // Removed at once, so that the next run doesn't carry these labels along.
    page.DestroyNow();
}
BENCHMARK(PageOfLabels)->ArgName("changed")->Arg(0)->Arg(50)->Unit(benchmark::kMillisecond);

/// 300 widgets: a plate, an icon and a word each, over two pages of pictures and one of letters.
static void FillWidgets(rt::Batch& batch, const rt::Texture& plates, const rt::Texture& icons,
                        const rt::TextLayout& word) {
    // Six columns and 50 rows: the last widget, 299, stands in column 5 and row 49 at (600, 1225)
    // and ends at (712, 1247), just inside the 720 x 1280 target.
    for (int i = 0; i < 300; ++i) {
        const float x = static_cast<float>(i % 6) * 120, y = static_cast<float>(i / 6) * 25;
        // The textures alternate within each widget, so the number of calls shows how well the
        // batch puts equal ones together.
        batch.Quad(&plates, {x, y, 112, 22}, inks::Sun.color);
        batch.Quad(&icons, {x + 4, y + 3, 16, 16});
        rt::DrawText(batch, word, rt::TextPlace::At({x + 24, y}, 0.4f), {.color = inks::Night.color});
    }
}

static void WidgetPage(benchmark::State& state) {
    // With 0 there is no driver, which leaves the cost of filling the batch and handing it over.
    // Made first, so that it is destroyed after the textures and the target.
    const auto gpu = state.range(0) ? rt::Gpu::Offscreen(720, 1280) : nullptr;
    const rt::Texture plates(64, 64, rt::PixelFormat::Rgba), icons(64, 64, rt::PixelFormat::Rgba);
    const rt::TextLayout word("Settings", {});
    rt::RenderTarget target(720, 1280);
    rt::Batch batch;
    FillWidgets(batch, plates, icons, word);
    batch.Draw(target);   // builds the shader and draws the letters for the first time
    for (auto _ : state) {
        FillWidgets(batch, plates, icons, word);
        batch.Draw(target);
        // Part of the measured time, so that the driver's share counts as well.
        if (gpu) gpu->Present();
    }
    state.counters["calls"] = batch.DrawCalls();
}
BENCHMARK(WidgetPage)->ArgName("drawn")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// What a match costs to load: 28 men, from the files or with their textures known.
static void DressMen(benchmark::State& state) {
    const auto gpu = rt::Gpu::Offscreen(720, 1280);
    if (!gpu) return state.SkipWithError("no OpenGL ES driver");
    const StagedGame game;
    std::vector<rt::Object*> men;
    const auto model = rt::Template::Load("Assets/GameData/Player/skin");
    for (int man = 0; man < 28; ++man) men.push_back(&model->Copy());
    const auto dress = [&] {
        // Cleared in both cases, so hair is put together again even when the other textures are
        // known.
        HairTextureAtlas::Instance().ClearCache();
        // Men 0 to 10 and 11 to 21 are the two teams, 22 to 24 a group of three dressed with the
        // first team's number, and 25 to 27 the officials: 11 + 11 + 3 + 3 = 28.
        TeamAvatarHelper::Apply(std::span(men).first(11), 1001, {}, false, {}, -1, true);
        TeamAvatarHelper::Apply(std::span(men).subspan(11, 11), 11002, {}, false, {}, -1, true);
        TeamAvatarHelper::Apply(std::span(men).subspan(22, 3), 1001, {}, true, {}, -1, true);
        TeamAvatarHelper::ApplyOfficials(std::span(men).last(3), 1001, {}, {});
        gpu->Present();
    };
    dress();   // builds the shaders
    for (auto _ : state) {
        // The comma puts both calls under the condition. They run inside the measured loop, so
        // emptying the caches is part of the figure for 0.
        if (!state.range(0)) PlayerAppearanceTool::ClearAssets(), TexturePool::Instance().ClearPool(true);
        dress();
    }
}
// Counts the processor time of all threads, since loading needn't stay on the main one.
BENCHMARK(DressMen)->ArgName("known")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

/// A whole frame in which every man has moved. "CPU" counts all threads.
static void DrawMatch(benchmark::State& state, const char* name, const Stage::Match& match,
                      bool cheers = false) {
    const auto gpu = rt::Gpu::Offscreen(720, 1280);
    if (!gpu) return state.SkipWithError("no OpenGL ES driver");
    const StagedGame game;
    // Set before the moment is built, so that its men and ground are made at this quality.
    Common::AutoGraphicQuality::SetQualityLevel(static_cast<int>(state.range(0)));
    Moment moment(name, {720, 1280}, match);
    if (cheers) {
        Crowd::Instance()->ActiveCelebration(true, false);
        // Gives the celebration a second to get going, so that the measured frames show it.
        moment.stage.Wait(1);
    }
    rt::Camera& lens = moment.stage.Lens();
    lens.SetEnabled(true);
    float step = 0.001f;
    // The step changes its sign each time, so the men move by 0.001 to and fro: each frame finds
    // them moved, yet after two they are back and the picture stays comparable.
    const auto frame = [&] {
        step = -step;
        for (const auto& man : moment.men) man->Place().Translate({step, 0, 0});
        rt::Frame::Run(1.0 / 60);
        gpu->Present();
    };
    frame();   // builds the shaders
    for (auto _ : state) frame();
    // Read after the loop, so these describe a single frame, the last one, and not a sum.
    state.counters["calls"] = lens.Drawn().calls;
    state.counters["triangles"] = lens.Drawn().triangles;
}

static void AtEachQuality(benchmark::internal::Benchmark* measured) {
    measured->ArgName("quality")->Arg(0)->Arg(1)->Arg(2)->Arg(5);
    // Real time decides how many iterations are run; the processor time of all threads together
    // may be far longer than the frame.
    measured->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
}
// For the variants, which are compared with `play` at the same quality.
static void AtQuality1(benchmark::internal::Benchmark* measured) {
    measured->ArgName("quality")
        ->Arg(1)
        ->Unit(benchmark::kMillisecond)
        ->MeasureProcessCPUTime()
        ->UseRealTime();
}
BENCHMARK_CAPTURE(DrawMatch, aiming, "aim", {})->Apply(AtEachQuality);
BENCHMARK_CAPTURE(DrawMatch, play, "play", {})->Apply(AtEachQuality);
// The same scene as `play` with another climate, so the difference between the two is what the
// climate costs.
BENCHMARK_CAPTURE(DrawMatch, night, "play", {.climate = 3})->Apply(AtEachQuality);
BENCHMARK_CAPTURE(DrawMatch, close, "close", {})->Apply(AtEachQuality);
// The last argument turns on the crowd's celebration, which the other cases leave off.
BENCHMARK_CAPTURE(DrawMatch, cheering, "play", {}, true)->Apply(AtQuality1);
BENCHMARK_CAPTURE(DrawMatch, rain, "play", {.climate = 4})->Apply(AtQuality1);
// From here on only the ground changes, which makes the stadiums comparable with each other.
BENCHMARK_CAPTURE(DrawMatch, s3, "play", {.ground = "s3"})->Apply(AtQuality1);
BENCHMARK_CAPTURE(DrawMatch, s1_new, "play", {.ground = "s1_new"})->Apply(AtQuality1);
BENCHMARK_CAPTURE(DrawMatch, city_training, "play", {.ground = "city_training"})->Apply(AtQuality1);
BENCHMARK_CAPTURE(DrawMatch, beach, "play", {.ground = "beach_ingame"})->Apply(AtQuality1);
