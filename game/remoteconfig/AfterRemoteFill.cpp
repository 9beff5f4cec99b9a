/*
 * Holds the consent answer by which AdFlags chooses its unit plans, and ends a remote fill: the
 * state is logged, then the listeners run.
 */
#include "game/foundation/log/EventLog.h"
#include "game/remoteconfig/ABTest.h"
#include "game/remoteconfig/RemoteFill.h"
#include "runtime/core/Statics.h"
#include "runtime/draw/Quality.h"

namespace PZ {

namespace {

struct AfterFill {
    rt::Callbacks<> over;
    bool isConsentDenied = false;
};
rt::Static<AfterFill> afterFill;

}   // namespace

bool ABTest::IsConsentDenied() {
    return afterFill->isConsentDenied;
}

void ABTest::SetConsentDenied(bool isDenied) {
    afterFill->isConsentDenied = isDenied;
}

rt::Callbacks<>& OnRemoteFillOver() {
    return afterFill->over;
}

void AfterRemoteFill(int state) {
    EventLog::LogEvent("remote_config_state", "state", state);
    afterFill->over.RaiseGuarded();
    // Comes last, so the limit is read after the listeners have run.
    rt::Quality::SetTextureLimit(ABTest::MasterTextureLimit());
}

}   // namespace PZ
