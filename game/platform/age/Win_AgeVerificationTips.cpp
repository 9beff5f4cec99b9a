/*
 * Shows the notice about an unconfirmed age, and judges from a query result whether it is due and
 * what it should say. OnOpen attaches only the debug button; QuitGame is registered by name in
 * Describe, so renaming it there breaks whatever refers to that name.
 */
#include "game/platform/age/Win_AgeVerificationTips.h"

#include "runtime/core/Log.h"
#include "runtime/device/AppLife.h"

void Win_AgeVerificationTips::Describe(rt::Fields<Win_AgeVerificationTips>& saved) {
    saved("debugCloseBtn", &Win_AgeVerificationTips::debugCloseBtn);
    saved.Method("QuitGame", &Win_AgeVerificationTips::QuitGame);
}

void Win_AgeVerificationTips::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    debugCloseBtn->Clicked.Add(this, &Win_AgeVerificationTips::OnCloseBtnClick);
}

void Win_AgeVerificationTips::OnCloseBtnClick() {
    if (++closeTimes >= 3) Close();
}

void Win_AgeVerificationTips::QuitGame() {
    rt::AppLife::Quit();
}

// A failed query is logged and does not bring up the dialog, so a store that cannot answer does
// not shut the player out. NotApplicable does not bring it up either.
bool Win_AgeVerificationTips::ShouldShowDialog(const AmazonAgeVerificationResult& result) {
    if (!result.IsSuccess()) {
        rt::Log::Warning("[AgeVerification] Query failed: {0}", result.ErrorMessage.value_or(""));
        return false;
    }
    return result.UserStatus == AmazonUserAgeStatus::NotVerified ||
           result.UserStatus == AmazonUserAgeStatus::Unknown;
}

std::string Win_AgeVerificationTips::GetDisplayMessage(const AmazonAgeVerificationResult& result) {
    if (!result.IsSuccess())
        return rt::Format("Age verification request failed.\nStatus: {0}\nError: {1}",
                          NameOf(result.ResponseStatus), result.ErrorMessage.value_or(""));
    if (result.UserStatus == AmazonUserAgeStatus::Verified) return "Age verification check in progress...";
    if (result.UserStatus == AmazonUserAgeStatus::Supervised)
        return "This account is under parental supervision. Please contact your parent or guardian.";
    // Left for NotVerified, Unknown and NotApplicable; ShouldShowDialog asks for the dialog on the
    // first two.
    return "Age verification required. Please complete age verification in Amazon Appstore settings.";
}
