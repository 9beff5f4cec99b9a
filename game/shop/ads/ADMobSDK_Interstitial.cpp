/*
 * Loads full-screen adverts and shows them, either from slots filled here or, with preloadIV, from
 * preloaders that are started once. A slot is addressed by the index of its plan and holds the
 * advert together with its price floor. Success asks for the next load at once, failure after a
 * wait. Showing picks an advert and remembers the receiver; the end of the advert empties its
 * slot, starts loading again and then tells the receiver.
 */
#include <algorithm>

#include "game/foundation/AppState.h"
#include "game/foundation/MonoHelper.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/ADMobSDK.h"
#include "game/shop/ads/AdCounts.h"
#include "game/shop/ads/AdsManager.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Text.h"

namespace Assets::Scripts::Ads {

using Common::MonoHelper;
using PZ::ABTest;

namespace {

/// A clock that stands while the game is in the background.
int ForegroundSeconds() {
    // With 300 seconds of running time and 120 of them in the background, this gives 180.
    return static_cast<int>(rt::Clock::RealTime()) - PZ::AppState::Instance().BackStageSeconds;
}

/// The price that floors start from. It is stored for people: "1,234.57".
std::optional<float> ReferenceEcpm() {
    float ecpm = 0;
    // Commas go first, so "1,234.57" is read as 1234.57. Text that can't be read gives no value
    // instead of 0, which lets LowerFloor mark the slot with -1.
    if (!rt::TryParse(rt::Replace(EasySave::GetString(saveKey::ecpmDrop, ""), ",", ""), ecpm))
        return std::nullopt;
    return ecpm;
}

}   // namespace

// --- Loading

void ADMobSDK::LoadInterstitialAd(int idx) {
    if (!_initialed) return rt::Log::Info("admob call LoadInterstitialAd before initial");
    // Preloaders need starting once; later calls from the close handler end here.
    if (preloadedIV) return;
    const std::vector<int> plans = InterstitialPlans();
    // The index goes on to LoadAdTemplate. DelayLoadInterstitial names the slot it retries, while
    // the other calls here pass -1.
    if (!preloadIV)
        return LoadAdTemplate(plans, interstitialStates, &ADMobSDK::CreateInterstitial,
                              _nextInterstitialToload, "iv_load", idx);
    for (const int plan : plans)
        StartPreload(AdFormat::Interstitial, interstitialPreloader, plan, ABTest::AdPreloadingAdmobIVSize());
    // The plans are kept so that the checks and the show ask for the same ones that were started,
    // whatever the configuration says later.
    preloadIVPlans = plans;
    preloadedIV = true;
}

std::vector<int> ADMobSDK::InterstitialPlans() {
    std::vector<int> plans = ABTest::ThreeLevelIVPlans();
    // The limit is inclusive: with a limit of 3, a saved count of 3 still belongs to the group and
    // 4 doesn't. HandleOnInterstitialShowEnd raises that count at each opening.
    if (ABTest::NewUserIVAdValueGroup() &&
        ABTest::NewUserIVAdValueGroupCount() >= EasySave::GetInt(saveKey::ivCount, 0)) {
        _currentIVGroup = ABTest::GetCurrentIVGroup();
        // A group narrows the request to its one plan, and its second value is the worth that
        // GetCurrentLoadedIVValue returns. If no group matches, the usual plans stay.
        if (_currentIVGroup) plans = {_currentIVGroup->first};
        return plans;
    }
    // Outside the group its worth must not linger, or GetCurrentLoadedIVValue would go on
    // returning it.
    _currentIVGroup.reset();
    // LowerFloor writes -1 to ecpm0 when no reference price can be read. Without a price to start
    // from, just the first plan is loaded.
    const bool lacksFloor = !EasySave::HasString(saveKey::ecpmDrop) ||
                            (!interstitialStates.empty() && interstitialStates[0].ecpm0 == -1);
    if (ABTest::ADValueRequestDrop() && lacksFloor) plans.resize(1);
    return plans;
}

/// Of three ways to name a group, the last that applies counts.
void ADMobSDK::CreateInterstitial(int plan, int planidx) {
    rt::Ads::Request request = NewRequest();
    if (ABTest::NewUserIVAdValueGroupAdmob() &&
        ABTest::NewUserIVAdValueGroupAdmobCount() >= EasySave::GetInt(saveKey::ivCount, 0)) {
        request.targeting = ABTest::GetCurrentIVGroupByAdmob().value_or(ABTest::Targeting());
        if (request.targeting.empty()) rt::Log::Info("interstitial ad CustomTargeting group not match");
        for (const auto& [key, value] : request.targeting)
            rt::Log::Info("interstitial ad CustomTargeting: {0}: {1}", key, value);
    }
    // With a frequency of 3 the requests made at an iv_count of 0, 3 or 6 qualify. A frequency of
    // 0 qualifies at a count of 0 alone and must not reach the remainder, which would divide by
    // zero.
    const int frequency = ABTest::MultiNetworkIVLoadFrequency();
    const bool multiNetwork =
        ABTest::MemoryKeyValueSwitch() && (frequency == 0 ? iv_count : iv_count % frequency) == 0;
    if (multiNetwork) request.targeting = ABTest::GetMemoryKeyValueGroup();
    // LowerFloor also moves the slot one step on, so it has to run exactly once for a request.
    if (ABTest::ADValueRequestDrop())
        request.targeting = {{"userGroup", LowerFloor(interstitialStates[planidx], plan)}};

    Request(AdFormat::Interstitial, plan, request, [this, plan, planidx, multiNetwork](AdPtr ad) {
        // The flag is set when the answer comes, not when the request leaves, so that it belongs
        // to the load that has just ended.
        interstitialStates[planidx].multiNetwork = multiNetwork;
        ad ? HandleOnInterstitialLoaded(plan, planidx, std::move(ad))
           : HandleOnInterstitialFailedToLoad(plan, planidx);
    });
    LogExtra("Interstitial_request");
}

/// Gives the range of prices that the request names.
std::string ADMobSDK::LowerFloor(AdState& slot, int plan) {
    // Zero means that no series of requests is running. The time then spans the whole series, from
    // its first request to the load that succeeds.
    if (slot.t == 0) slot.t = ForegroundSeconds();
    // A count of -1 marks the first request of a series, which takes its start from the reference
    // price: 10 with a ratio of 1.2 gives 12. Retries keep that start, even if the stored price
    // changes meanwhile.
    if (slot.k == -1)
        slot.ecpm0 = ReferenceEcpm() ? *ReferenceEcpm() * ABTest::ADValueRequestDropRatio() : -1;
    const float floor =
        ABTest::GetFailedecpm(slot.ecpm0, slot.ecpm, slot.k, ForegroundSeconds() - slot.t, plan);
    // True when the floor is the same as at the last request, so it has stopped moving;
    // DelayLoadInterstitial then lengthens the waits. The comparison must come before ecpm is
    // overwritten.
    slot.ecpmMin = floor == slot.ecpm;
    slot.ecpm = floor;
    // Counted after use, so the first request of a series is computed with -1. From then until a
    // load succeeds the count is 0 or more, and DelayLoadInterstitial tells by this that floors
    // are in use.
    ++slot.k;
    const auto [low, high] = ABTest::GetRangeValue(rt::ToIntClamped(floor), ABTest::EcpmKeyValueMapCount(),
                                                   ABTest::EcpmKeyValueMapMax());
    // The lower end of the range is what DearestInterstitial compares later. A range from 5 to 10
    // is sent as "5_10".
    slot.valueMin = low;
    return low == 0 && high == 0 ? "default" : rt::Format("{0}_{1}", low, high);
}

void ADMobSDK::HandleOnInterstitialLoaded(int plan, int planidx, AdPtr ad) {
    AdState& slot = interstitialStates[planidx];
    _delayRetryInter = 1;
    LogLoad(AdFormat::Interstitial, plan, true);
    // Must be logged before t is cleared below.
    if (ABTest::ADValueRequestDrop()) LogExtra("iv_loaded_time", {{"time", ForegroundSeconds() - slot.t}});
    slot.loadInterval = ABTest::ADRequestIntervalRTime();
    // Ends the series: the next LowerFloor starts again from the reference price and restarts the
    // clock. The slot's ecpm and valueMin stay, because they now describe the loaded advert.
    slot.k = -1;
    slot.t = 0;
    OnLoadFinish(planidx, std::move(ad), interstitialStates);
    LoadInterstitialAd(-1);
}

void ADMobSDK::HandleOnInterstitialFailedToLoad(int plan, int planidx) {
    LogLoad(AdFormat::Interstitial, plan, false);
    // A null advert reports the failure to the same function that takes a loaded one.
    OnLoadFinish(planidx, nullptr, interstitialStates);
    MonoHelper::StartCoroutine(DelayLoadInterstitial(planidx));
}

/// While its floor falls a slot asks at a steady pace; otherwise the waits grow.
rt::Routine ADMobSDK::DelayLoadInterstitial(int idx) {
    constexpr float shortWait = 1, longWait = 105;   // seconds
    const float growth = std::max(1.f, ABTest::ADRequestIntervalR());
    // Without floors the slots share one wait. It grows after use and stops once it has reached
    // 105 seconds, so it can end above that: with a growth of 2 the waits run 1, 2, 4 and so on to
    // 64, then stay at 128.
    if (interstitialStates[idx].k < 0) {
        co_await rt::Seconds(_delayRetryInter);
        if (_delayRetryInter < longWait) _delayRetryInter *= growth;
        LoadInterstitialAd(-1);
        co_return;
    }
    // This slot's own interval grows only when its floor has stopped moving. The reference ends
    // with this statement, so none is held across the wait, during which the slots may change.
    if (AdState& slot = interstitialStates[idx]; slot.loadInterval < longWait && slot.ecpmMin)
        slot.loadInterval *= growth;
    co_await rt::Seconds(std::max(shortWait, interstitialStates[idx].loadInterval));
    LoadInterstitialAd(idx);
}

bool ADMobSDK::IsInterstitialAdLoaded() const {
    return preloadIV ? HasPreloaded(AdFormat::Interstitial, interstitialPreloader, preloadIVPlans)
                     : std::ranges::any_of(interstitialStates, IsLoaded);
}

float ADMobSDK::GetCurrentLoadedIVValue() const {
    // The first loaded slot in order decides. A new-user group's worth goes before that of a
    // multi-network load, and this before the list by place; 1 stands in when none applies.
    const auto slot = std::ranges::find_if(interstitialStates, IsLoaded);
    if (slot == interstitialStates.end()) return 1;
    if (_currentIVGroup) return _currentIVGroup->second;
    if (slot->multiNetwork) return ABTest::MultiNetworkIVFrequency();
    const std::vector<float>& worths = ABTest::ThreeLevelIVFreqs();
    const auto place = slot - interstitialStates.begin();
    if (place < std::ssize(worths)) return worths[place];
    rt::Log::Error("interstitial getvalue not found {0} with total {1}", place, worths.size());
    return 1;
}

// --- Showing

ADMobSDK::ChosenAd ADMobSDK::DearestInterstitial() const {
    ChosenAd chosen;
    int withFloor = 0;
    for (int place = 0; place < std::ssize(interstitialStates); ++place) {
        const AdState& slot = interstitialStates[place];
        if (!IsLoaded(slot)) continue;
        withFloor += slot.ecpm != 0;
        // The comparison is strict, so of equals the earlier slot wins: lower ends of 5, 10 and 10
        // choose the second slot.
        if (!chosen.ad || slot.valueMin > interstitialStates[chosen.slot].valueMin)
            chosen = {slot.interstitial, slot.adplan, place};
    }
    // Logged only if at least two loaded slots had a floor, so that there was a choice between
    // prices.
    if (withFloor >= 2) EventLog::LogEvent("iv_compare", "result", chosen.plan);
    return chosen;
}

bool ADMobSDK::ShowInterstitialAd(std::string_view position, AdsWatchedDelegate& receiver) {
    if (!_initialed) {
        rt::Log::Error("admob call ShowInterstitialAd before initial");
        return false;
    }
    // Kept as a member because the opening and the close log it long after this call has returned.
    _interstitialPosition = position;
    ivEarned = false;
    const ChosenAd chosen = preloadIV
                                ? TakePreloaded(AdFormat::Interstitial, interstitialPreloader, preloadIVPlans)
                                : DearestInterstitial();
    if (!chosen.ad) {
        rt::Log::Info("================= ad is not loaded");
        return false;
    }
    ivStartTime = rt::Clock::UtcSeconds();
    PZ::AppState::Instance().ShowingAd = true;
    // Set before Show, as the events go to this receiver. It must stay alive until the advert has
    // ended.
    adsDelegate = &receiver;
    chosen.ad->Show([this, chosen](const rt::ServiceAnswer& event) {
        // A payment is handled within the callback itself, while the other events wait in the
        // queue for the main thread.
        if (event.result == "paid")
            return HandleOnPaid(AdFormat::Interstitial, ValueOf(event), chosen.ad->AdSourceName(),
                                chosen.slot);
        MonoHelper::RunTaskInMainThread([this, chosen, event] { OnInterstitialEvent(chosen, event); });
    });
    LogExtra("iv_show", {{"type", chosen.plan}});
    LogExtra("Interstitial_show", {{"tunnel", chosen.ad->AdapterClassName()}, {"position", position}});
    _nextInterstitialToload = 0;
    // True means that the show was asked for. If it then fails, the receiver hears of it through
    // InterstitialClosed.
    return true;
}

void ADMobSDK::OnInterstitialEvent(const ChosenAd& shown, const rt::ServiceAnswer& event) {
    // An advert ends once. A second ending would start another load and tell the receiver again.
    if (shown.ad->hasEnded) return;
    if (event.result == "opened") {
        if (!preloadIV) adsDelegate->InterstitialOpened();
        HandleOnInterstitialShowEnd(shown.ad);
    } else if (event.result == "closed" || event.result == "failed") {
        shown.ad->hasEnded = true;
        HandleOnInterstitialClosed(shown.ad, shown.plan, event.result == "failed");
    }
}

/// The impression.
void ADMobSDK::HandleOnInterstitialShowEnd(const AdPtr& ad) {
    EventLog::LogEvent("Interstitial_open", "position", _interstitialPosition);
    AddToAdCount(saveKey::interstitialCount);
    // Counted at the opening, not at the request. This saved count limits the new-user groups,
    // while iv_count below sets the turns of multi-network requests.
    AddToAdCount(saveKey::ivCount);
    AdsManager::RecordLimitAdsCountLog(saveKey::ivCount);
    AdsManager::RecordMixedLimitAdsCountLog(saveKey::ivCount);
    ++iv_count;
    // The slot still holds the advert at this point, since it is emptied at the close.
    for (const AdState& slot : interstitialStates)
        if (slot.interstitial == ad && slot.multiNetwork) EventLog::LogEvent("multi_network_iv_open");

    using enum InterstitialOpenSubLevelRankEnum;
    const auto& levelId = AdsManager::Instance().currentLevelId;
    for (const auto& [name, code] :
         {std::pair{"level_win", level_win}, {"level_quit", level_quit}, {"level_retry", level_retry}})
        if (_interstitialPosition == name && !PZ::CurrentMode().DailyLevels())
            EventLog::LogEvent("Interstitial_open_sub_level_rank1",
                               {{"sub_level_id", levelId ? levelId() : 0},
                                {"pos", static_cast<int>(code)},
                                {"player_rank", ABTest::AutoDifficultyRank4Log()}});
}

void ADMobSDK::HandleOnInterstitialClosed(const AdPtr& ad, int plan, bool error) {
    const std::vector<int>& plans = ABTest::ThreeLevelIVPlans();
    for (size_t place = 0; place < interstitialStates.size(); ++place) {
        if (interstitialStates[place].interstitial != ad) continue;
        // The slot must be empty before LoadInterstitialAd runs below, or the ended advert would
        // still occupy it.
        interstitialStates[place].interstitial = nullptr;
        if (place < plans.size() && plans[place] != plan)
            rt::Log::Error("interstitial onclose wrong plan {0} actually {1}", plan, plans[place]);
    }
    if (!preloadIV) ad->Destroy();
    // Taken before the load and the receiver's call, so that their time isn't counted as time
    // spent in the advert.
    const int64_t seconds = rt::Clock::UtcSeconds() - ivStartTime;
    LoadInterstitialAd(-1);
    LogExtra(error ? "Interstitial_failed" : "Interstitial_closed", {{"position", _interstitialPosition}});
    adsDelegate->InterstitialClosed();
    LogExtra("iv_time", {{"time", seconds}, {"tunnel", GetTunnel(ad->AdapterClassName())}});
    // The value is 1 if RaiseReferenceEcpm ran between the show and this point.
    if (!error) EventLog::LogEvent("iv_close_earned_order", "v", ivEarned ? 1 : 0);
}

/// The next floors start from what was paid, or from what another slot asks if that is more.
void ADMobSDK::RaiseReferenceEcpm(int paidSlot) {
    // Storing "0" makes the key exist, which InterstitialPlans takes as a sign that there is a
    // price to start from.
    if (!EasySave::HasString(saveKey::ecpmDrop)) EasySave::SetString(saveKey::ecpmDrop, "0");
    // The stored price is read again for each slot, so the highest floor remains: with 5 stored
    // and other slots at 8 and 6, the result is 8. The slot that was paid is passed over.
    for (int place = 0; place < std::ssize(interstitialStates); ++place)
        if (const float floor = interstitialStates[place].ecpm;
            place != paidSlot && floor > ReferenceEcpm().value_or(0))
            EasySave::SetString(saveKey::ecpmDrop, rt::Format("{0:N2}", floor));
    ivEarned = true;
}

}   // namespace Assets::Scripts::Ads
