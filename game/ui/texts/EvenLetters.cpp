/*
 * At the end of each frame this gathers the active labels with words below its object and gives
 * those that share a designed size and a font the smallest size that one of them needs. What a
 * label needs by itself is remembered, and laid out again when its words, box or the fonts change.
 */
#include "game/ui/texts/EvenLetters.h"

#include <algorithm>

#include "game/ui/texts/GrowWithText.h"
#include "runtime/scene/Object.h"
#include "runtime/text/Fonts.h"
#include "runtime/ui/LayoutParts.h"

namespace {

rt::TextStyle Sized(const rt::UiText& text, float size) {
    rt::TextStyle style = text.Style();
    style.size = size;
    return style;
}

}   // namespace

void EvenLetters::LateUpdate() {
    std::vector<Label*> shown;
    Gather(Owner(), shown);
    for (const Label* label : shown) {
        // Starts from the designed size, not the present one, so letters grow back once the long
        // word is gone. Designed at 40 and fitting at 40, 31 and 36, the three take 31.
        float size = label->designed;
        for (const Label* other : shown)
            if (other->designed == label->designed && other->text->Style().font == label->text->Style().font)
                size = std::min(size, other->fitting);
        label->text->SetStyle(Sized(*label->text, size));
    }
}

void EvenLetters::Gather(const rt::Object& object, std::vector<Label*>& shown) {
    const auto* line = object.Get<rt::LineLayout>();
    const bool fitsWords = line && (line->setsWidth || line->setsHeight);
    for (rt::Object* child : object.Children()) {
        if (!child->IsActive()) continue;
        auto* text = child->Get<rt::UiText>();
        if (text && !text->Text().empty() && !fitsWords && !child->Get<GrowWithText>())
            shown.push_back(&Known(*text));
        Gather(*child, shown);
    }
}

EvenLetters::Label& EvenLetters::Known(rt::UiText& text) {
    auto found = std::ranges::find(labels, &text, [](const auto& label) { return label->text.Get(); });
    if (found == labels.end()) {
        // The designed size is read at first sight, before `LateUpdate` has changed it. Each label
        // has its own allocation because `shown` keeps pointers while this vector grows.
        labels.push_back(std::make_unique<Label>(Label{.text = &text, .designed = text.Style().size}));
        found = labels.end() - 1;
    }
    Label& label = **found;
    if (label.measured != text.Text() || label.box != text.Box().Size() ||
        label.fonts != rt::Fonts::Version()) {
        label.measured = text.Text();
        label.box = text.Box().Size();
        label.fonts = rt::Fonts::Version();
        label.fitting = rt::TextLayout(label.measured, Sized(text, label.designed), label.box).FontSize();
    }
    return label;
}
