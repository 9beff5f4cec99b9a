/*
 * Builds a set of key and text pairs from several sources and publishes it once the script reports
 * a successful fetch. Fetch layers the sources, the script's answer decides whether they take
 * effect, and CurrentValues fills in the placeholders when read. What was fetched sits behind a
 * lock because the answer may arrive on another thread.
 */
#include "runtime/services/RemoteConfig.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <optional>

#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Locked.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Asset.h"

namespace rt {

namespace {

using Values = RemoteConfig::Values;

// Values and time are replaced in one assignment under the lock, so they belong to the same fetch.
struct Fetched {
    Values values;
    int64_t time = 0;
};
struct Store {
    std::optional<Values> next;   // instead of the file
    std::string amendment;
    Locked<Fetched> fetched;   // the service answers on a thread of its own
};
Static<Store> store;

std::chrono::year_month ThisMonth() {
    using namespace std::chrono;
    const year_month_day today(floor<days>(sys_seconds(seconds(Clock::UtcSeconds()))));
    return today.year() / today.month();
}

/// January 2026 is 1. Events have content for twenty years.
std::string MonthNumber() {
    // January 2026 gives 0 + 1 = 1 and December 2026 gives 12. A clock set before 2026 still gives
    // 1, and from December 2045 on it stays at 240.
    const auto passed = ThisMonth() - std::chrono::year(2026) / 1;
    return std::to_string(std::clamp<int64_t>(passed.count() + 1, 1, 240));
}

/// "2026-12-1,2027-1-1": an event ends when its last day begins.
std::string CurrentMonth() {
    const auto month = ThisMonth(), next = month + std::chrono::months(1);
    return Format("{0}-{1}-1,{2}-{3}-1", int(month.year()), unsigned(month.month()), int(next.year()),
                  unsigned(next.month()));
}

/// A key that is there already keeps its place.
void ReadLines(std::string_view text, Values& values) {
    for (const std::string& line : Split(text, '\n')) {
        // Only the first sign separates: "a = b=c" gives the key "a" and the value "b=c". Lines
        // without one are skipped.
        const size_t sign = line.find('=');
        if (line.starts_with('#') || sign == std::string::npos) continue;
        const std::string key(Trim(line.substr(0, sign))), value(Trim(line.substr(sign + 1)));
        const auto known = std::ranges::find(values, key, &Values::value_type::first);
        if (known == values.end())
            values.emplace_back(key, value);
        else
            known->second = value;
    }
}

// A file that cannot be read leaves an empty list and a warning, so the fetch still goes on with
// the other sources.
Values ReadFile() {
    Values values;
    try {
        ReadLines(ReadContentText("data/remote_values.txt"), values);
    } catch (const Error& error) {
        Log::Warning("no remote values: {0}", error.what());
    }
    return values;
}

}   // namespace

void RemoteConfig::Bootstrap(ServiceReply reply) {
    ServiceScript::Ask("remote-config.bootstrap", {}, std::move(reply));
}

void RemoteConfig::Fetch(ServiceReply reply) {
    // Later sources win: first the set values or the shipped file, then the amendment, then the
    // player's own file. All are read now, so changes made while the answer is pending wait for
    // the next fetch.
    const auto values = std::make_shared<Values>(store->next ? *store->next : ReadFile());
    ReadLines(store->amendment, *values);
    if (const auto own = Files::Read(Folders::Config() + "/remote_values.txt")) ReadLines(*own, *values);
    ServiceScript::Ask("remote-config.fetch", {},
                       [reply = std::move(reply), values](const ServiceAnswer& answer) {
                           // The values are stored before the reply, so a caller may read them
                           // from within it. The lock ends with the assignment; the reply can take
                           // it again.
                           if (answer.result == "success")
                               *store->fetched.Lock() = {*values, Clock::UtcMilliseconds()};
                           reply(answer);
                       });
}

// Placeholders are filled in a copy, so the stored text follows the calendar without a new fetch.
// In March 2026 "{n}" becomes "3" and "{month}" becomes "2026-3-1,2026-4-1".
Values RemoteConfig::CurrentValues() {
    Values values = store->fetched.Lock()->values;
    for (auto& [key, value] : values)
        value = Replace(Replace(value, "{month}", CurrentMonth()), "{n}", MonthNumber());
    return values;
}
int64_t RemoteConfig::FetchTime() {
    return store->fetched.Lock()->time;
}
void RemoteConfig::Amend(std::string lines) {
    store->amendment = std::move(lines);
}
// The values stay in place for later fetches too; a fetch does not use them up.
void RemoteConfig::SetValues(Values values) {
    store->next = std::move(values);
}

}   // namespace rt
