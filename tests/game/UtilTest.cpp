/*
 * Checks the small helpers for numbers, versions, picks by id, encryption, colours and text width.
 * Except for the last test, which needs a game to hold its text mesh, they are plain calls
 * compared with values worked out by hand, including empty, malformed and overflowing input.
 */
#include "game/foundation/Util.h"

#include <gtest/gtest.h>

#include "game/foundation/Colors.h"
#include "game/foundation/DeviceUtil.h"
#include "game/foundation/data/Numbers.h"
#include "runtime/core/Error.h"
#include "runtime/core/Random.h"
#include "runtime/text/TextMesh.h"
#include "tests/TestGame.h"

using namespace Common;

TEST(Numbers, ReadTheSameOnEveryDevice) {
    struct Case {
        const char* text;
        int whole;      // 0 where bad
        float number;   // -1 where bad
    };
    // Spaces around a number are allowed, but not inside it. "4.0" is no whole number, and
    // 99999999999 is too large for an int yet fine as a float.
    const Case cases[] = {
        {" 42 ", 42, 42},
        {"+7", 7, 7},
        {"-3", -3, -3},
        {"4.0", 0, 4},
        {"1,000", 0, -1},
        {"", 0, -1},
        {"99999999999", 0, 1e11f},
        {"1.5", 0, 1.5f},
        {"1,5", 0, -1},
        {"1e2", 0, 100},
        {"+-3", 0, -1},
        {"nan", 0, -1},
        {"5 5", 0, -1},
        {"0x10", 0, -1},
    };
    for (const auto& [text, whole, number] : cases) {
        SCOPED_TRACE(text);
        EXPECT_EQ(IntUS::Parse(text), whole);
        float read;
        EXPECT_EQ(FloatUS::TryParse(text, read), number != -1);
        // `read` isn't initialised here, so this also shows that `TryParse` writes 0 when it
        // fails.
        EXPECT_EQ(read, number == -1 ? 0 : number);
    }
    // `Parse` takes the comma between thousands, which `TryParse` refuses in "1,000" above.
    EXPECT_EQ(FloatUS::Parse("1,000.5"), 1000.5f);
    EXPECT_THROW(FloatUS::Parse("many"), rt::Error);
}

TEST(Util, VersionsAreOneNumber) {
    struct Case {
        const char* text;
        uint32_t number;
    };
    // Each part has two decimal digits: 1 * 10000 + 2 * 100 + 3 = 10203. Missing parts count as 0
    // and a fourth is ignored, but one unreadable or empty part makes the whole 0.
    for (auto [text, number] : {Case{"1.2.3", 10203},
                                {"1.2", 10200},
                                {"2", 20000},
                                {"1.2.3.9", 10203},
                                {"", 0},
                                {"a.b.c", 0},
                                {"1..2", 0}})
        EXPECT_EQ(Util::VersionStrToNum(text), number) << text;
    EXPECT_EQ(Util::VersionNumToStr(71205), "7.12.5");
}

TEST(Util, PicksById) {
    EXPECT_EQ(Util::RandomGet(1, 4), 3);
    EXPECT_EQ(Util::RandomGet(0, 9), 0);
    // A count of 0 gives 0 and must not end in a division by zero.
    EXPECT_EQ(Util::RandomGet(5, 0), 0);
    EXPECT_NO_FATAL_FAILURE(Util::RandomGet(2147483647, 7));   // the product leaves 32 bits
}

TEST(Util, ACopyOpensOnItsOwnDeviceOnly) {
    const std::string save(1000, '*');
    const std::string hidden = Util::SimpleEncrypt(save, "device A");
    EXPECT_EQ(Util::SimpleDecrypt(hidden, "device A"), save);
    bool isOpen = false;
    // The wrong key may either throw or give other text; both count as not opened.
    try {
        isOpen = Util::SimpleDecrypt(hidden, "device B") == save;
    } catch (const rt::Error&) {
    }
    EXPECT_FALSE(isOpen);
}

TEST(Util, ComparesKitColours) {
    const rt::Color white{1, 1, 1}, yellow{1, 1, 0}, green{0, 1, 0}, black{0, 0, 0};
    EXPECT_TRUE(Util::IsBrightColor(white));
    EXPECT_TRUE(Util::IsBrightColor(yellow));
    EXPECT_FALSE(Util::IsBrightColor(green));
    EXPECT_FLOAT_EQ(Util::DistanceOfRGB(white, yellow, 0.25f), 0.5f);
    EXPECT_FALSE(Util::ColorApproximate(white, yellow));
    // White and black differ by 1 in each of three channels, which makes 3.
    EXPECT_FLOAT_EQ(Util::DvalueOfRGB(white, black), 3);
    EXPECT_EQ(Util::PerceptualDistance(green, green), 0);
    EXPECT_GT(Util::PerceptualDistance(green, black), Util::PerceptualDistance({0, 0, 1}, black));
    // The lowest byte is alpha: 0x80 is 128 of 255.
    EXPECT_EQ(Util::HexToColor(0xFF000080), (rt::Color{1, 0, 0, 128 / 255.0f}));
}

TEST(Util, LimitTextMeshShrinksWhatIsTooWide) {
    TestGame game;
    auto& name = game.Add<rt::TextMesh>();
    name.SetText("Montgomery");
    const float whole = name.Size().x;

    // A text exactly as wide as the limit keeps its size.
    Util::LimitTextMesh(name, whole, 0.1f);
    EXPECT_FLOAT_EQ(name.Size().x, whole);
    Util::LimitTextMesh(name, whole / 2, 0.1f);
    EXPECT_LE(name.Size().x, whole / 2);
    Util::LimitTextMesh(name, 0, 0.15f);   // never unreadable
    // No size fits a width of 0, so the shrinking stops near the given minimum.
    EXPECT_NEAR(name.size, 0.15f, 0.011f);
}
