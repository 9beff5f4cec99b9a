/*
 * Sits between the game and the advert SDK: requests go down to `ADMobSDK`, and its answers come
 * back through the delegate structs, which run the handlers stored here. A rewarded video first
 * reports completion, which merely sets `watchEnd`, and the choice between success and failure
 * falls when it closes. An interstitial also has a timer beside the SDK's callbacks; whichever
 * comes first empties the handlers that both can run. Closing either kind clears `ShowingAd`
 * before the game's handlers go on.
 */
#include "game/shop/ads/AdsWatchedManager.h"

#include <utility>

#include "game/foundation/AppState.h"
#include "game/foundation/MonoHelper.h"
#include "game/foundation/log/EventLog.h"
#include "game/shop/ads/ADMobSDK.h"

namespace Assets::Scripts::Ads {

/// Emptied first: a handler may make the next request.
static void RunHandlerOnce(rt::Delegate<>& handler) {
    std::exchange(handler, {})();
}

void AdsWatchedManager::Init(bool loadAd) {
    ADMobSDK::Instance().initialSdk(loadAd);
    EventLog::LogEvent("ads_init", "type", 0);
}

bool AdsWatchedManager::IsRewardAdLoaded() const {
    return ADMobSDK::Instance().IsRewardAdLoaded();
}

bool AdsWatchedManager::WatchVideo(Action success, Action fail, Action opened, Action closed) {
    // A second press, refused for want of a video, must not cost the reward of the one that runs.
    if (!ADMobSDK::Instance().ShowRewardAd(adsWatchedResult)) return false;
    watchEnd = false;
    successAction = std::move(success);
    failExtra = std::move(fail);
    openedAction = std::move(opened);
    closedAction = std::move(closed);
    return true;
}

bool AdsWatchedManager::IsInterstitialLoaded() const {
    return ADMobSDK::Instance().IsInterstitialAdLoaded();
}
float AdsWatchedManager::GetCurrentLoadedAdValue() const {
    return ADMobSDK::Instance().GetCurrentLoadedIVValue();
}

// The handlers are stored and the timer is started before the SDK is asked, so even a request that
// returns false still gets `opened` and `success` after 10 s.
bool AdsWatchedManager::ShowInterstitialAd(std::string_view position, Action success, Action opened,
                                           Action noSafeClosed, Action noSafeOpened) {
    interstitialSuccessAction = std::move(success);
    interstitialOpenedAction = std::move(opened);
    interstitialNoSafeClosedAction = std::move(noSafeClosed);
    interstitialNoSafeOpenedAction = std::move(noSafeOpened);
    Common::MonoHelper::StartCoroutine(FailSafe(++interstitialRequests));
    return ADMobSDK::Instance().ShowInterstitialAd(position, adsWatchedResult);
}

rt::Routine AdsWatchedManager::FailSafe(int request) {
    co_await rt::RealSeconds(10);   // also behind a paused match
    // Each request has its own timer, and the number lets the latest one alone act. With requests
    // at 0 s and 6 s, the first timer wakes at 10 s, sees 2 instead of 1 and ends; the second acts
    // at 16 s.
    if (request != interstitialRequests) co_return;
    RunHandlerOnce(interstitialOpenedAction);
    RunHandlerOnce(interstitialSuccessAction);
}

void AdsWatchedManager::ShowBanner(int position, Action opened) {
    bannerOpenedAction = std::move(opened);
    ADMobSDK::Instance().ShowBanner(true, position, bannerResult);
}

void AdsWatchedManager::HideBanner(int position) {
    bannerOpenedAction = {};   // a banner that loads late brings no frame back
    ADMobSDK::Instance().ShowBanner(false, position, bannerResult);
}

float AdsWatchedManager::GetBannerHeightInPixels() const {
    return ADMobSDK::Instance().GetBannerHeightInPixels();
}

void AdsWatchedManager::AdsWatchedResult::WatchStart() {
    RunHandlerOnce(Instance().openedAction);
}
void AdsWatchedManager::AdsWatchedResult::WatchedComplete() {
    Instance().watchEnd = true;
}
void AdsWatchedManager::AdsWatchedResult::WatchedFailed() {
    Instance().watchEnd = false;
}

// All three handlers are taken out before any runs, since one of them may start the next video and
// store its own. The reward needs both `watchEnd` and a success handler; otherwise `fail` runs.
// `closed` comes last in either case.
void AdsWatchedManager::AdsWatchedResult::WatchedClosed() {
    AdsWatchedManager& ads = Instance();
    const Action success = std::exchange(ads.successAction, {}), fail = std::exchange(ads.failExtra, {});
    const Action closed = std::exchange(ads.closedAction, {});
    PZ::AppState::Instance().ShowingAd = false;
    (std::exchange(ads.watchEnd, false) && success ? success : fail)();
    closed();
}

void AdsWatchedManager::AdsWatchedResult::InterstitialOpened() {
    // Already empty if the timer came first; the handler below still follows the real opening.
    RunHandlerOnce(Instance().interstitialOpenedAction);
    RunHandlerOnce(Instance().interstitialNoSafeOpenedAction);
}

void AdsWatchedManager::AdsWatchedResult::InterstitialClosed() {
    // Taken out early because the success handler may request another interstitial, which would
    // put its own handler in this place.
    const Action closed = std::exchange(Instance().interstitialNoSafeClosedAction, {});
    PZ::AppState::Instance().ShowingAd = false;
    RunHandlerOnce(Instance().interstitialSuccessAction);
    closed();
}

void AdsWatchedManager::AdsBannerResult::BannerOpend() {
    RunHandlerOnce(Instance().bannerOpenedAction);
}
void AdsWatchedManager::AdsAppOpenResult::AppOpenShowed() {
    RunHandlerOnce(Instance().appOpenShowedAction);
}

}   // namespace Assets::Scripts::Ads
