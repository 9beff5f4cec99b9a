/*
 * Shows the privacy notice and notes its confirmation in the settings. If the flags allow, a
 * button steps through the languages; each step changes the setting, then the texts on screen,
 * then the flag.
 */
#include "game/platform/consent/Win_PrivacyPolicy.h"

#include "game/foundation/log/EventLog.h"
#include "game/platform/help/Links.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/pictures/FlagHelper.h"
#include "game/ui/texts/StringLoader.h"
#include "runtime/assets/Settings.h"

void Win_PrivacyPolicy::Describe(rt::Fields<Win_PrivacyPolicy>& saved) {
    saved("privacyBtn", &Win_PrivacyPolicy::privacyBtn);
    saved("confirmBtn", &Win_PrivacyPolicy::confirmBtn);
    saved("LanguagePanel", &Win_PrivacyPolicy::LanguagePanel);
    saved("switchLangBtn", &Win_PrivacyPolicy::switchLangBtn);
    saved("languageIcon", &Win_PrivacyPolicy::languageIcon);
}

void Win_PrivacyPolicy::OnOpen(const std::any& parameter) {
    WindowBase::OnOpen(parameter);
    privacyBtn->Clicked.Add(Links::OpenPrivacyPolicy);
    confirmBtn->Clicked.Add(this, &Win_PrivacyPolicy::Confirm);
    LanguagePanel->SetActive(PZ::ABTest::Localization() && !PZ::ABTest::SimpleStyle());
    // Without the panel the language button gets no handler and no flag is loaded.
    if (LanguagePanel->IsActive()) {
        switchLangBtn->Clicked.Add(this, &Win_PrivacyPolicy::NextLanguage);
        ShowFlag();
    }
    EventLog::LogEvent("privacy_policy_popup");
}

void Win_PrivacyPolicy::Confirm() {
    Close();
    EventLog::LogEvent("privacy_policy_confirm");
    rt::Settings::SetInt("privacy_policy_confirm", 1);
}

void Win_PrivacyPolicy::NextLanguage() {
    // Steps by one and wraps, so the last language is followed by number 0.
    LanguageSetting::SetLanguage(static_cast<LanguageSetting::eLanguage>((LanguageSetting::Language() + 1) %
                                                                         LanguageSetting::TOTAL_COUNT));
    // Has to follow SetLanguage, so that the texts are reloaded in the new language.
    StringLoader::Instance().RefreshAllString();
    ShowFlag();
}

void Win_PrivacyPolicy::ShowFlag() {
    // The order must match the numbers TableOf gives, not those of eLanguage. A new language needs
    // its nation here, or its entry stays null.
    static constexpr const char* nations[LanguageSetting::TOTAL_COUNT] = {
        "United_States",   "France",      "Italy",        "Germany",        "Spain",
        "Japan",           "Portugal",    "Russia",       "China",          "Chinese_Taipei",
        "China_Hong_Kong", "South_Korea", "Saudi_Arabia", "Netherlands",    "Turkey",
        "Indonesia",       "Thailand",    "Vietnam",      "United_Kingdom", "Iran",
        "Poland",          "Sweden",      "India"};
    languageIcon->SetSprite(
        FlagHelper::GetNationSprite(nations[LanguageSetting::TableOf(LanguageSetting::Language())]));
}
