/*
 * Holds tables of texts and expected results for formatting, parsing, UTF-8, sorting, patterns,
 * dates, JSON and digests. What they have in common is that bad input has a fixed outcome: it
 * stays as it is, gives a default, is replaced by U+FFFD or throws, depending on the function.
 * Where a function leaves its target alone or resets it on failure, the target gets a value
 * beforehand that would show the difference.
 */
#include "runtime/core/Text.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>

#include "runtime/core/Digest.h"
#include "runtime/core/Error.h"
#include "runtime/core/Format.h"
#include "runtime/core/Json.h"

using rt::Format;

TEST(Words, FormatsNumbersWhateverTheLanguage) {
    constexpr auto nan = std::numeric_limits<float>::quiet_NaN();
    // Rounding goes by the value the number really has in binary: 0.125 and 0.375 are exact halves
    // at two places, 9.95 is not one at one place. A result of only zeros loses its minus. D3
    // counts digits without the sign, and takes whole numbers only.
    const std::pair<std::string, const char*> cases[] = {
        {Format("{0}", 2.51f), "2.51"},
        {Format("{0}", 1 / 3.0f), "0.3333333"},
        {Format("{0}", 0.00001f), "1E-05"},
        {Format("{0}", 1e7f), "1E+07"},
        {Format("{0}", -0.0f), "0"},
        {Format("{0}", nan), "NaN"},
        {Format("{0:F2}", 0.125), "0.13"},   // an exact half goes away from zero
        {Format("{0:F2}", 0.375f), "0.38"},
        {Format("{0:F0}", 2.5f), "3"},
        {Format("{0:F0}", -2.5f), "-3"},
        {Format("{0:F1}", 9.95), "9.9"},   // a little below the half
        {Format("{0:F0}", 99.5), "100"},
        {Format("{0:F2}", -0.001), "0.00"},
        {Format("{0:N2}", 1234.57), "1,234.57"},
        {Format("{0:N0}", 1234567890123), "1,234,567,890,123"},
        {Format("{0:N0}", -999), "-999"},
        {Format("{0:D3}", 7), "007"},
        {Format("{0:D3}", -7), "-007"},
        {Format("{1} {0}", "b", true), "True b"},
        {Format("{{{0}}}", 1), "{1}"},
        // What cannot be filled stays as it is.
        {Format("{3}", 1), "{3}"},
        {Format("{0:D3}", 1.5f), "{0:D3}"},
        {Format("{0", 1), "{0"},
        {Format("{a} {0}", 1), "{a} {0}"},
    };
    for (const auto& [got, wanted] : cases) EXPECT_EQ(got, wanted);
}

TEST(Words, ReadsNumbersStrictly) {
    struct Case {
        const char* text;
        int whole;
        float real;
        bool isWhole, isReal;
    };
    // 2147483648 is one more than an int can hold, so it can be read only as a real number. "4.0"
    // and "1e3" have whole values but are not written as whole numbers.
    const Case cases[] = {
        {" 12 ", 12, 12, true, true}, {"+3", 3, 3, true, true},
        {"-3", -3, -3, true, true},   {"4.0", 0, 4, false, true},
        {"", 0, 0, false, false},     {"+-3", 0, 0, false, false},
        {"1,5", 0, 0, false, false},  {"2147483648", 0, 2147483648.0f, false, true},
        {"nan", 0, 0, false, false},  {"1e3", 0, 1000, false, true},
        {"0x10", 0, 0, false, false}, {"1 2", 0, 0, false, false},
    };
    for (const auto& [text, whole, real, isWhole, isReal] : cases) {
        SCOPED_TRACE(text);
        // Starting at 99 shows that a failed parse sets the result to 0 and does not leave it
        // alone.
        int number = 99;
        float fraction = 99;
        EXPECT_EQ(rt::TryParse(text, number), isWhole);
        EXPECT_EQ(number, whole);
        EXPECT_EQ(rt::TryParse(text, fraction), isReal);
        EXPECT_EQ(fraction, real);
    }
    // Unlike TryParse above, this takes commas, but not behind the decimal point.
    EXPECT_EQ(rt::ParseFloat("1,234.5"), 1234.5f);
    EXPECT_THROW((void)rt::ParseFloat("1.2,5"), rt::Error);
    // The half goes to 2 here, while Format makes "3" of the same number.
    EXPECT_EQ(rt::RoundToInt(2.5f), 2);
    EXPECT_EQ(rt::RoundToInt(std::numeric_limits<float>::quiet_NaN()), 0);
    // Too large a number ends at the limit; a plain cast would be undefined.
    EXPECT_EQ(rt::RoundToInt(1e20f), std::numeric_limits<int>::max());
}

TEST(Words, CountsUnitsAndCutsNoPair) {
    // Thirteen letters and one emoji, which takes four bytes in UTF-8 but two units in UTF-16: 15
    // units in all.
    const std::string text = "ABCDEFGHIJKLM\xF0\x9F\x98\x80";
    EXPECT_EQ(rt::TextLength(text), 15);
    // The 14th unit would be half of the emoji, so the whole emoji goes and 13 units are left.
    EXPECT_EQ(rt::CutText(text, 14), "ABCDEFGHIJKLM");
    EXPECT_EQ(rt::CutText(text, 15), text);
    EXPECT_EQ(rt::ToUtf8(rt::ToUtf16(text)), text);
    // A lead byte without its follower becomes one U+FFFD and the bracket after it survives. The
    // last three bytes would encode half a surrogate pair, and each is replaced by itself.
    EXPECT_EQ(rt::ValidUtf8("a\xC3(\xED\xA0\x80"), "a\uFFFD(\uFFFD\uFFFD\uFFFD");
    EXPECT_EQ(rt::ToUtf8(std::u16string(1, char16_t(0xD800))), "\uFFFD");
}

TEST(Words, SortsNamesAsTheLanguageDoes) {
    const auto sorted = [](const char* language, std::vector<std::string> names) {
        rt::SetSortLanguage(language);
        // The sort is stable, so names that compare as equal keep their order: "A" stays before
        // "a" and "b" before "B", as they came in.
        std::stable_sort(names.begin(), names.end(),
                         [](const auto& a, const auto& b) { return rt::CompareNames(a, b) < 0; });
        return names;
    };
    EXPECT_EQ(sorted("fr", {"Zidar", "Étoile", "elan", "Fer"}),
              (std::vector<std::string>{"elan", "Étoile", "Fer", "Zidar"}));
    // Swedish has Ö as a letter of its own after Z, whereas the French É above is sorted among the
    // E.
    EXPECT_EQ(sorted("sv", {"Öst", "Zorn", "Ost"}), (std::vector<std::string>{"Ost", "Zorn", "Öst"}));
    EXPECT_EQ(sorted("en", {"b", "A", "B", "a"}), (std::vector<std::string>{"A", "a", "b", "B"}));
    EXPECT_LT(rt::CompareKeys("_a", "1"), 0);
    EXPECT_LT(rt::CompareKeys("9", "a"), 0);
    // Case decides only when the letters are equal: "ab" comes before "AB", yet "AB" before "ac".
    // Plain byte order would put "AB" first.
    EXPECT_LT(rt::CompareKeys("ab", "AB"), 0);
    EXPECT_LT(rt::CompareKeys("AB", "ac"), 0);
}

TEST(Words, FindsWordsInEveryScript) {
    // The word borders must know Cyrillic letters too, or "мяч" would be found inside "мячик".
    const rt::Regex word("\\bмяч\\b|\\bball\\b");
    EXPECT_TRUE(word.Matches("Это МЯЧ!"));
    EXPECT_FALSE(word.Matches("мячик football"));
    // Comma and space are one run and become one space. The accented letters count as parts of
    // words and stay.
    EXPECT_EQ(rt::Regex("\\W+").Replace("où, là", " "), "où là");
    EXPECT_THROW(rt::Regex("("), rt::Error);
}

TEST(Words, WritesDates) {
    // The last second of a leap day, in UTC.
    EXPECT_EQ(rt::FormatDate("yyyy-MM-dd HH:mm:ss", 951868799), "2000-02-29 23:59:59");
    // hh counts twelve hours, so midnight is 12 and not 00.
    EXPECT_EQ(rt::FormatDate("d MMMM yyyy, hh:mm", 0), "1 January 1970, 12:00");
    EXPECT_EQ(rt::FormatDate("yyyy年M月d日", 1780315200), "2026年6月1日");
}

namespace {
struct Server {
    std::string name;
    int port = 80;
    // JSON allows only texts as names, so the whole-number keys are written as "-3" and must be
    // read back as numbers.
    std::map<int, std::vector<float>> weights;
    static void Describe(rt::Fields<Server>& saved) {
        saved("name", &Server::name);
        saved("port", &Server::port);
        saved("weights", &Server::weights);
    }
};
}   // namespace

TEST(Json, FillsRecordsAndLeavesThemOnErrors) {
    Server server;
    // Names must match in case, so "Name" is ignored like "extra". The missing port keeps its
    // default.
    rt::FromJson(R"({"Name": "no", "name": "a\u00e9", "extra": {}, "weights": {"-3": [1.5]}})", server);
    EXPECT_EQ(server.name, "aé");
    EXPECT_EQ(server.port, 80);
    EXPECT_EQ(server.weights.at(-3), std::vector<float>{1.5f});
    // The last two have a good name before the bad value. The ToJson below still finds "aé", so a
    // failed read changes nothing, not even the fields it had already understood.
    for (const char* broken :
         {"", "{", R"({"name": "b", "port": "80"})", R"({"name": "b", "weights": {"x": []}})"})
        EXPECT_THROW(rt::FromJson(broken, server), rt::DataError) << broken;
    EXPECT_EQ(rt::ToJson(server), R"({"name":"aé","port":80,"weights":{"-3":[1.5]}})");
}

TEST(Digest, FollowsTheStandards) {
    EXPECT_EQ(rt::Md5Hex("abc"), "900150983cd24fb0d6963f7d28e17f72");
    EXPECT_EQ(rt::Sha256Hex("abc"), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(rt::PercentEncode("a b/é~"), "a%20b%2F%C3%A9~");
    // "%zz" and a lone "%" are no codes and stay as they are.
    EXPECT_EQ(rt::PercentDecode("a%20b%2F%C3%A9~%zz%"), "a b/é~%zz%");
    // Lengths 0 to 4 go through every remainder by three, and so through each kind of Base64
    // padding.
    for (const std::string text : {"", "f", "fo", "foo", "foob"}) {
        EXPECT_EQ(rt::FromBase64(rt::ToBase64(text)), text);
        EXPECT_EQ(rt::Gunzip(rt::Gzip(text)), text);
    }
    EXPECT_EQ(rt::ToBase64("fo"), "Zm8=");
    EXPECT_EQ(rt::FromBase64("Zm8"), std::nullopt);
    EXPECT_EQ(rt::Gunzip("no gzip"), std::nullopt);
    EXPECT_EQ(rt::Gunzip(rt::Gzip(std::string(5000, 'a')), 4000), std::nullopt);   // a bomb stops in time
}
