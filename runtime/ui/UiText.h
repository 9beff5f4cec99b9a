#pragma once

#include <string>
#include <vector>

#include "runtime/text/TextDraw.h"
#include "runtime/text/TextLayout.h"
#include "runtime/ui/LayoutParts.h"
#include "runtime/ui/UiGraphic.h"

namespace rt {

/// A text style that templates can write.
struct UiTextStyle : TextStyle {
    static void Describe(Fields<UiTextStyle>& saved);
};

/// A label. Measured once per change of text, style or size.
class UiText : public UiGraphic, public LayoutSource {
public:
    static void Describe(Fields<UiText>& saved);

    const std::string& Text() const { return text; }
    void SetText(std::string_view value);

    const TextStyle& Style() const { return style; }
    void SetStyle(const TextStyle& value);
    void SetFont(std::string_view name);

    /// As it stands in its box now: lines, characters, bounds. For the text without tags.
    const TextLayout& LaidOut() const;
    float PreferredWidth() const;
    float PreferredHeight() const;   // at the width of its box

    /// Lays plain fields behind these characters of the text without tags.
    void Mark(int from, int to) { markedFrom = from, markedTo = to; }
    /// Those fields, from the label's lower left corner: one for letters that stand side by side.
    std::vector<Rect> MarkedFields() const;

    float outline = 0;   // units
    rt::Color outlineColor{0, 0, 0, 1};
    Vec2 shadow;
    rt::Color shadowColor{0, 0, 0, 1};

    LayoutSize PreferredSize(int axis) const override;

protected:
    void FillMesh(UiMesh&, float) override {}
    void PaintWhole(UiPaint& paint) override;

private:
    std::string text;
    UiTextStyle style;
    int markedFrom = 0, markedTo = 0;

    mutable TextLayout layout;
    mutable Vec2 layoutBox{-1, -1};
    mutable int layoutFonts = -1;
    mutable bool isStale = true;
};

/// A label with tags, and with a look that is chosen by name.
class UiRichText : public UiText {
public:
    static void Describe(Fields<UiRichText>& saved);

    std::string fontAsset;   // as the game's tables name it
    std::string material;
};

}   // namespace rt
