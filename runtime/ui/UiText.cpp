#include "runtime/ui/UiText.h"

#include "runtime/scene/Fields.h"

namespace rt {

void UiTextStyle::Describe(Fields<UiTextStyle>& saved) {
    saved("font", &UiTextStyle::font);
    saved("size", &UiTextStyle::size);
    saved("lineSpacing", &UiTextStyle::lineSpacing);
    saved("characterSpacing", &UiTextStyle::characterSpacing);
    saved("align", &UiTextStyle::align);
    saved("anchor", &UiTextStyle::anchor);
    saved("wrap", &UiTextStyle::wrap);
    saved("cut", &UiTextStyle::cut);
    saved("upperCase", &UiTextStyle::upperCase);
    saved("rich", &UiTextStyle::rich);
    saved("byInk", &UiTextStyle::byInk);
    saved("smallestSize", &UiTextStyle::smallestSize);
}

void UiText::Describe(Fields<UiText>& saved) {
    saved.Inherit<UiGraphic>();
    saved("text", &UiText::text);
    saved("style", &UiText::style);
    saved("outline", &UiText::outline);
    saved("outlineColor", &UiText::outlineColor);
    saved("shadow", &UiText::shadow);
    saved("shadowColor", &UiText::shadowColor);
}

void UiText::SetText(std::string_view value) {
    if (text == value) return;
    text = value;
    isStale = true;
    Layout::Changed(Owner());
}

void UiText::SetStyle(const TextStyle& value) {
    if (style == value) return;
    static_cast<TextStyle&>(style) = value;
    isStale = true;
    Layout::Changed(Owner());
}

void UiText::SetFont(std::string_view name) {
    TextStyle changed = style;
    changed.font = name;
    SetStyle(changed);
}

const TextLayout& UiText::LaidOut() const {
    const Vec2 box = Box().Size();
    if (isStale || box != layoutBox || layoutFonts != Fonts::Version()) {
        layout = TextLayout(text, style, box);
        layoutBox = box;
        layoutFonts = Fonts::Version();
        isStale = false;
    }
    return layout;
}

float UiText::PreferredWidth() const {
    return TextLayout::PreferredWidth(text, style);
}

float UiText::PreferredHeight() const {
    return TextLayout::PreferredHeight(text, style, Box().Size().x);
}

LayoutSize UiText::PreferredSize(int axis) const {
    const float size = axis ? PreferredHeight() : PreferredWidth();
    return {0, size, -1};
}

void UiText::PaintWhole(UiPaint& paint) {
    if (text.empty()) return;
    const TextLayout& laidOut = LaidOut();
    const Rect area = Box().Area();
    const Matrix toBatch = paint.fromWorld * Place().LocalToWorld();
    const auto flat = [](Vec3 v) { return Vec2{v.x, v.y}; };
    const TextPlace place{flat(TransformPoint(toBatch, {area.x, area.y, 0})),
                          flat(TransformDirection(toBatch, {1, 0, 0})),
                          flat(TransformDirection(toBatch, {0, 1, 0}))};
    const rt::Color behind = paint.tint * rt::Color{1, 1, 1, color.a};   // fades with the letters
    const TextInk ink{color * paint.tint, outline, outlineColor * behind, shadow, shadowColor * behind};
    DrawText(paint.batch, laidOut, place, ink);
}

void UiRichText::Describe(Fields<UiRichText>& saved) {
    saved.Inherit<UiText>();
    saved("fontAsset", &UiRichText::fontAsset);
    saved("material", &UiRichText::material);
}

}   // namespace rt
