/*
 * Keeps the flags as texts in the save and turns them back into numbers, switches and list
 * elements; the table `abItems` gives each flag its key and default. A received value goes through
 * SetRemoteValue, which stores it and runs the effects of its flag, or leaves it for the next
 * start when the flag shapes static data and SetReady has been called. ParseOnNewValue is the
 * wider rebuild, running registered parsers in a fixed order. An effect or parser sees only the
 * changes that come after it was registered. One shared state holds the ready mark, these
 * callbacks and the duel plan.
 */
#include "game/remoteconfig/ABTest.h"

#include <algorithm>
#include <unordered_map>
#include <vector>

#include "game/foundation/data/Numbers.h"
#include "game/net/save/ABTestSave.h"
#include "game/remoteconfig/Calendar.h"
#include "game/remoteconfig/RemoteFill.h"
#include "runtime/core/Error.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ {

using Flag = Flags::CONFIG_NAME;

namespace {

/// These shape what was built at start; a change in the middle of a run would tear it apart.
constexpr Flag NeedStaticConfig[] = {
    Flag::PlotPlan,
    Flag::SimpleNewRewindUI,
    Flag::NewStarRule,
    Flag::SimpleStarRule,
    Flag::SimpleBonusItem,
    Flag::Localized1stSeason,
    Flag::CollectionPlayer,
    Flag::CollectionAvatarJigsaw,
    Flag::CollectionAvatarPlanB,
    Flag::LevelTourCupMatchIcon,
    Flag::StarTournament,
    Flag::SimpleMatchInfo,
    Flag::MaxSceneId,
    Flag::RecommendMotherClub,
    Flag::CompetitionColorPlanB,
    Flag::CompetitionColorVariant,
    Flag::BallAvatar,
    Flag::BallTrailAvatar,
    Flag::BodyVFXAvatar,
    Flag::FailureUploadThreshold,
    Flag::SeasonAwardMode,
    Flag::JerseyTextureLimit,
};

// Refresh2DefaultConfig overwrites these even when the save holds another value.
constexpr Flag Reset2DefaultOnUpgrade[] = {Flag::MaxSceneId, Flag::CollectionAvatarJigsaw};

/// Later ones may rest on earlier ones.
constexpr std::string_view parseSteps[] = {
    "ParseEarnDailyTrigger",
    "ParseTroasTrigger",
    "ParseInterstitialRestrict",
    "ParseNewUserLimitEventValue",
    "ParseDailyChallengeInfo",
    "ParseThreeLevelIV",
    "ParseThreeLevelRV",
    "ParseDailyTrainingInfo",
    "ParseUMPConfig",
    "ParseMatchRecord",
    "ParseJigsawActivityInfo",
    "ParseMinigameInfo",
    "ParseOuterBuildInfo",
    "ParseCardCollectionInfo",
    "RefreshDailyChallengeSplash",
    "ParseIVGroupConfig",
    "ParseIVGroupConfigByAdmob",
    "ParsePvpInfo",
    "ParseAdPlans",
    "CardCollectionManager::Activate",
};

struct FlagState {
    bool isReady = false;
    std::unordered_map<Flag, std::vector<std::function<void()>>> effects;
    // The keys are views and own no text, so OnParse takes them from the literals in `parseSteps`.
    std::unordered_map<std::string_view, std::vector<std::function<void()>>> parsers;
    std::function<std::optional<std::string>(std::string_view)> duelPlan;
};
rt::Static<FlagState> state;

// Works only while `abItems` stands in the order of the enum.
const ABTest::ABTestItem& Row(Flag flag) {
    return ABTest::abItems[static_cast<size_t>(flag)];
}

// The reverse of Row: the place of the key in the table is the flag. It searches the whole table,
// so it suits arriving values better than reads in every frame.
std::optional<Flag> FindFlag(std::string_view key) {
    const auto& rows = ABTest::abItems;
    const auto row = std::ranges::find(rows, key, &ABTest::ABTestItem::keyname);
    if (row == rows.end()) return std::nullopt;
    return static_cast<Flag>(row - rows.begin());
}

/// The element of a list, or none when the list ends before it.
std::optional<std::string_view> Element(std::string_view list, char separator, int index) {
    // Each round cuts one element off the front: for index 2, "a,b,c" becomes "b,c" and then "c".
    for (; index > 0; --index) {
        const size_t end = list.find(separator);
        if (end == std::string_view::npos) return std::nullopt;
        list.remove_prefix(end + 1);
    }
    // Without a further separator `find` gives npos and `substr` takes the whole rest. An empty
    // list therefore has one empty element at index 0, not none.
    return list.substr(0, list.find(separator));
}

template <class Number, class Parse>
Number ReadNumber(Flag flag, std::string_view text, Parse parse, std::string_view reader) {
    Number number{};
    // The default is tried only when the stored text does not parse. When neither is a number, the
    // error is logged and the caller gets 1.
    if (parse(text, number) || parse(Row(flag).defaultvalues, number)) return number;
    rt::Log::Error("config {0} is *NOT* int with access from {1}!", Row(flag).name, reader);
    return 1;
}

/// One broken value must not keep the game from starting: it is in the save already.
void RunGuarded(std::string_view name, const std::function<void()>& work) {
    // Callers guard each callback separately, so the ones after a failed one still run.
    try {
        work();
    } catch (const std::exception& error) {
        rt::Log::Error("{0} failed: {1}", name, error.what());
    }
}

// The value in use goes before one that waits for the next start; the default comes last.
std::string EffectiveValue(const ABTest::ABTestItem& row) {
    if (const std::string* value = ABTestSave::Find(row.keyname)) return *value;
    if (ABTestSave::HasKeyNextStart(row.keyname)) return ABTestSave::GetStringNextStart(row.keyname);
    return std::string(row.defaultvalues);
}

}   // namespace

std::string_view ABTest::Text(CONFIG_NAME flag) {
    if (const std::string* value = ABTestSave::Find(Row(flag).keyname)) return *value;
    // Before UsingDefaults has filled the save, a read still works but logs this at every call.
    rt::Log::Error("accessing {0} before being assigned!", Row(flag).name);
    return Row(flag).defaultvalues;
}

std::string ABTest::ReadFromPrefs(CONFIG_NAME flag) {
    // A copy, so unlike the view from Text it outlives a later change of the flag.
    return std::string(Text(flag));
}

bool ABTest::ReadBoolFromPrefs(CONFIG_NAME flag) {
    // Any other text, such as "True" or "1", is false, whatever the default says.
    return Text(flag) == "true";
}

int ABTest::ReadIntFromPrefs(CONFIG_NAME flag) {
    return ReadNumber<int>(flag, Text(flag), Common::IntUS::TryParse, "ReadIntFromPrefs");
}

float ABTest::ReadFloatFromPrefs(CONFIG_NAME flag) {
    return ReadNumber<float>(flag, Text(flag), Common::FloatUS::TryParse, "ReadFloatFromPrefs");
}

int ABTest::ReadIntFromPrefs(CONFIG_NAME flag, int index, int missing) {
    int number = 0;
    // Falls back for this one element, not for the whole list: with "5,x" stored and "1,2" as
    // default, index 1 gives 2 while index 0 still gives 5.
    for (const std::string_view list : {Text(flag), Row(flag).defaultvalues})
        if (const auto part = Element(list, ',', index); part && Common::IntUS::TryParse(*part, number))
            return number;
    rt::Log::Error("config {0} is *NOT* int with access from ReadIntFromPrefs!", Row(flag).name);
    return missing;
}

int ABTest::IntPart(CONFIG_NAME flag, char separator, int count, int index, int missing) {
    const std::string_view list = Text(flag);
    // Exactly `count` elements means `count - 1` separators. The check also makes sure that
    // Element finds something below, as long as `index` is less than `count`.
    if (std::ranges::count(list, separator) != count - 1) return missing;
    return Common::IntUS::Parse(*Element(list, separator, index));
}

float ABTest::FloatPart(CONFIG_NAME flag, char separator, int count, int index, float missing) {
    const std::string_view list = Text(flag);
    if (std::ranges::count(list, separator) != count - 1) return missing;
    float number = 0;
    // `missing` stands for a wrong length only; an element that is no number gives 0.
    return Common::FloatUS::TryParse(*Element(list, separator, index), number) ? number : 0;
}

bool ABTest::IsReady() {
    return state->isReady;
}
void ABTest::SetReady() {
    state->isReady = true;
}

void ABTest::SetRemoteValue(std::string_view key, std::string_view value) {
    const std::optional<Flag> flag = FindFlag(key);
    if (!flag) return rt::Log::Warning("a remote value for {0}, which is no flag", key);
    const std::string* current = ABTestSave::Find(key);
    // An unchanged value ends here, so its effects do not rebuild anything for nothing.
    if (current && *current == value) return;
    // Before SetReady even these flags are stored directly, as the values of this run are still
    // being gathered.
    if (IsReady() && std::ranges::find(NeedStaticConfig, *flag) != std::end(NeedStaticConfig)) {
        ABTestSave::SetABForNextStart(key, value);
        return;
    }
    // Stored first, because effects read the flag again and must find the new text.
    ABTestSave::SetString(key, value);
    RunEffectsOf(key);
}

void RunEffectsOf(std::string_view key) {
    const std::optional<Flag> flag = FindFlag(key);
    // The end of the map stands both for an unknown key and for a flag without effects.
    const auto effects = flag ? state->effects.find(*flag) : state->effects.end();
    if (effects == state->effects.end()) return;
    // An effect must not add another one to the same flag, since that can move the list that is
    // being walked.
    for (const auto& effect : effects->second) RunGuarded(key, effect);
}

void ABTest::UsingDefaults() {
    // Flags that already have a value keep it, so a player stays in his group. Effects are not run
    // for the defaults.
    for (const ABTestItem& row : abItems)
        if (!ABTestSave::HasKey(row.keyname)) ABTestSave::SetString(row.keyname, row.defaultvalues);
    rt::Log::Info("Firebase RemoteConfig using defaults!");
}

void ABTest::Refresh2DefaultConfig() {
    for (const Flag flag : Reset2DefaultOnUpgrade)
        ABTestSave::SetString(Row(flag).keyname, Row(flag).defaultvalues);
}

void ABTest::ParseOnNewValue() {
    RunGuarded("Calendar::CheckAll", Calendar::CheckAll);
    // The order comes from `parseSteps`, whatever the order of registration; within one step the
    // parsers run as they were added. A step nobody registered for has an empty list.
    for (const std::string_view step : parseSteps)
        for (const auto& parse : state->parsers[step]) RunGuarded(step, parse);
}

void ABTest::ClearNotSupportABConfig() {
    // The callback answers whether a key still belongs to a flag.
    ABTestSave::ClearNotSupportKey([](std::string_view key) { return FindFlag(key).has_value(); });
}

void ABTest::OnChanged(CONFIG_NAME flag, std::function<void()> effect) {
    state->effects[flag].push_back(std::move(effect));
}

void ABTest::OnParse(std::string_view name, std::function<void()> parse) {
    const auto step = std::ranges::find(parseSteps, name);
    // A misspelt step fails at registration instead of never being run.
    if (step == std::end(parseSteps)) throw rt::Error("no step of ParseOnNewValue: " + std::string(name));
    // Keyed by the literal, not by `name`, whose text may be gone after the call.
    state->parsers[*step].push_back(std::move(parse));
}

void ABTest::UseDuelPlan(std::function<std::optional<std::string>(std::string_view pvpKey)> plan) {
    // Replaces the plan before it; an empty function takes the plan away, and the readers go back
    // to the flags.
    state->duelPlan = std::move(plan);
}

bool ABTest::ReadPvpCameraBool(std::string_view pvpKey, CONFIG_NAME otherwise) {
    const auto text = state->duelPlan ? state->duelPlan(pvpKey) : std::nullopt;
    // Any text from the plan decides, in upper or lower case: one that is not "true" means false,
    // and the flag is not asked.
    return text ? rt::ToLower(*text) == "true" : ReadBoolFromPrefs(otherwise);
}

int ABTest::ReadPvpCameraInt(std::string_view pvpKey, CONFIG_NAME otherwise) {
    const auto text = state->duelPlan ? state->duelPlan(pvpKey) : std::nullopt;
    int number = 0;
    // Unlike the switch above, a plan text that is no number falls through to the flag.
    return text && Common::IntUS::TryParse(*text, number) ? number : ReadIntFromPrefs(otherwise);
}

float ABTest::ReadPvpCameraFloat(std::string_view pvpKey, CONFIG_NAME otherwise) {
    const auto text = state->duelPlan ? state->duelPlan(pvpKey) : std::nullopt;
    float number = 0;
    return text && Common::FloatUS::TryParse(*text, number) ? number : ReadFloatFromPrefs(otherwise);
}

void ABTest::SyncABTestOL() {
    // Writes every flag, so nothing the other save held for a known flag remains. What waited
    // there for the next start is dropped as well.
    for (const ABTestItem& row : abItems) ABTestSaveOL::SetString(row.keyname, EffectiveValue(row));
    ABTestSaveOL::ForgetNextStart();
}

void ABTest::SyncABTestExternal() {
    for (const ABTestItem& row : abItems) ABTestSaveExternal::SetString(row.keyname, EffectiveValue(row));
    ABTestSaveExternal::ForgetNextStart();
}

std::pair<int, int> ABTest::GetRangeValue(int value, int step, int most) {
    if (value < 0) return {0, 0};
    if (value >= most) return {most, 10000};
    // With a step of 0 the loop below would never reach a positive value. 64 bits keep the
    // products from overflowing for large steps.
    const int64_t width = std::max(step, 1);
    int64_t tier = 1;   // ranges of this tier are `tier` wide
    while (width * tier * (tier + 1) / 2 < value) ++tier;
    const int64_t begin = width * tier * (tier - 1) / 2;
    // Each tier has `width` ranges. For value 25 and step 10, tier 2 begins at 10, and 15 / 2 * 2
    // is 14, so the range is (24, 26).
    const int64_t low = begin + (value - begin) / tier * tier;
    return {static_cast<int>(low), static_cast<int>(low + tier)};
}

int ABTest::ParseVersion(std::string_view version) {
    const std::vector<std::string> parts = rt::Split(version, '.');
    int64_t number = 0;
    for (const std::string& part : parts) {
        int value = 0;
        if (parts.size() != 3 || !Common::IntUS::TryParse(part, value)) return 0;
        // Parts must stay below 1000 or they run into the one before: "1.0.1000" would equal
        // "1.1.0".
        number = number * 1000 + value;
    }
    return static_cast<int>(number);
}

}   // namespace PZ
