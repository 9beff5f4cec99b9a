/*
 * Fits labels to the current language. Plain labels and those in the 3D world enter a list of
 * their kind when created, and a change of language gives the whole list the new font. Rich labels
 * get font, material and letter spacing once, on creation. Two smaller helpers set a fixed text
 * size and put the broken lines of right-to-left text in order.
 */
#include "game/ui/AutoChangeFont.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "runtime/core/Statics.h"
#include "runtime/core/Text.h"
#include "runtime/text/TextMesh.h"
#include "runtime/ui/LayoutParts.h"

namespace {
// Bare pointers that own nothing: Created adds a label and Destroyed must take it out, or the next
// change of language would reach a dead one.
rt::Static<std::vector<AutoChangeFont*>> nowActivedChangedFonts;   // sic
rt::Static<std::vector<AutoChangeFont*>> nowActivedChangedMeshFonts;
}   // namespace

std::vector<AutoChangeFont*>& AutoChangeFont::Living() const {
    return *nowActivedChangedFonts;
}

// A list of its own lets the inherited OnSetLanguage serve this kind without touching the plain
// labels.
std::vector<AutoChangeFont*>& AutoChangeFontTextMesh::Living() const {
    return *nowActivedChangedMeshFonts;
}

std::string AutoChangeFont::CurrentFont() const {
    const rt::UiText* label = Get<rt::UiText>();
    return label ? label->Style().font : std::string();
}

void AutoChangeFont::SetFont(std::string_view font) {
    if (rt::UiText* label = Get<rt::UiText>()) label->SetFont(font);
}

// When the language names no font, the label keeps the one it has.
void AutoChangeFont::InitFont() {
    const std::string font = LanguageSetting::GetFontByLanguage(LanguageSetting::Language());
    if (!font.empty() && CurrentFont() != font) SetFont(font);
}

void AutoChangeFont::Created() {
    if (!Listen) listening.emplace(LanguageSetting::OnSetLanguage(), this, &AutoChangeFont::OnSetLanguage);
    // Labels that do not listen enter the list too, which is how the event of another reaches
    // them. At least one of the kind has to listen for a change to arrive.
    Living().push_back(this);
    InitFont();
}

void AutoChangeFont::Destroyed() {
    std::erase(Living(), this);
    listening.reset();
}

/// The first one that hears of it changes all; the others then find their work done.
void AutoChangeFont::OnSetLanguage(const LanguageSetting::eLanguage&) {
    // A copy, so that the loop does not depend on the list staying the same while fonts are set.
    const auto labels = Living();
    const std::string font = LanguageSetting::GetFontByLanguage(LanguageSetting::Language());
    // The font of the first label stands for all of them, since they are changed together.
    if (labels.empty() || font.empty() || labels.front()->CurrentFont() == font) return;
    for (AutoChangeFont* label : labels) label->SetFont(font);
}

std::string AutoChangeFontTextMesh::CurrentFont() const {
    const auto* label = Get<rt::TextMesh>();
    return label ? label->Font() : std::string();
}

/// The letters bring their picture along: the material stays.
void AutoChangeFontTextMesh::SetFont(std::string_view font) {
    if (auto* label = Get<rt::TextMesh>()) label->SetFont(font);
}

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
    // A material whose name already contains the wanted part stays, even when the font has
    // changed. If the language offers no match, the old one stays as well.
    if (label->material.find(needMaterial) == std::string::npos) {
        const auto wanted = std::ranges::find_if(entry.materials, [&](const std::string& name) {
            return name.find(needMaterial) != std::string::npos;
        });
        if (wanted != entry.materials.end()) label->material = *wanted;
    }
    rt::TextStyle style = label->Style();
    // The language gives the spacing in thousandths of the text size: 20 at size 50 becomes 1.
    style.characterSpacing = LanguageSetting::FontTMPCharSpace(language) * style.size / 1000;
    label->SetStyle(style);
}

void FontSizeSelector::Created() {
    rt::UiText* label = Get<rt::UiText>();
    if (!label) return;
    rt::TextStyle style = label->Style();
    style.size = static_cast<float>(size);
    label->SetStyle(style);
}

void TextFixer::Start() {
    if (!LanguageSetting::IsRightToLeft()) return;
    // FixText goes by the lines as laid out, so the boxes need their final widths first.
    rt::Layout::RebuildAll();
    FixText();
}

// Turns the lines within each paragraph and keeps the paragraphs in order. If one paragraph is
// laid out as A, B, C and the next as D, the result is C, B, A, D. It reads the layout, so it has
// to run after the text and its box are set.
void TextFixer::FixText() {
    rt::UiText* label = Get<rt::UiText>();
    if (!label) return;
    constexpr size_t most = 5;
    const auto lines = label->LaidOut().Lines();
    // Longer texts are left as they are.
    if (lines.size() > most) return;
    // The starts of the lines are used as positions in UTF-16 units, so the text is cut in that
    // form and turned back at the end.
    const std::u16string text = rt::ToUtf16(label->Text());
    std::u16string turned, paragraph;
    for (size_t line = 0; line < lines.size(); ++line) {
        const auto first = static_cast<size_t>(lines[line].first);
        // A line reaches to the start of the next, the last one to the end of the text.
        const size_t end = line + 1 < lines.size() ? static_cast<size_t>(lines[line + 1].first) : text.size();
        std::u16string part = text.substr(first, end - first);
        // Asked before the break is trimmed off below, as the break is what marks the end.
        const bool endsParagraph = part.ends_with(u'\n') || line + 1 == lines.size();
        while (!part.empty() && (part.back() == u'\n' || part.back() == u' ')) part.pop_back();
        // Each line goes in front of those before it. A line of only spaces or a break adds
        // nothing, so blank lines drop out.
        if (!part.empty()) paragraph = part + u'\n' + paragraph;
        if (endsParagraph)
            turned += std::exchange(paragraph, {});   // breaks of the text itself stay in order
    }
    while (!turned.empty() && turned.back() == u'\n') turned.pop_back();
    // Every line now ends in a break of its own. A second run would see paragraphs of one line and
    // keep their order, as long as none wraps again.
    label->SetText(rt::ToUtf8(turned));
}
