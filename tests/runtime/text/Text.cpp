/*
 * Lays out short texts and compares sizes, line starts, letter places and glyphs with numbers
 * worked out by hand. A TextLayout is built from a text, a style and the room it has; Lines,
 * Characters and Glyphs then tell what became of it. Many expectations rest on the digits of the
 * "fixed" font, which are 70 units wide at size 100. Heights count upward, so a lower line has
 * smaller y values. The last test draws a layout and finds its edges again among the pixels.
 */
#include "runtime/text/TextLayout.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "runtime/core/Log.h"
#include "runtime/core/Text.h"
#include "runtime/draw/RenderTarget.h"
#include "runtime/draw/gpu/Gpu.h"
#include "runtime/text/TextDraw.h"

namespace rt {

/// All digits of this font are equally wide: 696 of 1000 at size 1000.
struct Text : testing::Test {
    TextStyle style{.font = "fixed", .size = 100};
    // Fonts is reached through static calls, and tests below switch the language or define "fixed"
    // anew, so both are set again before each test. The style is a member and starts fresh by
    // itself.
    void SetUp() override {
        Fonts::Define("fixed", {{.file = "DejaVuSans-Bold.ttf"}});
        Fonts::SetLanguage("en");
    }
};

TEST_F(Text, IsMeasuredInWholeUnits) {
    // Each digit is rounded by itself: 69.6 becomes 70, twice that is 140. Rounding only the sum
    // of 139.2 would give 139.
    EXPECT_EQ(TextLayout::PreferredWidth("15", style), 140);
    EXPECT_EQ(TextLayout::PreferredWidth("x15", style), 140 + TextLayout::PreferredWidth("x", style));
    EXPECT_EQ(TextLayout::PreferredHeight("1\n5", style, 1000), 260);
    style.characterSpacing = -2;
    // The spacing counts after the last letter too: 2 * (70 - 2) = 136.
    EXPECT_EQ(TextLayout::PreferredWidth("15", style), 136);

    const TextLayout layout("1 5", style);
    EXPECT_EQ(layout.Characters()[2].advance, 68);
    EXPECT_TRUE(layout.Characters()[2].isVisible);
    EXPECT_FALSE(layout.Characters()[1].isVisible);
    EXPECT_GT(layout.Characters()[2].bearing, 0);
}

TEST_F(Text, BreaksIntoLinesAndCountsUtf16) {
    struct Case {
        const char* what;
        const char* text;
        float width;
        // Index of the first character of each line, in UTF-16 units.
        std::vector<int> firsts;
    };
    // "111" takes 210, so a width of 210 holds it only if the blank behind it takes no room. A
    // line break counts as a character, which puts the lines of "1\n\n2" at 0, 2 and 3. The emoji
    // line adds up to two units, a blank, two digits and a blank, so "33" starts at 6. Where a
    // single "4" would be left over, "333" goes down with it.
    const Case cases[] = {
        {"three words, three lines", "111 222 333", 300, {0, 4, 8}},
        {"blanks at the end take no room", "111 222", 210, {0, 4}},
        {"line breaks of the text", "1\n\n2", 300, {0, 2, 3}},
        {"a word that is too long", "111111", 210, {0, 3}},
        {"nothing stands alone on the last line", "111 222 333 4", 710, {0, 8}},
        {"an emoji counts two", "\U0001F600 22 33", 300, {0, 6}},
        {"empty", "", 300, {0}},
    };
    for (const auto& [what, text, width, firsts] : cases) {
        SCOPED_TRACE(what);
        std::vector<int> found;
        const TextLayout layout(text, style, {width, 1000});
        for (const TextLine& line : layout.Lines()) found.push_back(line.first);
        EXPECT_EQ(found, firsts);
    }
}

TEST_F(Text, KeepsWordsWholeInJapaneseAndKorean) {
    struct Case {
        const char *language, *text, *roomFor;
        int second;
    };
    style.font = Fonts::Words;
    for (const auto& [language, text, roomFor, second] :
         {Case{"ja", "手に入れよう", "手に入れよ", 2}, Case{"ko", "새로운 경기", "새로운 경", 4}}) {
        SCOPED_TRACE(language);
        Fonts::SetLanguage(language);
        // The room is measured from the text without its last letter. A break at any letter would
        // therefore leave one letter for the second line; instead the break moves back to the
        // start of the word, to index 2 or 4.
        const TextLayout layout(text, style, {TextLayout(roomFor, style).Size().x, 1000});
        ASSERT_EQ(layout.Lines().size(), 2u);
        EXPECT_EQ(layout.Lines()[1].first, second);
    }
}

TEST_F(Text, ShrinksBeforeItBreaksAWord) {
    style.smallestSize = 70;
    EXPECT_EQ(TextLayout("111", style, {300, 200}).FontSize(), 100);
    // Four digits take 280 at size 100. The size drops until they fit into 220, and the word stays
    // on one line.
    const TextLayout shrunk("1111", style, {220, 200});
    EXPECT_LT(shrunk.FontSize(), 82);
    EXPECT_EQ(shrunk.Lines().size(), 1u);
    // A text that is too high shrinks to smallestSize and no further, even though four lines still
    // don't fit into 200.
    EXPECT_EQ(TextLayout("1\n1\n1\n1", style, {220, 200}).FontSize(), 70) << "too high";
    // A word that is too wide may go below smallestSize, here to 0.6 * 70 = 42. Nine digits of 29
    // still take 261 there, so this is a lower limit and not the size at which the word fits.
    EXPECT_FLOAT_EQ(TextLayout("111111111", style, {220, 200}).FontSize(), 42) << "too wide";
}

TEST_F(Text, ShrinksBeforeOneOrTwoLettersStandAlone) {
    style.smallestSize = 70;
    // Eight digits fill the 560 exactly and the blank is too much. Breaking would leave two
    // letters alone, so the text gets smaller instead.
    const TextLayout name("111111 11", style, {560, 400});
    EXPECT_EQ(name.Lines().size(), 1u);
    EXPECT_LT(name.FontSize(), 100);
    // Even at size 70 seven digits of 49 take 343, and with the blank the line passes 355. As
    // shrinking can't save the line, it breaks at full size, where the first five digits take 350.
    const TextLayout tooLong("11111 11", style, {355, 400});   // stays as large as it can be
    EXPECT_EQ(tooLong.Lines().size(), 2u);
    EXPECT_EQ(tooLong.FontSize(), 100);
}

TEST_F(Text, EachLineOfArabicIsReadFromTheRight) {
    style.font = Fonts::Words;
    // Sorts the letters of a line by their left edges and writes down their indexes, with a bar
    // after each line. "2 1 0 |" thus means that the first letter stands at the right.
    const auto asItStands = [](const TextLayout& layout) {   // from left to right, line by line
        std::string shown;
        for (const TextLine& line : layout.Lines()) {
            std::vector<std::pair<float, int>> letters;
            for (int at = line.first; at < line.first + line.count; ++at)
                if (layout.Characters()[at].advance > 0)
                    letters.emplace_back(layout.Characters()[at].Left(), at);
            std::ranges::sort(letters);
            for (const auto& [left, at] : letters) shown += std::to_string(at) + " ";
            shown += "|";
        }
        return shown;
    };
    struct Case {
        const char *what, *text;
        bool isOfArabic;
        const char *roomFor, *shown;
    };
    // In the score the letters are 0 and 1, the blank is 2 and "12/34" is 3 to 7. The word stands
    // at the right and reads "1 0" from the left, while the score beside it keeps its own order.
    for (const auto& [what, text, isOfArabic, roomFor, shown] :
         {Case{"a word", "مرح", false, "", "2 1 0 |"},
          {"a score stays as it is", "هد 12/34", true, "", "3 4 5 6 7 2 1 0 |"},
          {"a path is read on in the next line", "هد \u200E/ab/cd/ef", true, "هد /ab/cd",
           "4 5 6 7 2 1 0 |8 9 10 11 12 |"},
          {"a Latin name, too", "هد Abcd Efgh", true, "هد Abcd E", "7 3 4 5 6 2 1 0 |8 9 10 11 |"},
          {"the mark holds a sign by its word", "هد \u200E--a", true, "", "4 5 6 2 1 0 |"},
          {"a name among other words", "هد هد 2-1 Ab", false, "", "4 3 2 1 0 5 6 7 8 9 10 11 |"},
          {"own breaks stay", "هد\n\nهد", true, "", "1 0 ||5 4 |"},
          {"no Arabic at all", "Ab (1)", true, "", "0 1 2 3 4 5 |"}}) {
        SCOPED_TRACE(what);
        style.rightToLeft = isOfArabic;
        // An empty roomFor means that the text isn't to be wrapped; 5000 is wide enough for all
        // samples.
        const float room = *roomFor ? TextLayout::PreferredWidth(roomFor, style) : 5000;
        EXPECT_EQ(asItStands(TextLayout(text, style, {room, 1000})), shown);
    }
    style.isTyped = true;
    // For typed text both settings of rightToLeft must give the same picture, so the text itself
    // decides. Its first word can't be the rule: both samples begin with the same one and yet run
    // in different directions.
    for (const bool isReaderOfArabic : {false, true}) {
        style.rightToLeft = isReaderOfArabic;
        EXPECT_EQ(asItStands(TextLayout("هد Ab هد", style)), "7 6 5 3 4 2 1 0 |");
        EXPECT_EQ(asItStands(TextLayout("هد Ab Ab", style)), "1 0 2 3 4 5 6 7 |");
    }
}

TEST_F(Text, ArabicLettersAreJoined) {
    style.font = Fonts::Words;
    // One letter three times, so different glyph ids can only come from its joined forms.
    const TextLayout word("ههه", style);
    std::set<uint32_t> forms;
    for (const TextLayout::Glyph& glyph : word.Glyphs()) forms.insert(glyph.id);
    EXPECT_EQ(forms.size(), 3u);   // the first, the middle and the last one
}

TEST_F(Text, DeepArabicStrokesHaveRoom) {
    style.font = Fonts::Headline;
    style.size = 136;
    style.anchor = TextAnchor::Middle;
    style.rightToLeft = style.byInk = true;
    // Lowest and highest edge of a line's letter quads, in the layout's own units.
    const auto ink = [](const TextLayout& layout, const TextLine& line) {
        float low = 1000, high = 0;
        for (int i = line.first; i < line.first + line.count; ++i) {
            const Rect quad = layout.Characters()[i].quad;
            low = std::min(low, quad.y);
            high = std::max(high, quad.y + quad.height);
        }
        return std::pair{low, high};
    };
    style.smallestSize = 95;
    // The size of 136 is more than the 124 of the box, and smallestSize lets it go down to 95. The
    // strokes may hang out by less than 10 at the bottom, half of the 20 that the plate leaves.
    const TextLayout button("التالي", style, {600, 124});   // 20 within its plate
    const auto [low, high] = ink(button, button.Lines()[0]);
    EXPECT_GT(low, -10);
    EXPECT_LT(high, 120);

    style.lineSpacing = 0.65f;   // as close as capitals may stand
    const TextLayout title("نادي\nالأعضاء", style, {600, 440});
    ASSERT_EQ(title.Lines().size(), 2u);
    // The lower edge of the first line stays above the upper edge of the second, so the deep
    // strokes don't run into the letters below.
    EXPECT_GT(ink(title, title.Lines()[0]).first, ink(title, title.Lines()[1]).second);
}

TEST_F(Text, OnlyAnAccentSetsCloseLinesFartherApart) {
    style.font = Fonts::Headline;
    style.lineSpacing = 0.61f;
    for (const auto& [text, isWider] :
         {std::pair{"RAVEN\nSEA", false}, {"RAVEN\nSÉA", true}, {"RAVEN\nBỘ", true}}) {
        SCOPED_TRACE(text);
        const TextLayout layout(text, style);
        // The accent is in the second line, but the room for it is added to the height of the
        // first.
        EXPECT_EQ(layout.Lines()[0].height > 79, isWider);
        float lowest = 1000, highest = 0;
        for (const TextCharacter& letter : layout.Characters().first(5))
            lowest = std::min(lowest, letter.quad.y);
        // "RAVEN" has the indexes 0 to 4 and the line break 5, so the second line starts at 6.
        for (const TextCharacter& letter : layout.Characters().subspan(6))
            highest = std::max(highest, letter.quad.Top());
        EXPECT_GT(lowest, highest);
    }
}

TEST_F(Text, BothFontsHaveEveryLanguage) {
    const char* const samples[] = {"Äñçğıİőřšżţ ₂ € –…“”", "Привет їґ",      "ạẵềộự",    "สวัสดีครับ",
                                   "सेटिंग्स क्षमा",           "設定を変更",     "设置骨直", "設定",
                                   "설정 변경 뷁",         "الإعدادات پکگی", "★ ✓ ▶"};
    for (const std::string_view font : {Fonts::Headline, Fonts::Words})
        for (const char* sample : samples) {
            style.font = font;
            const TextLayout layout(sample, style);
            // Glyph 0 is what a font gives for a character it doesn't have.
            for (const auto& glyph : layout.Glyphs()) EXPECT_NE(glyph.id, 0u) << sample;
        }
}

TEST_F(Text, TagsColourLettersAndVanish) {
    style.rich = true;
    const TextLayout layout("1<color=#FF0000>2</color>3<color=x>", style);
    EXPECT_EQ(layout.Characters().size(), 3 + 9u);   // what is no tag stays
    // The tags leave no glyphs behind, so 0, 1 and 2 are the three digits, and the colour ends
    // with its closing tag.
    EXPECT_FALSE(layout.Glyphs()[0].hasColor);
    EXPECT_EQ(layout.Glyphs()[1].color, (Color8{255, 0, 0}));
    EXPECT_FALSE(layout.Glyphs()[2].hasColor);
}

TEST_F(Text, CapitalsLeaveUnitsAsTheyAre) {
    const float written = TextLayout::PreferredWidth("GROSS IN 4T 10h, +30min, R2D2", style);
    style.upperCase = true;
    // Widths stand in for the texts here, as small letters and capitals differ in width. "h" and
    // "min" behind a number stay small, yet the "d" of "r2d2" is raised although it follows a
    // digit as well. "ß" turns into two letters, so the text may grow.
    EXPECT_EQ(TextLayout::PreferredWidth("groß in 4T 10h, +30min, r2d2", style), written);
}

TEST_F(Text, DamagedFontsAreLeftOut) {
    const Log::Capture log;
    // Replaces the definition from SetUp. The first file fails and the second takes over with the
    // same widths.
    Fonts::Define("fixed", {{.file = "no such font.ttf"}, {.file = "DejaVuSans-Bold.ttf"}});
    EXPECT_EQ(TextLayout::PreferredWidth("15", style), 140);
    EXPECT_EQ(TextLayout::PreferredWidth("16", style), 140);
    // Two different texts were measured, but the missing file is reported once.
    EXPECT_EQ(log.Count("no such font.ttf"), 1);
}

TEST_F(Text, LettersAreDrawnWhereTheyWereMeasured) {
    const auto gpu = Gpu::Offscreen(300, 200);
    if (!gpu) GTEST_SKIP() << "no OpenGL ES driver";
    gpu->Screen().Clear({0, 0, 0});
    const TextLayout layout("1 8", style);
    Batch batch;
    DrawText(batch, layout, TextPlace::At({20, 30}));
    batch.Draw(gpu->Screen());
    const Image picture = *gpu->Screen().Read();
    // The bounds start inside out, so the first bright pixel sets all four.
    int left = 300, right = 0, bottom = 200, top = 0;
    for (int y = 0; y < 200; ++y)
        for (int x = 0; x < 300; ++x)
            if (picture.Pixel(x, y).r > 128) {
                // Pixel x covers x to x + 1, hence the 1 added for the right and upper edges,
                // which are compared with the ends of the quads.
                left = std::min(left, x), right = std::max(right, x + 1);
                bottom = std::min(bottom, y), top = std::max(top, y + 1);
            }
    const Rect one = layout.Characters()[0].quad, eight = layout.Characters()[2].quad;
    EXPECT_NEAR(left, 20 + one.x, 1);
    EXPECT_NEAR(right, 20 + eight.Right(), 1);
    EXPECT_NEAR(bottom, 30 + eight.y, 1);
    EXPECT_NEAR(top, 30 + eight.Top(), 1);
}

}   // namespace rt
