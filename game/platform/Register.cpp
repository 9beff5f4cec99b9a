#include "game/platform/Register.h"

#include "game/platform/consent/AfterConsent.h"
#include "game/platform/consent/UmpManager.h"
#include "game/remoteconfig/RemoteFill.h"
#include "runtime/scene/Registry.h"
#include "game/platform/cloud/Win_LoginSimple.h"
#include "game/platform/cloud/Win_SaveFile.h"
#include "game/platform/cloud/Win_AutoSaveFile.h"
#include "game/platform/cloud/Win_AutoSaveFileConfirm.h"
#include "game/platform/reporting/TikTokBusiness.h"

namespace {

void BeginConsent() {
    UmpManager::Instance().Begin(AfterConsent);
}

}   // namespace

void RegisterPlatform() {
    rt::Register<Win_LoginSimple>("Win_LoginSimple");
    rt::Register<Win_SaveFile>("Win_SaveFile");
    rt::Register<Win_AutoSaveFile>("Win_AutoSaveFile");
    rt::Register<Win_AutoSaveFileConfirm>("Win_AutoSaveFileConfirm");
    rt::Register<TikTokBusiness>("TikTokBusiness");

    PZ::OnRemoteFillOver().Add(BeginConsent);
}
