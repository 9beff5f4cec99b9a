/*
 * Works the windows for accounts, real names and playing time, and checks which age group and
 * which limits follow from what was typed. Accounts, passwords and verified ages are kept in the
 * settings, which the tests fill beforehand and read back. Time is moved through the clock driver,
 * so hours and days pass without waiting.
 */
#include <gmock/gmock.h>

#include "game/net/save/GameProgress.h"
#include "game/platform/WindowID.h"
#include "game/platform/accounts/PlayTime.h"
#include "game/platform/accounts/TestAccounts.h"
#include "game/platform/accounts/Win_Tips.h"
#include "runtime/assets/Settings.h"
#include "runtime/core/Clock.h"
#include "tests/game/platform/PlatformGame.h"

using testing::HasSubstr;
using testing::Not;

class Accounts : public PlatformGame {
protected:
    std::string Notice() const { return TextOf(In("Sheet/Words")); }
    // Ends with a plain Click(), so the notice can be read at once; what comes later is waited for
    // by the caller.
    void Fill(std::string_view first, std::string_view second) {
        Write("Sheet/First", first);
        Write("Sheet/Second", second);
        Click(In("Sheet/Yes"));
    }
};

TEST_F(Accounts, RegisterLogInAndKeepNoPasswordInTheClear) {
    // Leaves behind an older list of accounts and a password in the clear, to see what becomes of
    // them.
    rt::Settings::SetString("Accounts", "old,lost");
    rt::Settings::SetString("Password", "sesame");
    rt::Settings::SetInt("remainPlayTimeForGuest", 3600);
    Open(WindowID::Win_Login, true);
    Fill("quillmoor1", "");
    EXPECT_EQ(Notice(), "密码错误！") << "testers' accounts are closed without their password";
    Fill("lost", "x");
    EXPECT_EQ(Notice(), "账号不存在！");
    Picture("login");

    Press("Sheet/Other");
    // The list of accounts is joined by commas, so a name with one in it would be read back as
    // two.
    Fill("a,b", "hunter2");
    EXPECT_FALSE(TestAccounts::Has("a,b"));
    Fill("ann", "hunter2");
    EXPECT_EQ(TextOf(In("Sheet/Second/Text")), "*******");
    Wait(2);
    // The new account is added behind "old", and "lost" is no longer in the list.
    EXPECT_EQ(rt::Settings::GetString("Accounts"), "old,ann");
    // Neither the new password nor the one left in the clear may be found in the settings.
    EXPECT_THAT(rt::Settings::GetString("Password"), Not(testing::ContainsRegex("hunter2|sesame")));

    Fill("ann", "hunter2");
    Wait(1.5);
    // The 3600 seconds set at the start are told as 60 minutes.
    EXPECT_THAT(Notice(), HasSubstr("60分钟"));
    EXPECT_EQ(GameProgress::Progress(), 1);
    Picture("tips");
    EXPECT_EQ(Log().Count("hunter2"), 0);
}

TEST_F(Accounts, ThePlaceOfATesterGoesBeforeAnOlderVerifiedAge) {
    using enum TestAccounts::AccountType;
    struct Case {
        const char* name;
        int verified;
        TestAccounts::AccountType type;
        int level;
    };
    // A name with a fixed place keeps it against a stored age: the first stays LessEight despite a
    // 4. For others the stored age decides, so one name is Adult with 4 and Guest with 0. A name
    // that is no tester's stays Guest whatever is stored.
    for (const auto& [name, verified, type, level] : {Case{"quillmoor3", 4, LessEight, 11},
                                                      {"quillmoor20", 4, Adult, 1},
                                                      {"quillmoor20", 0, Guest, 1},
                                                      {"quillmoor30", 2, LessSixteen, 51},
                                                      {"quillmoor30", 0, Level1, 11},
                                                      {"quillmoor42", 0, Level3, 100},
                                                      {"nobody", 1, Guest, 1}}) {
        SCOPED_TRACE(name);
        TestAccounts::CurrentAccount::curAccount() = name;
        rt::Settings::SetInt(std::string(name) + "type", verified);
        EXPECT_EQ(TestAccounts::CurrentAccount::CurType(), type);
        EXPECT_EQ(TestAccounts::DefaultLevel(), level);
    }
}

TEST_F(Accounts, TheIdentityNumberGivesTheAgeGroup) {
    struct Case {
        const char* born;
        int group;
    };   // today is 1 June 2026
    // 30 February doesn't exist and 2 June 2026 is still to come, so both give 0. Who turns 8 or
    // 16 tomorrow is still in the younger group, and who turns 16 or 18 today is already in the
    // older one.
    for (const auto& [born, group] : {Case{"20100230", 0},
                                      {"20260602", 0},
                                      {"20180602", 1},
                                      {"20100602", 2},
                                      {"20100601", 3},
                                      {"20080601", 4}}) {
        SCOPED_TRACE(born);
        Open(WindowID::Win_RealNameVerify, true);
        Fill("张三", std::string("110101") + born + "001X");
        Wait(1.6);
        if (group == 3) Picture("rules");
        EXPECT_EQ(rt::Settings::GetInt("type"), group);
        // A number that is refused leaves the form open, an adult goes on without a window, and a
        // minor is shown the rules.
        EXPECT_EQ(Window(), group == 0 ? WindowID::Win_RealNameVerify : group == 4 ? "" : WindowID::Win_Tips);
        // The date of birth must not reach the log.
        EXPECT_EQ(Log().Count(born), 0);
        Common::ViewManager::Instance().CloseAllWindow(false);
    }
}

TEST_F(Accounts, AGuestIsWarnedAndStoppedOnceAndComesBackAfter15Days) {
    PlayTime& time = PlayTime::Instance();
    // Closes what the last check has opened, so a notice returned here comes from this check
    // alone.
    const auto play = [&](int seconds) {
        Common::ViewManager::Instance().CloseAllWindow(false);
        rt::ClockDriver::AdvanceRealTime(seconds);
        Step();
        time.CheckTime();
        return Window().empty() ? "" : Notice();
    };
    EXPECT_EQ(play(0), "");
    // Brings the time left down to 600 seconds, where the warning comes. The next 700 use it up,
    // and after that the guest is not told again.
    EXPECT_THAT(play(PlayTime::LeftForGuest() - 600), HasSubstr("不足10分钟"));
    EXPECT_THAT(play(700), HasSubstr("已经达到1小时"));
    EXPECT_EQ(play(1), "");
    rt::ClockDriver::SetUtc(rt::Clock::UtcMilliseconds() + 15 * 86'400'000LL);
    play(1);
    // The full hour is back, less the one second just played.
    EXPECT_EQ(PlayTime::LeftForGuest(), 3599);
}

TEST_F(Accounts, AMinorStopsAtTenInTheEvening) {
    PlayTime::Instance().IsAdult = false;
    // The division drops the time of day, which gives midnight; 22 hours are added and the sum is
    // turned into milliseconds.
    const int64_t evening = (rt::Clock::UtcSeconds() / 86'400 * 86'400 + 22 * 3600) * 1000;
    // Starts 2.5 seconds early: after 2.2 seconds nothing may show, and after 3.7 the notice must.
    rt::ClockDriver::SetUtc(evening - 2500);
    PlayTime::Instance().StartCoroutine(PlayTime::Instance().LoopCheckTime());
    Wait(2.2);
    EXPECT_EQ(Window(), "");
    Wait(1.5);
    EXPECT_THAT(Notice(), HasSubstr("22：00"));
    Press("Sheet/Choice/Second");
    EXPECT_EQ(Window(), WindowID::Win_Login);
    EXPECT_TRUE(Win_Tips::IsUnlegal("卖外挂") && !Win_Tips::IsUnlegal("前锋"));
}
