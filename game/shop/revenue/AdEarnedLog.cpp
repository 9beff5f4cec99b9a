/*
 * Adds up ad revenue in micros, millionths of a dollar, and reports it to analytics, social events
 * and attribution in portions. OnEarned is the way in: it loads the saved accounts on the first
 * call, adds the gain to several of them, lets the reports that are due clear their own account,
 * and then saves. The accounts count the same money separately, so they must not be summed. Daily
 * and new-user totals are not cleared by a report; their values before and after a gain tell which
 * levels it has passed.
 */
#include "game/shop/revenue/AdEarnedLog.h"

#include <algorithm>
#include <climits>

#include "game/foundation/GameTime.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ShopSettings.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/revenue/AdEventLog.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/services/Analytics.h"

namespace Assets::Scripts::Ads {

using PZ::ABTest;

namespace {

constexpr const char* _earnedCurrency = "USD";
// Indexed by AdFormat. The names also form save keys and event names, so a change of spelling
// would lose the saved sums.
constexpr const char* formatNames[] = {"Banner", "Rewarded", "Interstitial"};
/// Cents. Events follow this order, which is not sorted.
constexpr int _newuserLTV[] = {1,  2,  3,  5,  8,  9,  10, 13, 14, 15, 20, 23, 24, 25,
                               30, 36, 40, 41, 50, 60, 70, 80, 4,  6,  17, 26, 28, 45};

double Dollars(int64_t micros) {
    return static_cast<double>(micros) / 1e6;
}
/// Thresholds are floats: a cent of micros must count as the float 0.01.
float RoughDollars(int64_t micros) {
    return static_cast<float>(Dollars(micros));
}

// The lower end is open and the upper closed, so a growing total passes each level once. From
// 0.008 to 0.01 crosses 1 cent; the next gain, starting at 0.01, does not.
bool Crosses(float before, float after, int cents) {
    const float level = RoughDollars(int64_t{10000} * cents);
    return before < level && level <= after;
}

/// The save holds 32 bits.
int Storable(int64_t micros) {
    // Sums above INT_MAX, about 2147 dollars, stop there instead of wrapping to a negative number.
    return static_cast<int>(std::min<int64_t>(micros, INT_MAX));
}
void StoreMicros(std::string_view key, int64_t micros) {
    EasySave::SetInt(key, Storable(micros));
}

std::string FormatKey(size_t format) {
    return std::string("earn_") + formatNames[format];
}

void LogAmount(std::string_view event, int64_t micros) {
    AdEventLog::LogEvent(event, {{"currency", _earnedCurrency}, {"value", Dollars(micros)}});
}

bool HasPlayedEnough(int progress, int interstitials, int videos) {
    // One of the three is enough. A counter that was not saved yet reads as 0, so a limit of 0 for
    // it already opens the gate.
    return GameProgress::Progress() >= progress || EasySave::GetInt(saveKey::ivCount, 0) >= interstitials ||
           EasySave::GetInt(saveKey::rvCount, 0) >= videos;
}

}   // namespace

void AdEarnedLog::LoadEarned() {
    // An empty setting leaves the present milestones. The list must be settled before the loop
    // below, which makes one account for each milestone at the same index.
    if (!ABTest::EarnTroasTrigger().empty()) _troas = ABTest::EarnTroasTrigger();
    _earnedValue = EasySave::GetInt("admob_earn_value", 0);
    _fbEarnedValue = EasySave::GetInt("fb_admob_earn_value", 0);
    _fbEarnedValue1 = EasySave::GetInt("fb_admob_earn_value1", 0);
    _adjustEarnedValue = EasySave::GetInt("adjust_admob_earn_value", 0);
    troasEarn = EasySave::GetInt("troasEarn_value", 0);
    _troasLTV.clear();
    // The key carries the milestone and not its place, so a reordered list still finds its sums,
    // and a new milestone starts at 0.
    for (const int milestone : _troas)
        _troasLTV.push_back(EasySave::GetInt(rt::Format("admob_earn_high{0}", milestone), 0));
    _lastCommitTime = EasySave::GetInt("last_earn_time", 0);
    for (size_t format = 0; format < _earnedByFormat.size(); ++format)
        _earnedByFormat[format] = EasySave::GetInt(FormatKey(format), 0);
    _currentDailyEarned = EasySave::GetInt("earn_daily_value", 0);
    _lastDailyEarnDate = EasySave::GetInt("last_earn_daily_date", PlayerSetting::GetCurrentDate());
    _firstDayEarn = EasySave::GetInt(saveKey::earnNewltv, 0);
    _sevenDayEarn = EasySave::GetInt(saveKey::earnNew7ltv, 0);
    _initialed = true;
}

void AdEarnedLog::StoreEarned(AdFormat earner, bool hasCommitted) const {
    StoreMicros("admob_earn_value", _earnedValue);
    StoreMicros("fb_admob_earn_value", _fbEarnedValue);
    StoreMicros("fb_admob_earn_value1", _fbEarnedValue1);
    StoreMicros("adjust_admob_earn_value", _adjustEarnedValue);
    StoreMicros("troasEarn_value", troasEarn);
    for (size_t place = 0; place < _troas.size(); ++place)
        StoreMicros(rt::Format("admob_earn_high{0}", _troas[place]), _troasLTV[place]);
    EasySave::SetString("admob_earn_currency", _earnedCurrency);
    // A commit has cleared all formats, so all must be written; otherwise just the one that earned
    // has changed.
    for (size_t format = 0; format < _earnedByFormat.size(); ++format)
        if (hasCommitted || format == static_cast<size_t>(earner))
            StoreMicros(FormatKey(format), _earnedByFormat[format]);
}

void AdEarnedLog::OnEarned(AdFormat eventname, int64_t addvalue, std::string tunnel,
                           std::string_view precision, std::string_view /*country*/) {
    // Must come before the sums are touched, or loading would overwrite the new gain.
    if (!_initialed) LoadEarned();
    const std::string format = formatNames[static_cast<size_t>(eventname)];
    // Zero and negative values are logged and reach no account.
    if (addvalue <= 0)
        return rt::Log::Warning("admob earned value is {0}, eventname {1}, tunnel {2}", addvalue, format,
                                tunnel);
    if (tunnel.empty()) tunnel = Name + "_unknown";

    // Each account has its own threshold and is cleared by its own report, so one report does not
    // take money from another.
    for (int64_t* account : {&_earnedValue, &_fbEarnedValue, &_fbEarnedValue1, &_adjustEarnedValue,
                             &troasEarn, &_earnedByFormat[static_cast<size_t>(eventname)]})
        *account += addvalue;
    for (int64_t& account : _troasLTV) account += addvalue;
    if (eventname == AdFormat::Interstitial) {
        // Micros for one showing, divided by 1000, are dollars for a thousand showings: 5000
        // micros give 5.00.
        const float ecpm = static_cast<float>(addvalue) / 1000;
        EasySave::SetInt(saveKey::ecpmLastIv, rt::ToIntClamped(ecpm));
        EasySave::SetString(saveKey::ecpmDrop, rt::Format("{0:N2}", ecpm));
    }
    // The check runs first, as an argument, so the accounts it clears are saved as cleared.
    StoreEarned(eventname, CheckEarnedEvent());

    // With real-time logging each gain goes out here; without it, Commit sends the collected sum.
    // The two conditions exclude each other, so a gain is not sent twice.
    if (ABTest::AdmobEarnSendToAdjust() && ABTest::AdjustRealTimeLog()) SendAdmob(addvalue, _earnedCurrency);
    if (ABTest::ExtraLog())
        AdEventLog::LogEvent("earned_detail_" + format, {{"value", addvalue},
                                                         {"currency", _earnedCurrency},
                                                         {"precision", precision},
                                                         {"tunnel", tunnel}});
    LogDailyEarn(addvalue);
    LogNewUserLTV(addvalue);
    // These two come after StoreEarned and therefore save their cleared accounts themselves.
    ReportSocialImpression();
    ReportAttributionRevenue();
    rt::Log::Info(
        "device_ad_mediation_platform: {0}, value: {1}, currency_code: {2}, precision: {3}, ad_source_name: "
        "{4}, ad_format: {5}",
        Name, Dollars(addvalue), _earnedCurrency, precision, tunnel, rt::ToLower(format));
}

bool AdEarnedLog::CheckEarnedEvent() {
    const bool hasCommitted = Commit();
    ReportSocialPurchase();
    ReportMilestones();
    ReportRestriction();
    return hasCommitted;
}

bool AdEarnedLog::Commit() {
    const int64_t now = rt::Clock::UtcSeconds();
    // Within 12 hours of the last commit half a cent is needed, later a quarter. So 3000 micros
    // wait after one hour but go out after thirteen. With no commit yet the saved time is 0 and
    // the lower limit applies.
    if (_earnedValue < (now - _lastCommitTime <= 12 * 3600 ? 5000 : 2500)) return false;
    LogAmount("admob_earned", _earnedValue);
    if (ABTest::AdmobEarnSendToAdjust() && !ABTest::AdjustRealTimeLog())
        SendAdmob(_earnedValue, _earnedCurrency);
    _earnedValue = 0;
    _lastCommitTime = now;
    EasySave::SetInt("last_earn_time", static_cast<int>(now));
    for (size_t format = 0; format < _earnedByFormat.size(); ++format)
        if (_earnedByFormat[format] > 0)
            AdEventLog::LogEvent(std::string("earned2_") + formatNames[format], "vv",
                                 Storable(_earnedByFormat[format]));
    // The sums by format cover the time since the last commit, so they restart with it. The true
    // result makes StoreEarned write all of them.
    _earnedByFormat = {};
    return true;
}

void AdEarnedLog::ReportSocialPurchase() {
    // While the service is off or not ready the account keeps growing, and the whole sum goes out
    // later.
    if (!ABTest::EarnSendToFacebook() || !rt::SocialEvents::IsReady()) return;
    if (RoughDollars(_fbEarnedValue) < ABTest::FBEarnValue()) return;
    const rt::EventValue package{"packagename", "com.goalrush.play"};
    // The multiple changes the value that is sent; the threshold above looks at the plain sum.
    rt::SocialEvents::Purchase(Dollars(_fbEarnedValue) * ABTest::FBEarnMultiple(), _earnedCurrency,
                               {&package, 1});
    _fbEarnedValue = 0;
}

void AdEarnedLog::ReportMilestones() {
    for (size_t place = 0; place < _troas.size(); ++place) {
        const int milestone = _troas[place];
        // Milestones count in thousands of micros: 50 means 50,000 micros, or 5 cents, and is
        // reported as "troas_earned_005". The milestone 10, one cent, has the name without a
        // number.
        if (_troasLTV[place] < int64_t{1000} * milestone) continue;
        LogAmount(milestone == 10 ? "troas_earned" : rt::Format("troas_earned_{0:D3}", milestone / 10),
                  _troasLTV[place]);
        // Starts the next round, so a milestone is reported again whenever its sum is reached
        // anew.
        _troasLTV[place] = 0;
    }
}

void AdEarnedLog::ReportRestriction() {
    const auto restrictions = ABTest::TroasEarnedRestrictionsEvent();
    const int threshold = ABTest::TroasEarnedThroshould();
    // Works with exactly one restriction. The threshold is in hundreds of micros: 100 stands for
    // 10,000 micros, or one cent.
    if (restrictions.size() != 1 || threshold <= 0 || troasEarn < int64_t{100} * threshold) return;
    const auto& [counter, count] = *restrictions.begin();
    // For "level_progress" the current match may be past the count before the saved counter is,
    // and either one suffices. Both must lie above the count: for 5, at least 6.
    const bool isFarEnough = counter == "level_progress" && PZ::CurrentMode().MatchSceneId > count;
    if (!isFarEnough && EasySave::GetInt(counter, 0) <= count) return;
    LogAmount(rt::Format("troas_earned_{0}{1}_{2}", counter, count, threshold), troasEarn);
    troasEarn = 0;
}

void AdEarnedLog::ReportSocialImpression() {
    if (ABTest::FBAdRevenueEnable() != 1 || !rt::SocialEvents::IsReady()) return;
    if (!HasPlayedEnough(ABTest::FBAdRevenueConfig1(), ABTest::FBAdRevenueConfig2(),
                         ABTest::FBAdRevenueConfig3()))
        return;
    if (RoughDollars(_fbEarnedValue1) < ABTest::FBAdRevenueThreshold()) return;
    const rt::EventValue values[] = {{"value", Dollars(_fbEarnedValue1) * ABTest::FBAdRevenueRatio()},
                                     {"fb_currency", _earnedCurrency}};
    rt::SocialEvents::Event("AdImpression", values);
    // The assignment clears the account in memory and passes the same 0 to the save.
    StoreMicros("fb_admob_earn_value1", _fbEarnedValue1 = 0);
}

void AdEarnedLog::ReportAttributionRevenue() {
    if (ABTest::AdjustAdRevenueEnable() != 1) return;
    if (!HasPlayedEnough(ABTest::AdjustAdRevenueConfig1(), ABTest::AdjustAdRevenueConfig2(),
                         ABTest::AdjustAdRevenueConfig3()))
        return;
    if (RoughDollars(_adjustEarnedValue) < ABTest::AdjustAdRevenueThreshold()) return;
    try {
        rt::Attribution::Revenue(Name, Dollars(_adjustEarnedValue) * ABTest::AdjustAdRevenueRatio1(),
                                 _earnedCurrency);
        // Reached only if the call above did not throw. After an exception the sum stays and is
        // tried again with a later gain.
        StoreMicros("adjust_admob_earn_value", _adjustEarnedValue = 0);
    } catch (const std::exception& error) {
        rt::Log::Info("firelog: AdjustAdRevenue Exception {0}", error.what());
    }
}

void AdEarnedLog::SendAdmob(int64_t earnedValue, std::string_view currency) {
    // Joins the new gain to what earlier calls left in the save. Below the threshold the sum is
    // put back and waits: 4000 saved and 3000 new leave 7000.
    const int64_t sum = earnedValue + EasySave::GetInt("admob_send_adjust_value", 0);
    if (ABTest::AdmobEarnAdjustThreshold() > RoughDollars(sum))
        return StoreMicros("admob_send_adjust_value", sum);
    if (!rt::Attribution::IsStarted()) return;
    const rt::EventValue values[] = {{"revenue", Dollars(sum)}, {"currency", std::string(currency)}};
    rt::Attribution::Event(ShopSettings::Get("token.ad_revenue"), values);
    StoreMicros("admob_send_adjust_value", 0);
}

void AdEarnedLog::LogDailyEarn(int64_t value) {
    const int today = PlayerSetting::GetCurrentDate();
    // The exchange stores today's date and returns the old one, so the first gain of another day
    // starts from 0.
    const int before = std::exchange(_lastDailyEarnDate, today) == today ? _currentDailyEarned : 0;
    _currentDailyEarned = Storable(before + value);
    const std::vector<int>& thresholds = ABTest::EarnDailyTrigger();
    // Thresholds are in micros and the event carries the place, not the value. With thresholds of
    // 10,000 and 20,000, a gain of 15,000 on top of 8000 sends events 0 and 1.
    for (size_t place = 0; place < thresholds.size(); ++place)
        if (before < thresholds[place] && thresholds[place] <= _currentDailyEarned)
            AdEventLog::LogEvent(ABTest::EarnDailyEventName() + std::to_string(place));
    EasySave::SetInt("earn_daily_value", _currentDailyEarned);
    EasySave::SetInt("last_earn_daily_date", today);
    rt::Log::Info("daily_earned now {0}", _currentDailyEarned);
}

void AdEarnedLog::LogNewUserLTV(int64_t addvalue) {
    if (IsNewUser(false)) {
        // Both ends are taken before the account grows, as the levels lie between the old and the
        // new total.
        const float before = RoughDollars(_firstDayEarn), after = RoughDollars(_firstDayEarn + addvalue);
        for (const int cents : _newuserLTV) {
            if (!Crosses(before, after, cents)) continue;
            const std::string event = rt::Format("AdLTV_OneDay_{0:D3}", cents);
            AdEventLog::LogEvent(event);
            if (rt::Attribution::IsStarted()) rt::Attribution::Event(ShopSettings::Get("token." + event));
            if (ABTest::EarnLTVEventSendToFacebook() && rt::SocialEvents::IsReady())
                rt::SocialEvents::Event(event);
        }
        LogLtvDynamicLevels(before, after, ABTest::AdltvDayOne(), "AdLTV_DayOne");
        // Adds the gain and saves the new total in one step, after the levels were checked against
        // the old one.
        StoreMicros(saveKey::earnNewltv, _firstDayEarn += addvalue);
        AdsManager::RecordMixedLimitAdsCountLog("AdLTV_DayOne");
    }
    // Not an alternative to the block above: in the first days a gain counts for both totals.
    if (IsNewUser(true)) {
        LogLtvDynamicLevels(RoughDollars(_sevenDayEarn), RoughDollars(_sevenDayEarn + addvalue),
                            ABTest::AdltvDaySeven(), "AdLTV_DaySeven");
        StoreMicros(saveKey::earnNew7ltv, _sevenDayEarn += addvalue);
        AdsManager::RecordMixedLimitAdsCountLog("AdLTV_DaySeven");
    }
}

void AdEarnedLog::LogLtvDynamicLevels(float current, float newvalue,
                                      const std::map<int, std::string>& levelSetting,
                                      std::string_view logname) {
    for (const auto& [cents, token] : levelSetting) {
        if (!Crosses(current, newvalue, cents)) continue;
        // The arguments are placed by number, so 5 cents with "AdLTV_DayOne" give
        // "AdLTV_DayOne_005".
        const std::string event = rt::Format("{1}_{0:D3}", cents, logname);
        AdEventLog::LogEvent(event);
        // A level without a token is kept from attribution, but still reaches the other two.
        if (ABTest::EarnEventSendToAdjust() && rt::Attribution::IsStarted() && !token.empty())
            rt::Attribution::Event(token);
        if (ABTest::EarnEventSendToFacebook() && rt::SocialEvents::IsReady()) rt::SocialEvents::Event(event);
    }
}

struct AdEarnedLog::EvaluateNewuser {
    EvaluateNewuser() {
        const int today = PlayerSetting::GetCurrentDate(),
                  install = EasySave::GetInt(saveKey::installDate, today);
        // The day after the install is found by plain subtraction, which works within a month. A
        // missing install date reads as today and counts as new.
        if (today == install || today - 1 == install) {
            newuser = newuser7 = true;
            return;
        }
        const auto installDay = PZ::Utils::FromDateNumber(install);
        // A number that is no real date comes back changed from the round trip. Both answers then
        // stay false.
        if (PZ::Utils::ToDateNumber(installDay) != install) {
            rt::Log::Error("error {0} {1}", today, install);
            return;
        }
        const auto days = (PZ::Utils::FromDateNumber(today) - installDay).count();
        // Covers the turn of a month, where subtraction fails: from 20230131 to 20230201 the
        // numbers differ by 70, but the days by 1.
        newuser = today / 100 != install / 100 && days <= 1;
        newuser7 = days <= 7;
    }
    bool newuser = false, newuser7 = false;
};

bool AdEarnedLog::IsNewUser(bool seven) {
    // One evaluation answers both questions, so they rest on the same date.
    static rt::Static<EvaluateNewuser> evaluateNewuser;
    return seven ? evaluateNewuser->newuser7 : evaluateNewuser->newuser;
}

}   // namespace Assets::Scripts::Ads
