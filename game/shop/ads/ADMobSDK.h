#pragma once

#include <atomic>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/Singleton.h"
#include "game/foundation/log/EventLog.h"
#include "game/shop/ads/AdsDelegates.h"
#include "game/shop/ads/LoadedAd.h"
#include "game/shop/revenue/AdmobEarnedLog.h"

namespace Assets::Scripts::Ads {

/// The one who talks to the advert service: asks for adverts, tries again, shows them and reports.
///
/// Each plan of a format has a slot that holds one advert. A cursor walks over the slots, one request at a
/// time, until the first two are full. In preloading mode there are no slots. The service answers on any
/// thread; all state but `earnedReward` belongs to the main one.
class ADMobSDK : public Common::Singleton<ADMobSDK> {
public:
    enum class InterstitialOpenSubLevelRankEnum { level_win, level_quit, level_retry };

    void initialSdk(bool preloadInterstitial);
    bool Initialed() const { return _initialed; }

    void LoadRewardAdH();
    bool IsRewardAdLoaded() const;
    /// The last slot that is full. After false no callback follows.
    bool ShowRewardAd(AdsWatchedDelegate& receiver);

    void LoadInterstitialAd(int idx);   // a slot, or -1 for the one at the cursor
    bool IsInterstitialAdLoaded() const;
    float GetCurrentLoadedIVValue() const;   // what it takes from the pacing credit
    /// The slot that asked the highest price.
    bool ShowInterstitialAd(std::string_view position, AdsWatchedDelegate& receiver);

    /// Plan, size and position are fixed by the first show.
    void ShowBanner(bool display, int position, AdsBannerDelegate& receiver);
    float GetBannerHeightInPixels() const;   // 0 without one

    /// Any thread.
    void HandleOnPaid(AdFormat eventname, const std::optional<AdValue>& paid, std::string tunnel,
                      int planidx);

    static std::string ParseCode(AdFormat format, int plan);   // its ad unit; plan 0 for one that is unknown
    static std::string GetTunnel(std::string_view adapterClassName);
    static std::string LimitLogLengthforFirebase(std::string_view log);

private:
    struct AdState {
        AdState();
        AdPtr interstitial;   // of both formats
        int adplan = 0;
        bool _loading = false;
        bool multiNetwork = false;
        // The floor: the least price that the slot asks for. It falls while nobody pays it.
        int t = 0;          // when it began to fall, in foreground seconds
        int valueMin = 0;   // lower end of its range
        float ecpm = 0, ecpm0 = 0;
        float loadInterval;     // seconds to the next try
        int k = -1;             // requests with a floor since the slot was last full, less one
        bool ecpmMin = false;   // it has stopped falling
    };
    using Slots = std::vector<AdState>;
    using LoadImpl = void (ADMobSDK::*)(int plan, int slot);
    using Loaded = std::function<void(AdPtr ad)>;
    struct ChosenAd {
        AdPtr ad;
        int plan = 0, slot = 0;
    };
    struct BannerView {
        std::string unit;
        rt::ServiceAnswer response;
        bool isLoaded = false, isShown = true;
    };

    void OnInitialed(const rt::ServiceAnswer& answer, bool preloadInterstitial);
    void LoadAdTemplate(const std::vector<int>& plans, Slots& adstates, LoadImpl loadImpl, int& nextToLoad,
                        std::string_view logname, int planidx);
    static bool IsLoaded(const AdState& slot);
    static void OnLoadFinish(int planidx, AdPtr ad, Slots& states);
    static rt::Ads::Request NewRequest();
    static void Request(AdFormat format, int plan, const rt::Ads::Request& request, Loaded loaded);
    static void StartPreload(AdFormat format, AdPreloader& preloader, int plan, int bufferSize);
    static bool HasPreloaded(AdFormat format, const AdPreloader& preloader, const std::vector<int>& plans);
    static ChosenAd TakePreloaded(AdFormat format, AdPreloader& preloader, const std::vector<int>& plans);
    static void LogLoad(AdFormat format, int plan, bool hasLoaded);
    static void LogExtra(std::string_view event, const std::vector<EventLog::Param>& parameters = {});
    static std::optional<AdValue> ValueOf(const rt::ServiceAnswer& paid);

    void CreateRewardAd(int plan, int planindex);
    rt::Routine DelayLoadReward();
    void OnRewardedEvent(const AdPtr& ad, const rt::ServiceAnswer& event);
    void HandleRewardedAdOpening();
    void HandleUserEarnedReward();
    void HandleRewardedAdFailedToShow(std::string_view message);
    void HandleRewardedAdClosed(LoadedAd& ad);
    rt::Routine DelayOnClose();

    std::vector<int> InterstitialPlans();
    void CreateInterstitial(int plan, int planidx);
    static std::string LowerFloor(AdState& slot, int plan);
    void HandleOnInterstitialLoaded(int plan, int planidx, AdPtr ad);
    void HandleOnInterstitialFailedToLoad(int plan, int planidx);
    rt::Routine DelayLoadInterstitial(int idx);
    ChosenAd DearestInterstitial() const;
    void OnInterstitialEvent(const ChosenAd& shown, const rt::ServiceAnswer& event);
    void HandleOnInterstitialShowEnd(const AdPtr& ad);
    void HandleOnInterstitialClosed(const AdPtr& ad, int plan, bool error);
    void RaiseReferenceEcpm(int paidSlot);

    void CreateBanner(int position);
    void OnBannerEvent(const rt::ServiceAnswer& event);
    void HandleOnBannerLoaded(const rt::ServiceAnswer& response);

    bool _initialed = false;
    double startInitTime = 0;   // real seconds
    AdsWatchedDelegate* adsDelegate = nullptr;
    AdmobEarnedLog _earnLog;

    Slots rvStates;
    int _nextRewardedToload = 0;
    int rewardRequestCount = 0;
    float _delayOnFailedRetry = 1;   // seconds
    int64_t rvStartTime = 0;         // seconds since 1970
    AdPtr shownVideo;
    std::atomic<bool> earnedReward = false;

    Slots interstitialStates;
    int _nextInterstitialToload = 0;
    std::optional<std::pair<int, float>> _currentIVGroup;   // plan and worth, for new players
    float _delayRetryInter = 3;                             // seconds
    int64_t ivStartTime = 0;
    std::string _interstitialPosition;
    int iv_count = 0;        // of this run
    bool ivEarned = false;   // its paid event has been counted

    bool preloadIV = false, preloadRV = false;       // the mode, fixed at the start
    bool preloadedIV = false, preloadedRV = false;   // the preloader runs
    std::vector<int> preloadIVPlans, preloadRVPlans;
    AdPreloader interstitialPreloader{rt::Ads::Format::Interstitial},
        rewardedPreloader{rt::Ads::Format::Rewarded};

    std::optional<BannerView> bannerView;
    AdsBannerDelegate* bannerDelegate = nullptr;
};

}   // namespace Assets::Scripts::Ads
