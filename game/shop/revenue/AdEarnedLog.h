#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Assets::Scripts::Ads {

enum class AdFormat { Banner, Rewarded, Interstitial, Count };

/// The accounts of what one network's adverts have earned, and the reports that follow from them. Every
/// account is emptied by its own report, and all of them outlive a restart.
///
/// Amounts are micros, millionths of a dollar.
class AdEarnedLog {
public:
    explicit AdEarnedLog(std::string network) : Name(std::move(network)) {}

    /// One paid advert. `tunnel` is who served it.
    void OnEarned(AdFormat eventname, int64_t addvalue, std::string tunnel, std::string_view precision,
                  std::string_view country);

    /// Installed today or yesterday; with `seven` within a week. The first answer holds for the run.
    static bool IsNewUser(bool seven);

    const std::string Name;

private:
    struct EvaluateNewuser;

    void LoadEarned();
    void StoreEarned(AdFormat format, bool hasCommitted) const;
    /// True when the sum went to analytics.
    bool CheckEarnedEvent();
    bool Commit();
    void ReportSocialPurchase();
    void ReportMilestones();
    void ReportRestriction();
    void ReportSocialImpression();
    void ReportAttributionRevenue();
    static void SendAdmob(int64_t earnedValue, std::string_view currency);
    void LogDailyEarn(int64_t value);
    void LogNewUserLTV(int64_t addvalue);
    static void LogLtvDynamicLevels(float current, float newvalue,
                                    const std::map<int, std::string>& levelSetting, std::string_view logname);

    std::vector<int> _troas{10, 20, 50, 100};   // milestones, thousandths of a dollar
    std::vector<int64_t> _troasLTV;             // on the way to each of them
    int64_t _earnedValue = 0;                   // since the last commit
    std::array<int64_t, 3> _earnedByFormat{};   // the same
    int64_t _lastCommitTime = 0;                // seconds since 1970
    int64_t _firstDayEarn = 0, _sevenDayEarn = 0;
    int _currentDailyEarned = 0;
    int _lastDailyEarnDate = 0;   // yyyymmdd
    // Not yet told as: social purchase, social impression, attributed revenue, restriction event
    int64_t _fbEarnedValue = 0, _fbEarnedValue1 = 0, _adjustEarnedValue = 0, troasEarn = 0;
    bool _initialed = false;
};

}   // namespace Assets::Scripts::Ads
