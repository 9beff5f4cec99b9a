#pragma once

#include "game/foundation/windows/WindowBase.h"
#include "runtime/ui/Controls.h"
#include "runtime/ui/UiImage.h"

/// The privacy notice, to be confirmed. Outside the simple style he may change the language on it.
class Win_PrivacyPolicy : public Common::WindowBase {
public:
    static void Describe(rt::Fields<Win_PrivacyPolicy>& saved);

    void OnOpen(const std::any& parameter) override;

private:
    void Confirm();
    void NextLanguage();
    void ShowFlag();

    rt::Ref<rt::Button> privacyBtn, confirmBtn, switchLangBtn;
    rt::Ref<rt::Object> LanguagePanel;
    rt::Ref<rt::UiImage> languageIcon;
};
