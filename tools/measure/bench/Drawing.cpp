// Speed of drawing and text. Whole pictures need OpenGL ES; LP_NUM_THREADS sets the threads of the software
// driver.

#include <benchmark/benchmark.h>

#include "runtime/draw/Gpu.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/text/TextDraw.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/Register.h"
#include "runtime/ui/UiText.h"
#include "tools/look/scenes/Scenes.h"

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
    for (auto _ : state) {
        ++turn;
        for (int i = 0; i < state.range(0); ++i)
            labels[i]->SetText(turn % 2 ? "Win three in a row." : "Say hello.");
        for (const rt::UiText* label : labels) benchmark::DoNotOptimize(label->LaidOut().Size());
    }
    page.DestroyNow();
}
BENCHMARK(PageOfLabels)->ArgName("changed")->Arg(0)->Arg(50)->Unit(benchmark::kMillisecond);

/// 300 widgets: a plate, an icon and a word each, over two pages of pictures and one of letters.
static void FillWidgets(rt::Batch& batch, const rt::Texture& plates, const rt::Texture& icons,
                        const rt::TextLayout& word) {
    for (int i = 0; i < 300; ++i) {
        const float x = static_cast<float>(i % 6) * 120, y = static_cast<float>(i / 6) * 25;
        batch.Quad(&plates, {x, y, 112, 22}, inks::Sun.color);
        batch.Quad(&icons, {x + 4, y + 3, 16, 16});
        rt::DrawText(batch, word, rt::TextPlace::At({x + 24, y}, 0.4f), {.color = inks::Night.color});
    }
}

static void WidgetPage(benchmark::State& state) {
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
        if (gpu) gpu->Present();
    }
    state.counters["calls"] = batch.DrawCalls();
}
BENCHMARK(WidgetPage)->ArgName("drawn")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

/// A frame of the match engine with 22 men and 3 officials, pitch, goals, crowd and 30 labels, up to the
/// calls of the driver.
static void PrepareFrame(benchmark::State& state) {
    MatchPicture picture(Harwick());
    const rt::View view = FillEngine(picture);
    const auto frame = PlayedFrame();
    rt::RenderTarget screen(720, 1280);
    rt::Batch hud;
    const rt::TextLayout word("Power shot", {});
    for (auto _ : state) {
        picture.Show(frame);
        picture.Draw(view, screen);
        for (int i = 0; i < 30; ++i)
            rt::DrawText(hud, word, rt::TextPlace::At({10, static_cast<float>(i) * 40}, 0.5f));
        hud.Draw(screen);
    }
}
BENCHMARK(PrepareFrame)->Unit(benchmark::kMillisecond);

/// What a match costs to load, for each man.
static void PaintMan(benchmark::State& state) {
    const FigureLook look{.kit = {.pattern = KitPattern::Slash}, .number = 9, .name = "Tarrow"};
    for (auto _ : state) benchmark::DoNotOptimize(PaintSheet(look));
}
BENCHMARK(PaintMan)->Unit(benchmark::kMillisecond);

static void BuildNearBody(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(BuildBody(0));
}
BENCHMARK(BuildNearBody)->Unit(benchmark::kMillisecond);

static void DrawMatch(benchmark::State& state, rt::View (*fill)(MatchPicture&)) {
    const auto gpu = rt::Gpu::Offscreen(720, 1280);
    if (!gpu) return state.SkipWithError("no OpenGL ES driver");
    MatchPicture picture(Harwick());
    const rt::View view = fill(picture);
    picture.TurnSun(view);
    picture.Draw(view, gpu->Screen());   // the first one builds the shaders
    gpu->Present();
    for (auto _ : state) {
        picture.Draw(view, gpu->Screen());
        gpu->Present();
        picture.seconds += 1.f / 60;
    }
}
BENCHMARK_CAPTURE(DrawMatch, aiming, FillAim)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(DrawMatch, play, FillPlay)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK_CAPTURE(DrawMatch, close, FillCloseUp)->Unit(benchmark::kMillisecond)->UseRealTime();
