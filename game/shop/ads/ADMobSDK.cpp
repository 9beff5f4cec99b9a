// The start, and what videos and interstitials share.

#include "game/shop/ads/ADMobSDK.h"

#include <algorithm>

#include "game/foundation/MonoHelper.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ShopSettings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

namespace Assets::Scripts::Ads {

using Common::MonoHelper;
using PZ::ABTest;

namespace {

std::string DescriptionOf(const rt::ServiceAnswer& answer) {
    std::string text;
    for (const auto& [key, value] : answer.values) text += rt::Format("key: {0}, value : {1}\n", key, value);
    return text;
}

void LogResponseWin(const rt::ServiceAnswer& response, const char* format) {
    // The player's wall clock in milliseconds: an offset of 7200 seconds adds 7,200,000. The
    // 64-bit factor keeps the product from overflowing.
    const int64_t localTime =
        rt::Clock::UtcMilliseconds() + int64_t{1000} * rt::Clock::ZoneOffsetSeconds(rt::Clock::UtcSeconds());
    EventLog::LogEvent("ad_response_win", {{"latency", response.Int("latency")},
                                           {"tunnel", response.Text("instance")},
                                           {"format", format},
                                           {"timeMark", localTime}});
}

}   // namespace

// Slots are created when LoadAdTemplate grows the list, so each takes the interval that is
// configured at that moment.
ADMobSDK::AdState::AdState() : loadInterval(ABTest::ADRequestIntervalRTime()) {}

void ADMobSDK::initialSdk(bool preloadInterstitial) {
    startInitTime = rt::Clock::RealTime();
    rt::Ads::Start([this, preloadInterstitial](const rt::ServiceAnswer& answer) {
        // Any other result leaves Initialed false, and no advert is asked for from here.
        if (answer.result != "ready") return;
        MonoHelper::RunTaskInMainThread([=, this] { OnInitialed(answer, preloadInterstitial); });
    });
}

void ADMobSDK::OnInitialed(const rt::ServiceAnswer& answer, bool preloadInterstitial) {
    rt::Log::Info("Admob load over");
    // Compares latencies as numbers, since as text "900" would beat "1200". Without adapters this
    // is the end of the list, which is logged as an empty name.
    const auto slowest = std::ranges::max_element(
        answer.values, {}, [](const auto& adapter) { return rt::ToInt(adapter.second); });
    LogExtra("adapter_latency", {{"tunnel", slowest == answer.values.end() ? "" : slowest->first},
                                 {"latency", static_cast<int>(rt::Clock::RealTime() - startInitTime)}});
    _initialed = true;
    // Both modes are fixed before the first requests below.
    preloadIV = ABTest::AdPreloadingAdmobIVEnable();
    preloadRV = ABTest::AdPreloadingAdmobRVEnable();
    LoadRewardAdH();
    if (preloadInterstitial) LoadInterstitialAd(-1);
}

// --- Slots

bool ADMobSDK::IsLoaded(const AdState& slot) {
    // A slot whose advert can no longer be shown counts as empty and may be asked for again.
    return slot.interstitial && slot.interstitial->CanShow();
}

void ADMobSDK::LoadAdTemplate(const std::vector<int>& plans, Slots& adstates, LoadImpl loadImpl,
                              int& nextToLoad, std::string_view logname, int planidx) {
    // With planidx -1 the walk goes on from the cursor. From 0 up it is for that slot alone, for
    // instance to try it again, and goes ahead even while another slot loads.
    const bool isTargeted = planidx >= 0;
    if (const auto busy = std::ranges::find_if(adstates, &AdState::_loading);
        !isTargeted && busy != adstates.end())
        return rt::Log::Info("Ad is loading {0}, skip", busy->adplan);
    // Holds for a targeted call too: two full slots at the front are enough.
    if (adstates.size() >= 2 && IsLoaded(adstates[0]) && IsLoaded(adstates[1]))
        return rt::Log::Info("interstitial loaded first 2");
    const int count = static_cast<int>(plans.size());
    // A targeted call moves the cursor to its slot; a cursor past the last plan starts over at 0.
    if (isTargeted || nextToLoad >= count) nextToLoad = std::max(planidx, 0);
    for (int pass = 0; pass < count; ++pass) {
        const int place = nextToLoad % count;
        // Slots appear as the walk reaches them. Growing may move them all, so the reference is
        // taken only afterwards, and requests carry the index instead of a pointer.
        if (std::ssize(adstates) <= place) adstates.resize(static_cast<size_t>(place) + 1);
        AdState& slot = adstates[place];
        // Ends the walk and leaves the cursor where it is. It also ends a targeted call: with
        // planidx 1 of three plans, the first pass asks for slot 1, and the second stands at 2 and
        // returns. An index beyond the plans never matches, so nothing is requested.
        if (slot._loading || IsLoaded(slot) || (isTargeted && place != planidx)) return;
        // Raised before the request goes out, because OnLoadFinish expects to find it and clears
        // it.
        slot._loading = true;
        (this->*loadImpl)(plans[place], place);
        slot.adplan = plans[place];
        ++nextToLoad;
        LogExtra(logname, {{"type", slot.adplan}});
        // At -1 the slot has no request with a floor, and one request per call is enough.
        // Otherwise the walk goes on to the next plan.
        if (slot.k == -1) return;   // slots with a floor ask side by side
    }
}

void ADMobSDK::OnLoadFinish(int planidx, AdPtr ad, Slots& states) {
    // The slots may be fewer than when the request went out; such an answer is dropped.
    if (planidx >= std::ssize(states)) return;
    if (!states[planidx]._loading) rt::Log::Error("state wrong with plan {0}", planidx);
    // A null advert from a failed request empties the slot. With the flag cleared below, it can be
    // asked for again.
    states[planidx].interstitial = std::move(ad);
    states[planidx]._loading = false;
}

rt::Ads::Request ADMobSDK::NewRequest() {
    rt::Ads::Request request;
    request.extras["custom_reporting_parameter"] = EventLog::FirebaseID();
    return request;
}

/// `loaded` runs on the main thread; without an advert when the request has failed.
void ADMobSDK::Request(AdFormat format, int plan, const rt::Ads::Request& request, Loaded loaded) {
    const bool isVideo = format == AdFormat::Rewarded;
    const auto kind = isVideo ? rt::Ads::Format::Rewarded : rt::Ads::Format::Interstitial;
    const std::string unit = ParseCode(format, plan);
    const double askedAt = rt::Clock::RealTime();
    // Captures copies, since Request has long returned when the answer comes.
    const auto take = [=, loaded = std::move(loaded)](const rt::ServiceAnswer& answer) {
        // In hundredths of a second: 1.5 seconds give 150.
        const EventLog::Param interval("tm", static_cast<int>((rt::Clock::RealTime() - askedAt) * 100));
        const char* name = isVideo ? "Rewarded" : "interstitial";
        if (answer.result != "loaded") {
            rt::Log::Error("{0} ad failed to load an ad with error : {1}", name, answer.Text("code"));
            loaded(nullptr);
            return LogExtra(isVideo ? "rv_request_failed_interval" : "iv_request_failed_interval",
                            {interval});
        }
        LogResponseWin(answer, isVideo ? "rv" : "iv");
        rt::Log::Info("{0} ad loaded with response : {1}", name, DescriptionOf(answer));
        LogExtra(isVideo ? "rv_request_success_interval" : "iv_request_success_interval", {interval});
        loaded(std::make_shared<LoadedAd>(kind, unit, answer));
    };
    // The part that runs on the service's thread. It only copies the answer and passes it on, so
    // take and loaded may touch state of the main thread.
    const auto answered = [take](const rt::ServiceAnswer& answer) {
        MonoHelper::RunTaskInMainThread([take, answer] { take(answer); });
    };
    rt::Ads::Load(kind, unit, answered, request);
}

void ADMobSDK::LogLoad(AdFormat format, int plan, bool hasLoaded) {
    if (format == AdFormat::Interstitial) {
        if (hasLoaded) return LogExtra("iv_loaded", {{"type", plan}});
        LogExtra("Interstitial_failed_load", {{"message", ""}});
    } else if (hasLoaded) {
        LogExtra("rewarded_ad_loaded");
        LogExtra("rv_loaded", {{"type", plan}});
    } else {
        LogExtra("rewarded_ad_failed_to_load", {{"message", ""}});
        LogExtra("rv_load_fail", {{"type", plan}});
    }
}

// --- Preloading

void ADMobSDK::StartPreload(AdFormat format, AdPreloader& preloader, int plan, int bufferSize) {
    // The callback holds copies of format and plan and no pointer to the SDK, so it does not
    // depend on the caller's variables.
    preloader.Start(ParseCode(format, plan), NewRequest(), bufferSize,
                    [format, plan](const std::string&, bool hasLoaded) {
                        LogLoad(format, plan, hasLoaded);
                        if (format == AdFormat::Rewarded)
                            rt::Log::Info(hasLoaded ? "rv_preloaded" : "rv_preload_fail");
                        else
                            rt::Log::Info(hasLoaded ? "iv_preloaded" : "iv_preload_fail");
                    });
}

bool ADMobSDK::HasPreloaded(AdFormat format, const AdPreloader& preloader, const std::vector<int>& plans) {
    return std::ranges::any_of(plans,
                               [&](int plan) { return preloader.IsAdAvailable(ParseCode(format, plan)); });
}

ADMobSDK::ChosenAd ADMobSDK::TakePreloaded(AdFormat format, AdPreloader& preloader,
                                           const std::vector<int>& plans) {
    // The plans are tried in their order and the first with an advert wins, whatever the others
    // would pay. When none has one, the result holds a null advert, which the caller has to check
    // for.
    for (int place = 0; place < std::ssize(plans); ++place)
        if (AdPtr ad = preloader.DequeueAd(ParseCode(format, plans[place]))) return {ad, plans[place], place};
    return {};
}

// --- Earnings

std::optional<AdValue> ADMobSDK::ValueOf(const rt::ServiceAnswer& paid) {
    // Micros are millionths of the currency's unit, so 2500 means 0.0025. An amount that cannot be
    // read gives no value at all instead of a zero.
    AdValue value{.currency = paid.Text("currency"), .precision = paid.Text("precision", "Unknown")};
    if (!rt::TryParse(paid.Text("micros"), value.micros)) return std::nullopt;
    return value;
}

void ADMobSDK::HandleOnPaid(AdFormat eventname, const std::optional<AdValue>& paid, std::string tunnel,
                            int planidx) {
    _earnLog.OnEarned(eventname, paid,
                      std::move(tunnel));   // queues first: it stores the price that is raised below
    // Only interstitials go on to the reference price. That works on the slots, so it has to wait
    // for the main thread.
    if (eventname == AdFormat::Interstitial)
        MonoHelper::AddTaskToMainThread([this, planidx] { RaiseReferenceEcpm(planidx); });
}

// --- Texts

void ADMobSDK::LogExtra(std::string_view event, const std::vector<EventLog::Param>& parameters) {
    // The one switch for the detailed events; ad_response_win does not pass through here and is
    // logged regardless.
    if (ABTest::ExtraLog()) EventLog::LogEvent(event, parameters);
}

std::string ADMobSDK::ParseCode(AdFormat format, int plan) {
    // Indexed by AdFormat, so the order has to follow that enum.
    constexpr const char* settings[] = {"unit.banner", "unit.rewarded", "unit.interstitial"};
    // Plans run from 0 to 49 for banners and to 109 for the others. A rewarded plan of 110, or a
    // negative one, falls back to 0. The number is then filled into the setting's text.
    const int units = format == AdFormat::Banner ? 50 : 110;
    return rt::Format(ShopSettings::Get(settings[static_cast<size_t>(format)]),
                      plan >= 0 && plan < units ? plan : 0);
}

std::string ADMobSDK::GetTunnel(std::string_view adapterClassName) {
    const auto parts = rt::Split(adapterClassName, '.');
    // Takes the fifth part of the name: "a.b.c.d.e.F" gives "e". With fewer than five parts it is
    // the last one, so "a.b.C" gives "C".
    return parts.size() > 4 ? parts[4] : parts.back();
}

std::string ADMobSDK::LimitLogLengthforFirebase(std::string_view log) {
    // Cut first and cleaned afterwards, so line breaks count toward the 64 and the result may be
    // shorter.
    std::string cut = rt::CutText(log, 64);
    std::erase_if(cut, [](char letter) { return letter == '\r' || letter == '\n'; });
    return cut;
}

}   // namespace Assets::Scripts::Ads
