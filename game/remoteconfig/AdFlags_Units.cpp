// Which ad units are asked, and whether the service keeps some ready.

#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"

namespace PZ {

using Flag = Flags::CONFIG_NAME;

namespace {

// Two sets of plans, one for ordinary play and one, marked UMP, for denied consent. Each list
// starts with one entry and a failed parse keeps the old one, so readers never meet an empty list.
// A plan and its frequency share an index.
struct UnitPlans {
    std::vector<int> _threeLevelIV{0}, _threeLevelIVUMP{0};
    std::vector<float> _threeLevelIVFreq{1}, _threeLevelIVFreqUMP{1};
    std::vector<int> _threeLevelRV{0}, _threeLevelRVUMP{0};
    int umpLevel = 10000;
    int bannerPlanUMP = 0;
    // Each slot asks the plan of its own number until ParseAdPlans says otherwise.
    std::array<int, 7> _AdUnitPlan{0, 1, 2, 3, 4, 5, 6};
};
rt::Static<UnitPlans> unitPlans;
rt::Static<AdFlags::AdLink> adLink;

// The flag holds a switch, a size and the least memory in GB: with 4 as its third part the device
// needs 4096 MB. The general Admob switch overrules both the flag's own switch and the memory
// test.
bool IsPreloaded(Flag format) {
    const bool hasMemory =
        rt::Profile::Current().memoryMB >= int64_t{1024} * ABTest::IntPart(format, ',', 3, 2, 0);
    return (ABTest::IntPart(format, ',', 3, 0, 0) == 1 && hasMemory) || ABTest::AdPreloadingAdmobEnable();
}

// Follows the same precedence as IsPreloaded, so that switch and size come from the same setting.
int PreloadSize(Flag format) {
    return ABTest::AdPreloadingAdmobEnable() ? ABTest::AdPreloadingAdmobSize()
                                             : ABTest::IntPart(format, ',', 3, 1, 2);
}

}   // namespace

AdFlags::AdLink& AdFlags::Link() {
    return *adLink;
}

void AdFlags::UseAds(AdLink link) {
    *adLink = std::move(link);
    ABTest::OnParse("ParseEarnDailyTrigger", ParseEarnDailyTrigger);
    ABTest::OnParse("ParseTroasTrigger", ParseTroasTrigger);
    ABTest::OnParse("ParseInterstitialRestrict", ParseInterstitialRestrict);
    ABTest::OnParse("ParseNewUserLimitEventValue", ParseNewUserLimitEventValue);
    // Wrapped in a lambda because a plain function pointer would lose the default argument, which
    // selects the ordinary lists.
    ABTest::OnParse("ParseThreeLevelIV", [] { ParseThreeLevelIV(); });
    ABTest::OnParse("ParseThreeLevelRV", [] { ParseThreeLevelRV(); });
    ABTest::OnParse("ParseUMPConfig", ParseUMPConfig);
    ABTest::OnParse("ParseIVGroupConfig", ParseIVGroupConfig);
    ABTest::OnParse("ParseIVGroupConfigByAdmob", ParseIVGroupConfigByAdmob);
    ABTest::OnParse("ParseAdPlans", ParseAdPlans);
}

// Consent is asked at each call, so a changed answer takes effect at once. The reference leads
// into shared state: a later parse replaces the elements.
const std::vector<int>& AdFlags::ThreeLevelIVPlans() {
    return ABTest::IsConsentDenied() ? unitPlans->_threeLevelIVUMP : unitPlans->_threeLevelIV;
}
const std::vector<float>& AdFlags::ThreeLevelIVFreqs() {
    return ABTest::IsConsentDenied() ? unitPlans->_threeLevelIVFreqUMP : unitPlans->_threeLevelIVFreq;
}
const std::vector<int>& AdFlags::ThreeLevelRV() {
    return ABTest::IsConsentDenied() ? unitPlans->_threeLevelRVUMP : unitPlans->_threeLevelRV;
}
// Only the plan for denied consent is kept here; the ordinary one is read from its flag each time.
int AdFlags::BannerPlan() {
    return ABTest::IsConsentDenied() ? unitPlans->bannerPlanUMP : ABTest::ReadIntFromPrefs(Flag::BannerPlan);
}
const std::array<int, 7>& AdFlags::AdUnitPlan() {
    return unitPlans->_AdUnitPlan;
}

// Parses again before it answers, which also renews the banner plan and the lists for denied
// consent. A malformed flag leaves the last level, at first 10000.
int ABTest::AdmobUMPLevel() {
    ParseUMPConfig();
    return unitPlans->umpLevel;
}

// Empty `prefs` means the ordinary flag and lists, a given text those for denied consent. The text
// 3,0.5|4,0.25 gives the plans 3 and 4 with the worths 0.5 and 0.25.
void AdFlags::ParseThreeLevelIV(std::string_view prefs) {
    const std::string text = prefs.empty() ? ABTest::ReadFromPrefs(Flag::MultiLevelIV) : std::string(prefs);
    std::vector<int> plans;
    std::vector<float> worths;
    for (const std::string& piece : rt::Split(text, '|')) {
        const auto parts = rt::Split(piece, ',');
        int plan = 0;
        float worth = 0;
        // Both numbers must be readable before either is stored, or the two lists would no longer
        // match by index.
        if (parts.size() != 2 || !rt::TryParse(parts[0], plan) || !rt::TryParse(parts[1], worth)) continue;
        plans.push_back(plan);
        worths.push_back(worth);
    }
    // Leaves before the assignments, so the previous lists stay in use.
    if (plans.empty()) return rt::Log::Error("failed to parse ad unit config");
    (prefs.empty() ? unitPlans->_threeLevelIV : unitPlans->_threeLevelIVUMP) = std::move(plans);
    (prefs.empty() ? unitPlans->_threeLevelIVFreq : unitPlans->_threeLevelIVFreqUMP) = std::move(worths);
}

void AdFlags::ParseThreeLevelRV(std::string_view prefs) {
    const std::string text = prefs.empty() ? ABTest::ReadFromPrefs(Flag::MultiLevelRV) : std::string(prefs);
    std::vector<int> plans;
    for (const std::string& piece : rt::Split(text, '|'))
        if (int plan = 0; rt::TryParse(piece, plan)) plans.push_back(plan);
    if (plans.empty()) return rt::Log::Error("failed to parse ad unit config");
    (prefs.empty() ? unitPlans->_threeLevelRV : unitPlans->_threeLevelRVUMP) = std::move(plans);
}

// Takes level, banner plan, interstitial list and rewarded list, as in 5;2;1,0.5|2,0.25;3|4. With
// any other number of parts nothing changes.
void AdFlags::ParseUMPConfig() {
    const auto parts = rt::Split(ABTest::ReadFromPrefs(Flag::AdmobUMPConfig), ';');
    if (parts.size() != 4) return;
    unitPlans->umpLevel = rt::ToInt(parts[0]);
    unitPlans->bannerPlanUMP = rt::ToInt(parts[1]);
    ParseThreeLevelIV(parts[2]);
    ParseThreeLevelRV(parts[3]);
}

void AdFlags::ParseAdPlans() {
    const auto parts = rt::Split(ABTest::ReadFromPrefs(Flag::AdGroupPlans), ',');
    // A slot that is missing or unreadable keeps its plan, and surplus parts are ignored: on the
    // initial plans, 3,x,5 yields 3, 1, 5, 3, 4, 5, 6.
    for (size_t slot = 0; slot < parts.size() && slot < unitPlans->_AdUnitPlan.size(); ++slot)
        if (int plan = 0; rt::TryParse(parts[slot], plan)) unitPlans->_AdUnitPlan[slot] = plan;
}

bool AdFlags::AdPreloadingAdmobIVEnable() {
    return IsPreloaded(Flag::AdPreloadingAdmobIV);
}
bool AdFlags::AdPreloadingAdmobRVEnable() {
    return IsPreloaded(Flag::AdPreloadingAdmobRV);
}
int AdFlags::AdPreloadingAdmobIVSize() {
    return PreloadSize(Flag::AdPreloadingAdmobIV);
}
int AdFlags::AdPreloadingAdmobRVSize() {
    return PreloadSize(Flag::AdPreloadingAdmobRV);
}

}   // namespace PZ
