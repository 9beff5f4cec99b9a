/*
 * Passes the player's consent on to attribution, adverts and analytics. Each call shares the
 * current answer again, while attribution itself is started just once. Its answers come back later
 * through OnMainThread: "started" lets the social events begin, and "attributed" goes to
 * TakeAttribution, which logs the source and keeps the tracker token.
 */
#include "game/platform/consent/AfterConsent.h"

#include <utility>

#include "game/foundation/log/EventLog.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/GameProgress.h"
#include "game/net/save/SaveKeys.h"
#include "game/platform/OnMainThread.h"
#include "game/platform/consent/UmpManager.h"
#include "game/shop/ads/AdsManager.h"
#include "game/shop/ads/RequestAdid.h"
#include "game/shop/ads/StadiumAdsSwitch.h"
#include "runtime/core/Log.h"
#include "runtime/core/Statics.h"
#include "runtime/services/Analytics.h"

namespace {

// Outlives a single call of AfterConsent, so that later answers find attribution already started.
struct AttributionState {
    bool isStarted = false;
};
rt::Static<AttributionState> attribution;

void TakeAttribution(const rt::ServiceAnswer& answer) {
    EventLog::LogEvent("adjust_attribution");
    struct Told {
        const char *value, *event, *parameter;
    };
    // Each row names the field of the answer, the event and the event's parameter. Empty fields
    // are passed over, so an answer holding just a network and a campaign logs two of these
    // events.
    for (const auto& [value, event, parameter] : {Told{"network", "adjust_network", "network"},
                                                  {"campaign", "adjust_campaign", "campaign"},
                                                  {"adgroup", "adjust_adgroup", "adgroup"},
                                                  {"trackername", "adjust_trackerName", "param"},
                                                  {"creative", "adjust_creative", "param"}})
        if (!answer.Text(value).empty()) EventLog::LogEvent(event, parameter, answer.Text(value));
    // An answer without a token leaves the stored one as it was.
    if (const std::string token = answer.Text("tracker"); !token.empty()) {
        EasySave::SetString(saveKey::adjustTrackerToken, token);
        rt::Attribution::SetTrackerToken(token);
        rt::Log::Info("adjust_tracker_token: arrived");   // never its text
    }
    rt::Attribution::DeviceId(OnMainThread([](const rt::ServiceAnswer& device) {
        if (!device.Text("id").empty()) EventLog::LogEvent("adjust_adid", "param", device.Text("id"));
    }));
}

void StartAttribution(bool isAllowed) {
    // The exchange reads and sets the flag in one step. The first call's isAllowed is therefore
    // the one given to Start.
    if (std::exchange(attribution->isStarted, true)) return;
    rt::Attribution::Start(isAllowed, OnMainThread([](const rt::ServiceAnswer& answer) {
                               if (answer.result == "started") rt::SocialEvents::Start();
                               if (answer.result == "attributed") TakeAttribution(answer);
                           }));
}

}   // namespace

void AfterConsent(bool allowUmp, bool allowIdfa) {
    rt::Attribution::ShareData(UmpManager::IsEEA(), UmpManager::IsAllowed());
    // Level 49 still sends the id, level 50 no longer does.
    if (allowIdfa && GameProgress::Progress() <= 49) Common::RequestAdid::SendAdid();
    // Where consent does not apply, no yes is needed: outside the area this is true even without
    // an answer, inside it only after a yes.
    StartAttribution(UmpManager::IsAllowed() || !UmpManager::IsEEA());
    // Adverts wait until progress reaches 3. A player at 2 gets no Init from this call, whatever
    // he answered.
    if (GameProgress::Progress() >= 3) AdsManager::Instance().Init();
    StadiumAdsSwitch::Instance().SetGDPRConsent(allowUmp);
    for (const char* type : {"analytics_storage", "ad_storage", "ad_user_data", "ad_personalization"})
        rt::Analytics::SetConsent(type, allowUmp);
}
