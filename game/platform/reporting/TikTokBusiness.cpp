/*
 * Keeps one component alive across scenes and has it start the video platform's events service, if
 * the credentials are stored. Created claims the static reference, persists the owner and only
 * then calls Init.
 */
#include "game/platform/reporting/TikTokBusiness.h"

#include "runtime/assets/Settings.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/services/VideoEvents.h"

namespace {
rt::Static<rt::Ref<TikTokBusiness>> videoEventsStarter;
}

TikTokBusiness* TikTokBusiness::Instance() {
    return videoEventsStarter->Get();
}

void TikTokBusiness::Created() {
    // When another one is created while the first lives on, the newcomer goes before it can start
    // the service a second time.
    if (Instance()) return Owner().Destroy();
    *videoEventsStarter = this;
    Owner().Persist();
    Init();
}

void TikTokBusiness::Init() {
    const rt::VideoEvents::Config config{.accessToken = rt::ProtectedStore::Get("video_events_token"),
                                         .appId = "com.goalrush.play",
                                         .platformAppId = rt::Settings::GetString("video_events_app_id")};
    if (config.accessToken.empty() || config.platformAppId.empty()) return;
    rt::VideoEvents::Start(config, [](const rt::ServiceAnswer& answer) {
        if (answer.result == "started")
            rt::Log::Info("the video platform's events have started");
        else
            rt::Log::Error("the video platform's events failed: {0} {1}", answer.Int("code"),
                           answer.Text("text"));
    });
}
