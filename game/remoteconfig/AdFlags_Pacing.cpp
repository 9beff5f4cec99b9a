// How often interstitials come.

#include <algorithm>

#include "game/foundation/data/Numbers.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ {

using Flag = Flags::CONFIG_NAME;

namespace {

// One row of the daily limits. Slots 0 to 3 replace the frequency, the retry frequency, the
// minimum interval and the retry step; slot 4 replaces the flag for free rewinds.
struct Restriction {
    int threshold = 0;   // interstitials shown today
    std::array<float, 5> slots{};
};
rt::Static<std::vector<Restriction>> interstitialRestrictDic;   // in the order of first mention

float RestrictedFloat(int slot, Flag plain) {
    const float restricted = ABTest::GetCurrentInterstitialRestrictValue(slot);
    // Both 0 and the -1 for "no entry" fall through to the plain flag, so a row can leave a slot
    // open with 0 but cannot force a 0.
    return restricted > 0 ? restricted : ABTest::ReadFloatFromPrefs(plain);
}

int RestrictedInt(int slot, Flag plain) {
    const float restricted = ABTest::GetCurrentInterstitialRestrictValue(slot);
    return restricted > 0 ? rt::ToIntClamped(restricted) : ABTest::ReadIntFromPrefs(plain);
}

/// None unless the text is three numbers.
std::optional<float> GapAfterVideo(std::string_view text) {
    const auto parts = rt::Split(text, ',');
    int from = 0, to = 0;
    float seconds = 0;
    // Parts after the third are ignored.
    if (parts.size() < 3 || !rt::TryParse(parts[0], from) || !rt::TryParse(parts[1], to) ||
        !rt::TryParse(parts[2], seconds))
        return std::nullopt;
    // Being outside the range is a valid answer of 0, not a failed read. "10,100,45" gives 45
    // seconds at progress 11 to 99 and 0 elsewhere.
    return from < GameProgress::RawProgress() && GameProgress::RawProgress() < to ? seconds : 0;
}

}   // namespace

bool AdFlags::BannerEnable() {
    // Matched as exact text, so an unknown or empty mode turns off both banners and interstitials.
    const std::string mode = ABTest::ReadFromPrefs(Flag::AdMode);
    return mode == "all_ads_on" || mode == "banner_only";
}

bool AdFlags::InterstitialEnable() {
    const std::string mode = ABTest::ReadFromPrefs(Flag::AdMode);
    return mode == "all_ads_on" || mode == "interstitial_only";
}

float AdFlags::SimpleInterstitialFrequency() {
    return RestrictedFloat(0, Flag::InterstitialFrequency);
}
float AdFlags::SimpleInterstitialFrequencyForRetry() {
    return RestrictedFloat(1, Flag::InterstitialFrequencyForRetry);
}
int AdFlags::InterstitialMinInterval() {
    return RestrictedInt(2, Flag::InterstitialMinInterval);
}
int AdFlags::SimpleInterstitialRetryStep() {
    return RestrictedInt(3, Flag::InterstitialRetryStep);
}

float AdFlags::InterstitialMinIntervalWithRewarded() {
    constexpr Flag flag = Flag::InterstitialMinIntervalWithRewarded;
    // Only unreadable text goes on to the built-in default. A readable flag ends here, even when
    // its gap is 0 because the player is outside the range.
    if (const auto gap = GapAfterVideo(ABTest::ReadFromPrefs(flag))) return *gap;
    return GapAfterVideo(ABTest::abItems[static_cast<size_t>(flag)].defaultvalues).value_or(0);
}

void AdFlags::ParseInterstitialRestrict() {
    for (const std::string& entry : rt::Split(ABTest::ReadFromPrefs(Flag::InterstitialDailyRestrict), ';')) {
        const auto parts = rt::Split(entry, '|');
        // An entry is a threshold and five slots, as in "3|0.5|0|60|0|0": from three interstitials
        // on, the frequency is 0.5 and the interval 60, while the zeros leave their plain flags in
        // charge.
        if (parts.size() != 6) continue;
        Restriction read{.threshold = rt::ToInt(parts[0])};
        for (size_t slot = 0; slot < read.slots.size(); ++slot)
            Common::FloatUS::TryParse(parts[slot + 1], read.slots[slot]);
        // A known threshold is overwritten in its old place, which matters because the lookup
        // depends on order. The list is not cleared first, so rows that a later text omits stay.
        const auto known =
            std::ranges::find(*interstitialRestrictDic, read.threshold, &Restriction::threshold);
        if (known == interstitialRestrictDic->end())
            interstitialRestrictDic->push_back(read);
        else
            *known = read;
    }
}

float AdFlags::GetCurrentInterstitialRestrictValue(int index) {
    // Must run before the count is read, or yesterday's interstitials would choose today's row. It
    // also comes before the index check, so a call with a bad index still starts the new day.
    if (const int today = PlayerSetting::GetCurrentDate();
        EasySave::GetInt(saveKey::lastLoginDate, 0) != today) {
        EasySave::SetInt(saveKey::lastLoginDate, today);
        EasySave::SetInt(saveKey::interstitialCount, 0);
    }
    if (index < 0 || index > 4) return -1;
    const int shown = EasySave::GetInt(saveKey::interstitialCount, 0);
    float value = -1;
    // The last row in the list whose threshold is reached wins, not the highest. With thresholds
    // listed as 0, 5, 3 and six shown, row 3 is used, so the flag should list them in rising
    // order.
    for (const Restriction& entry : *interstitialRestrictDic)
        if (entry.threshold <= shown) value = entry.slots[static_cast<size_t>(index)];
    return value;
}

bool AdFlags::IVFrequencyFactor() {
    const auto parts = rt::Split(ABTest::ReadFromPrefs(Flag::IVFrequencyFactorConfig), '|');
    return parts.size() == 5 && parts[0] == "1";
}

float AdFlags::IVFrequencyFactorK() {
    return ABTest::FloatPart(Flag::IVFrequencyFactorConfig, '|', 5, 1, 8.9f);
}
float AdFlags::IVFrequencyFactorC() {
    return ABTest::FloatPart(Flag::IVFrequencyFactorConfig, '|', 5, 3, 0.453f);
}
float AdFlags::IVFrequencyFactorB() {
    return ABTest::FloatPart(Flag::IVFrequencyFactorConfig, '|', 5, 4, 0.5f);
}

float AdFlags::IVFrequencyFactorA() {
    const auto parts = rt::Split(ABTest::ReadFromPrefs(Flag::IVFrequencyFactorConfig), '|');
    if (parts.size() != 5) return 0.0001f;
    const auto fraction = rt::Split(parts[2], '/');
    // Too many slashes, as in "1/2/3", have their own fallback, apart from the one for a wrong
    // number of parts above.
    if (fraction.size() > 2) return 1 / 1.1f;
    float above = 0, below = 1;
    Common::FloatUS::TryParse(fraction[0], above);
    // Without a slash the divisor stays 1: "0.3" gives 0.3, and "1/4" gives 0.25.
    if (fraction.size() == 2) Common::FloatUS::TryParse(fraction[1], below);
    return above / below;
}

}   // namespace PZ
