#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "game/foundation/Singleton.h"
#include "game/shop/ads/VideoTunnel.h"
#include "runtime/core/Delegate.h"
#include "runtime/scene/Routine.h"

/// The one door to adverts: decides whether one comes, and counts those that came. Buttons go through
/// `RewardWithVideo`, banners through `Win_HighlightBanner`.
///
/// Handlers end with their owner: `{this, &Chest::Double}` or `{this, [this] { ... }}`.
class AdsManager : public Common::Singleton<AdsManager> {
public:
    using Action = rt::Delegate<>;
    enum class BannerPosition { Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight, Center };

    /// Starts the service, once, as soon as consent allows. Call it whenever that may have changed.
    void Init();
    /// False for good once he has bought any offer that removes them. Videos that he asks for stay.
    static bool EnableAD();

    bool IsRewardAdLoaded() const;
    /// True when a video has begun. False when there is none, and also when a ticket paid: then
    /// `successAction` has run already.
    bool WatchVideo(Action successAction, Action failExtra, VideoTunnel log, bool useTicket);

    bool IsInterstitialLoaded() const;
    /// Each call earns 1 / `frequence` of credit; an advert comes when the credit covers its worth. True
    /// when one was asked for: then `successAction` follows at its close or after 10 s, and `noSafeClosed`
    /// only at a real close. `ignoreFrequency` is for adverts that the player wants.
    bool ShowInterstitialAd(std::string_view from, float frequence, Action successAction = {},
                            Action noSafeClosed = {}, bool ignoreFrequency = false);

    void ShowBanner(std::string_view from, BannerPosition position);
    void HideBanner(BannerPosition position);
    float GetBannerHeightInPixels() const;

    // Events that go out once, when counters reach what the flags name
    static void RecordLimitAdsCountLog(std::string_view eventName);
    static void RecordMixedLimitAdsCountLog(std::string_view LimitEventName);
    static void SendLimitCountEventToAdsPlatform(std::string_view eventName, std::string_view token,
                                                 int limitCount);

    float FirstRVTime = 0;     // real seconds at which the count below began; 0: not yet
    int RVDurationCount = 0;   // videos watched since

    bool InterstitialFirstTimeDisplayed = false;   // the one on entering the game
    int InterstitialInputAccumulator = 0;          // kicks since the last one for a retry
    float InterstitialFrequencyAccumulator = 0;    // the credit
    float InterstitialFrequencyAccumulatorForRetry = 0;

    std::function<int()> currentLevelId;   // for reports; the match fills it

private:
    void CountVideo(VideoTunnel tunnel, const Action& successAction);
    bool HasRested() const;
    bool RequestInterstitial(std::string_view from, Action successAction, Action noSafeClosed);
    rt::Routine DelayShowInterstitial(std::string from, Action successAction, Action noSafeClosed);

    bool _Initialed = false;
    static constexpr double never = -1e9;
    double lastInterstitialTime = never, lastRewardedTime = never;   // real seconds
};
