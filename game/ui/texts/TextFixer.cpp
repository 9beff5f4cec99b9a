#include "game/ui/texts/TextFixer.h"

#include <utility>

#include "game/ui/texts/LanguageSetting.h"
#include "runtime/core/Text.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/UiText.h"

void TextFixer::Start() {
    if (!LanguageSetting::IsRightToLeft()) return;
    rt::Layout::RebuildAll();
    FixText();
}

void TextFixer::FixText() {
    rt::UiText* label = Get<rt::UiText>();
    if (!label) return;
    constexpr size_t most = 5;
    const auto lines = label->LaidOut().Lines();
    if (lines.size() > most) return;
    const std::u16string text = rt::ToUtf16(label->Text());
    std::u16string turned, paragraph;
    for (size_t line = 0; line < lines.size(); ++line) {
        const auto first = static_cast<size_t>(lines[line].first);
        const size_t end = line + 1 < lines.size() ? static_cast<size_t>(lines[line + 1].first) : text.size();
        std::u16string part = text.substr(first, end - first);
        const bool endsParagraph = part.ends_with(u'\n') || line + 1 == lines.size();
        while (!part.empty() && (part.back() == u'\n' || part.back() == u' ')) part.pop_back();
        if (!part.empty()) paragraph = part + u'\n' + paragraph;
        if (endsParagraph)
            turned += std::exchange(paragraph, {});   // breaks of the text itself stay in order
    }
    while (!turned.empty() && turned.back() == u'\n') turned.pop_back();
    label->SetText(rt::ToUtf8(turned));
}
