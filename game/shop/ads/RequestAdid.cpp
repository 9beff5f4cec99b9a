/*
 * Asks the service for the advertising id and logs it as an event. The answer is handled on the
 * main thread, and a result other than "known" sends no event.
 */
#include "game/shop/ads/RequestAdid.h"

#include "game/foundation/log/EventLog.h"
#include "game/platform/OnMainThread.h"
#include "runtime/core/Log.h"
#include "runtime/services/Ads.h"

namespace Common {

void RequestAdid::SendAdid() {
    rt::Ads::AdvertisingId(OnMainThread([](const rt::ServiceAnswer& answer) {
        const bool succeed = answer.result == "known";
        rt::Log::Info(" OnAdidCallback onSuccess: {0}", succeed);   // never the id
        succeed ? OnGetAdid(answer.Text("id")) : rt::Log::Info("failed to get id");
    }));
}

void RequestAdid::OnGetAdid(std::string_view id) {
    EventLog::LogEvent("adid", "id", id);
}

}   // namespace Common
