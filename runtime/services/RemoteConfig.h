#pragma once

#include "runtime/services/Script.h"

namespace rt {

/// Remotely set values. The stand-in reads them from `RemoteValues.csv` among the shipped files.
class RemoteConfig {
public:
    /// "available", or another word for what is missing.
    static void Bootstrap(ServiceReply reply);
    /// "success", "failure reason=throttled|error", "pending", "cancelled".
    static void Fetch(ServiceReply reply);

    /// Key and text in the order of the service; empty before a successful fetch.
    static const std::vector<std::pair<std::string, std::string>>& Values();
    /// Milliseconds since 1970 of the last successful fetch.
    static int64_t FetchTime();

    /// What the next fetch brings, instead of the file.
    static void SetValues(std::vector<std::pair<std::string, std::string>> values);
};

}   // namespace rt
