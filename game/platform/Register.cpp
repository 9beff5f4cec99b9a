#include "game/platform/Register.h"

#include "game/platform/consent/AfterConsent.h"
#include "game/platform/consent/UmpManager.h"
#include "game/remoteconfig/RemoteFill.h"
#include "runtime/scene/Registry.h"

namespace {

void BeginConsent() {
    UmpManager::Instance().Begin(AfterConsent);
}

}   // namespace

void RegisterPlatform() {
    PZ::OnRemoteFillOver().Add(BeginConsent);
}
