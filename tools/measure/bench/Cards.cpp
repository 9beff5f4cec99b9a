// What the opening of a pack of cards costs. Needs the built content.

#include <benchmark/benchmark.h>

#include <algorithm>

#include "game/cardcollection/WindowID.h"
#include "game/cardcollection/opening/UI_CardCollectionOpen.h"
#include "game/cardcollection/rules/CardCollectionManager.h"
#include "game/cardcollection/rules/CardCollectionSave.h"
#include "game/foundation/windows/ViewManager.h"
#include "game/level/SceneHelper.h"
#include "game/net/save/PlayerSetting.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "tools/common/Timing.h"
#include "tools/look/scenes/Map.h"

namespace {

// Plays to 30 first, which is past the 27 set below as the collection's level. The remote values
// are set before Activate, so that it finds them.
void OpenCards(MapVisit& visit) {
    visit.PlayUpTo(30);
    for (const auto& [key, value] : {std::pair{"card_collection_event_id", "1"},
                                     {"card_collection_level", "27"},
                                     {"card_collection_calendar", "2026-1-1,2099-12-31"}})
        PZ::ABTest::SetRemoteValue(key, value);
    CardCollectionManager::Activate();
    visit.Wait(2);   // its packs arrive
}

/// The largest pack, drawn, from the tap until its cards lie face up: the main thread's share of each frame.
/// Target: below 16 ms.
void CardPackOpens(benchmark::State& run) {
    using State = UI_CardCollectionOpen::OpenState;
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    if (!gpu) return run.SkipWithError("no OpenGL ES driver");
    for (auto _ : run) {
        // Off while the visit is prepared and on again shortly before the tap, so that only the
        // part of interest is watched.
        gpu->isWatched = false;
        MapVisit visit({});
        OpenCards(visit);
        // The screen is told its pack before the scene that shows it is opened.
        UI_CardCollectionOpen::Prepare({.BagType = CardCollectionConfig::BagTypeLegendary});
        SceneHelper::SwitchToCardCollectionOpen();
        visit.Wait(1);
        gpu->isWatched = true;
        visit.Wait(0.2f);

        // The instance belongs to the scene just opened, so the waits above have to come before
        // this.
        const UI_CardCollectionOpen& screen = *UI_CardCollectionOpen::Instance();
        screen.Owner().Find("Open")->Get<rt::Button>()->Click();
        std::vector<double> frameTimes;
        // Every short wait is timed by itself until the screen waits for a decision, so the number
        // of samples follows the length of the opening.
        while (screen.State() != State::WaitDecision) {
            const double began = ThreadMilliseconds();
            visit.Wait(0.01f);
            frameTimes.push_back(ThreadMilliseconds() - began);
        }
        // The middle frame, the one that 95 % stay within, and the slowest.
        run.counters["frame_ms"] = Quantile(frameTimes, 0.5);
        run.counters["frame_ms_95"] = Quantile(frameTimes, 0.95);
        run.counters["frame_ms_most"] = Quantile(frameTimes, 1);
        run.counters["late_frames"] = std::ranges::count_if(frameTimes, [](double ms) { return ms > 16; });
    }
}
// The benchmark's own time includes the whole preparation, so the counters hold the result. They
// are overwritten in each iteration, hence just one.
BENCHMARK(CardPackOpens)->Unit(benchmark::kMillisecond)->Iterations(1);

/// Twice through a full album, two pages a second: the frames in which a page turns. Target: below 16 ms.
void AlbumPages(benchmark::State& run) {
    const auto gpu = rt::Gpu::Offscreen(547, 972);
    if (!gpu) return run.SkipWithError("no OpenGL ES driver");
    for (auto _ : run) {
        // As in CardPackOpens, the preparation isn't watched.
        gpu->isWatched = false;
        MapVisit visit({});
        OpenCards(visit);
        PlayerSetting::StopSaving();   // in lock-step a new page would wait for the disk
        // Collects every card of every binder, so that no page is measured half empty.
        for (const auto& [binder, cards] : CardCollectionConfig::BinderCards())
            for (const CardCollectionBinderCard& card : cards)
                CardCollectionSave::CollectCard(binder, card.CardId);
        const rt::Object& binder =
            Common::ViewManager::Instance()
                .OpenWindow(Common::WindowID::Win_CardCollectionBinderDetail, std::any(1))
                ->Owner();
        visit.Wait(1);
        gpu->isWatched = true;
        visit.Wait(1);
        const size_t pages = CardCollectionConfig::BinderIds().size();
        std::vector<double> first, again;
        // The first round meets each page new, the second meets it again: with 10 pages, turns 0
        // to 9 go to `first` and 10 to 19 to `again`. This counts on Next leading from the last
        // page back to the first.
        for (size_t turn = 0; turn < 2 * pages; ++turn) {
            // The click itself lies outside the timing; what is timed is the frame that follows
            // it.
            binder.FindBelow("Next")->Get<rt::Button>()->Click();
            (void)gpu->WholeWindow().Read();                      // the frames before are drawn
            // Wall time, unlike the thread time in CardPackOpens, because a main thread that waits
            // uses no time of its own.
            const double began = Milliseconds(CLOCK_MONOTONIC);   // it may wait for a picture's decoder
            visit.Wait(0.01f);
            (turn < pages ? first : again).push_back(Milliseconds(CLOCK_MONOTONIC) - began);
            // Lets the page come to rest before the next click, and makes it about two pages a
            // second.
            visit.Wait(0.5f);
        }
        // The two sets are kept apart because a page seen for the first time may have pictures to
        // load, which would vanish in a common median.
        run.counters["first_ms"] = Quantile(first, 0.5);
        run.counters["first_ms_most"] = Quantile(first, 1);
        run.counters["first_late"] = std::ranges::count_if(first, [](double ms) { return ms > 16; });
        run.counters["again_ms"] = Quantile(again, 0.5);
        run.counters["again_ms_most"] = Quantile(again, 1);
        run.counters["again_late"] = std::ranges::count_if(again, [](double ms) { return ms > 16; });
    }
}
BENCHMARK(AlbumPages)->Unit(benchmark::kMillisecond)->Iterations(1);

}   // namespace
