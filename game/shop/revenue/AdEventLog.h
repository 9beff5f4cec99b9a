#pragma once

#include <string_view>
#include <vector>

#include "game/foundation/log/EventLog.h"

namespace Assets::Scripts::Ads {

/// The door of the revenue accounts to analytics. A device that came through a doubtful campaign keeps some
/// events to itself.
class AdEventLog {
public:
    static void LogEvent(std::string_view name);
    static void LogEvent(std::string_view name, std::string_view parameterName, int value);
    static void LogEvent(std::string_view name, std::string_view parameterName, std::string_view value);
    static void LogEvent(std::string_view name, const std::vector<EventLog::Param>& parameters);
    static bool IsBlocked(std::string_view name);
};

}   // namespace Assets::Scripts::Ads
