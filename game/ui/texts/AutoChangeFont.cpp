/*
 * Sets the font of the current language on a label when it is created and again when the language
 * changes. Created enters the component in the list that Living returns, Destroyed takes it out,
 * and OnSetLanguage walks that list. Subclasses can override Living, CurrentFont and SetFont, and
 * a language event then reaches only the labels in their own list.
 */
#include "game/ui/texts/AutoChangeFont.h"

#include "runtime/core/Statics.h"
#include "runtime/ui/UiText.h"

namespace {
rt::Static<std::vector<AutoChangeFont*>> nowActivedChangedFonts;   // sic
}

std::vector<AutoChangeFont*>& AutoChangeFont::Living() const {
    return *nowActivedChangedFonts;
}

std::string AutoChangeFont::CurrentFont() const {
    const rt::UiText* label = Get<rt::UiText>();
    return label ? label->Style().font : std::string();
}

void AutoChangeFont::SetFont(std::string_view font) {
    if (rt::UiText* label = Get<rt::UiText>()) label->SetFont(font);
}

void AutoChangeFont::InitFont() {
    const std::string font = LanguageSetting::GetFontByLanguage(LanguageSetting::Language());
    // An empty name leaves the label as it is.
    if (!font.empty() && CurrentFont() != font) SetFont(font);
}

void AutoChangeFont::Created() {
    if (!Listen) listening.emplace(LanguageSetting::OnSetLanguage(), this, &AutoChangeFont::OnSetLanguage);
    Living().push_back(this);
    InitFont();
}

void AutoChangeFont::Destroyed() {
    std::erase(Living(), this);
    listening.reset();
}

/// The first one that hears of it changes all; the others then find their work done.
void AutoChangeFont::OnSetLanguage(const LanguageSetting::eLanguage&) {
    // Works on a copy, so the loop stays valid if the list changes meanwhile.
    const auto labels = Living();
    const std::string font = LanguageSetting::GetFontByLanguage(LanguageSetting::Language());
    if (labels.empty() || font.empty() || labels.front()->CurrentFont() == font) return;
    for (AutoChangeFont* label : labels) label->SetFont(font);
}
