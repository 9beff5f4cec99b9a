#pragma once

// Through these `ADMobSDK` tells what became of an advert. Main thread.
namespace Assets::Scripts::Ads {

struct AdsWatchedDelegate {
    virtual ~AdsWatchedDelegate() = default;
    virtual void WatchStart() {}
    virtual void WatchedComplete() {}   // the reward is earned
    virtual void WatchedClosed() {}     // also when it could not be shown
    virtual void WatchedFailed() {}
    virtual void InterstitialOpened() {}
    virtual void InterstitialClosed() {}   // also when it could not be shown
};

struct AdsBannerDelegate {
    virtual ~AdsBannerDelegate() = default;
    virtual void BannerOpend() {}   // sic
};

struct AdsAppOpenDelegate {
    virtual ~AdsAppOpenDelegate() = default;
    virtual void AppOpenShowed() {}
};

}   // namespace Assets::Scripts::Ads
