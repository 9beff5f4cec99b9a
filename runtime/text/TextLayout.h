#pragma once

#include <cstdint>
#include <limits>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/draw/Image.h"
#include "runtime/math/Vec.h"
#include "runtime/text/Fonts.h"

namespace rt {

enum class TextAlign : uint8_t { Left, Center, Right };
enum class TextAnchor : uint8_t { Top, Middle, Bottom };

/// What decides where letters stand. Sizes are units of the label's canvas.
struct TextStyle {
    std::string font{Fonts::Words};
    float size = 48;
    float lineSpacing = 1;        // 1 = what the font asks for
    float characterSpacing = 0;   // added to each advance
    TextAlign align = TextAlign::Left;
    TextAnchor anchor = TextAnchor::Top;
    bool wrap = true;   // at the width of the box
    bool cut = false;   // leaves out lines that do not fit the height
    bool upperCase = false;
    bool rightToLeft = false;   // the language begins its lines there
    bool isTyped = false;       // by somebody, perhaps in another language
    bool rich = false;          // reads <color=#RRGGBB>
    bool byInk = false;         // a line fits its box, and stands in its middle, by its strokes
    float smallestSize = 0;     // shrinks down to this until the text fits; 0 = never

    bool operator==(const TextStyle&) const = default;
};

/// One for each UTF-16 unit of the text without its tags. Marks and second halves have no width of their own.
struct TextCharacter {
    Rect quad;           // ink, in label coordinates
    float advance = 0;   // whole units
    float bearing = 0;   // from the pen to the left edge of the ink
    bool runsLeft = false;
    bool isVisible = false;

    float Left() const { return quad.x - bearing; }
    float Right() const { return Left() + advance; }
};

struct TextLine {
    int first = 0;   // index of its first character
    int count = 0;   // without the line break
    float baseline = 0;
    float top = 0;
    float height = 0;
    float width = 0;
};

/// A text measured and broken into lines. Works without a `Gpu` and never changes: make a new one when text,
/// style, box or `Fonts::Version()` changed, and keep it otherwise.
///
/// Label coordinates: the box is (0, 0, width, height) with y up. Characters are told in the order in which
/// one reads them.
class TextLayout {
public:
    static constexpr float Unlimited = std::numeric_limits<float>::infinity();

    TextLayout() = default;
    TextLayout(std::string_view text, const TextStyle& style, Vec2 box = {Unlimited, Unlimited});

    /// Width without wrapping.
    static float PreferredWidth(std::string_view text, const TextStyle& style);
    /// Height when wrapped at `width`.
    static float PreferredHeight(std::string_view text, const TextStyle& style, float width);

    std::span<const TextLine> Lines() const& { return lines; }
    std::span<const TextCharacter> Characters() const& { return characters; }
    Vec2 Size() const { return size; }            // widest line, sum of line heights
    Rect Bounds() const { return bounds; }        // where the lines stand in the box
    float FontSize() const { return fontSize; }   // after shrinking
    bool BeginsRight() const { return beginsRight; }

    struct Glyph {
        uint32_t id = 0;
        uint16_t face = 0;   // of the loaded faces
        float size = 0;      // units
        Vec2 pen;            // label coordinates
        Color8 color;
        bool hasColor = false;   // from a tag
        int character = 0;
    };
    std::span<const Glyph> Glyphs() const& { return glyphs; }
    // They would dangle.
    void Lines() && = delete;
    void Characters() && = delete;
    void Glyphs() && = delete;

private:
    friend class TextLayouter;

    std::vector<TextLine> lines;
    std::vector<TextCharacter> characters;
    std::vector<Glyph> glyphs;
    Vec2 size;
    Rect bounds;
    float fontSize = 0;
    bool beginsRight = false;
};

}   // namespace rt
