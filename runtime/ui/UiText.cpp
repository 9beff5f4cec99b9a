/*
 * Lays text out, measures it for layout groups and paints it. The setters mark the layout stale
 * and tell Layout; LaidOut builds it again at the next use, also when the box or the fonts have
 * changed. PaintWhole replaces the base's mesh path, so mesh editors and isGrey have no effect
 * here. Marked fields are painted before the letters and thus lie below them.
 */
#include "runtime/ui/UiText.h"

#include <algorithm>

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
    // Setting the same text every frame costs no new layout.
    if (text == value) return;
    text = value;
    isStale = true;
    Layout::Changed(Owner());
}

void UiText::SetStyle(const TextStyle& value) {
    if (style == value) return;
    // `style` is of the derived UiTextStyle, so the value goes to its TextStyle part.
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
    // The box and the fonts are asked on every call, so a change of either needs no notice. The
    // returned reference shows new contents after the next rebuild.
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
    // Measured at the box's present width, so the width has to be settled before the height is
    // asked for.
    return TextLayout::PreferredHeight(text, style, Box().Size().x);
}

LayoutSize UiText::PreferredSize(int axis) const {
    const float size = axis ? PreferredHeight() : PreferredWidth();
    return {0, size, -1};
}

std::vector<Rect> UiText::MarkedFields() const {
    constexpr float rounded = 1;   // units
    std::vector<Rect> fields;
    if (markedFrom == markedTo) return fields;
    for (const TextLine& line : LaidOut().Lines()) {
        const size_t above = fields.size();
        // `markedTo` itself is not marked. Each line starts its own fields, and a reversed range
        // gives none.
        const int end = std::min(markedTo, line.first + line.count);
        for (int at = std::max(markedFrom, line.first); at < end; ++at) {
            const TextCharacter& letter = layout.Characters()[at];
            if (letter.advance <= 0) continue;
            // Looks at both sides, so letters may run either way. Letters at 0 to 10 and 10 to 18
            // share one field, one at 40 begins another.
            const bool joins = fields.size() > above && letter.Left() < fields.back().Right() + rounded &&
                               letter.Right() > fields.back().x - rounded;
            if (!joins) fields.push_back({letter.Left(), line.top - line.height, 0, line.height});
            Rect& field = fields.back();
            const float right = std::max(field.Right(), letter.Right());
            field.x = std::min(field.x, letter.Left());
            field.width = right - field.x;
        }
    }
    return fields;
}

void UiText::PaintWhole(UiPaint& paint) {
    if (text.empty()) return;
    const TextLayout& laidOut = LaidOut();
    const Rect area = Box().Area();
    const Matrix toBatch = paint.fromWorld * Place().LocalToWorld();
    const auto flat = [](Vec3 v) { return Vec2{v.x, v.y}; };
    // Marked fields count from the box's lower left corner along its transformed axes, hence this
    // origin.
    const TextPlace place{flat(TransformPoint(toBatch, {area.x, area.y, 0})),
                          flat(TransformDirection(toBatch, {1, 0, 0})),
                          flat(TransformDirection(toBatch, {0, 1, 0}))};
    for (const Rect& field : MarkedFields()) {
        constexpr rt::Color sand = rt::Color::Hex(0xDCC8A4);
        const auto corner = [&](float x, float y) {
            return BatchVertex{place.origin + place.right * x + place.up * y, {}, sand * paint.tint};
        };
        const BatchVertex corners[] = {corner(field.x, field.y), corner(field.Right(), field.y),
                                       corner(field.Right(), field.Top()), corner(field.x, field.Top())};
        constexpr uint32_t indexes[] = {0, 1, 2, 0, 2, 3};
        paint.batch.Triangles(nullptr, corners, indexes);
    }
    // The text's own alpha is not in the paint's tint, so it is added here: alpha 0.5 under a tint
    // alpha of 0.5 leaves outline and shadow at 0.25 of theirs.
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
