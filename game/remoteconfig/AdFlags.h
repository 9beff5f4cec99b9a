#pragma once

#include <array>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace PZ {

/// The readers of `ABTest` that steer adverts and store and know more than their text.
class AdFlags {
public:
    /// What these readers need from the adverts above them; start-up fills it.
    struct AdLink {
        std::function<bool()> isNewUser, isRewardAdLoaded;
    };
    /// At start. Also adds the parsers below to `ParseOnNewValue`.
    static void UseAds(AdLink link);

    // Pacing. Today's restriction goes before the plain flag, where it is above 0.

    enum MainMenuADType { EveryLevel, Always, None };
    static bool BannerEnable();
    static bool InterstitialEnable();
    static bool ByteDance() { return false; }
    static float SimpleInterstitialFrequency();
    static float SimpleInterstitialFrequencyForRetry();
    static int SimpleInterstitialRetryStep();
    static int InterstitialMinInterval();                 // seconds
    static float InterstitialMinIntervalWithRewarded();   // seconds
    /// By the interstitials shown today; -1 without an entry. The first call of a day resets that count.
    static float GetCurrentInterstitialRestrictValue(int index);
    static void ParseInterstitialRestrict();

    static bool IVFrequencyFactor();
    static float IVFrequencyFactorK();
    static float IVFrequencyFactorA();   // may be written "1/4"
    static float IVFrequencyFactorC();
    static float IVFrequencyFactorB();

    // Ad units. A plan is a place in the list of units; who refused consent has plans of his own.

    static const std::vector<int>& ThreeLevelIVPlans();
    static const std::vector<float>& ThreeLevelIVFreqs();   // the worth of each plan
    static const std::vector<int>& ThreeLevelRV();
    static int BannerPlan();
    static const std::array<int, 7>& AdUnitPlan();
    /// Without a text these read their flag; a text is the list for players who refused.
    static void ParseThreeLevelIV(std::string_view prefs = {});
    static void ParseThreeLevelRV(std::string_view prefs = {});
    static void ParseUMPConfig();
    static void ParseAdPlans();

    static bool AdPreloadingAdmobIVEnable();
    static bool AdPreloadingAdmobRVEnable();
    static int AdPreloadingAdmobIVSize();
    static int AdPreloadingAdmobRVSize();

    // What a player's adverts are worth. eCPM: dollars for a thousand of them.

    using EcpmRange = std::pair<float, float>;
    using IVGroup = std::pair<int, float>;                  // plan, worth
    using Targeting = std::map<std::string, std::string>;   // always the one key "userGroup"
    static const std::vector<std::pair<EcpmRange, IVGroup>>& IVGroupConfig();
    static const std::vector<std::pair<EcpmRange, std::string>>& IVGroupConfigByAdmob();
    static void ParseIVGroupConfig();
    static void ParseIVGroupConfigByAdmob();
    static std::optional<IVGroup> GetCurrentIVGroup();
    static std::optional<Targeting> GetCurrentIVGroupByAdmob();
    static bool NewUserIVAdValueGroupAdmob();   // decided once for each install
    static Targeting GetMemoryProgressGroup();
    static Targeting GetMemoryKeyValueGroup();
    static bool UlpIVCompare();

    static bool ADValueRequestDrop();   // the asked price falls while nobody pays it
    static float ADValueRequestDropRatio();
    static float ADValueRequestDropR0();
    static float ADValueRequestDropA();
    static float ADValueRequestDropMin();
    /// The next floor of a slot: `ecpm0` decayed over `t` seconds, or `ecpm` once that would be too low.
    static float GetFailedecpm(float ecpm0, float ecpm, int k, int t, int plan);

    // Reports of earnings

    using Levels = std::map<int, std::string>;                              // threshold -> token
    using Conditions = std::map<std::string, std::map<std::string, int>>;   // token -> counter -> least
    using ConditionIndex = std::map<std::string, std::vector<std::string>, std::less<>>;
    static const std::vector<int>& EarnDailyTrigger();   // micros
    static const std::string& EarnDailyEventName();
    static const std::vector<int>& EarnTroasTrigger();   // thousandths of a dollar
    static std::map<std::string, int> TroasEarnedRestrictionsEvent();
    static Levels AdltvDayOne();   // cents
    static Levels AdltvDaySeven();
    static std::map<std::string, Levels> UserArriveProgressValue();
    // Read once a run
    static const Conditions& UserIntersectionCondition();
    static const Conditions& UserD7IntersectionCondition();
    /// Counter -> the tokens that ask for it. Empty until its conditions were read.
    static const ConditionIndex& UserIntersectionEvent();
    static const ConditionIndex& UserD7IntersectionEvent();
    static std::vector<std::string> UntrustedDeviceBlock();
    static void ParseEarnDailyTrigger();
    static void ParseTroasTrigger();
    /// On the day of the install: marks the events that this player may send later.
    static void ParseNewUserLimitEventValue();

    // The store

    struct PopupRule {
        int mode = 0;   // 1: at these matches; 2: at the first number, and in steps of the second
        std::vector<int> numbers;

        bool IsDueAt(int progress) const;
    };
    static std::map<std::string, PopupRule> IAPItemPopupConfig();
    static std::vector<int> SkipTicketUnitPrices();   // cents
    static bool VideoSkipTicket();                    // a ticket for a video is to be offered now
    static int VideoSkipTicketConfig2();              // wins without a video from which it is two
    static float VideoSkipTicketPreference();         // factor on the wins between two offers

private:
    static AdLink& Link();
};

}   // namespace PZ
