/*
 * Turns UTF-8 text into lines of placed glyphs. `TextLayouter` decodes the text, shapes it once
 * with sizes as parts of the font size, and then breaks lines at a concrete size as often as
 * needed. The constructor of `TextLayout` drives this: it sets lines, shrinks until they fit,
 * evens out the last line and lets `Finish` write the result, while the two `Preferred` functions
 * stop after measuring. Text and units run in parallel, one entry for each UTF-16 unit, and the
 * indexes elsewhere point into them. The HarfBuzz buffer and the line breaker are static, so
 * layouts must not run on several threads at once.
 */
#include "runtime/text/TextLayout.h"

#include <hb.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

#include <algorithm>
#include <cmath>
#include <string>
#include <utility>

#include "runtime/text/Direction.h"
#include "runtime/text/LoadedFonts.h"

namespace rt {

/// Works in three steps: read the text, shape it in parts of the font size, then set lines at one size. Only
/// the last step runs again while a text shrinks to fit.
class TextLayouter {
public:
    // The order is fixed: the direction is worked out from the text that `Read` leaves, and
    // `Shape` splits runs by that direction. The style is kept by reference and has to outlive the
    // layouter.
    TextLayouter(std::string_view utf8, const TextStyle& style) : style(style) {
        Read(utf8);
        direction = style.isTyped ? Direction::OfTyped(text) : Direction(text, style.rightToLeft);
        Shape();
    }

    float Width(float size) const;   // of the longest line without wrapping
    // Can be called again at any size or width: it replaces the lines and leaves the shaped glyphs
    // alone. `KeepApart` needs the fresh lines and may only raise their height.
    void SetLines(float size, float width) {
        BreakLines(size, width);
        KeepApart();
    }
    void FillLastLine(float width);
    void PullUpLastLetters(float width);
    // A broken word counts as not fitting although its pieces are narrow enough. This makes the
    // shrinking go on until words are whole.
    bool FitsAcross(Vec2 box) const { return !wordWasBroken && WidestLine() <= box.x; }
    bool Fits(Vec2 box) const { return FitsAcross(box) && Height() <= box.y; }
    float LinesHeight() const;
    float WidestLine() const;
    void Finish(TextLayout& layout, Vec2 box);

private:
    // A letter outside the basic plane has two of these, both with its colour. The glyphs of a
    // cluster hang on its first unit; the others keep 0 glyphs and no advance.
    struct Unit {   // one UTF-16 unit
        Color8 color;
        bool hasColor = false;
        float advance = 0;   // part of the size
        uint32_t firstGlyph = 0;
        uint16_t glyphs = 0;   // 0 inside a cluster
    };
    // `offset` does not contain the face's `raise`. Whoever reads a height from here adds it.
    struct Shaped {
        uint32_t id;
        const LoadedFace* face;
        Vec2 offset;   // part of the size, like the rest
        Rect ink;
    };

    void Read(std::string_view utf8);
    bool ReadTag(std::string_view& rest);
    bool IsOfUnit(UChar32 letter);
    void Append(UChar32 letter);
    void Shape();
    void ShapeRun(int from, int to, const LoadedFace& face, hb_script_t script);
    int WithoutBlanks(int from, int to) const;
    template <class Told>
    void TellPens(const TextLine& line, float left, const Told& told) const;
    const LoadedFace* FaceFor(UChar32 letter, const LoadedFace* before) const;
    float Advance(int unit, float size) const;
    void BreakLines(float size, float width);
    void AddLine(int from, int to, float size);
    void KeepApart();
    std::vector<Rect> InkOf(const TextLine& line) const;
    void MarkBreaks();
    std::pair<float, float> Reach() const;
    float Height() const;
    float Middle() const;
    void Place(const TextLine& line, float left, TextLayout& layout) const;

    const TextStyle& style;
    std::u16string text;
    Direction direction;
    std::vector<Unit> units;
    std::vector<Shaped> glyphs;
    // Empty until a line first has to wrap. Has one entry more than the text, for the boundary at
    // its end.
    std::vector<uint8_t> breakBefore;   // of each unit: a line may begin here
    float lineHeight = 0;               // part of the size
    float closest = 0;                  // of two lines, part of the size
    float highest = 0, lowest = 0;      // of all ink, from the baseline, part of the size

    enum class Word { None, Number, Unit, Letters } word = Word::None;   // that is being read
    bool tagHasColor = false;
    Color8 tagColor;

    // The size at which `lines` was set. Lines are in label units and glyphs in parts of the size,
    // so the two must change together.
    float fontSize = 0;
    bool wordWasBroken = false;
    std::vector<TextLine> lines;
};

static int HexDigit(char c) {
    return c >= '0' && c <= '9'   ? c - '0'
           : c >= 'a' && c <= 'f' ? c - 'a' + 10
           : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                  : -1;
}

/// Takes one colour tag off the front. Anything else stays visible text.
bool TextLayouter::ReadTag(std::string_view& rest) {
    constexpr std::string_view open = "<color=#", close = "</color>";
    if (rest.starts_with(close)) {
        tagHasColor = false;
        rest.remove_prefix(close.size());
        return true;
    }
    if (!rest.starts_with(open)) return false;
    const size_t end = rest.find('>');
    // The opening is 8 characters long, so '>' must stand at 14 for six digits or at 16 for eight.
    // A missing '>' fails here as well.
    if (end != open.size() + 6 && end != open.size() + 8) return false;
    uint8_t channels[4] = {0, 0, 0, 255};
    for (size_t i = open.size(); i < end; i += 2) {
        const int high = HexDigit(rest[i]), low = HexDigit(rest[i + 1]);
        if (high < 0 || low < 0) return false;
        channels[(i - open.size()) / 2] = static_cast<uint8_t>(high * 16 + low);
    }
    // Set only after all digits have been read, so a malformed tag leaves both the text and the
    // current colour as they were. Tags do not nest: a second one replaces the first, and a
    // closing tag ends colouring altogether.
    tagColor = {channels[0], channels[1], channels[2], channels[3]};
    tagHasColor = true;
    rest.remove_prefix(end + 1);
    return true;
}

/// Letters right behind a number are a unit, which has no capitals: "2h", "30min".
bool TextLayouter::IsOfUnit(UChar32 letter) {
    // Digits behind letters go on as letters, so the "s" of "mp3s" still gets its capital. A blank
    // resets the state: "30 min" is a number and then a word. Each letter has to pass through here
    // in order, since the answer depends on those before it.
    if (u_isdigit(letter))
        word = word == Word::Letters || word == Word::Unit ? Word::Letters : Word::Number;
    else if (u_isalpha(letter))
        word = word == Word::Number || word == Word::Unit ? Word::Unit : Word::Letters;
    else
        word = Word::None;
    return word == Word::Unit;
}

void TextLayouter::Append(UChar32 letter) {
    const bool isCapital = style.upperCase && !IsOfUnit(letter);
    // `u_toupper` maps one letter to one, so this case is done by hand: "Straße" becomes
    // "STRASSE". The text grows by a unit, and character indexes count the text as laid out, not
    // as passed in.
    if (isCapital && letter == U'ß') {   // its capital is two letters
        Append('S');
        letter = 'S';
    } else if (isCapital) {
        const std::string& language = FontLanguage();
        const bool hasDottedCapital = language.starts_with("tr") || language.starts_with("az");
        letter = letter == 'i' && hasDottedCapital ? 0x130 : u_toupper(letter);
    }
    const Unit unit{tagColor, tagHasColor};
    // Units are added in step with the text, a second one for the second half of a surrogate pair.
    units.push_back(unit);
    if (U_IS_BMP(letter)) {
        text.push_back(static_cast<char16_t>(letter));
    } else {
        text.push_back(U16_LEAD(letter));
        text.push_back(U16_TRAIL(letter));
        units.push_back(unit);
    }
}

void TextLayouter::Read(std::string_view utf8) {
    while (!utf8.empty()) {
        if (style.rich && utf8[0] == '<' && ReadTag(utf8)) continue;
        int used = 0;
        UChar32 letter = 0;
        // Malformed bytes become U+FFFD and still use up at least one byte, so the loop ends on
        // any input.
        U8_NEXT_OR_FFFD(utf8.data(), used, static_cast<int>(utf8.size()), letter);
        utf8.remove_prefix(used);
        // Dropped so that "\r\n" makes one line break.
        if (letter != '\r') Append(letter);
    }
}

static bool Has(const LoadedFace& face, UChar32 letter) {
    hb_codepoint_t glyph = 0;
    return hb_font_get_nominal_glyph(face.shaper, letter, &glyph);
}

/// Marks, blanks and joiners stay with the letter before them where its face has them: shaping needs one run.
const LoadedFace* TextLayouter::FaceFor(UChar32 letter, const LoadedFace* before) const {
    const auto chain = FaceChain(style.font);
    // Blanks and ignorable characters keep the face without asking whether it has them. A mark is
    // asked about, and goes through the chain if the face lacks it.
    if (before &&
        (u_isUWhiteSpace(letter) || u_hasBinaryProperty(letter, UCHAR_DEFAULT_IGNORABLE_CODE_POINT)))
        return before;
    if (before && u_charType(letter) == U_NON_SPACING_MARK && Has(*before, letter)) return before;
    for (const LoadedFace* face : chain)
        if (Has(*face, letter)) return face;
    // No face has the letter: the first one shows its glyph for missing letters. Null only when
    // the chain is empty, and then the letter is not shaped and has no width.
    return chain.empty() ? nullptr : chain[0];
}

// Cuts the text into runs of one face, one script and one direction, as HarfBuzz needs them. A run
// is shaped when the first letter that does not belong to it turns up, the last one after the
// loop.
void TextLayouter::Shape() {
    static hb_unicode_funcs_t* const unicode = hb_unicode_funcs_get_default();
    const int length = static_cast<int>(text.size());
    int runStart = 0;
    const LoadedFace* runFace = nullptr;
    hb_script_t runScript = HB_SCRIPT_COMMON;
    bool runsLeft = false;
    for (int next = 0; next < length;) {
        const int start = next;
        UChar32 letter = 0;
        U16_NEXT(text.data(), next, length, letter);
        // A line break has no face. It ends the run, belongs to none, and so keeps an advance of
        // 0.
        const LoadedFace* face = letter == '\n' ? nullptr : FaceFor(letter, runFace);
        hb_script_t script = hb_unicode_script(unicode, letter);
        const bool isTurn = direction.RunsLeft(start) != runsLeft;
        // Commas, digits and marks take the script of the run they stand in, so they do not split
        // it. Where the direction turns they have no run to follow.
        if (!isTurn && (script == HB_SCRIPT_INHERITED || script == HB_SCRIPT_COMMON)) script = runScript;
        // A run that began with neutral characters takes the first real script it meets: "(abc" is
        // one Latin run.
        const bool sameScript = script == runScript || runScript == HB_SCRIPT_COMMON;
        if (face != runFace || !sameScript || isTurn) {
            if (runFace) ShapeRun(runStart, start, *runFace, runScript);
            runStart = start;
            runFace = face;
            runsLeft = direction.RunsLeft(start);
        }
        runScript = face ? script : HB_SCRIPT_COMMON;
        if (face) {
            // The greatest value among the faces in use counts for the whole text, so one letter
            // from a tall face spreads all the lines.
            lineHeight = std::max(lineHeight, face->settings.line);
            closest = std::max(closest, face->settings.closest);
        }
    }
    if (runFace) ShapeRun(runStart, length, *runFace, runScript);
    // An empty text, or one of line breaks only, has met no face but still needs a line height.
    if (lineHeight == 0) lineHeight = 1.3f;
}

void TextLayouter::ShapeRun(int from, int to, const LoadedFace& face, hb_script_t script) {
    static hb_buffer_t* const buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    // HarfBuzz gets the whole text with a range in it. Letters at the edge can then join with
    // their neighbours' context, and cluster numbers are indexes into `units` without any
    // conversion.
    hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(text.data()), static_cast<int>(text.size()),
                        from, to - from);
    hb_buffer_set_direction(buffer, direction.RunsLeft(from) ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, script);
    hb_buffer_set_language(buffer, hb_language_from_string(FontLanguage().c_str(), -1));
    // Without these ligatures "fi" stays two glyphs, so both letters keep their own colour,
    // advance and character index.
    static const hb_feature_t oneGlyphEach{HB_TAG('l', 'i', 'g', 'a'), 0, 0, static_cast<unsigned>(-1)};
    hb_shape(face.shaper, buffer, &oneGlyphEach, 1);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
    // From font units to parts of the size: an advance of 600 in a face of 1000 units and scale
    // 1.06 becomes 0.636.
    const float scale = face.settings.scale / face.unitsPerEm;
    for (unsigned i = 0; i < count; ++i) {
        Unit& unit = units[infos[i].cluster];
        // The glyphs of a cluster come one after the other, so the first index and a count are
        // enough. In runs to the left the clusters arrive in descending order, so `firstGlyph`
        // does not grow along the text.
        if (!unit.glyphs++) unit.firstGlyph = static_cast<uint32_t>(glyphs.size());
        hb_glyph_extents_t ink{};
        hb_font_get_glyph_extents(face.shaper, infos[i].codepoint, &ink);
        // HarfBuzz measures ink downwards from its top, with a negative height. A bearing of 700
        // and a height of -900 mean ink from -200 to 700, which is stored below as a bottom edge
        // and a positive height.
        const float top = face.settings.raise + (places[i].y_offset + ink.y_bearing) * scale;
        highest = std::max(highest, top);
        lowest = std::min(lowest, top + ink.height * scale);
        // The advance so far is included, so a second glyph of the same cluster stands behind the
        // first.
        const Vec2 offset{unit.advance + places[i].x_offset * scale, places[i].y_offset * scale};
        glyphs.push_back({infos[i].codepoint,
                          &face,
                          offset,
                          {ink.x_bearing * scale, (ink.y_bearing + ink.height) * scale, ink.width * scale,
                           -ink.height * scale}});
        unit.advance += places[i].x_advance * scale;
    }
}

/// Whole units, so that a text measured once stands the same at every place.
float TextLayouter::Advance(int unit, float size) const {
    // Marks, line breaks and units inside a cluster get no character spacing either, or an
    // accented letter would be spaced twice.
    if (units[unit].advance <= 0) return 0;
    return std::round(units[unit].advance * size) + style.characterSpacing;
}

// Blanks at the end of a line count here, while `AddLine` leaves them out.
float TextLayouter::Width(float size) const {
    float widest = 0, width = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        width = text[i] == '\n' ? 0 : width + Advance(static_cast<int>(i), size);
        widest = std::max(widest, width);
    }
    return widest;
}

/// Korean has blanks between its words, and yet the line library breaks at every syllable.
static bool IsHangul(char16_t letter) {
    return letter >= 0xAC00 && letter <= 0xD7A3;
}

void TextLayouter::MarkBreaks() {
    // The text does not change after reading, so one pass serves every size that is tried.
    if (!breakBefore.empty()) return;
    // Filled with zeros first: if the line breaker fails, no breaks are known and long lines are
    // split between letters.
    breakBefore.assign(text.size() + 1, 0);
    static UBreakIterator* breaks = nullptr;   // costs a millisecond to open
    static std::string language;
    UErrorCode error = U_ZERO_ERROR;
    if (!breaks || language != FontLanguage()) {
        if (breaks) ubrk_close(breaks);
        language = FontLanguage();
        // Japanese is broken between phrases instead of between almost any two characters.
        const std::string rules = language.starts_with("ja") ? language + "@lw=phrase" : language;
        breaks = ubrk_open(UBRK_LINE, rules.c_str(), nullptr, 0, &error);
    }
    if (!breaks) return;
    // The iterator refers to this text without owning it, and the text ends with the layouter. It
    // must get the new text before each use.
    ubrk_setText(breaks, reinterpret_cast<const UChar*>(text.data()), static_cast<int>(text.size()), &error);
    if (U_FAILURE(error)) return;
    for (int at = ubrk_first(breaks); at != UBRK_DONE; at = ubrk_next(breaks))
        breakBefore[at] = at == 0 || !IsHangul(text[at]) || u_isUWhiteSpace(text[at - 1]);
}

/// Those at the end of a line have no width.
int TextLayouter::WithoutBlanks(int from, int to) const {
    while (to > from && u_isUWhiteSpace(text[to - 1])) --to;
    // Never below `from`: a line of nothing but blanks ends up with a width of 0.
    return to;
}

// `count` includes the blanks at the end, `width` does not. With a line height of 1.3, spacing
// 0.8, a closest distance of 1.1 and size 20, the height is max(1.04, 1.1) * 20 = 22.
void TextLayouter::AddLine(int from, int to, float size) {
    TextLine line{.first = from,
                  .count = to - from,
                  .height = std::round(std::max(lineHeight * style.lineSpacing, closest) * size)};
    for (int i = from, last = WithoutBlanks(from, to); i < last; ++i) line.width += Advance(i, size);
    lines.push_back(line);
}

// Fills each line as far as it goes, then returns to the last allowed break. With letters 10 wide
// and a width of 100, "one two three" overflows at the "r"; the line ends before "three", and its
// "t" and "h" are measured again.
void TextLayouter::BreakLines(float size, float width) {
    fontSize = size;
    lines.clear();
    wordWasBroken = false;
    const int length = static_cast<int>(text.size());
    const bool wraps = std::isfinite(width);
    if (wraps) MarkBreaks();

    int lineStart = 0, lastBreak = 0;
    float pen = 0;
    for (int i = 0; i < length; ++i) {
        if (text[i] == '\n') {
            AddLine(lineStart, i, size);
            lineStart = lastBreak = i + 1;
            pen = 0;
            continue;
        }
        if (wraps && breakBefore[i]) lastBreak = i;
        pen += Advance(i, size);
        // Blanks may hang over the edge. The first letter of a line stays there even when it is
        // too wide, otherwise the loop would never move on.
        if (!wraps || pen <= width || u_isUWhiteSpace(text[i]) || i == lineStart) continue;
        const bool isMark = units[i].glyphs == 0 || units[i].advance <= 0;
        // A break at the very start of the line does not help, hence `<=`. With none further on
        // the word is split here, but not between a letter and its mark: the mark stays and the
        // next letter is split off.
        if (lastBreak <= lineStart) {
            if (isMark) continue;
            wordWasBroken = true;
            lastBreak = i;
        }
        AddLine(lineStart, lastBreak, size);
        lineStart = lastBreak;
        i = lineStart - 1;   // measures the rest of the word again, on its new line
        pen = 0;
    }
    // Added even when nothing is left, so there is at least one line, which the use of `lines[0]`
    // and `lines.back()` relies on. A final line break yields an empty last line.
    AddLine(lineStart, length, size);
}

/// Each letter of a line and where its pen stands, from left to right; then the blanks that hang behind the
/// end.
template <class Told>
void TextLayouter::TellPens(const TextLine& line, float left, const Told& told) const {
    const int end = line.first + line.count, last = WithoutBlanks(line.first, end);
    float pen = left;
    for (const int letter : direction.FromLeft(line.first, last)) {
        told(letter, pen);
        pen += Advance(letter, fontSize);
    }
    for (int blank = last; blank < end; ++blank) {
        const float width = Advance(blank, fontSize);
        // In text to the left the end is on the left, so blanks step outwards from there: with
        // `left` at 0, a blank of 5 stands at -5.
        told(blank, direction.fromRight ? left -= width : std::exchange(pen, pen + width));
    }
}

/// From where the label's lines are aligned, and from the baseline.
std::vector<Rect> TextLayouter::InkOf(const TextLine& line) const {
    // The line's left edge, centre or right edge lies at x = 0, by alignment. This lets the ink of
    // two lines be compared before the box is known.
    std::vector<Rect> ink;
    const float left = style.align == TextAlign::Left     ? 0
                       : style.align == TextAlign::Center ? -line.width / 2
                                                          : -line.width;
    TellPens(line, left, [&](int letter, float pen) {
        for (uint32_t part = 0; part < units[letter].glyphs; ++part) {
            const Shaped& glyph = glyphs[units[letter].firstGlyph + part];
            ink.push_back({pen + (glyph.offset.x + glyph.ink.x) * fontSize,
                           (glyph.face->settings.raise + glyph.offset.y + glyph.ink.y) * fontSize,
                           glyph.ink.width * fontSize, glyph.ink.height * fontSize});
        }
    });
    return ink;
}

/// However closely a label sets its lines: an accent on a capital does not touch the line above, nor a letter
/// beside it.
void TextLayouter::KeepApart() {
    const float gap = (style.lineSpacing < 1 ? 0.04f : 0.08f) * fontSize;
    // If the tallest and the deepest ink together fit the line height, no two lines can touch, and
    // comparing letter by letter is spared. At size 20, ink from -0.25 to 0.9 needs 23 + 1.6,
    // which is less than 26.
    if (lines.size() < 2 || (highest - lowest) * fontSize + gap <= lines[0].height) return;
    float needed = lines[0].height;
    for (size_t at = 1; at < lines.size(); ++at) {
        const std::vector<Rect> above = InkOf(lines[at - 1]), below = InkOf(lines[at]);
        for (const Rect& upper : above)
            for (const Rect& lower : below)
                if (upper.width > 0 && lower.width > 0 && upper.x < lower.Right() + gap &&
                    lower.x < upper.Right() + gap)
                    needed = std::max(needed, lower.Top() - upper.y + gap);
    }
    // All lines get the height of the tightest pair, so the spacing stays even. Rounded up, as
    // rounding down would eat into the gap.
    for (TextLine& line : lines) line.height = std::ceil(needed);
}

/// No word stands alone on the last line: the lines above hand some down. Not where every line was wished.
void TextLayouter::FillLastLine(float width) {
    constexpr float enough = 0.4f;   // of the widest line
    const size_t count = lines.size();
    if (!std::isfinite(width) || count < 2 || wordWasBroken || text.find(u'\n') != text.npos) return;
    const std::vector<TextLine> full = lines;
    // Lines of 200 and 40 fall short, as 40 is less than 80. The width then narrows by 5% at a
    // time until the last line is long enough; if that costs another line or breaks a word, the
    // first setting returns.
    while (lines.back().width < enough * WidestLine()) {
        SetLines(fontSize, width *= 0.95f);
        if (lines.size() == count && !wordWasBroken) continue;
        lines = full;
        return;
    }
}

/// "Costabrea / B": a little smaller, one or two letters have room above.
void TextLayouter::PullUpLastLetters(float width) {
    const std::vector<TextLine> before = lines;
    const float size = fontSize;
    // Counts UTF-16 units, blanks included. Each smaller size is set at the full width again.
    while (lines.size() > 1 && lines.back().count < 3 && text.find(u'\n') == text.npos) {
        const float less = fontSize - std::max(1.f, style.size / 32);
        if (style.smallestSize > 0 && less >= style.smallestSize) {
            SetLines(less, width);
            continue;
        }
        // No allowed size helped. Lines and size go back together, since `Finish` places glyphs by
        // `fontSize` on these lines.
        lines = before;
        fontSize = size;
        return;
    }
}

float TextLayouter::LinesHeight() const {
    float height = 0;
    for (const TextLine& line : lines) height += line.height;
    return height;
}

float TextLayouter::WidestLine() const {
    float widest = 0;
    for (const TextLine& line : lines) widest = std::max(widest, line.width);
    return widest;
}

/// How far words reach above and below their baseline, part of the size.
std::pair<float, float> TextLayouter::Reach() const {
    constexpr float capital = 0.714f;
    // Other labels use a fixed height, so their baseline does not depend on which letters they
    // hold. The second value is a depth and so not negative.
    if (!style.byInk || !style.rightToLeft || glyphs.empty()) return {capital, 0};
    float top = 0, bottom = 0;
    for (const Shaped& glyph : glyphs) {
        const float low = glyph.face->settings.raise + glyph.offset.y + glyph.ink.y;
        bottom = std::min(bottom, low);
        top = std::max(top, low + glyph.ink.height);
    }
    return {top, -bottom};
}

/// What must fit the box.
float TextLayouter::Height() const {
    const auto [above, below] = Reach();
    // A single line set by its ink needs only that much room: 0.714 * 20 = 14.28, not a whole line
    // of 26. Larger letters fit the same box.
    return style.byInk && lines.size() == 1 ? (above + below) * fontSize : LinesHeight();
}

/// What of a line stands in its middle: how far above the baseline, part of the size. The eye goes by the
/// body of a word: strokes below it count half.
float TextLayouter::Middle() const {
    const auto [above, below] = Reach();
    // With 0.7 above and 0.2 below, the middle is (0.7 - 0.1) / 2 = 0.3 above the baseline.
    return (above - below / 2) / 2;
}

void TextLayouter::Place(const TextLine& line, float left, TextLayout& layout) const {
    TellPens(line, left, [&](int letter, float pen) {
        const Unit& unit = units[letter];
        TextCharacter& character = layout.characters[letter];
        character.advance = Advance(letter, fontSize);
        character.runsLeft = direction.RunsLeft(letter);
        // Units without ink keep this empty quad at the pen, so a position in the text can still
        // be found for them.
        character.quad = {pen, line.baseline, 0, 0};
        for (uint32_t part = 0; part < unit.glyphs; ++part) {
            const Shaped& glyph = glyphs[unit.firstGlyph + part];
            const float up = glyph.face->settings.raise * fontSize;
            const Vec2 at = Vec2{pen, line.baseline + up} + glyph.offset * fontSize;
            if (glyph.ink.width <= 0) continue;
            const Rect ink{at.x + glyph.ink.x * fontSize, at.y + glyph.ink.y * fontSize,
                           glyph.ink.width * fontSize, glyph.ink.height * fontSize};
            // The first glyph with ink gives the quad; accents that follow in the same cluster do
            // not widen it.
            if (!character.isVisible) {
                character.quad = ink;
                character.bearing = ink.x - pen;
            }
            character.isVisible = true;
            // The face's scale is applied to the drawn size here; advances and offsets already
            // contain it from `ShapeRun`.
            layout.glyphs.push_back({glyph.id, glyph.face->number, fontSize * glyph.face->settings.scale, at,
                                     unit.color, unit.hasColor, letter});
        }
    });
}

void TextLayouter::Finish(TextLayout& layout, Vec2 box) {
    // Whole lines go from the end, but the first stays even if it is too tall. This comes first
    // because everything below measures the lines that are left.
    if (style.cut)
        while (lines.size() > 1 && LinesHeight() > box.y) lines.pop_back();
    layout.fontSize = fontSize;
    layout.beginsRight = direction.fromRight;
    layout.size = {WidestLine(), LinesHeight()};
    // One for each UTF-16 unit. Line breaks and letters of cut lines are not visited by `Place`
    // and keep the default values.
    layout.characters.resize(text.size());

    const Vec2 room{std::isfinite(box.x) ? box.x : layout.size.x,
                    std::isfinite(box.y) ? box.y : layout.size.y};
    const float spareHeight = room.y - layout.size.y;
    // Heights count up from the bottom of the box. In a box of 100, text of 40 begins at 100, 70
    // or 40 for top, middle or bottom. Text taller than the box has negative spare height and
    // sticks out on the side away from its anchor.
    float top = room.y - (style.anchor == TextAnchor::Top      ? 0
                          : style.anchor == TextAnchor::Middle ? spareHeight / 2
                                                               : spareHeight);
    layout.bounds = {room.x, top - layout.size.y, layout.size.x, layout.size.y};
    const float middle = Middle() * fontSize;
    for (TextLine& line : lines) {
        const float spare = room.x - line.width;
        const float left = style.align == TextAlign::Left     ? 0
                           : style.align == TextAlign::Center ? spare / 2
                                                              : spare;
        line.top = top;
        // Puts the visual middle of the letters on the middle of the line: a top of 70, a height
        // of 26 and a middle of 7 give a baseline of 50.
        line.baseline = top - line.height / 2 - middle;
        layout.bounds.x = std::min(layout.bounds.x, left);
        Place(line, left, layout);
        top -= line.height;
    }
    // The lines are moved out, so the layouter cannot be used after this.
    layout.lines = std::move(lines);
}

TextLayout::TextLayout(std::string_view text, const TextStyle& style, Vec2 box) {
    TextLayouter layouter(text, style);
    const float width = style.wrap ? box.x : Unlimited;
    layouter.SetLines(style.size, width);
    float size = style.size;
    // A limit of 0 turns shrinking off. The step is 1 or a 32nd of the wished size, whichever is
    // more, and the last try lands exactly on the limit.
    const auto shrink = [&](float least, bool (TextLayouter::*fits)(Vec2) const) {
        while (least > 0 && size > least && !(layouter.*fits)(box)) {
            size = std::max(least, size - std::max(1.f, style.size / 32));
            layouter.SetLines(size, width);
        }
    };
    // Down to the smallest size both height and width must fit. Below it, to 60%, only the width
    // counts, so text that is merely too tall stops here and is left to `cut`.
    shrink(style.smallestSize, &TextLayouter::Fits);
    shrink(0.6f * style.smallestSize, &TextLayouter::FitsAcross);   // small is better than cut or broken
    layouter.FillLastLine(width);
    layouter.PullUpLastLetters(width);
    layouter.Finish(*this, box);
}

float TextLayout::PreferredWidth(std::string_view text, const TextStyle& style) {
    return TextLayouter(text, style).Width(style.size);
}

// Measured at the wished size, without the shrinking, evening out and cutting of a real layout.
float TextLayout::PreferredHeight(std::string_view text, const TextStyle& style, float width) {
    TextLayouter layouter(text, style);
    layouter.SetLines(style.size, style.wrap ? width : Unlimited);
    return layouter.LinesHeight();
}

}   // namespace rt
