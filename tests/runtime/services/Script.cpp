/*
 * Plays written answers of outside services to the code that calls them, and checks what arrives
 * and when. A script line names a call and, after the colon, its answers. The tests call a service
 * and then step the game, since replies come with a step and not inside the call. Answers marked
 * worker arrive on another thread, so ServiceScript::Settle has to stand between the step and the
 * check. The RemoteConfig tests go the same way, with the clock and a file as further sources of
 * values.
 */
#include "runtime/services/Script.h"
#include "runtime/assets/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "runtime/assets/Files.h"
#include "runtime/core/Clock.h"
#include "runtime/core/Error.h"
#include "runtime/services/Ads.h"
#include "runtime/services/Billing.h"
#include "runtime/services/RemoteConfig.h"
#include "tests/TestGame.h"

TEST(ServiceScript, GivesTheAnswersInTurnAndTheLastOneForEver) {
    TestGame game;
    game.Script(
        "billing.pay: cancelled\n"
        "billing.pay: paid id=\"coins 1\" after 0.5\n");
    std::string heard;
    const auto reply = [&](const rt::ServiceAnswer& answer) {
        heard += answer.result + answer.Text("id") + " ";
    };
    // Three calls meet two lines: the first gets "cancelled", the second and the third both get
    // the paid line.
    for (int pay = 0; pay < 3; ++pay) rt::Billing::Pay("coins_1", "", reply);
    EXPECT_EQ(heard, "");   // never inside the call
    game.Step();
    EXPECT_EQ(heard, "cancelled ");
    // Ten steps of 0.1 s pass the 0.5 s for which both paid answers are held back.
    game.Step(10, 0.1);
    EXPECT_EQ(heard, "cancelled paidcoins 1 paidcoins 1 ");
    EXPECT_EQ(rt::ServiceScript::Count("billing.pay"), 3);
}

TEST(ServiceScript, WorkersAnswerOnAThreadOfTheirOwn) {
    TestGame game;
    game.Script("ads.rewarded.show: opened worker; earned amount=2 after 1 worker");
    // Atomic, because the worker writes them while the test's own thread reads them.
    std::atomic<int> earned = 0;
    std::atomic<bool> wasElsewhere = false;
    rt::Ads::Show(rt::Ads::Format::Rewarded, "unit",
                  [&, main = std::this_thread::get_id()](const auto& answer) {
                      wasElsewhere = std::this_thread::get_id() != main;
                      earned += answer.Int("amount");
                  });
    // 0.9 s is short of the one second, two more steps make it 1.1 s. Settling before the check
    // for 0 lets an answer that came too early show itself.
    game.Step(9, 0.1);
    rt::ServiceScript::Settle();
    EXPECT_EQ(earned, 0);
    game.Step(2, 0.1);
    rt::ServiceScript::Settle();
    EXPECT_EQ(earned, 2);
    EXPECT_TRUE(wasElsewhere);
}

TEST(ServiceScript, ABrokenLineNamesItsPlace) {
    TestGame game;
    for (const char* line : {"ads.start loaded", "ads.start: loaded after soon", "ads.start: loaded quickly",
                             "ads.start: ", "ads.start: shown text=\"open"}) {
        try {
            rt::ServiceScript::Change("# fine\n" + std::string(line));
            ADD_FAILURE() << line;
        } catch (const rt::DataError& error) {
            EXPECT_NE(std::string(error.what()).find('2'), std::string::npos) << error.what();
        }
    }
}

TEST(ServiceScript, TheRecordHoldsOneRun) {
    const rt::TemporaryFolder folder;
    const std::string path = folder.path + "/services.log";
    // The second run writes to the same path and must find its own line alone.
    for (int run = 0; run < 2; ++run) {
        TestGame game;
        rt::ServiceScript::RecordTo(path);
        rt::ServiceScript::Ask("phone.toast", "hello");
        EXPECT_EQ(rt::Files::Read(path), "phone.toast hello\n");
    }
}

TEST(RemoteConfig, HasValuesOnlyAfterASuccessfulFetch) {
    TestGame game;
    game.Script("remote-config.fetch: failure reason=throttled\nremote-config.fetch: success worker");
    rt::RemoteConfig::SetValues({{"pvp_level", "15"}});
    rt::RemoteConfig::Fetch([](const auto&) {});
    game.Step();
    EXPECT_TRUE(rt::RemoteConfig::CurrentValues().empty());
    rt::RemoteConfig::Fetch([](const auto&) {});
    game.Step();
    rt::ServiceScript::Settle();
    EXPECT_EQ(rt::RemoteConfig::CurrentValues().at(0).second, "15");
}

TEST(RemoteConfig, AMonthsEventIsOpenUntilTheLastEvening) {
    TestGame game;
    using namespace std::chrono;
    // One hour before the year ends in UTC: {month} must still give December, and its end must
    // carry over into 2027.
    rt::ClockDriver::SetUtc(
        duration_cast<milliseconds>((sys_days(2026y / 12 / 31) + 23h).time_since_epoch()).count());
    game.Script("remote-config.fetch: success");
    rt::RemoteConfig::SetValues({{"event", "{month}"}});
    rt::RemoteConfig::Fetch([](const auto&) {});
    game.Step();
    rt::ServiceScript::Settle();
    EXPECT_EQ(rt::RemoteConfig::CurrentValues().at(0).second, "2026-12-1,2027-1-1");
}

TEST(RemoteConfig, ThePlayersFileChangesSingleLinesAndMonthsAreCounted) {
    using namespace std::chrono;
    // The numbers fit a count in which January 2026 is 1, held between 1 and 240: February 2027 is
    // 14, July 2025 lies before the start, and 2080 would be 649.
    for (const auto& [day, number] :
         {std::pair{2025y / 7 / 1, "1"}, {2027y / 2 / 28, "14"}, {2080y / 1 / 1, "240"}}) {
        TestGame game;
        rt::ClockDriver::SetUtc(duration_cast<milliseconds>(sys_days(day).time_since_epoch()).count());
        rt::RemoteConfig::SetValues({{"pvp_level", "15"}, {"jigsaw_id", "{n}"}});
        // Comments, blanks around the sign, CRLF and a line without "=" must all be coped with. A
        // known key keeps its position in the list, a new one goes to the end.
        ASSERT_TRUE(rt::Files::Write(rt::Folders::Config() + "/remote_values.txt",
                                     "# mine\r\nline_3d = true\r\npvp_level=2\r\nnonsense\r\n"));
        rt::RemoteConfig::Fetch([](const auto&) {});
        game.Step();
        const rt::RemoteConfig::Values wanted{{"pvp_level", "2"}, {"jigsaw_id", number}, {"line_3d", "true"}};
        EXPECT_EQ(rt::RemoteConfig::CurrentValues(), wanted);
    }
}
