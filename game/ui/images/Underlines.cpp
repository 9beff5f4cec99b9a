/*
 * Underlines a text with thin images added as its children. MultiLineUnderline removes earlier
 * bars and lays a new one for each line that has a width, as measured in the finished layout;
 * UnderLineText adds a single bar on Start, as wide as the text prefers to be. Both make their
 * bars in AddUnderline, which keeps them from taking touches.
 */
#include "game/ui/images/Underlines.h"

#include "runtime/core/Format.h"
#include "runtime/scene/Fields.h"
#include "runtime/scene/Registry.h"
#include "runtime/ui/Canvas.h"
#include "runtime/ui/UiImage.h"

static rt::UiBox& AddUnderline(rt::Object& label, std::string_view name, rt::Color ink, rt::Vec2 size) {
    rt::Object& bar = rt::Object::Create(name, label);
    auto& box = bar.Add<rt::UiBox>();
    box.SetSizeDelta(size);
    auto& image = bar.Add<rt::UiImage>();
    image.SetColor(ink);
    image.takesRays = false;
    return box;
}

void MultiLineUnderline::Describe(rt::Fields<MultiLineUnderline>& saved) {
    saved("scaleX", &MultiLineUnderline::scaleX);
    saved("offset", &MultiLineUnderline::offset);
    saved("thickness", &MultiLineUnderline::thickness);
    saved("underlineColor", &MultiLineUnderline::underlineColor);
}

void MultiLineUnderline::GenerateUnderlines() {
    const auto* label = Get<rt::UiText>();
    if (!label) return;
    // The widths are read from the layout below, so the object is shown and rebuilt first.
    Owner().SetActive(true);
    rt::Ui::Rebuild();
    // Backwards, because destroying a child moves the later ones down.
    for (int place = Owner().ChildCount() - 1; place >= 0; --place)
        if (Owner().Child(place).Name().starts_with("Underline")) Owner().Child(place).DestroyNow();

    const rt::TextLayout laidOut = label->LaidOut();
    const float share = static_cast<float>(label->Style().align) / 2;   // of the spare room on the left
    for (size_t line = 0; line < laidOut.Lines().size(); ++line) {
        const float width = laidOut.Lines()[line].width;
        // An empty line gets no bar but still counts in the height of those after it.
        if (width <= 0) continue;
        rt::UiBox& bar =
            AddUnderline(Owner(), rt::Format("Underline_{0}", int(line)), underlineColor, {width, thickness});
        bar.Place().SetLocalScale({scaleX, 1, 1});
        bar.SetAnchors({0, 1}, {0, 1});
        // With the pivot at the left end, scaleX stretches the bar to the right and its start
        // stays put.
        bar.SetPivot({0, 0.5f});
        bar.SetAnchoredPosition({(label->Box().Size().x - width) * share,
                                 -offset - label->Style().size * 1.2f * static_cast<float>(line)});
    }
}

void UnderLineText::Describe(rt::Fields<UnderLineText>& saved) {
    saved("underLineType", &UnderLineText::underLineType);
    saved("underLinePosType", &UnderLineText::underLinePosType);
}

void UnderLineText::Start() {
    if (const auto* label = Get<rt::UiText>()) CreateLink(*label);
}

void UnderLineText::CreateLink(const rt::UiText& linkText) {
    const bool isBelow = underLineType == UnderLineType::Bottom;
    const float width = linkText.PreferredWidth();
    const float side = underLinePosType == UnderLinePosType::Left    ? 0
                       : underLinePosType == UnderLinePosType::Right ? 1
                                                                     : 0.5f;
    rt::UiBox& bar = AddUnderline(Owner(), "Underline", linkText.Color(), {width, isBelow ? 3.f : 8.f});
    bar.SetAnchors({side, 0.5f}, {side, 0.5f});
    // At side 0 the bar moves right by half its width, at side 1 left by half, and at 0.5 not at
    // all.
    bar.SetAnchoredPosition({width * (0.5f - side), isBelow ? -25.f : 0.f});
}
