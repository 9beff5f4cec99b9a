#pragma once

#include "game/foundation/Event.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// In Arabic and Persian its label begins at the upper right, whatever text it gets later.
class TextFixer : public rt::Component {
public:
    static void Describe(rt::Fields<TextFixer>& saved) {
        saved("alignsRight", &TextFixer::alignsRight);
        saved("onlyParagraph", &TextFixer::onlyParagraph);
    }

    void FixText();

private:
    void Created() override;
    void OnSetLanguage(const LanguageSetting::eLanguage&) { FixText(); }

    bool alignsRight = true;      // what stands left in other languages
    bool onlyParagraph = false;   // a single line stays by the icon or title that it belongs to
    bool wasMoved = false;
    Common::Listening listening;
};
