#pragma once

#include "runtime/scene/Component.h"

/// Starts the events service of the video platform, from the first scene. Its credentials are settings and
/// none ships: "video_events_token" in the protected store, "video_events_app_id" among the stored settings.
class TikTokBusiness : public rt::Component {
public:
    static TikTokBusiness* Instance();

    /// Without credentials the service stays off.
    void Init();

private:
    void Created() override;
};
