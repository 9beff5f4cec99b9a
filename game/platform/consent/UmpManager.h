#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/foundation/Singleton.h"

/// Asks for consent to personal adverts and analytics where the law wants it, and keeps the answer in the
/// save.
///
/// It asks the service as soon as the flags are known; a form that is needed waits for the career map to call
/// `Show`. Nothing waits for it but adverts and attribution.
class UmpManager : public Common::Singleton<UmpManager> {
public:
    enum class RequestState { None, Requesting, UpdateError, UpdateOK, ShowWindow };
    /// Ads consent, tracking consent. May be called again at every later answer.
    using AfterConsent = std::function<void(bool allowUmp, bool allowIdfa)>;
    /// Says something before the form is shown again, then calls `goOn`.
    using PrePrompt = std::function<void(std::function<void()> goOn)>;

    /// Once the flags are known: asks when they say so, else calls back at once.
    void Begin(AfterConsent afterConsent);
    /// Nothing while a request runs or has been answered.
    void Request(AfterConsent afterConsent);
    /// The form, once for each successful update; after a failed one it asks again.
    void Show(const PrePrompt& beforeRepeatDlg = {});
    void ShowPrivacyOptionsForm();

    /// Takes a refusal back, so that he is asked again. It is still no consent.
    void Clear();
    /// The same, and the service forgets too.
    void Reset();

    static bool Denied();
    static bool IsAllowed();   // his last answer was yes
    static bool Required();
    static bool IsEEA();   // consent applies where he is
    static bool GetPurposeConsent();

    bool UmpConfinished = false;   // sic

private:
    using Error = std::optional<std::string>;

    void OnConsentInfoUpdated(const Error& error);
    void OnFormClosed(const Error& error);
    void RecordAnswer();
    void OnRequestFinish(bool finished, const Error& error);

    AfterConsent afterCMP;
    RequestState requesting = RequestState::None;
};
