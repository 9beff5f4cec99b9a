/*
 * Keeps a single banner view and passes the service's news about it on to the game. The first call
 * to display creates the view and starts its load; later calls just change visibility. A wish that
 * comes while the load still runs is kept in the view and applied when the load ends. The
 * service's callback queues its events for the main thread, where the handlers change the view and
 * tell the receiver.
 */
#include <cmath>

#include "game/foundation/AppState.h"
#include "game/foundation/GameStatus.h"
#include "game/foundation/MonoHelper.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/ADMobSDK.h"
#include "game/shop/ads/BannerSwitch.h"
#include "runtime/core/Log.h"
#include "runtime/device/Profile.h"

namespace Assets::Scripts::Ads {

using PZ::ABTest;

namespace {

/// Pixels for one of the service's units, of which an inch has 160.
float DeviceScale() {
    const rt::Profile& device = rt::Profile::Current();
    // At 320 dpi a unit is 2 pixels. Without a known density the screen counts as 411 units wide.
    // The max keeps the scale above zero, as CreateBanner divides by it.
    return device.dpi > 0 ? device.dpi / 160 : static_cast<float>(std::max(device.screenWidth, 1)) / 411;
}

void LogBannerContent(std::string_view event) {
    constexpr const char* states[] = {"InMatch", "MatchEnd", "LevelTour", "Others"};
    // The state's number is the index, so the names must stand in the order of the enum's values.
    EventLog::LogEvent(event, "position", states[static_cast<size_t>(GameStatus::CurrentState())]);
}

}   // namespace

void ADMobSDK::ShowBanner(bool display, int position, AdsBannerDelegate& receiver) {
    if (!_initialed) return rt::Log::Error("admob call ShowBanner before initial");
    // Hiding leaves the receiver alone, so a load that ends later still tells whoever last asked
    // for display.
    if (display) bannerDelegate = &receiver;
    if (!bannerView) return display ? CreateBanner(position) : void();
    bannerView->isShown = display;
    if (bannerView->isLoaded) rt::Ads::SetBannerShown(bannerView->unit, display);
    display ? receiver.BannerOpend() : LogExtra("banner_hide");
}

void ADMobSDK::CreateBanner(int position) {
    const int plan =
        BannerSwitch::Instance().ShowingLowFPS ? ABTest::BannerPlanLowFPS() : ABTest::BannerPlan();
    bannerView.emplace().unit = ParseCode(AdFormat::Banner, plan);
    rt::Ads::Request request = NewRequest();
    // The scale turns pixels into units, and the banner takes nine tenths of them: 1242 pixels at
    // a scale of 3 are 414 units, and 372.6 is cut to 372.
    request.bannerWidth =
        static_cast<int>(static_cast<float>(rt::Profile::Current().screenWidth) / DeviceScale() * 0.9f);
    request.bannerPosition = position;
    if (ABTest::MemoryProgressKeyValueSwitch()) request.targeting = ABTest::GetMemoryProgressGroup();
    const auto told = [this](const rt::ServiceAnswer& event) {
        Common::MonoHelper::RunTaskInMainThread([this, event] { OnBannerEvent(event); });
    };
    rt::Ads::Load(rt::Ads::Format::Banner, bannerView->unit, told, request);
    LogExtra("banner_request");
}

void ADMobSDK::OnBannerEvent(const rt::ServiceAnswer& event) {
    if (event.result == "loaded") return HandleOnBannerLoaded(event);
    if (event.result == "failed") return LogExtra("banner_failed_load", {{"message", ""}});
    if (event.result == "paid")
        return HandleOnPaid(AdFormat::Banner, ValueOf(event), bannerView->response.Text("source"), 0);
    if (event.result == "opened") return LogBannerContent("banner_open");
    if (event.result != "closed") return;
    LogBannerContent("banner_close");
    PZ::AppState::Instance().JustWatchedVideo = 1;
}

void ADMobSDK::HandleOnBannerLoaded(const rt::ServiceAnswer& response) {
    bannerView->response = response;
    bannerView->isLoaded = true;
    // Applies the latest wish: a hide during the load has left isShown false.
    rt::Ads::SetBannerShown(bannerView->unit, bannerView->isShown);
    LogExtra("banner_on_load", {{"tunnel", response.Text("adapter")}});
    bannerDelegate->BannerOpend();
}

float ADMobSDK::GetBannerHeightInPixels() const {
    constexpr int usualHeight = 50;   // the service's units
    const bool isThere = bannerView && bannerView->isLoaded;
    // 50 units at a scale of 2.625 give 131.25, rounded to 131 pixels.
    const float height =
        isThere
            ? std::round(static_cast<float>(bannerView->response.Int("height", usualHeight)) * DeviceScale())
            : 0;
    rt::Log::Info("Banner Height:{0}", height);
    return height;
}

}   // namespace Assets::Scripts::Ads
