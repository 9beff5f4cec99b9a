#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/ui/texts/LanguageSetting.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// Gives its plain label the font of the current language, now and after every change.
class AutoChangeFont : public rt::Component {
public:
    static void Describe(rt::Fields<AutoChangeFont>& saved) { saved("Listen", &AutoChangeFont::Listen); }

    virtual std::string CurrentFont() const;
    virtual void SetFont(std::string_view font);
    void InitFont();

private:
    virtual std::vector<AutoChangeFont*>& Living() const;   // all of its kind
    void Created() override;
    void Destroyed() override;
    void OnSetLanguage(const LanguageSetting::eLanguage& language);

    bool Listen = false;   // set: leaves the listening to the others, whose event changes this one too
    std::optional<Common::Listening> listening;
};
