// Readers of rewinds and of the plans of rewards.

#include <algorithm>

#include "game/foundation/GameTime.h"
#include "game/foundation/data/Numbers.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/RewardPlans.h"
#include "runtime/core/Format.h"
#include "runtime/core/Json.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ {
namespace {

constexpr const char* differenceWindowKey = "sum_level_standard_difference_window";

// The getters hand out references into this object, so it must live for the whole run. The buff
// plan needs the optional to tell "not read" from "read but empty"; the other two take an empty
// list to mean "not read".
struct KeptPlans {
    std::optional<::BuffPlan> _buffPlan;
    ::LevelChestPlan _levelChestPlan;
    ::HeroStarPlan _heroStarPlan;
};
rt::Static<KeptPlans> keptPlans;

/// An empty one for a text that is none.
template <class Plan>
Plan ReadPlanText(std::string_view text) {
    Plan plan;
    try {
        rt::FromJson(text, plan);
    } catch (const rt::Error& error) {
        rt::Log::Error("{0}", error.what());
    }
    return plan;
}

/// Less than nothing would take from the player, and far more would overflow his purse or the clock.
void KeepInBounds(BaseRewardConfig& reward) {
    constexpr int most = 100'000;
    // Medals and energy are signed and need both bounds; the item counts below are unsigned and
    // need only the upper one.
    for (int* amount : {&reward.medal, &reward.energy}) *amount = std::clamp(*amount, 0, most);
    for (unsigned* items : {&reward.itemFeint, &reward.itemTargetMate, &reward.itemForceShoot})
        *items = std::min<unsigned>(*items, most);
}

/// Oldest first, no more than the flag keeps.
std::vector<std::string> NewestDifferences(const std::string& window) {
    std::vector<std::string> all = rt::Split(window, '|');
    // An empty save joined with a new entry starts with the separator, as in "|0.500", and the
    // empty piece must not use up a place in the window.
    std::erase(all, "");
    // Counted in signed numbers so that a short list gives a negative surplus, which then removes
    // nothing. With a window of 3, "1|2|3|4" becomes "2|3|4"; a window of 0 or less keeps nothing.
    const int surplus = static_cast<int>(all.size()) - std::max(0, ABTest::AutoDifficultyDiffWindow());
    all.erase(all.begin(), all.begin() + std::max(0, surplus));
    return all;
}

}   // namespace

// Appends the new difference, trims and writes the whole window back, so the stored text cannot
// grow past the flag's window. N3 may write group commas, which is why '|' separates the entries
// and the reader strips commas.
void ABTest::SaveSumLSDByWindow(float current) {
    std::string window;
    for (const std::string& difference :
         NewestDifferences(rt::Format("{0}|{1:N3}", EasySave::GetString(differenceWindowKey, ""), current)))
        window += (window.empty() ? "" : "|") + difference;
    EasySave::SetString(differenceWindowKey, window);
}

float ABTest::GetSumLSDByWindow() {
    float sum = 0;
    // Trimmed again on reading, so a smaller window from the flag counts at once, before the next
    // save. Entries that do not parse add nothing.
    for (const std::string& difference : NewestDifferences(EasySave::GetString(differenceWindowKey, "")))
        if (float value = 0; Common::FloatUS::TryParse(rt::Replace(difference, ",", ""), value)) sum += value;
    return sum;
}

bool ABTest::EnableMedalRewind() {
    // Decided by exclusion, here and in RetryCountDown: a retry type not named in the test gives
    // true.
    return RetryType() != COUNTDOWN_VIDEO && RetryType() != COUNTDOWN_VIDEO_BUTTON;
}

bool ABTest::RetryCountDown() {
    return RetryType() != COUNT_STEP && RetryType() != NO_COUNTDOWN_BOTH;
}

int ABTest::FreeRewindRandom() {
    // Slot 4 of today's restriction goes first. A result of 0 or -1 means there is none, and the
    // plain flag decides.
    if (const float today = GetCurrentInterstitialRestrictValue(4); today > 0) return rt::ToIntClamped(today);
    return ReadIntFromPrefs(CONFIG_NAME::FreeRewindRandom);
}

std::string ABTest::DailyFreeRewindRemain() {
    const auto refill =
        Utils::GetLocalTime(static_cast<uint32_t>(EasySave::GetInt(saveKey::freeRewindRefresh, 0)));
    return Utils::FormatRemainSeconds(static_cast<int>((refill - Utils::GetNetworkLocalTime()).count()), true,
                                      false);
}

const ::BuffPlan& ABTest::BuffPlan() {
    auto& plan = keptPlans->_buffPlan;
    // Parsed once from the built-in default. The filled optional ends further attempts, even if
    // the plan came out empty.
    if (!plan)
        plan = ReadPlanText<::BuffPlan>(abItems[static_cast<size_t>(CONFIG_NAME::BuffPlan)].defaultvalues);
    return *plan;
}

const ::LevelChestPlan& ABTest::LevelChestPlan() {
    auto& plan = keptPlans->_levelChestPlan;
    // A plan with entries is kept for the run, so later flag values do not reach it. An empty one
    // is read again at each call, so asking too early does no lasting harm.
    if (!plan.LevelChestConfig.empty()) return plan;
    plan = ReadPlanText<::LevelChestPlan>(ReadFromPrefs(CONFIG_NAME::LevelChestPlan));
    // The bounds are applied once, right after reading, so callers receive amounts that are
    // already limited.
    std::ranges::for_each(plan.LevelChestConfig, KeepInBounds);
    return plan;
}

const ::HeroStarPlan& ABTest::HeroStarPlan() {
    auto& plan = keptPlans->_heroStarPlan;
    if (!plan.HeroStarConfig.empty()) return plan;
    plan = ReadPlanText<::HeroStarPlan>(ReadFromPrefs(CONFIG_NAME::HeroStarPlan));
    std::ranges::for_each(plan.HeroStarConfig, KeepInBounds);
    return plan;
}

}   // namespace PZ
