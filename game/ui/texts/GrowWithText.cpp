/*
 * When the words change, works out the extra height they need and adds the difference to the label
 * and its parent.
 */
#include "game/ui/texts/GrowWithText.h"

#include "runtime/ui/UiText.h"

void GrowWithText::LateUpdate() {
    constexpr float gap = 34;   // below the last line
    rt::UiText* label = Get<rt::UiText>();
    if (!label || label->Text() == measured) return;
    measured = label->Text();
    rt::UiBox& words = label->Box();
    // Designed 100 high, grown by 40 and now preferring 126: 126 + 34 - 100 is 60, so both boxes
    // gain 20.
    const float change =
        rt::Clamp(label->PreferredHeight() + gap - (words.Size().y - grown), 0, most) - grown;
    grown += change;
    for (rt::UiBox* box : {&words, words.ParentBox()})
        if (box) box->SetHeight(box->Size().y + change);
}
