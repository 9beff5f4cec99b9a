/*
 * Sets the label's reading direction and swaps its left and right alignment where needed, at
 * creation and at every change of language. `wasMoved` records a swap, so `FixText` can run any
 * number of times.
 */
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
    const auto swapEnds = [&] {
        if (style.align != rt::TextAlign::Center)
            style.align = style.align == rt::TextAlign::Left ? rt::TextAlign::Right : rt::TextAlign::Left;
    };
    // Takes back its own earlier swap first, so that the decision below starts from the template's
    // alignment.
    if (std::exchange(wasMoved, false)) swapEnds();
    style.rightToLeft = LanguageSetting::IsRightToLeft();
    // Anchored at the top, or tall enough for more than two lines: at size 30 from a height of 78.
    const bool isParagraph =
        style.anchor == rt::TextAnchor::Top || label->Box().Size().y >= 2.6f * style.size;
    const bool beginsRight =
        alignsRight && (isParagraph || !onlyParagraph) && style.align == rt::TextAlign::Left;
    wasMoved = style.rightToLeft && (isMirrored || beginsRight);
    if (wasMoved) swapEnds();
    label->SetStyle(style);
}
