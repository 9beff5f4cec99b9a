/*
 * Makes the platform's windows and components known to the runtime by name and ties two of its
 * steps to the start of the game. The age check hangs on the start-up event having been sent, and
 * consent on the remote values being in, with AfterConsent handed on as what follows. Meant to be
 * called once, as a second call would add both handlers again.
 */
#include "game/platform/Register.h"

#include "game/platform/accounts/PlayTime.h"
#include "game/platform/accounts/Win_Login.h"
#include "game/platform/accounts/Win_RealNameVerify.h"
#include "game/platform/accounts/Win_Register.h"
#include "game/platform/accounts/Win_Tips.h"
#include "game/platform/age/AmazonAgeVerificationTestUI.h"
#include "game/platform/age/Win_AgeVerificationTips.h"
#include "game/platform/cloud/Win_AutoSaveFile.h"
#include "game/platform/cloud/Win_AutoSaveFileConfirm.h"
#include "game/platform/cloud/Win_LoginSimple.h"
#include "game/platform/cloud/Win_SaveFile.h"
#include "game/platform/consent/AfterConsent.h"
#include "game/platform/consent/UmpManager.h"
#include "game/platform/consent/Win_CMPAsk.h"
#include "game/platform/consent/Win_PrivacyPolicy.h"
#include "game/platform/consent/Win_ShareIDFA.h"
#include "game/platform/help/Win_FAQ.h"
#include "game/platform/help/Win_Review.h"
#include "game/platform/help/Win_Social.h"
#include "game/platform/recording/VideoPlayer.h"
#include "game/platform/reporting/TikTokBusiness.h"
#include "game/remoteconfig/RemoteFill.h"
#include "game/ui/Splash.h"
#include "runtime/scene/Registry.h"

namespace {

// Gives the event a plain function without arguments, and supplies the continuation that Begin
// wants.
void BeginConsent() {
    UmpManager::Instance().Begin(AfterConsent);
}

}   // namespace

void RegisterPlatform() {
    // The string is the key, not the C++ name: renaming a class leaves it untouched, and changing
    // the string breaks whatever still asks for the old one.
    rt::Register<Win_LoginSimple>("Win_LoginSimple");
    rt::Register<Win_SaveFile>("Win_SaveFile");
    rt::Register<Win_AutoSaveFile>("Win_AutoSaveFile");
    rt::Register<Win_AutoSaveFileConfirm>("Win_AutoSaveFileConfirm");
    rt::Register<TikTokBusiness>("TikTokBusiness");

    rt::Register<PlayTime>("PlayTime");
    rt::Register<Win_Login>("Win_Login");
    rt::Register<Win_RealNameVerify>("Win_RealNameVerify");
    rt::Register<Win_Register>("Win_Register");
    rt::Register<Win_Tips>("Win_Tips");
    rt::Register<AmazonAgeVerificationTestUI>("AmazonAgeVerificationTestUI");
    rt::Register<Win_AgeVerificationTips>("Win_AgeVerificationTips");
    rt::Register<Win_CMPAsk>("Win_CMPAsk");
    rt::Register<Win_PrivacyPolicy>("Win_PrivacyPolicy");
    rt::Register<Win_ShareIDFA>("Win_ShareIDFA");
    rt::Register<Win_FAQ>("Win_FAQ");
    rt::Register<Win_Review>("Win_Review");
    rt::Register<Win_Social>("Win_Social");
    rt::Register<VideoPlayer>("VideoPlayer");
    Splash::OnStartUpSent().Add(Win_AgeVerificationTips::CheckShowAgeVerificationTips);
    // Consent waits for this event rather than beginning here, when the remote values may not be
    // in yet.
    PZ::OnRemoteFillOver().Add(BeginConsent);
}
