#pragma once

#include <string_view>

#include "game/foundation/Singleton.h"
#include "game/shop/ads/AdsDelegates.h"
#include "runtime/core/Delegate.h"

namespace Assets::Scripts::Ads {

/// Keeps the handlers of the video, the interstitial and the banner that are under way, and runs each of them
/// at most once. A new request replaces those of an unfinished one.
class AdsWatchedManager : public Common::Singleton<AdsWatchedManager> {
public:
    using Action = rt::Delegate<>;

    void Init(bool loadAd);   // `loadAd`: interstitials too

    bool IsRewardAdLoaded() const;
    bool WatchVideo(Action success, Action fail, Action opened, Action closed);

    bool IsInterstitialLoaded() const;
    float GetCurrentLoadedAdValue() const;
    /// `success` and `opened` run after 10 s at the latest, whatever happens; the other two follow the real
    /// advert and may never run.
    bool ShowInterstitialAd(std::string_view position, Action success, Action opened, Action noSafeClosed,
                            Action noSafeOpened);

    void ShowBanner(int position, Action opened);
    void HideBanner(int position);
    float GetBannerHeightInPixels() const;

private:
    struct AdsWatchedResult : AdsWatchedDelegate {
        void WatchStart() override;
        void WatchedComplete() override;
        void WatchedClosed() override;
        void WatchedFailed() override;
        void InterstitialOpened() override;
        void InterstitialClosed() override;
    };
    struct AdsBannerResult : AdsBannerDelegate {
        void BannerOpend() override;
    };
    struct AdsAppOpenResult : AdsAppOpenDelegate {
        void AppOpenShowed() override;
    };

    rt::Routine FailSafe(int request);

    bool watchEnd = false;   // the video has earned its reward
    Action successAction, openedAction, failExtra, closedAction;
    Action bannerOpenedAction;
    Action interstitialSuccessAction, interstitialOpenedAction;
    Action interstitialNoSafeClosedAction, interstitialNoSafeOpenedAction;
    int interstitialRequests = 0;
    Action appOpenShowedAction;
    AdsWatchedResult adsWatchedResult;
    AdsBannerResult bannerResult;
    AdsAppOpenResult appOpenResult;
};

}   // namespace Assets::Scripts::Ads
