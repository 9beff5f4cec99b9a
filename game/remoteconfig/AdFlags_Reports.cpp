// Which earnings and counts are reported.

#include "game/net/save/EasySave.h"
#include "game/net/save/PlayerSetting.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/FlagJson.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"

namespace PZ {

using Flag = Flags::CONFIG_NAME;

namespace {

// A table of conditions with its reverse index. ReadOnce fills both together, so the index holds
// nothing until the conditions have been asked for.
struct Intersections {
    std::optional<AdFlags::Conditions> conditions;
    AdFlags::ConditionIndex tokensByCounter;

    const AdFlags::Conditions& ReadOnce(Flag flag) {
        // The early return also protects the index: a second pass would append each token again.
        // Flag values that arrive after the first read have no effect for the rest of the run.
        if (conditions) return *conditions;
        conditions = ABTest::SerializeStringValueFromPrefs<AdFlags::Conditions>(flag);
        // Turns token -> counters into counter -> tokens. If token "a" asks for x of 3 and y of 0,
        // only x lists "a", since a least of 0 sets no condition.
        for (const auto& [token, counters] : *conditions)
            for (const auto& [counter, least] : counters)
                if (least != 0) tokensByCounter[counter].push_back(token);
        return *conditions;
    }
};

struct EarnTriggers {
    std::vector<int> _earnDailyTrigger, _troasTrigger;
    std::string _earnDailyEventname;
    Intersections intersectionCondition, intersectionConditionD7;
};
rt::Static<EarnTriggers> earnTriggers;

}   // namespace

const std::vector<int>& AdFlags::EarnDailyTrigger() {
    return earnTriggers->_earnDailyTrigger;
}
const std::string& AdFlags::EarnDailyEventName() {
    return earnTriggers->_earnDailyEventname;
}
const std::vector<int>& AdFlags::EarnTroasTrigger() {
    return earnTriggers->_troasTrigger;
}

void AdFlags::ParseEarnDailyTrigger() {
    // Cleared before anything can fail, so empty or damaged text switches the report off and does
    // not leave old thresholds in force.
    earnTriggers->_earnDailyTrigger.clear();
    earnTriggers->_earnDailyEventname.clear();
    const std::string text = ABTest::ReadFromPrefs(Flag::EarnDailyTrigger);
    if (text.empty()) return;
    const auto fail = [&] { rt::Log::Error("failed to parse EarnDailyTrigger {0}", text); };
    const auto parts = rt::Split(text, ';');
    if (parts.size() != 2) return fail();
    // Collected aside, so one bad piece rejects the whole list and half a list is never stored.
    std::vector<int> thresholds;
    for (const std::string& piece : rt::Split(parts[0], '|')) {
        double dollars = 0;
        if (!rt::TryParse(piece, dollars)) return fail();
        // Dollars become micros: "0.5|1.25;name" gives 500000 and 1250000. The added half keeps a
        // product that lands just under a whole micro from losing one.
        thresholds.push_back(rt::ToIntClamped(dollars * 1e6 + 0.5));
    }
    earnTriggers->_earnDailyEventname = rt::Trim(parts[1]);
    // Thresholds are stored only together with a name, so whoever finds the list filled can rely
    // on the event name being there.
    if (!earnTriggers->_earnDailyEventname.empty()) earnTriggers->_earnDailyTrigger = std::move(thresholds);
}

void AdFlags::ParseTroasTrigger() {
    const std::string text(rt::Trim(ABTest::ReadFromPrefs(Flag::EarnTroas)));
    // Unlike the daily trigger, empty text keeps the milestones read earlier; text that is present
    // but damaged clears them.
    if (text.empty()) return;
    earnTriggers->_troasTrigger.clear();
    std::vector<int> milestones;
    for (const std::string& piece : rt::Split(text, ';'))
        if (!rt::TryParse(piece, milestones.emplace_back()))
            return rt::Log::Error("failed to parse EarnTroas {0}", text);
    earnTriggers->_troasTrigger = std::move(milestones);
}

std::map<std::string, int> AdFlags::TroasEarnedRestrictionsEvent() {
    const auto parts = rt::Split(ABTest::ReadFromPrefs(Flag::TroasEarnedRestrictionsEvent), ':');
    // "name:3" gives one entry with 3. A missing colon, a second one, or a count that is not above
    // 0 gives an empty map, which means no restriction event.
    if (parts.size() != 2 || rt::ToInt(parts[1]) <= 0) return {};
    return {{parts[0], rt::ToInt(parts[1])}};
}

AdFlags::Levels AdFlags::AdltvDayOne() {
    return ABTest::SerializeStringValueFromPrefs<Levels>(Flag::AdltvDayOne);
}
AdFlags::Levels AdFlags::AdltvDaySeven() {
    return ABTest::SerializeStringValueFromPrefs<Levels>(Flag::AdltvDaySeven);
}
std::map<std::string, AdFlags::Levels> AdFlags::UserArriveProgressValue() {
    return ABTest::SerializeStringValueFromPrefs<std::map<std::string, Levels>>(
        Flag::UserArriveProgressValue);
}

const AdFlags::Conditions& AdFlags::UserIntersectionCondition() {
    return earnTriggers->intersectionCondition.ReadOnce(Flag::UserIntersectionCondition);
}
const AdFlags::Conditions& AdFlags::UserD7IntersectionCondition() {
    return earnTriggers->intersectionConditionD7.ReadOnce(Flag::UserD7IntersectionCondition);
}
const AdFlags::ConditionIndex& AdFlags::UserIntersectionEvent() {
    return earnTriggers->intersectionCondition.tokensByCounter;
}
const AdFlags::ConditionIndex& AdFlags::UserD7IntersectionEvent() {
    return earnTriggers->intersectionConditionD7.tokensByCounter;
}

std::vector<std::string> AdFlags::UntrustedDeviceBlock() {
    return rt::Split(ABTest::ReadFromPrefs(Flag::UntrustedDeviceBlock), ',');
}

void AdFlags::ParseNewUserLimitEventValue() {
    const bool isInstallDay = PlayerSetting::GetCurrentDate() == EasySave::GetInt(saveKey::installDate, 0);
    const auto mark = [&](const std::string& key) {
        // A mark that is already stored keeps its value, so running this again on the install day
        // does not reset it.
        if (isInstallDay && !EasySave::HasInt(key)) EasySave::SetInt(key, 1);
    };
    for (const auto& [counter, levels] : UserArriveProgressValue()) {
        if (counter.starts_with("adsevent_lv_count")) continue;
        // Counter "x" with threshold 5 is marked as "x_5_new"; code that looks for the mark has to
        // build the same key.
        for (const auto& level : levels) mark(rt::Format("{0}_{1}_new", counter, level.first));
    }
    // Both tables are fetched on later days too, when nothing is marked. This first read also
    // fills the indexes behind UserIntersectionEvent and UserD7IntersectionEvent, so moving it
    // behind the day check would change when they become available.
    for (const Conditions* table : {&UserIntersectionCondition(), &UserD7IntersectionCondition()})
        for (const auto& entry : *table) mark(rt::Format("{0}_new", entry.first));
}

}   // namespace PZ
