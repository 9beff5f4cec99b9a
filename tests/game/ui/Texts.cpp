/*
 * Checks how the game's words reach the screen: looking up texts by id, choosing a language and
 * its font, writing dates, and masking blocked words in names. Most tests bring the game to its
 * start page, switch the language through LanguageSetting and then read labels or ask
 * StringLoader. Language and loader are shared by the whole program, and a label that is already
 * showing gets its new words only after RefreshAllString.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "game/foundation/data/Csv.h"
#include "game/ui/texts/AutoChangeFont.h"
#include "game/ui/texts/AutoChangeFontTextMesh.h"
#include "game/ui/texts/BlockedWordManager.h"
#include "game/ui/texts/DateText.h"
#include "game/ui/texts/LanguageTag.h"
#include "game/ui/texts/StringID.h"
#include "game/ui/texts/StringLoader.h"
#include "game/ui/texts/TextFixer.h"
#include "runtime/assets/Files.h"
#include "runtime/core/Error.h"
#include "runtime/device/Profile.h"
#include "runtime/text/TextLayout.h"
#include "runtime/text/TextMesh.h"
#include "tests/game/OpenedGame.h"

TEST(Texts, LabelsFollowIdsParametersAndLanguage) {
    OpenedGame game;
    // Announced beforehand, because the lookup of an unknown id below logs this error on purpose.
    game.ExpectError("failed load string");
    game.ReachStartPage();
    StringLoader& texts = StringLoader::Instance();
    EXPECT_EQ(texts["tip_curve"], "Swipe in a curve:\nthe ball bends round the wall.");
    // An unknown id comes back as its own text, so a gap in the table stays readable on the
    // screen.
    EXPECT_EQ(texts["no such id"], "no such id");
    EXPECT_EQ(game.Log().Count("failed load string no such id"), 1);

    rt::Object& object = rt::Object::Create("Label");
    object.Add<rt::UiBox>();
    auto& label = object.Add<rt::UiText>();
    label.SetText("exit_leave");
    // The label already holds an id as its text, and StringID takes that over and replaces it with
    // the words.
    auto& id = object.Add<StringID>();
    object.Add<AutoChangeFont>();
    EXPECT_EQ(label.Text(), "Leave");
    // No id but a pattern: the parameters fill the places by number, whether they are integers or
    // strings.
    id.SetString("{0} : {1}", {3, std::string("two")});
    EXPECT_EQ(label.Text(), "3 : two");
    // Back to a real id, so that the refresh further down has something to translate.
    id.SetString("exit_leave");

    rt::Object& shirt = rt::Object::Create("Shirt");
    auto& name = shirt.Add<rt::TextMesh>();
    shirt.Add<AutoChangeFontTextMesh>();
    EXPECT_EQ(name.Font(), "BarlowCondensed-Bold");

    LanguageSetting::SetLanguage(LanguageSetting::TH);
    EXPECT_EQ(label.Style().font, "NotoSansThaiFull-Bold");   // fonts at once ...
    EXPECT_EQ(label.Text(), "Leave");
    EXPECT_EQ(name.Font(), "NotoSansThaiFull-Bold");
    texts.RefreshAllString();   // ... texts when asked to
    EXPECT_EQ(label.Text(), "ออก");

    LanguageSetting::SetLanguage(LanguageSetting::ES_ES);   // has no texts of its own
    EXPECT_EQ(texts["exit_leave"], "Leave");
}

TEST(Texts, EveryLanguageCanBeAskedForByItsTag) {
    TestGame game;
    StringLoader& strings = StringLoader::Instance();
    // Relies on the languages being numbered from 0 without gaps up to TOTAL_COUNT. A new language
    // without a tag that leads back to it fails here.
    for (int place = 0; place < LanguageSetting::TOTAL_COUNT; ++place) {
        const auto language = LanguageSetting::eLanguage(place);
        strings.Prefer(LanguageSetting::Tag(language));
        EXPECT_EQ(strings.RefreshLocalizedLanguage(), language) << LanguageSetting::Tag(language);
    }
    // An unknown tag is an error for this reader, while the device's unknown language in the next
    // test falls back to English.
    EXPECT_THROW((void)ReadLanguageTag("tlh"), rt::Error);
}

TEST(Texts, TheDesktopsOwnLanguageIsSpoken) {
    using enum LanguageSetting::eLanguage;
    TestGame game;
    rt::Profile& device = rt::Profile::Current();
    // The first entry is spelled out as a pair to fix the type of the list. The Chinese tags share
    // their first two letters and can be told apart only by the rest; "in" is the old code for
    // Indonesian, and Finnish ends up as English.
    for (const auto& [tag, language] : {std::pair("zh-CN", ZH_CN),
                                        {"zh-TW", ZH_TW},
                                        {"zh-Hant-TW", ZH_TW},
                                        {"zh-HK", ZH_HK},
                                        {"sv-SE", SV},
                                        {"fa-IR", FA},
                                        {"hi-IN", HI},
                                        {"pt-PT", PT},
                                        {"en-AU", EN},
                                        {"en-GB", EN_GB},
                                        {"in-ID", ID},
                                        {"fi-FI", EN}}) {
        device.languageTag = tag;
        // Cut from the tag, so it must be set after it: "zh-Hant-TW" gives "zh".
        device.languageName = device.languageTag.substr(0, 2);
        EXPECT_EQ(StringLoader::Instance().RefreshLocalizedLanguage(), language) << tag;
    }
}

TEST(Texts, DatesAreWrittenAsTheLanguageWritesThem) {
    OpenedGame game;
    game.ReachStartPage();
    using enum LanguageSetting::eLanguage;
    // Day and month differ and both have one digit, so swapped parts and missing zeros show up.
    constexpr std::chrono::year_month_day fifthOfJune = std::chrono::year(2026) / 6 / 5;
    struct Case {
        LanguageSetting::eLanguage language;
        const char *day, *inYear;
    };
    for (const auto& [language, day, inYear] : {Case{EN, "2026/06/05", "6/5"},
                                                {EN_GB, "05/06/2026", "5/6"},
                                                {DE, "05.06.2026", "5.6."},
                                                {SV, "2026-06-05", "5/6"},
                                                {KO, "2026. 6. 5.", "6. 5."}}) {
        LanguageSetting::SetLanguage(language);
        EXPECT_EQ(DateText(fifthOfJune), day);
        EXPECT_EQ(DateInYearText(fifthOfJune), inYear);
    }
}

TEST(Texts, EveryLanguageHasAllItsLetters) {
    OpenedGame game;
    game.ReachStartPage();
    const auto rows = Common::Util::ReadCsv("ui_string.csv", true);
    // With an empty table the loops below would pass without checking anything.
    ASSERT_GT(rows.size(), 10u);
    for (int language = 0; language < LanguageSetting::TOTAL_COUNT; ++language) {
        LanguageSetting::SetLanguage(LanguageSetting::eLanguage(language));
        // Asked for after the switch, since the font depends on the language now set.
        const std::string font = LanguageSetting::GetFontByLanguage(LanguageSetting::Language());
        for (const auto& row : rows) {
            const std::string text = StringLoader::Instance()[row[0]];
            const rt::TextLayout layout(text, {.font = font, .size = 50});
            // Glyph 0 is what a font gives for a character it does not have.
            EXPECT_TRUE(
                std::ranges::none_of(layout.Glyphs(), [](const auto& glyph) { return glyph.id == 0; }))
                << LanguageSetting::Tag(LanguageSetting::Language()) << ": " << text;
        }
    }
}

TEST(Texts, ANewLanguageLeavesWhatCodeHasWritten) {
    OpenedGame game;
    game.ReachStartPage();
    auto* label = game.Find("StartPage/Kick off").GetBelow<rt::UiText>();
    // Written by code over the words that the button had; the refresh must not put those back.
    label->SetText("Fuß");
    LanguageSetting::SetLanguage(LanguageSetting::DE);
    StringLoader::Instance().RefreshAllString();
    EXPECT_EQ(label->Text(), "Fuß");
    EXPECT_EQ(label->LaidOut().Characters().size(), 4u);   // in capitals: FUSS
}
// A plain rule matches inside words and in either case, and spaces around it ask for a whole word.
// A percent sign stands for the letters between, so "b%d" covers all of "bored". Mode 2 overlooks
// separators but wants the whole name, mode 3 wants the name itself, and "re:" starts a regular
// expression. One that is malformed, or that matches everything by matching nothing, leaves the
// name alone.
TEST(BlockedWords, AreMaskedByTheirRules) {
    struct Case {
        const char* rule;
        const char* name;
        // One star per letter, not per byte: "ÉTÉ" has three letters and gets three stars. Places
        // found in the small-letter form must be carried back to the name as written, since that
        // form can be longer.
        const char* shown;
    };
    const Case cases[] = {
        {"bad", "BADGUY", "***GUY"},     {"bad", "BaDbad", "******"},
        {" bad ", "badguy", "badguy"},   {" bad ", "a bad guy", "a *** guy"},
        {"b%d", "bored", "*****"},       {"bad,2", "b-a-d", "*****"},
        {"bad,2", "B_A_D", "*****"},     {"bad,2", "badge", "badge"},
        {"bad,3", "bad", "***"},         {"bad,3", "badge", "badge"},
        {"re:^ba+d$", "baaad", "*****"}, {"re:^ *$", "   ", "   "},   // would match nothing at all
        {"re:(", "a(b", "a(b"},          {"# bad", "# bad", "# bad"},
        {"été", "ÉTÉ", "***"},           {"bad", "İ BADGUY", "İ ***GUY"},   // longer in small letters
    };
    for (auto [rule, name, shown] : cases) {
        SCOPED_TRACE(std::string(rule) + " on " + name);
        // A new game for each case, with its own folder as the data folder; the rule is written
        // there before the manager is asked.
        TestGame game;
        rt::Folders::SetData(game.Folder());
        ASSERT_TRUE(rt::Files::Write(game.Folder() + "/Assets/GameData/excels/blocked_words.csv",
                                     std::string("blocked_words,mode\n") + rule + "\n"));
        EXPECT_EQ(BlockedWordManager::Instance().MaskBlockedWords(name), shown);
        // Both questions must agree: a name contains a blocked word exactly when masking changes
        // it.
        EXPECT_EQ(BlockedWordManager::Instance().ContainsBlockedWord(name), std::string(shown) != name);
    }
}
