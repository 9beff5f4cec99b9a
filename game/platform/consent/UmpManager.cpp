/*
 * Leads one consent request from the first question to a saved answer. Begin either calls back at
 * once or goes to Request; the service's reply sets the state, and Show then opens a form or
 * passes straight on. RecordAnswer writes the result, and OnRequestFinish hands it to the stored
 * callback on the main thread. The state lets one request and one form run at a time, while the
 * two saved keys outlive the session.
 */
#include "game/platform/consent/UmpManager.h"

#include "game/foundation/MonoHelper.h"
#include "game/foundation/log/EventLog.h"
#include "game/net/save/EasySave.h"
#include "game/net/save/SaveKeys.h"
#include "game/platform/OnMainThread.h"
#include "game/remoteconfig/ABTest.h"
#include "runtime/core/Log.h"
#include "runtime/services/Consent.h"

namespace {

constexpr const char* deniedKey =
    saveKey::umpDenied;   // absent: never asked. 0: agreed, or to be asked again
constexpr const char* allowedKey = saveKey::umpAllowed;

bool IsRefusalStored() {
    return EasySave::GetInt(deniedKey, 0) == 1;
}

bool WasEverAsked() {
    return EasySave::HasInt(deniedKey);
}

// A failure with an empty text still counts as an error, because the optional holds a value.
std::optional<std::string> ErrorOf(const rt::ServiceAnswer& answer) {
    return answer.result == "failed" ? std::optional(answer.Text("text")) : std::nullopt;
}

}   // namespace

// Reads the flag kept in ABTest, not the save. Begin, RecordAnswer and Clear set it.
bool UmpManager::Denied() {
    return PZ::ABTest::IsConsentDenied();
}

bool UmpManager::IsAllowed() {
    return EasySave::GetInt(allowedKey, 0) == 1;
}

bool UmpManager::Required() {
    return rt::Consent::Current() == rt::Consent::Status::Required;
}

// Obtained counts too, since the status leaves Required once he has answered.
bool UmpManager::IsEEA() {
    return Required() || rt::Consent::Current() == rt::Consent::Status::Obtained;
}

bool UmpManager::GetPurposeConsent() {
    return rt::Consent::AllowsPurposes();
}

void UmpManager::Begin(AfterConsent afterConsent) {
    PZ::ABTest::SetConsentDenied(IsRefusalStored());
    if (Denied() && IsAllowed())
        EasySave::SetInt(allowedKey, 0);   // a save that holds both: the no came last
    // Clear takes back the no but leaves the key in place, so he counts as asked before.
    if (Denied() && PZ::ABTest::AdmobUMPRepeatOnDeny()) Clear();
    // At 9999 the service is asked; from 10000 on the callback runs at once with what the save
    // says.
    if (PZ::ABTest::AdmobUMPLevel() < 10000) return Request(std::move(afterConsent));
    UmpConfinished = true;
    // Never asked counts as willing. After a refusal, or one taken back by Clear, the key exists
    // and there is no yes, so this is false.
    const bool isWilling = IsAllowed() || !WasEverAsked();
    afterConsent(isWilling, isWilling);
}

void UmpManager::Request(AfterConsent afterConsent) {
    // A call made in any later state is dropped along with its callback.
    if (requesting != RequestState::None) return;
    requesting = RequestState::Requesting;
    afterCMP = std::move(afterConsent);
    rt::Consent::Update(OnMainThread([this](const auto& answer) { OnConsentInfoUpdated(ErrorOf(answer)); }));
}

void UmpManager::OnConsentInfoUpdated(const Error& error) {
    if (error) {
        rt::Log::Info("ump OnConsentInfoUpdated error {0}", *error);
        OnRequestFinish(!IsRefusalStored(), error);
        // Remembered so that the next Show asks the service again instead of opening a form.
        requesting = RequestState::UpdateError;
        return;
    }
    requesting = RequestState::UpdateOK;
    // Goes on without waiting for the map if consent does not apply, or if a yes is saved and the
    // service wants nothing more. Show then opens no form and ends in OnFormClosed.
    const bool needsNoForm =
        rt::Consent::Current() == rt::Consent::Status::NotRequired || (!Required() && IsAllowed());
    if (needsNoForm) Show();
}

void UmpManager::Show(const PrePrompt& beforeRepeatDlg) {
    if (requesting == RequestState::UpdateError) {
        // Request acts only from None. It gets a copy of afterCMP, as it stores the callback in
        // that same member.
        requesting = RequestState::None;
        return Request(afterCMP);
    }
    if (requesting != RequestState::UpdateOK) return;
    requesting = RequestState::ShowWindow;
    // Asked before, yet neither a yes nor a no is saved: this is what Clear leaves after a
    // refusal.
    if (WasEverAsked() && !IsRefusalStored() && !IsAllowed() && beforeRepeatDlg)
        beforeRepeatDlg([this] { ShowPrivacyOptionsForm(); });
    else if (Required())
        rt::Consent::ShowForm(OnMainThread([this](const auto& answer) { OnFormClosed(ErrorOf(answer)); }));
    else
        OnFormClosed(std::nullopt);
}

void UmpManager::OnFormClosed(const Error& error) {
    if (error) {
        rt::Log::Error("LoadAndShowConsentFormIfRequired{0}", *error);
        // Back to UpdateOK, so a later Show may try the form again.
        requesting = RequestState::UpdateOK;
        return OnRequestFinish(!IsRefusalStored(), error);
    }
    RecordAnswer();
    rt::Log::Info("ump LoadAndShowConsentFormIfRequired {0}", Denied());
}

void UmpManager::ShowPrivacyOptionsForm() {
    rt::Log::Info("ShowPrivacyOptionsForm: Showing privacy options form.");
    rt::Consent::ShowOptions(OnMainThread([this](const rt::ServiceAnswer& answer) {
        if (const Error error = ErrorOf(answer))
            rt::Log::Error("ShowPrivacyOptionsForm: Error showing privacy options form with error: {0}",
                           *error);
        RecordAnswer();
    }));
}

void UmpManager::RecordAnswer() {
    const bool allowed = GetPurposeConsent();
    PZ::ABTest::SetConsentDenied(!allowed);
    // The events compare with the old saved values and so must come before the writes. Repeating
    // the same answer logs nothing.
    if (allowed && !IsAllowed()) EventLog::LogEvent("cmp_allowed1");
    if (!allowed && !IsRefusalStored()) EventLog::LogEvent("cmp_denied1");
    // The keys are written as opposites: a yes gives 0 and 1, a no gives 1 and 0.
    EasySave::SetInt(deniedKey, !allowed);
    EasySave::SetInt(allowedKey, allowed);
    OnRequestFinish(true, std::nullopt);
}

void UmpManager::OnRequestFinish(bool finished, const Error& error) {
    Common::MonoHelper::AddTaskToMainThread([this, finished, error] {
        if (error) rt::Log::Error("OnConsentInfoUpdated{0}", *error);
        UmpConfinished = finished;
        // The saved answer is read when the task runs, after RecordAnswer has written it.
        if (afterCMP) afterCMP(IsAllowed(), IsAllowed());
    });
}

void UmpManager::Clear() {
    PZ::ABTest::SetConsentDenied(false);
    EasySave::SetInt(deniedKey, 0);
}

void UmpManager::Reset() {
    rt::Consent::Forget();
    Clear();
}
