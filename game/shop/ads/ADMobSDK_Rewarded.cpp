/*
 * Loads rewarded videos, shows them and reports their start, reward and end to one receiver. In
 * slot mode each answer to a request, good or bad, leads to a wait and then to another load. With
 * preloadRV the preloaders are started once and later load calls return early. The reward and the
 * close are separate events that can come in either order, so the reward is handled apart from the
 * ending.
 */
#include <algorithm>

#include "game/foundation/AppState.h"
#include "game/foundation/MonoHelper.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/ADMobSDK.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"

namespace Assets::Scripts::Ads {

using Common::MonoHelper;
using PZ::ABTest;

void ADMobSDK::LoadRewardAdH() {
    if (!_initialed) return rt::Log::Error("admob call LoadRewardAdH before initial");
    if (preloadedRV) return;
    const std::vector<int> plans = ABTest::ThreeLevelRV();
    if (!preloadRV)
        return LoadAdTemplate(plans, rvStates, &ADMobSDK::CreateRewardAd, _nextRewardedToload, "rv_load", -1);
    for (const int plan : plans)
        StartPreload(AdFormat::Rewarded, rewardedPreloader, plan, ABTest::AdPreloadingAdmobRVSize());
    preloadRVPlans = plans;
    preloadedRV = true;
}

void ADMobSDK::CreateRewardAd(int plan, int planindex) {
    rt::Ads::Request request = NewRequest();
    // The count's parity alternates the requests: an odd count adds the targeting when the switch
    // is on, an even one goes without it.
    if (ABTest::MemoryProgressKeyValueSwitch() && rewardRequestCount % 2 == 1)
        request.targeting = ABTest::GetMemoryProgressGroup();
    ++rewardRequestCount;
    Request(AdFormat::Rewarded, plan, request, [this, plan, planindex](AdPtr ad) {
        LogLoad(AdFormat::Rewarded, plan, ad != nullptr);
        // DelayLoadReward multiplies before it waits, so the wait after a success is 1.5 seconds,
        // not 1.
        if (ad) _delayOnFailedRetry = 1;
        OnLoadFinish(planindex, std::move(ad), rvStates);
        MonoHelper::StartCoroutine(DelayLoadReward());
    });
    rt::Log::Info("Rewarded load request");
}

rt::Routine ADMobSDK::DelayLoadReward() {
    // Growth stops once the wait has reached 90 seconds, so the last step goes beyond it: from 1,
    // eleven steps give about 86.5 and the twelfth about 129.7, where it stays.
    if (_delayOnFailedRetry < 90) _delayOnFailedRetry *= 1.5f;
    co_await rt::Seconds(_delayOnFailedRetry);
    LoadRewardAdH();
}

bool ADMobSDK::IsRewardAdLoaded() const {
    return preloadRV ? HasPreloaded(AdFormat::Rewarded, rewardedPreloader, preloadRVPlans)
                     : std::ranges::any_of(rvStates, IsLoaded);
}

bool ADMobSDK::ShowRewardAd(AdsWatchedDelegate& receiver) {
    ChosenAd chosen;
    if (preloadRV) chosen = TakePreloaded(AdFormat::Rewarded, rewardedPreloader, preloadRVPlans);
    // The loop runs to the end, so of several loaded slots the last one is shown.
    for (int slot = 0; slot < std::ssize(rvStates); ++slot)
        if (IsLoaded(rvStates[slot])) chosen = {rvStates[slot].interstitial, rvStates[slot].adplan, slot};
    if (!chosen.ad) {
        rt::Log::Info("================= ad is not loaded");
        return false;
    }
    // Cleared for each show, or a reward from an earlier video would count if this one failed.
    earnedReward = false;
    rvStartTime = rt::Clock::UtcSeconds();
    PZ::AppState::Instance().ShowingAd = true;
    // OnRewardedEvent drops events of any other advert, so this must be set before Show can send
    // the first.
    shownVideo = chosen.ad;
    adsDelegate = &receiver;
    chosen.ad->Show([this, chosen](const rt::ServiceAnswer& event) {
        if (event.result == "paid")
            return HandleOnPaid(AdFormat::Rewarded, ValueOf(event), chosen.ad->AdSourceName(), chosen.slot);
        // Noted in the callback at once, ahead of the queued task, so that a failure handled first
        // already knows of the reward.
        if (event.result == "earned") earnedReward = true;
        MonoHelper::RunTaskInMainThread([this, ad = chosen.ad, event] { OnRewardedEvent(ad, event); });
    });
    LogExtra("video_show", {{"tunnel", chosen.ad->AdapterClassName()}});
    LogExtra("rv_show", {{"type", chosen.plan}});
    _nextRewardedToload = 0;
    return true;
}

void ADMobSDK::OnRewardedEvent(const AdPtr& ad, const rt::ServiceAnswer& event) {
    if (ad != shownVideo) return;                                    // late words of an earlier one
    // Stands before the hasEnded test on purpose: the close sets that mark, and a reward arriving
    // after it would otherwise be lost.
    if (event.result == "earned") return HandleUserEarnedReward();   // may come just behind the close
    if (ad->hasEnded) return;
    if (event.result == "opened") return HandleRewardedAdOpening();
    // Set before the handlers run, so a second close or failure stops at the test above.
    ad->hasEnded = event.result == "closed" || event.result == "failed";
    if (event.result == "closed") HandleRewardedAdClosed(*ad);
    if (event.result == "failed") HandleRewardedAdFailedToShow(event.Text("text"));
}

void ADMobSDK::HandleRewardedAdOpening() {
    LogExtra("rewarded_ad_opening");
    adsDelegate->WatchStart();
}

void ADMobSDK::HandleUserEarnedReward() {
    LogExtra("user_earned_reward");
    adsDelegate->WatchedComplete();
    PZ::AppState::Instance().JustWatchedVideo = 1;
}

void ADMobSDK::HandleRewardedAdFailedToShow(std::string_view message) {
    LogExtra("rewarded_ad_failed_to_show", {{"message", LimitLogLengthforFirebase(message)}});
    // The next load after a failure keeps to the growing wait, while a normal close loads again
    // after one frame.
    MonoHelper::StartCoroutine(DelayLoadReward());
    if (earnedReward) adsDelegate->WatchedComplete();   // its own task may still wait in the queue
    adsDelegate->WatchedClosed();
}

void ADMobSDK::HandleRewardedAdClosed(LoadedAd& ad) {
    // Only adverts from the slots are destroyed here; those from the preloader are left alone.
    if (!preloadRV) ad.Destroy();
    MonoHelper::StartCoroutine(DelayOnClose());
    PZ::AppState::Instance().JustWatchedVideo = 1;
    LogExtra("rv_time",
             {{"time", rt::Clock::UtcSeconds() - rvStartTime}, {"tunnel", GetTunnel(ad.AdapterClassName())}});
}

rt::Routine ADMobSDK::DelayOnClose() {
    // The frame's pause lets a reward that is queued just behind the close reach the receiver
    // before WatchedClosed does.
    co_await rt::NextFrame();
    LogExtra("rewarded_ad_closed");
    LoadRewardAdH();
    adsDelegate->WatchedClosed();
}

}   // namespace Assets::Scripts::Ads
