// Events that go out once, when counters reach what the flags name.

#include <algorithm>

#include "game/foundation/log/EventLog.h"
#include "game/gamedata/match/MatchMode.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ads/AdsManager.h"
#include "runtime/core/Format.h"
#include "runtime/services/Analytics.h"

using PZ::ABTest;

namespace {

// The key is saved after the event has gone out, and a later call with the same key returns at the
// first line. Callers must therefore build a different key for each event that they want sent.
void SendCountOnce(const std::string& sentKey, std::string_view event, std::string_view token, int count) {
    if (EasySave::GetInt(sentKey, 0) != 0) return;
    AdsManager::SendLimitCountEventToAdsPlatform(event, token, count);
    EasySave::SetInt(sentKey, 1);
}

// Time may run past its threshold and still count, but the two advert counters must stand exactly
// on theirs: with a threshold of 10, a call at 9 or at 11 gives false. A step of those counters
// without a call can thus miss its event. Other counters give false.
bool HasReachedCount(std::string_view counter, int threshold) {
    if (counter == saveKey::timeSpent) return EasySave::GetInt(counter, 0) >= threshold;
    return (counter == saveKey::rvCount || counter == saveKey::ivCount) &&
           EasySave::GetInt(counter, 0) == threshold;
}

/// What a table of conditions calls a new player's earnings, and where they are kept.
struct NewEarnings {
    std::string_view condition, key;
};

/// "rv_count10_time_spent600"; empty unless all conditions hold.
std::string NameOfMetConditions(const std::map<std::string, int>& conditions, NewEarnings earnings) {
    std::vector<std::string> met;
    for (const auto& [counter, least] : conditions) {
        // The division drops the remainder before the test: stored earnings of 29999 become 2 and
        // fall short of a condition of 3.
        const int value = counter == "adsevent_lv_count" ? PZ::CurrentMode().MatchSceneId
                          : counter == earnings.condition
                              ? EasySave::GetInt(earnings.key, 0) / 10000   // cents
                              : EasySave::GetInt(counter, 0);
        if (value < least) return {};
        met.push_back(rt::Format("{0}{1}", counter, least));
    }
    // The name becomes both the event and the key that marks it as sent, so a change of this order
    // would send old events again under new names.
    std::ranges::sort(met);
    std::string name;
    for (const std::string& condition : met) name += (name.empty() ? "" : "_") + condition;
    return name;
}

}   // namespace

void AdsManager::RecordLimitAdsCountLog(std::string_view eventName) {
    // A local copy: `[]` on an event without a row adds an empty one here alone, and its loop then
    // does nothing.
    auto table = ABTest::UserArriveProgressValue();
    if (eventName == "adsevent_lv") {
        const int scene = PZ::CurrentMode().MatchSceneId;
        // In scene 12 the first counter takes the row for level 12, the second all rows below 12.
        // The saved key is "adsevent_lv_count12", the event "adsevent_lv_count_12".
        for (const std::string counter : {"adsevent_lv_count", "adsevent_lv_count_over"})
            for (const auto& [level, token] : table[counter])
                if (counter.ends_with("over") ? level < scene : level == scene)
                    SendCountOnce(counter + std::to_string(level), counter, token, level);
        return;
    }
    for (const auto& [threshold, token] : table[std::string(eventName)]) {
        const std::string sentKey = rt::Format("{0}_{1}", eventName, threshold);
        if (EasySave::GetInt(sentKey + "_new", 0) != 0 && HasReachedCount(eventName, threshold))
            SendCountOnce(sentKey, eventName, token, threshold);
    }
}

void AdsManager::RecordMixedLimitAdsCountLog(std::string_view LimitEventName) {
    const auto listed = ABTest::UserIntersectionEvent().find(LimitEventName);
    if (listed == ABTest::UserIntersectionEvent().end()) return;
    for (const std::string& token : listed->second) {
        if (EasySave::GetInt(rt::Format("{0}_new", token), 0) == 0) continue;
        const auto check = [&](const ABTest::Conditions& table, NewEarnings earnings) {
            if (!table.contains(token)) return;
            // With a count of 1 the event goes out as "rv_count10_time_spent600_1", while the key
            // stays without the "_1".
            if (const std::string name = NameOfMetConditions(table.at(token), earnings); !name.empty())
                SendCountOnce(name, name, token, 1);
        };
        check(ABTest::UserIntersectionCondition(), {"AdLTV_DayOne", saveKey::earnNewltv});
        check(ABTest::UserD7IntersectionCondition(), {"AdLTV_DaySeven", saveKey::earnNew7ltv});
    }
}

void AdsManager::SendLimitCountEventToAdsPlatform(std::string_view eventName, std::string_view token,
                                                  int limitCount) {
    // Attribution gets the bare token and is passed over when that is empty; the other two get the
    // name with its count.
    if (rt::Attribution::IsStarted() && !token.empty()) rt::Attribution::Event(token);
    const std::string event = rt::Format("{0}_{1}", eventName, limitCount);
    if (rt::SocialEvents::IsReady()) rt::SocialEvents::Event(event);
    EventLog::LogEvent(event);
}
