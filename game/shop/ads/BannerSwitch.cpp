/*
 * Measures the frame rate about once a second while a banner shows, and asks `Win_HighlightBanner`
 * to hide it when the average is low. That call stops the watch, and may start it again with the
 * banner for slow devices.
 */
#include "game/shop/ads/BannerSwitch.h"

#include <numeric>

#include "game/shop/ads/Win_HighlightBanner.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Presenter.h"
#include "runtime/scene/Registry.h"

static rt::Static<rt::Ref<BannerSwitch>> bannerSwitch;

BannerSwitch& BannerSwitch::Instance() {
    // Adding the component has to run `Created` at once, since the next line reads the reference
    // set there.
    if (!*bannerSwitch) rt::Object::Create("BannerSwitch").Add<BannerSwitch>();
    return **bannerSwitch;
}

void BannerSwitch::Created() {
    if (*bannerSwitch) return Owner().Destroy();
    *bannerSwitch = this;
    Owner().Persist();
}

rt::Routine BannerSwitch::Watch() {
    for (;;) {
        co_await rt::Until([this] { return working; });
        rt::Log::Info("BannerSwitch start working");
        while (working) {
            const double since = rt::Clock::UnscaledTime();
            const int64_t firstFrame = rt::Clock::Frame();
            co_await rt::Until([since] { return rt::Clock::UnscaledTime() >= since + 1; });
            if (rt::Presenter::IsCalm()) {   // slow on purpose
                recordFpses.clear();
                continue;
            }
            const double rate =
                static_cast<double>(rt::Clock::Frame() - firstFrame) / (rt::Clock::UnscaledTime() - since);
            // `HideBanner` may have come during the second just measured, so `working` is asked
            // again.
            if (!working || !IsSlowAfter(static_cast<float>(rate)) || ShowingLowFPS) continue;
            Win_HighlightBanner::HideBanner(true);
            break;
        }
        recordFpses.clear();
        rt::Log::Info("BannerSwitch stop working");
    }
}

// The first ten rates give no verdict. The eleventh pushes out the oldest, and from then on the
// last ten are averaged: ten rates of 44 are slow, ten of 45 are not.
bool BannerSwitch::IsSlowAfter(float framesPerSecond) {
    recordFpses.push_back(framesPerSecond);
    if (recordFpses.size() <= recordNumber) return false;
    recordFpses.pop_front();
    return std::accumulate(recordFpses.begin(), recordFpses.end(), 0.f) / recordNumber < 45;
}
