#include "runtime/services/RemoteConfig.h"

#include <chrono>
#include <memory>
#include <optional>

#include "runtime/core/Clock.h"
#include "runtime/core/Locked.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/scene/Asset.h"

namespace rt {

namespace {

using Values = RemoteConfig::Values;

struct Fetched {
    Values values;
    int64_t time = 0;
};
struct Store {
    std::optional<Values> next;   // instead of the file
    Locked<Fetched> fetched;      // the service answers on a thread of its own
};
Static<Store> store;

/// "2026-12-1,2027-1-1": an event ends when its last day begins.
std::string CurrentMonth() {
    using namespace std::chrono;
    const year_month_day today(floor<days>(sys_seconds(seconds(Clock::UtcSeconds()))));
    const year_month month = today.year() / today.month(), next = month + months(1);
    return Format("{0}-{1}-1,{2}-{3}-1", int(month.year()), unsigned(month.month()), int(next.year()),
                  unsigned(next.month()));
}

Values ReadFile() {
    Values values;
    const char* file = "data/remote_values.txt";
    try {
        for (const std::string& line : Split(ReadContentText(file), '\n')) {
            const size_t sign = line.find('=');
            if (line.starts_with('#') || sign == std::string::npos) continue;
            values.emplace_back(line.substr(0, sign), line.substr(sign + 1));
        }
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
    const auto values = std::make_shared<Values>(store->next ? *store->next : ReadFile());
    for (auto& [key, value] : *values) value = Replace(value, "{month}", CurrentMonth());
    ServiceScript::Ask("remote-config.fetch", {},
                       [reply = std::move(reply), values](const ServiceAnswer& answer) {
                           if (answer.result == "success")
                               *store->fetched.Lock() = {*values, Clock::UtcMilliseconds()};
                           reply(answer);
                       });
}

Values RemoteConfig::CurrentValues() {
    return store->fetched.Lock()->values;
}
int64_t RemoteConfig::FetchTime() {
    return store->fetched.Lock()->time;
}
void RemoteConfig::SetValues(Values values) {
    store->next = std::move(values);
}

}   // namespace rt
