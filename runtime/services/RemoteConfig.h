#pragma once

#include <cstdint>

#include "runtime/services/Script.h"

namespace rt {

/// Remotely set values. The stand-in reads them from `data/remote_values.txt` among the shipped files.
class RemoteConfig {
public:
    /// Key and text, in the order of the service.
    using Values = std::vector<std::pair<std::string, std::string>>;

    /// "available", or another word for what is missing.
    static void Bootstrap(ServiceReply reply);
    /// "success", "failure reason=throttled|error", "pending", "cancelled".
    static void Fetch(ServiceReply reply);

    /// Empty before a successful fetch.
    static Values CurrentValues();
    /// Milliseconds since 1970 of the last successful fetch.
    static int64_t FetchTime();

    /// What the next fetch brings, instead of the file.
    static void SetValues(Values values);
    /// Lines of key=value that replace those of the shipped file for this run.
    static void Amend(std::string lines);
};

}   // namespace rt
