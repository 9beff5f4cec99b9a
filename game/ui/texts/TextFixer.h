#pragma once

#include "game/foundation/Event.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/scene/Component.h"
#include "runtime/scene/Fields.h"

/// In Arabic and Persian its label begins at the upper right, whatever text it gets later, and where its
/// surroundings have swapped sides at the other end.
class TextFixer : public rt::Component {
public:
    static void Describe(rt::Fields<TextFixer>& saved) {
        saved("alignsRight", &TextFixer::alignsRight);
        saved("onlyParagraph", &TextFixer::onlyParagraph);
        saved("isMirrored", &TextFixer::isMirrored);   // both for copies
        saved("wasMoved", &TextFixer::wasMoved);
    }

    void FixText();
    /// By a `ReadingDirection`.
    void SetMirrored(bool value) {
        isMirrored = value;
        FixText();
    }

private:
    void Created() override;
    void OnSetLanguage(const LanguageSetting::eLanguage&) { FixText(); }

    bool alignsRight = true;      // what stands left in other languages
    bool onlyParagraph = false;   // a single line stays by the icon or title that it belongs to
    bool isMirrored = false;
    bool wasMoved = false;
    Common::Listening listening;
};
