// Groups of players by the worth of their adverts, and the falling price of a slot.

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "game/foundation/data/Numbers.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/device/Profile.h"

namespace PZ {

using Flag = Flags::CONFIG_NAME;

namespace {

template <class Group>
using GroupsByRange = std::vector<std::pair<AdFlags::EcpmRange, Group>>;

// The inner optional tells a flag that has not been parsed yet from one that was parsed and holds
// no groups.
rt::Static<std::optional<GroupsByRange<AdFlags::IVGroup>>> _ivGroupConfig;
rt::Static<std::optional<GroupsByRange<std::string>>> _iVGroupConfigByAdmob;
// Must stay ascending for the search in MemoryLevelAbove. The place in this list also numbers the
// memory groups, so a value inserted here renumbers those after it.
constexpr int memoryLevels[] = {1024, 2048, 3072, 4096, 6144, 61440};   // MB

// The key 10-20 becomes the pair 10 and 20. A key that does not split into two ends gives the
// default range, the one GroupOfLastInterstitial keeps for players without a saved value.
AdFlags::EcpmRange ReadEcpmRange(std::string_view key) {
    AdFlags::EcpmRange range;
    if (const auto ends = rt::Split(key, '-'); ends.size() == 2) {
        Common::FloatUS::TryParse(ends[0], range.first);
        Common::FloatUS::TryParse(ends[1], range.second);
    }
    return range;
}

/// In the order of the text, which decides among ranges that overlap.
template <class Group, class Read>
GroupsByRange<Group> ReadGroupsByRange(Flag flag, Read read) {
    GroupsByRange<Group> groups;
    // Parsing without exceptions turns broken text into a value that is no object, and so into no
    // groups. The ordered type matters: plain json would sort the keys.
    const auto object = nlohmann::ordered_json::parse(ABTest::ReadFromPrefs(flag), nullptr, false);
    if (!object.is_object()) return groups;
    for (const auto& [key, value] : object.items()) {
        // A string is passed on without its quotes, any other value as its JSON text.
        const auto entry = read(key, value.is_string() ? value.template get<std::string>() : value.dump());
        // Two keys can read as the same range. The later value then replaces the earlier one but
        // keeps its place in the order.
        const auto known = std::ranges::find(groups, entry.first, &GroupsByRange<Group>::value_type::first);
        if (known == groups.end())
            groups.push_back(entry);
        else
            *known = entry;
    }
    return groups;
}

/// The empty range stands for players who have not seen a paid interstitial yet.
template <class Group>
std::optional<Group> GroupOfLastInterstitial(const GroupsByRange<Group>& groups) {
    // Without a saved value this is 0, so a range that begins at 0 also takes such a player if it
    // comes before the empty one.
    const float last = static_cast<float>(EasySave::GetInt(saveKey::ecpmLastIv, 0));
    // The lower end belongs to the range and the upper does not: 20 falls into 20-30, not 10-20.
    // The first match wins.
    for (const auto& [range, group] : groups)
        if ((range.first <= last && last < range.second) ||
            (range == AdFlags::EcpmRange{} && !EasySave::HasInt(saveKey::ecpmLastIv)))
            return group;
    return std::nullopt;
}

// Finds the first level strictly above the device's memory: 2048 MB leads to 3072. From 61440 MB
// on it returns the end of the array, which callers must test before they read it.
const int* MemoryLevelAbove() {
    return std::ranges::upper_bound(memoryLevels, rt::Profile::Current().memoryMB);
}

float DropFactor(int part, float missing) {
    return ABTest::FloatPart(Flag::ADValueRequestDropFactor, ',', 5, part, missing);
}

}   // namespace

void AdFlags::ParseIVGroupConfig() {
    *_ivGroupConfig =
        ReadGroupsByRange<IVGroup>(Flag::IVGroupConfig, [](std::string_view key, std::string_view value) {
            // The value 3,0.5 gives the group 3 and 0.5; without exactly two parts the group keeps
            // its defaults.
            IVGroup group;
            if (const auto parts = rt::Split(value, ','); parts.size() == 2) {
                group.first = rt::ToInt(parts[0]);
                Common::FloatUS::TryParse(parts[1], group.second);
            }
            return std::pair(ReadEcpmRange(key), group);
        });
}

void AdFlags::ParseIVGroupConfigByAdmob() {
    *_iVGroupConfigByAdmob = ReadGroupsByRange<std::string>(
        Flag::IVGroupConfigByAdmob, [](std::string_view key, std::string name) {
            // The key -1 is tested first, since its minus sign would otherwise be taken for the
            // dash between two ends.
            return std::pair(key == "-1" ? EcpmRange{} : ReadEcpmRange(key), std::move(name));
        });
}

// Parses on first use; a later run of the parser replaces the groups, so references to single
// entries must not be kept.
const GroupsByRange<AdFlags::IVGroup>& AdFlags::IVGroupConfig() {
    if (!*_ivGroupConfig) ParseIVGroupConfig();
    return **_ivGroupConfig;
}

const GroupsByRange<std::string>& AdFlags::IVGroupConfigByAdmob() {
    if (!*_iVGroupConfigByAdmob) ParseIVGroupConfigByAdmob();
    return **_iVGroupConfigByAdmob;
}

std::optional<AdFlags::IVGroup> AdFlags::GetCurrentIVGroup() {
    return GroupOfLastInterstitial(IVGroupConfig());
}

std::optional<AdFlags::Targeting> AdFlags::GetCurrentIVGroupByAdmob() {
    const auto name = GroupOfLastInterstitial(IVGroupConfigByAdmob());
    if (!name) return std::nullopt;
    rt::Log::Info("ecpm_last_iv: {0}, group: {1}", EasySave::GetInt(saveKey::ecpmLastIv, 0), *name);
    return Targeting{{"userGroup", *name}};
}

// Decides once and stores the answer, so a player stays in or out when the flag changes or he is
// no longer new. UseAds has to come before the first call: without isNewUser a 0 is stored for
// good.
bool AdFlags::NewUserIVAdValueGroupAdmob() {
    if (!EasySave::HasInt("enable_iv_group_admob")) {
        const bool isWanted = ABTest::IntPart(Flag::NewUserIVAdValueGroupAdmob, ',', 2, 0, 0) == 1;
        EasySave::SetInt("enable_iv_group_admob", isWanted && Link().isNewUser && Link().isNewUser());
    }
    return EasySave::GetInt("enable_iv_group_admob", 0) == 1;
}

// With the ranges 0-50,50-100, a progress of 50 and 3000 MB give M3_P2. Places count from 1, the
// first fitting range ends the search, and a part without a match stays empty, as in M_P2.
AdFlags::Targeting AdFlags::GetMemoryProgressGroup() {
    std::string progressGroup;
    const auto ranges = rt::Split(ABTest::ReadFromPrefs(Flag::ProgressLevelRange), ',');
    for (size_t place = 0; place < ranges.size() && progressGroup.empty(); ++place) {
        const auto ends = rt::Split(ranges[place], '-');
        if (ends.size() == 2 && rt::ToInt(ends[0]) <= GameProgress::Progress() &&
            GameProgress::Progress() < rt::ToInt(ends[1]))
            progressGroup = std::to_string(place + 1);
    }
    const int* level = MemoryLevelAbove();
    const std::string memoryGroup =
        level == std::end(memoryLevels) ? "" : std::to_string(level - memoryLevels + 1);
    return {{"userGroup", "M" + memoryGroup + "_P" + progressGroup}};
}

AdFlags::Targeting AdFlags::GetMemoryKeyValueGroup() {
    const int* level = MemoryLevelAbove();
    if (level == std::end(memoryLevels)) return {{"userGroup", ""}};
    // 3000 MB gives 2048_3072. Below the first level there is no entry to look back to, so the
    // lower bound is 0, as in 0_1024.
    return {{"userGroup", rt::Format("{0}_{1}", level == memoryLevels ? 0 : level[-1], *level)}};
}

bool AdFlags::UlpIVCompare() {
    return ABTest::ReadBoolFromPrefs(Flag::UlpIVCompare) && rt::Profile::Current().memoryMB > 2048;
}

// The flag has five parts: this switch, then ratio, R0, A and minimum. The fallbacks of the last
// four leave a price as it was: 1 to any power times ecpm0.
bool AdFlags::ADValueRequestDrop() {
    return ABTest::IntPart(Flag::ADValueRequestDropFactor, ',', 5, 0, 0) == 1;
}
float AdFlags::ADValueRequestDropRatio() {
    return DropFactor(1, 1);
}
float AdFlags::ADValueRequestDropR0() {
    return DropFactor(2, 1);
}
float AdFlags::ADValueRequestDropA() {
    return DropFactor(3, 0);
}
float AdFlags::ADValueRequestDropMin() {
    return DropFactor(4, 1);
}

// Lowers ecpm0 as t grows. With R0 0.5, A 0 and t 14, age is 3 and the exponent 2, so 8 falls to
// 2. With ratio 2 and minimum 1 the limit is 4, and `ecpm` is returned instead.
float AdFlags::GetFailedecpm(float ecpm0, float ecpm, int k, int t, int plan) {
    const float age = static_cast<float>(std::max(t, 0)) / 7 + 1;
    const float shape = 1 - ADValueRequestDropA();
    // At A 1 the general formula would divide by zero; the logarithm is its limit there. At t 0
    // the age is 1, the exponent 0 and the price unchanged.
    const float exponent = shape == 0 ? std::log(age) : (std::pow(age, shape) - 1) / shape;
    const float candidate = std::pow(ADValueRequestDropR0(), exponent) * ecpm0;
    const float ratio = ADValueRequestDropRatio();
    // A ratio of 0 switches the limit off, and the test keeps it out of the division.
    const bool isTooLow = ratio != 0 && candidate < ecpm0 / ratio * ADValueRequestDropMin();
    // A negative ecpm0 passes through unchanged.
    const float floor = ecpm0 < 0 ? ecpm0 : isTooLow ? ecpm : candidate;
    rt::Log::Info("firelog: ecpm_drop: {0}, k: {1}, t: {2}, plan: {3}", floor, k, t, plan);
    return floor;
}

}   // namespace PZ
