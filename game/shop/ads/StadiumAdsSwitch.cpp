/*
 * Links the stadium advert service to the game: it is started once with limits that suit the
 * device's memory, told the camera by name, and its events come back on the main thread. Revenue
 * is summed for each currency until it is large enough to report.
 */
#include "game/shop/ads/StadiumAdsSwitch.h"

#include "game/foundation/log/EventLog.h"
#include "game/net/save/EasySave.h"
#include "game/platform/OnMainThread.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"
#include "runtime/scene/Registry.h"
#include "runtime/services/Ads.h"

static rt::Static<rt::Ref<StadiumAdsSwitch>> stadiumAdsSwitch;

StadiumAdsSwitch& StadiumAdsSwitch::Instance() {
    if (!*stadiumAdsSwitch) rt::Object::Create("StadiumAdsSwitch").Add<StadiumAdsSwitch>();
    return **stadiumAdsSwitch;
}

void StadiumAdsSwitch::Created() {
    if (*stadiumAdsSwitch) return Owner().Destroy();
    *stadiumAdsSwitch = this;
    Owner().Persist();
}

void StadiumAdsSwitch::EnableStadiumAds() {
    // The plan is tested first, so a call under plan 0 leaves `inited` unset and a later one can
    // still start the service.
    if (PZ::ABTest::AdStadiumPlan() == 0 || std::exchange(inited, true)) return;
    const int memory = rt::Profile::Current().memoryMB;
    // 3000 MB allows 1, exactly 4096 allows 2 and 6144 allows 4.
    const int most = memory < 4096 ? 1 : memory == 4096 ? 2 : 4;
    UpdateCameraRef(nullptr);
    rt::StadiumAds::Start({.mostRequests = most,
                           .mostAdverts = most,
                           .usesOldVisibilityCheck = true,
                           .asksConsent = false,
                           .takesTaps = false},
                          OnMainThread([](const rt::ServiceAnswer& event) { Instance().OnEvent(event); }));
    rt::Log::Info("gadsme init start");
}

/// A match calls it in every frame.
void StadiumAdsSwitch::UpdateCameraRef(const rt::Object* camera) {
    const std::string_view name = camera ? std::string_view(camera->Name()) : "main";
    // The service hears of a change of name alone, which keeps the calls from each frame cheap.
    // Two cameras with the same name count as one.
    if (name == toldCamera || PZ::ABTest::AdStadiumPlan() == 0) return;
    toldCamera = name;
    rt::StadiumAds::SetCamera(name);
}

void StadiumAdsSwitch::OnEvent(const rt::ServiceAnswer& event) {
    if (event.result == "loaded") AdLoaded = true;
    if (event.result == "visible") EventLog::LogEvent("gadmse_show");   // sic
    if (event.result == "impression") Earn(event.Text("currency"), event.Number("revenue"));
}

void StadiumAdsSwitch::Earn(const std::string& currency, double revenue) {
    const std::string key = "gadsme_earn_value" + currency;
    // A currency already in the map keeps its running sum; the saved number serves for its first
    // entry alone.
    double& pending = _earnedDict.try_emplace(currency, EasySave::GetInt(key, 0)).first->second;
    pending += revenue;
    // Two earnings of 0.00006 make one report of 0.00012, after which the sum begins again at 0.
    if (pending >= 0.0001)
        EventLog::LogEvent("gadsme_earned", {{"currency", currency}, {"value", std::exchange(pending, 0)}});
    EasySave::SetInt(key, rt::ToIntClamped(pending));
}
