/*
 * On creation, writes the saved size into its label's style and leaves the rest of that style
 * alone.
 */
#include "game/ui/texts/FontSizeSelector.h"

#include "runtime/ui/UiText.h"

void FontSizeSelector::Created() {
    rt::UiText* label = Get<rt::UiText>();
    if (!label) return;
    rt::TextStyle style = label->Style();
    style.size = static_cast<float>(size);
    label->SetStyle(style);
}
