/*
 * Forwards the revenue accounts' events to `EventLog`, except those whose names are on a block
 * list, and then only on devices whose saved tracker is on another list. Every overload asks
 * `IsBlocked` first and drops a blocked event silently.
 */
#include "game/shop/revenue/AdEventLog.h"

#include <algorithm>

#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/remoteconfig/ABTest.h"
#include "game/shop/ShopSettings.h"
#include "runtime/core/Text.h"

namespace Assets::Scripts::Ads {

static bool IsUntrustedDevice() {
    // A device without a saved tracker is never blocked. The tracker must equal a whole entry:
    // with "abc|def", "abc" matches and "ab" does not.
    const std::string tracker = EasySave::GetString(saveKey::adjustTrackerToken, "");
    return !tracker.empty() &&
           std::ranges::count(rt::Split(ShopSettings::Get("untrusted_trackers"), '|'), tracker) > 0;
}

bool AdEventLog::IsBlocked(std::string_view name) {
    return IsUntrustedDevice() &&
           std::ranges::any_of(PZ::ABTest::UntrustedDeviceBlock(), [&](std::string_view entry) {
               // Entries are prefixes. Every name starts with an empty text, so without the first
               // test a blank entry would block all events.
               return !rt::Trim(entry).empty() && name.starts_with(rt::Trim(entry));
           });
}

void AdEventLog::LogEvent(std::string_view name) {
    if (!IsBlocked(name)) EventLog::LogEvent(name);
}
void AdEventLog::LogEvent(std::string_view name, std::string_view parameterName, int value) {
    if (!IsBlocked(name)) EventLog::LogEvent(name, parameterName, value);
}
void AdEventLog::LogEvent(std::string_view name, std::string_view parameterName, std::string_view value) {
    if (!IsBlocked(name)) EventLog::LogEvent(name, parameterName, value);
}
void AdEventLog::LogEvent(std::string_view name, const std::vector<EventLog::Param>& parameters) {
    if (!IsBlocked(name)) EventLog::LogEvent(name, parameters);
}

}   // namespace Assets::Scripts::Ads
