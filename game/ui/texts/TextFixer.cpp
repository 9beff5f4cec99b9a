#include "game/ui/texts/TextFixer.h"

#include <utility>

#include "runtime/ui/UiText.h"

void TextFixer::Created() {
    listening = {LanguageSetting::OnSetLanguage(), this, &TextFixer::OnSetLanguage};
    FixText();
}

void TextFixer::FixText() {
    rt::UiText* label = Get<rt::UiText>();
    if (!label) return;
    rt::TextStyle style = label->Style();
    if (std::exchange(wasMoved, false)) style.align = rt::TextAlign::Left;
    style.rightToLeft = LanguageSetting::IsRightToLeft();
    const bool isParagraph =
        style.anchor == rt::TextAnchor::Top || label->Box().Size().y >= 2.6f * style.size;
    wasMoved = style.rightToLeft && alignsRight && (isParagraph || !onlyParagraph) &&
               style.align == rt::TextAlign::Left;
    if (wasMoved) style.align = rt::TextAlign::Right;
    label->SetStyle(style);
}
