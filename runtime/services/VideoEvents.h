#pragma once

#include "runtime/services/Script.h"

namespace rt {

/// The events service of the video platform.
class VideoEvents {
public:
    struct Config {
        std::string accessToken, appId, platformAppId;
    };
    /// "started", "failed code= text=". Recorded without the credentials.
    static void Start(const Config& config, ServiceReply reply) {
        ServiceScript::Ask("video-events.start", config.appId, std::move(reply));
    }
};

}   // namespace rt
