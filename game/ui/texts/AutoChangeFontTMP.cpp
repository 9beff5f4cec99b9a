/*
 * Fits a rich label once, at its creation, to the current language: font asset first, then
 * material, then letter spacing. Unlike the plain labels it keeps no list and hears no language
 * event.
 */
#include "game/ui/texts/AutoChangeFontTMP.h"

#include <algorithm>

#include "game/ui/texts/LanguageSetting.h"
#include "runtime/ui/UiText.h"

void AutoChangeFontTMP::Describe(rt::Fields<AutoChangeFontTMP>& saved) {
    saved("needMaterial", &AutoChangeFontTMP::needMaterial);
    saved("Listen", &AutoChangeFontTMP::Listen);
}

std::string AutoChangeFontTMP::CurrentFont() const {
    const auto* label = Get<rt::UiRichText>();
    return label ? label->fontAsset : std::string();
}

void AutoChangeFontTMP::InitFont() {
    auto* label = Get<rt::UiRichText>();
    if (!label) return;
    const LanguageSetting::eLanguage language = LanguageSetting::Language();
    const FontTMPEntry entry = LanguageSetting::GetFontTMPByLanguage(language);
    if (!entry.font.empty() && label->fontAsset != entry.font) label->fontAsset = entry.font;
    // An empty needMaterial is found in every name, so the material then stays as it is.
    if (label->material.find(needMaterial) == std::string::npos) {
        const auto wanted = std::ranges::find_if(entry.materials, [&](const std::string& name) {
            return name.find(needMaterial) != std::string::npos;
        });
        if (wanted != entry.materials.end()) label->material = *wanted;
    }
    rt::TextStyle style = label->Style();
    // The spacing is in thousandths of the font size: 50 at size 40 gives 2.
    style.characterSpacing = LanguageSetting::FontTMPCharSpace(language) * style.size / 1000;
    label->SetStyle(style);
}
