/*
 * Opens the settings window, the help pages, the rating sheet and the notices over the start page
 * and works them by presses, as a player would. Results are read from the id of the current
 * window, from which nodes are active, from the calls the scripted services recorded and from
 * stored settings. A path is looked up in the newest window, so a press that opens a window
 * changes what the next path means. The order of presses is therefore part of each case.
 */
#include <gmock/gmock.h>

#include "game/foundation/windows/WindowID.h"
#include "game/match/WindowID.h"
#include "game/net/save/GameProgress.h"
#include "game/platform/consent/Win_ShareIDFA.h"
#include "game/platform/help/Win_Review.h"
#include "game/remoteconfig/ABTest.h"
#include "game/ui/dialogs/StandInSheet.h"
#include "game/ui/texts/LanguageSetting.h"
#include "runtime/assets/Files.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Digest.h"
#include "runtime/device/Profile.h"
#include "runtime/services/PlayScript.h"
#include "runtime/ui/UiText.h"
#include "tests/game/platform/PlatformGame.h"

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

/// Of an operator who has pages and a mail box.
class Help : public PlatformGame {
protected:
    // The addresses are stored in the constructor because SetUp, which brings the game to the
    // start page, runs after it.
    Help() {
        for (const auto& [place, address] : addresses) rt::Settings::SetString(place, address);
    }
    // Names ending in .invalid are reserved and never resolve. WhatHasNoAddressIsNotOffered walks
    // the same table to delete the keys again, so a new entry is covered there too.
    static constexpr std::pair<const char*, const char*> addresses[] = {
        {"social_host", "https://social.goalrush.invalid"},
        {"store_page", "https://store.goalrush.invalid"},
        {"feedback_mail", "feedback@goalrush.invalid"}};
};

TEST_F(Help, LeadsFromTheSettingsToAnAnswerAndToAMailThatTellsNoSecret) {
    Open(WindowID::Win_InGameSettingSimple, false);
    Picture("settings");
    Press("Menu/Rows/Help");
    ASSERT_EQ(Window(), WindowID::Win_FAQ);
    Press("Pages/Tab/Questions/Content/Topic1");
    Picture("help");
    Press("Pages/Tab/Questions/Content/List1/Question102");
    Picture("answer");
    EXPECT_THAT(TextOf(In("Pages/Tab/Answer/Content/Text")), HasSubstr("One star"));
    Press("Contact");
    EXPECT_THAT(Sent("analytics.event"), Contains("contact_us1 id=102"));
    // With no mail sent, at(0) throws and the test fails here instead of checking an empty text.
    const std::string mail = Sent("phone.mail").at(0);
    EXPECT_THAT(mail, HasSubstr("?subject=Feedback%20on%20Goalrush&body=Please%20enter"));
    // A mail link does not turn a plus back into a space, so the subject would show it; spaces
    // have to travel as %20.
    EXPECT_THAT(mail, Not(HasSubstr("+")));
    // The mail is decoded first, since an id with escaped characters would slip past a plain
    // search.
    EXPECT_THAT(rt::PercentDecode(mail), Not(HasSubstr(rt::Profile::DeviceId())));

    Press("Pages/Tab/Answer/Content/Back");
    EXPECT_FALSE(Find(In("Pages/Tab/Answer")).Child(0).IsActive());
    // The first back key leaves the help for the settings, the second closes those too. Window()
    // gives an empty text when no window is open.
    for (const char* below : {WindowID::Win_InGameSettingSimple, ""}) {
        PressBack();
        Wait(0.6);
        EXPECT_EQ(Window(), below);
    }
}

TEST_F(Help, RowsReadFromTheRightInArabicAndTurnBack) {
    // Gives the world x of a node's first corner, so two nodes can be compared whatever parents
    // they have.
    const auto across = [this](const std::string& path) {
        return rt::UiBox::Of(Find(In(path))).WorldCorners()[0].x;
    };
    LanguageSetting::SetLanguage(LanguageSetting::AR);
    Open(WindowID::Win_InGameSettingSimple, false);
    Picture("settings_ar");
    EXPECT_GT(across("Menu/Rows/Help/Row/Icon"), across("Menu/Rows/Help/Row/Arrow"));
    Press("Menu/Rows/Help");
    Press("Pages/Tab/Questions/Content/Topic1");
    Picture("help_ar");
    const std::string question = "Pages/Tab/Questions/Content/List1/Question102";
    // The reference is kept across the change of language below, so the window has to restyle this
    // very node while it stays open.
    const rt::UiText& words = *Find(In(question + "/Words")).Get<rt::UiText>();
    EXPECT_EQ(words.Style().align, rt::TextAlign::Right);
    EXPECT_LT(across(question + "/Arrow"), across(question + "/Words"));

    LanguageSetting::SetLanguage(LanguageSetting::EN);
    Step();
    EXPECT_EQ(words.Style().align, rt::TextAlign::Left);
    EXPECT_GT(across(question + "/Arrow"), across(question + "/Words"));
}

TEST_F(Help, ATopicsArrowPointsDownUntilItIsOpenAndOnceItIsClosed) {
    for (const auto language : {LanguageSetting::EN, LanguageSetting::AR}) {
        SCOPED_TRACE(language);
        LanguageSetting::SetLanguage(language);
        Open(WindowID::Win_FAQ);
        const std::string topic = "Pages/Tab/Questions/Content/Topic1";
        // The closed topic points down (-1), the first press opens it (1) and the second closes it
        // (-1). The third press leaves it open, so the next language also shows that a newly
        // opened window starts with the topic closed.
        for (const float up : {-1.f, 1.f, -1.f}) {
            const rt::Transform& arrow = Find(In(topic + "/unfold/Image")).Place();
            // The image's own x axis is turned into world space. Multiplied by the expected sign,
            // its y must exceed 0.5, which for a unit vector means within 60 degrees of straight
            // up or down.
            EXPECT_GT(up * rt::TransformDirection(arrow.LocalToWorld(), {1, 0, 0}).y, 0.5f) << up;
            Press(topic);
        }
        PressBack();
        Wait(0.6);
    }
}

TEST_F(Help, TheSettingsComeBackAfterTheRatingAndFollowTheirFlags) {
    // With this flag off, the row for contact stands in the place of the row for help. It is set
    // before the window opens.
    PZ::ABTest::SetRemoteValue("faq", "false");
    Open(WindowID::Win_InGameSettingSimple, false);
    // The rows are held by reference because the rating becomes the newest window, and In would
    // then search that one.
    const rt::Object& rows = Find(In("Menu/Rows"));
    EXPECT_TRUE(rows.Find("Contact")->IsActive() && !rows.Find("Help")->IsActive());
    Press("Menu/Rows/Rate");
    Picture("review");
    EXPECT_FALSE(rows.IsActiveInScene());
    Press("Sheet/No");
    EXPECT_TRUE(rows.IsActiveInScene());
    // A picture inside the row leads straight out to the phone, while a press on the row itself
    // opens the window with the links.
    Press("Menu/Rows/Follow/Photos");
    EXPECT_THAT(Sent("phone.open").at(0), testing::EndsWith(".invalid/ins"));
    Press("Menu/Rows/Follow");
    EXPECT_EQ(Window(), WindowID::Win_Social);
    Picture("social");
}

TEST_F(Help, AsPlayedEveryLinkAnswersWithASheetThatTheBackKeyOrATapBesideCloses) {
    Script(rt::playSheets);
    bool byTap = false;
    Open(WindowID::Win_InGameSettingSimple, false);
    for (const auto& [link, words] : {std::pair{"Menu/Rows/Follow/Videos", "no such page"},
                                      {"Menu/Privacy", "Nothing is sold"},
                                      {"Menu/Terms", "without a guarantee"},
                                      {"Contact", "No mail is sent"}}) {
        // This link belongs to the help window, so that is opened first and becomes the window
        // expected below the sheet. The comparison goes through std::string to compare the
        // letters, not two pointers.
        if (link == std::string("Contact")) Press("Menu/Rows/Help");
        const std::string below = Window();
        Press(link);
        ASSERT_TRUE(StandInSheet::Shown()) << link;
        Picture(std::string("sheet ") + words);
        // The words are found from the sheet's own path, since In starts at the window that the
        // view manager calls current.
        EXPECT_THAT(TextOf(StandInSheet::Shown()->Owner().Path() + "/Sheet/Words"), HasSubstr(words));
        Wait(0.6);
        (byTap = !byTap) ? Tap({20, 20}) : PressBack();
        Wait(0.6);
        EXPECT_FALSE(StandInSheet::Shown());
        EXPECT_EQ(Window(), below);
    }
}

TEST_F(Help, WhatHasNoAddressIsNotOffered) {
    const auto shows = [](std::string_view link) {
        return Common::ViewManager::Instance().GetCurrentWindow()->Owner().Find(link)->IsActive();
    };
    // The first round runs with the addresses and deletes them at its end; the second opens the
    // windows anew without them. The row for help stays usable in both, because only what needs an
    // address goes away.
    for (const bool has : {true, false}) {
        SCOPED_TRACE(has);
        Open(WindowID::Win_InGameSettingSimple, false);
        for (const char* link : {"Menu/Rows/Rate", "Menu/Rows/Follow"}) EXPECT_EQ(shows(link), has) << link;
        Press("Menu/Rows/Help");
        EXPECT_EQ(shows("Contact"), has);
        PressBack();
        PressBack();
        Wait(0.6);
        for (const auto& [place, address] : addresses) rt::Settings::Delete(place);
    }
}

TEST_F(Help, AsksForARatingAtItsLevelsOnceADayUntilHeHasRated) {
    ASSERT_TRUE(rt::Files::Write(Folder() + "/Assets/GameData/excels/rating_level.csv", "A,B\n20,x\n40,\n"));
    const std::string shipped = rt::Folders::Data();
    // The data folder points at the test's table just for the one call that reads it. Later checks
    // work from what was read, after the shipped folder is back.
    rt::Folders::SetData(Folder());
    Win_Review::CheckPopReview(false);   // reads the table
    rt::Folders::SetData(shipped);
    // The progress is one past the level in the table: 21 asks for level 20 and 41 for level 40.
    const auto isDueAt = [](int progress) {
        GameProgress::SetProgress(progress);
        return Win_Review::CheckPopReview(true);
    };
    const int64_t prompted = rt::Clock::UtcMilliseconds();
    EXPECT_TRUE(isDueAt(21));
    Open(WindowID::Win_ReviewSimple, true);
    Press("Sheet/No");
    EXPECT_FALSE(isDueAt(21));
    EXPECT_FALSE(isDueAt(22));
    // The fallback of -1 tells a stored 0, the answer no, from a key that was never written.
    EXPECT_EQ(rt::Settings::GetInt("poped_review", -1), 0);
    // One minute short of a day after the question, level 40 must still wait; at exactly 24 hours
    // it is due.
    rt::ClockDriver::SetUtc(prompted + (24 * 60 - 1) * 60'000LL);
    EXPECT_FALSE(isDueAt(41));
    rt::ClockDriver::SetUtc(prompted + 24 * 60 * 60'000LL);
    EXPECT_TRUE(isDueAt(41));
    // Now the stored date lies 300 days ahead. Waiting for it would silence the question for most
    // of a year, so a future date does not block.
    rt::ClockDriver::SetUtc(prompted - 300 * 86'400'000LL);
    EXPECT_TRUE(isDueAt(41)) << "the clock was ahead when he was asked";

    // A date that cannot be read counts as not due, unlike a missing or a future one.
    rt::Settings::SetString("last_poped_date", "yesterday");
    EXPECT_FALSE(isDueAt(41));
    rt::Settings::Delete("last_poped_date");
    Open(WindowID::Win_ReviewSimple, false);
    Press("Sheet/Yes");
    // The clock and the level are those that were due above; the yes is what ends the asking.
    EXPECT_FALSE(isDueAt(41));
}

TEST_F(Help, TheNoticesThatNoScreenOpensAnswerTheirButtons) {
    Open(WindowID::Win_PrivacyPolicy);
    Picture("privacy");
    Press("Sheet/Yes");
    EXPECT_EQ(rt::Settings::GetInt("privacy_policy_confirm"), 1);

    // The flag is set before the window opens.
    PZ::ABTest::SetRemoteValue("idfa_uniform", "true");
    Open("UI/Windows/ShareIDFA");
    Picture("tracking");
    int allowed = 0;
    // The sheet is a child of the window's object, so the component is looked for upwards from it.
    // The listener counts, which would also reveal a double call.
    Find(In("Sheet")).GetAbove<Win_ShareIDFA>()->OnAllow.Add({nullptr, [&] { ++allowed; }});
    Press("Sheet/Yes");
    EXPECT_EQ(allowed, 1);

    Open(WindowID::Win_AgeVerificationTips);
    Picture("age");
    // The window must survive the first and second press in the corner and go with the third. The
    // check at the head of the loop proves the first two.
    for (int press = 0; press < 3; ++press) {
        ASSERT_EQ(Window(), WindowID::Win_AgeVerificationTips);
        Press("Sheet/Corner");
    }
    EXPECT_EQ(Window(), "");
}
